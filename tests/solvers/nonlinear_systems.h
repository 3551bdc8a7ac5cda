/*
 * Provides equation systems with start points, solutions and derivatives, and a caller that solves
 * them with QarNL. QarNL does not call the functions itself: it returns with a positive mode when
 * it needs values at x, the caller fills f or jac and calls again, until mode is no longer
 * positive. What must last between those calls lies in the caller's members, to which args points.
 */
#pragma once
#include "solvers/nonlinear/qarnl.h"
#include <cmath>
#include <vector>

using Vector = std::vector<double>;

// Systems with known solutions, for tests and measurements.
struct KnownSystem {
    const char* name;
    // NAN stands for a component that is not known and not compared.
    Vector start, solution;
    void (*residuals)(const double* x, double* f);
    void (*jacobian)(const double* x, double* J);    // column-major
};

inline const std::vector<KnownSystem> nonlinearSystems = {
    {"valley",
     {-1.2, 1},
     {1, 1},
     [](const double* x, double* f) {
         f[0] = 1 - x[0];
         f[1] = 10 * (x[1] - x[0] * x[0]);
     },
     [](const double* x, double* J) {
         J[0] = -1;
         // Column-major, so J[1] is the derivative of f[1] by x[0].
         J[1] = -20 * x[0];
         J[2] = 0;
         J[3] = 10;
     }},
    {"badly scaled",
     {0, 1},
     {1.09815932969982e-5, 9.10614673986652},
     [](const double* x, double* f) {
         // The unknowns differ by almost six powers of ten: about 1.1e-5 and 9.1, with a product
         // of 1e-4.
         f[0] = 1e4 * x[0] * x[1] - 1;
         f[1] = std::exp(-x[0]) + std::exp(-x[1]) - 1.0001;
     },
     [](const double* x, double* J) {
         J[0] = 1e4 * x[1];
         J[1] = -std::exp(-x[0]);
         J[2] = 1e4 * x[0];
         J[3] = -std::exp(-x[1]);
     }},
    {"nine in a chain",
     Vector(9, -1),
     {-0.570654512464663, NAN, NAN, NAN, NAN, NAN, NAN, NAN, -0.416412062815906},
     [](const double* x, double* f) {
         for (int i = 0; i < 9; i++)
             f[i] = (3 - 2 * x[i]) * x[i] + 1 - (i > 0 ? x[i - 1] : 0) - (i < 8 ? 2 * x[i + 1] : 0);
     },
     [](const double* x, double* J) {
         for (int i = 0; i < 9; i++)
             for (int j = 0; j < 9; j++)
                 J[i + 9 * j] = j == i ? 3 - 4 * x[i] : j == i - 1 ? -1 : j == i + 1 ? -2 : 0;
     }},
    {"cubic",
     {0},
     {-1.76929235423863},
     [](const double* x, double* f) { f[0] = x[0] * x[0] * x[0] - 2 * x[0] + 2; },
     [](const double* x, double* J) { J[0] = 3 * x[0] * x[0] - 2; }},
    {"flat far away",
     {50},
     {0},
     [](const double* x, double* f) { f[0] = std::atan(x[0]); },
     [](const double* x, double* J) { J[0] = 1 / (1 + x[0] * x[0]); }},
    {"not everywhere",
     {10},
     {1},
     [](const double* x, double* f) { f[0] = std::log(x[0]); },
     [](const double* x, double* J) { J[0] = 1 / x[0]; }},
    {"singular start",
     {0, 0},
     {1, 2},
     [](const double* x, double* f) {
         f[0] = x[0] * x[0] - 1;
         f[1] = x[1] - 2;
     },
     [](const double* x, double* J) {
         // Zero at the start x[0] = 0, which makes the first Jacobian singular.
         J[0] = 2 * x[0];
         J[1] = J[2] = 0;
         J[3] = 1;
     }},
};

// A caller with the arrays that a solve needs.
struct NonlinearCaller {
    const KnownSystem& system;
    // A copy, because the solve overwrites it. The order of the members matters: n comes from x,
    // the arrays from n, and args takes the addresses of them all.
    Vector x = system.start;
    int n = x.size();
    // For n = 2 work gets 2 * 17 / 2 + 20 = 37 elements, just as many as QarNL demands.
    Vector f = Vector(n), jac = Vector(n * n), work = Vector(n * (n + 15) / 2 + 20);
    std::vector<int> iwork = std::vector<int>(20 + n);
    // No test expects an info of -99, so it would show that QarNL never set it.
    int mode = -1, info = -99, failed = 0, residualCount = 0, jacobianCount = 0, returns = 0, jacobians = 0;
    QarNLargs args = {.mode = &mode,
                      .n = n,
                      .x = x.data(),
                      .f = f.data(),
                      .jac = jac.data(),
                      .tolerance = 1e-10,
                      .strictTolerance = 1e-12,
                      .info = &info,
                      .work = work.data(),
                      .lwork = int(work.size()),
                      .iwork = iwork.data(),
                      .systemNumber = 1,
                      .residualCounts = &residualCount,
                      .jacobianCounts = &jacobianCount,
                      .capacity = 1,
                      .failed = &failed};

    explicit NonlinearCaller(const KnownSystem& system, int method = 1) : system(system) {
        args.method = method;
    }
    // The args of a copy would still point into the original.
    NonlinearCaller(const NonlinearCaller&) = delete;

    // Only the two counts are reset. The arrays keep what an earlier solve left, which a restart
    // with another startMode builds on.
    void solve(int startMode = -1) {
        mode = startMode;
        returns = jacobians = 0;
        // Mode 2 asks for the Jacobian, other positive modes for residuals. The limit of 10000
        // ends a solve that would never finish, and mode then stays positive.
        for (QarNL(args); mode > 0 && returns < 10000; QarNL(args)) {
            returns++;
            jacobians += mode == 2;
            (mode == 2 ? system.jacobian(x.data(), jac.data()) : system.residuals(x.data(), f.data()));
        }
    }
};
