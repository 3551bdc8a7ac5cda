#include "trajectory/trajectory.h"
#include <array>
#include <cmath>
#include <cstdio>

using State = std::array<double, 2>;    // angle and angular velocity
const double g = 9.81, length = 1;

static State pendulum(const State& x) { return {x[1], -g / length * std::sin(x[0])}; }
static State moved(const State& x, double h, const State& speed) {
    return {x[0] + h * speed[0], x[1] + h * speed[1]};
}

static State after(State x, double time) {
    const int steps = 10;
    const double h = time / steps;
    for (int i = 0; i < steps; i++) {
        const State k1 = pendulum(x), k2 = pendulum(moved(x, h / 2, k1));
        const State k3 = pendulum(moved(x, h / 2, k2)), k4 = pendulum(moved(x, h, k3));
        for (int j = 0; j < 2; j++) x[j] += h / 6 * (k1[j] + 2 * k2[j] + 2 * k3[j] + k4[j]);
    }
    return x;
}

// Swings from 0 to 10 s and stores every point.
static int simulate() {
    const auto result = atrajNew(2, MatrixType::doubleMatrix);
    result->name = amatTextMatrix("name", {"Time", "rod.phi", "rod.w", "g", "rod.length"});
    result->descriptions =
        amatTextMatrix("description", {"Time in [s]", "Angle [rad]", "Angular velocity [rad/s]",
                                       "Gravity acceleration [m/s2]", "Length of the rod [m]"});
    result->dataInfo = {"dataInfo", 5, 4, std::vector<int>{0,  2,  2,  1, 1,      // data matrix
                                                           1,  2,  3,  2, 3,      // column
                                                           0,  0,  0,  0, 0,      // interpolation
                                                           -1, -1, -1, 0, 0}};    // extrapolation
    result->data[0] = {"data_1", 2, 3, std::vector<double>{0, 10, g, g, length, length}};
    result->data[1].ncol = 3;

    AmatPutFile file;
    if (atrajPutOpen("dsres.mat", *result, 1, true, file)) return 1;
    const double interval = 10.0 / 500;
    State x{1.5, 0};
    for (int i = 0; i <= 500; i++) {
        const double row[] = {i * interval, x[0], x[1]};
        if (amatPutRdouble(file, row)) return 1;
        x = after(x, interval);
    }
    return atrajPutClose(file, *result, 1);
}

int main() {
    if (simulate() == 0) return 0;
    std::fputs(amatMessageBuffer().c_str(), stderr);
    return 2;
}
