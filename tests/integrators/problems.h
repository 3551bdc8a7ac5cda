/*
 * Gives initial value problems with known end values, so that an integrator can be judged by its
 * error at TOUT. A run begins at T with start, asks derivatives for slopes and is compared with
 * end. The problems range from smooth to very stiff. The backward oscillator copies its values
 * from the forward one and has to stay below it, while the rod calculates its values when it is
 * initialized.
 */
#pragma once
#include <cmath>
#include <numbers>
#include <string>
#include <vector>

// An initial value problem with its solution at TOUT.
struct Problem {
    std::string name;
    double T, TOUT;
    std::vector<double> start, end;
    // A plain function pointer, so a lambda given here can't capture; constants have to stand in
    // its body. TOUT may also lie before T, as in the backward oscillator.
    void (*derivatives)(double t, const double* y, double* yp);

    int size() const { return int(start.size()); }
};

inline void oscillate(double, const double* y, double* yp) {
    yp[0] = y[1];
    yp[1] = -y[0];
}
inline const Problem oscillator = {"oscillator", 0, 20, {1, 0}, {0.408082061813392, -0.912945250727628},
                                   oscillate};
inline const Problem oscillatorBackwards = {"oscillator backwards", 20,       0, oscillator.end,
                                            oscillator.start,       oscillate};

// One turn on an ellipse of eccentricity 0.6.
inline const Problem kepler = {"Kepler",
                               0,
                               2 * std::numbers::pi,
                               {0.4, 0, 0, 2},
                               {0.4, 0, 0, 2},
                               [](double, const double* y, double* yp) {
                                   // The path starts at the nearest point, 1 - 0.6 = 0.4, with
                                   // speed sqrt(1.6 / 0.4) = 2. The half axis is 1, so one turn
                                   // takes 2 pi and end equals start.
                                   const double r = std::hypot(y[0], y[1]);
                                   yp[0] = y[2];
                                   yp[1] = y[3];
                                   yp[2] = -y[0] / (r * r * r);
                                   yp[3] = -y[1] / (r * r * r);
                               }};

inline const Problem robertson = {"Robertson",
                                  0,
                                  40,
                                  {1, 0, 0},
                                  {0.715827068719405, 9.18553476455776e-6, 0.284163745745830},
                                  [](double, const double* y, double* yp) {
                                      const double slow = 0.04 * y[0], middle = 1e4 * y[1] * y[2];
                                      // Comes first because yp[1] uses it. The three slopes add up
                                      // to zero, so the states keep their sum of 1.
                                      yp[2] = 3e7 * y[1] * y[1];
                                      yp[0] = middle - slow;
                                      yp[1] = slow - middle - yp[2];
                                  }};

inline const Problem vanDerPol = {"Van der Pol",
                                  0,
                                  2000,
                                  {2, 0},
                                  {1.70616773217046, -8.92809701024825e-4},
                                  [](double, const double* y, double* yp) {
                                      yp[0] = y[1];
                                      // At y[0] = 2 the factor is 1000 * (1 - 4) = -3000, which
                                      // makes the problem stiff at once.
                                      yp[1] = 1000 * (1 - y[0] * y[0]) * y[1] - y[0];
                                  }};

inline const Problem stiffCosine = {
    "stiff cosine", 0, 10, {1}, {-0.839071529076452}, [](double t, const double* y, double* yp) {
        // On cos(t) the bracket vanishes and the slope is -sin(t), so cos(t) is the solution; any
        // distance from it dies out at rate 1e4.
        yp[0] = -1e4 * (y[0] - std::cos(t)) - std::sin(t);
    }};

inline const Problem unitSlope = {"unit slope", 0,      1000,
                                  {0},          {1000}, [](double, const double*, double* yp) { yp[0] = 1; }};

inline const Problem growth = {
    "growth", 0, 1, {1}, {2.71828182845905}, [](double, const double* y, double* yp) { yp[0] = y[0]; }};

// Heat flows along a rod of 98 nodes between cold ends.
inline const Problem rod = [] {
    Problem p{"rod", 0, 0.1, {}, {}, [](double, const double* y, double* yp) {
                  for (int i = 0; i < 98; i++)
                      yp[i] = 99 * 99 * ((i > 0 ? y[i - 1] : 0) - 2 * y[i] + (i < 97 ? y[i + 1] : 0));
              }};
    // A sine over the nodes keeps its shape under these equations and only fades, so the end
    // values solve the system of 98 equations itself, not just the heat equation behind it. By 0.1
    // wave 1 has faded to about 0.37, and wave 7 is practically gone.
    const auto wave = [](int k, int i, double t) {
        const double slope = std::sin(k * std::numbers::pi / 198);
        return std::exp(-4 * 99 * 99 * slope * slope * t) * std::sin(k * std::numbers::pi * i / 99);
    };
    // Here nodes count from 1, so node i is y[i - 1]. The cold ends are nodes 0 and 99, where each
    // sine is zero.
    for (int i = 1; i <= 98; i++) {
        p.start.push_back(wave(1, i, 0) + 0.5 * wave(7, i, 0));
        p.end.push_back(wave(1, i, p.TOUT) + 0.5 * wave(7, i, p.TOUT));
    }
    return p;
}();
