#include <array>
#include <cmath>
#include <cstdio>

using State = std::array<double, 2>;    // angle and angular velocity

static State pendulum(const State& x) {
    const double g = 9.81, length = 1;
    return {x[1], -g / length * std::sin(x[0])};
}
static State moved(const State& x, double h, const State& speed) {
    return {x[0] + h * speed[0], x[1] + h * speed[1]};
}

int main() {
    State x{1.5, 0};
    const int steps = 5000;
    const double h = 10.0 / steps;
    for (int i = 0; i < steps; i++) {
        const State k1 = pendulum(x), k2 = pendulum(moved(x, h / 2, k1));
        const State k3 = pendulum(moved(x, h / 2, k2)), k4 = pendulum(moved(x, h, k3));
        for (int j = 0; j < 2; j++) x[j] += h / 6 * (k1[j] + 2 * k2[j] + 2 * k3[j] + k4[j]);
    }
    std::printf("rod.phi %.5f, rod.w %.5f at 10 s\n", x[0], x[1]);
}
