/*
 * Times solvers for nonlinear and linear systems of equations. Each nonlinear system is solved
 * from its given start and then again from a point near the solution. For linear systems, a
 * solution that factors the matrix is set against one that uses factors held from before.
 */
#include "solvers/linpack.h"
#include "solvers/nonlinear_systems.h"
#include "solvers/qarlin.h"
#include <algorithm>
#include <chrono>
#include <cstdio>

// The best of five rounds.
static double microseconds(int repetitions, auto work) {
    using clock = std::chrono::steady_clock;
    double best = 1e300;
    for (int round = 0; round < 5; round++) {
        const auto start = clock::now();
        for (int i = 0; i < repetitions; i++) work();
        const std::chrono::duration<double, std::micro> time = clock::now() - start;
        best = std::min(best, time.count() / repetitions);
    }
    return best;
}

static void nonlinear() {
    printf("%-16s %28s %28s\n", "", "from the start", "restart nearby");
    printf("%-16s", "nonlinear");
    for (int i = 0; i < 2; i++) printf(" %10s %8s %8s", "us", "returns", "Jac.");
    printf("\n");
    for (const KnownSystem& system : nonlinearSystems) {
        NonlinearCaller caller(system);
        printf("%-16s", system.name);
        const auto run = [&](int startMode, const Vector& start) {
            const double time = microseconds(2000, [&] {
                // solve leaves its solution in x, so each repetition has to put the start back.
                std::copy(start.begin(), start.end(), caller.x.begin());
                // A restart takes the residuals at the start from f, so they are computed first,
                // and their time counts.
                if (startMode <= -10) system.residuals(caller.x.data(), caller.f.data());
                caller.solve(startMode);
            });
            printf(" %10.2f %8d %8d", time, caller.returns, caller.jacobians);
        };
        run(-1, system.start);
        // The first run has left the solution in x. Each component is moved by a factor of 1.0001,
        // and one that is zero stays zero.
        Vector nearby = caller.x;
        for (double& x : nearby) x *= 1 + 1e-4;
        run(-20, nearby);
        // info comes from the last solution, which is the restart.
        printf("%s\n", caller.info == 1 ? "" : "  not solved");
    }
}

static Vector regularMatrix(int n) {
    // Stored column by column, as LINPACK expects, with row i of column j at i + n * j. The first
    // element is sin(1) + 3, about 3.84.
    Vector A(n * n);
    for (int j = 0; j < n; j++)
        for (int i = 0; i < n; i++) A[i + n * j] = std::sin(1 + 3 * i + 5 * j + i * j) + (i == j ? 3 : 0);
    return A;
}

static void linear() {
    printf("\n%-16s %10s %10s   (us)\n", "linear", "factoring", "held");
    for (int n : {10, 35, 100}) {
        const Vector A = regularMatrix(n);
        // For n = 10 these are 160 doubles of work space, with 21 integers below.
        Vector b(n, 1), work(n * n + 6 * n);
        std::vector<int> iwork(2 * n + 1);
        int mode = 0, failed;
        const auto solve = [&] {
            std::fill(b.begin(), b.end(), 1);
            QARLINplain(1, 3, A.data(), n, n, b.data(), 0, 0, nullptr, work.data(), iwork.data(), mode,
                        failed);
        };
        const double factoring = microseconds(100, [&] {
            // Mode 0 asks for a new factoring. Without this line the repetitions would use the
            // held factors, as the second measurement does on purpose, so that one has to come
            // after this.
            mode = 0;
            solve();
        });
        printf("QARLIN n = %-5d %10.2f %10.2f\n", n, factoring, microseconds(1000, solve));
    }

    const int n = 98;
    const Vector A = regularMatrix(n);
    Vector factors, b(n, 1);
    std::vector<int> pivots(n);
    int info;
    const double factoring = microseconds(100, [&] {
        // dgefa overwrites the matrix with its factors, so each repetition needs a fresh copy,
        // whose time counts as well. The last factors and pivots remain for dgesl.
        factors = A;
        dgefa(factors.data(), n, n, pivots.data(), info);
    });
    const double held = microseconds(1000, [&] {
        // dgesl returns the solution in b, so the right side is filled in anew each time.
        std::fill(b.begin(), b.end(), 1);
        dgesl(factors.data(), n, n, pivots.data(), b.data(), 0);
    });
    printf("dgefa, dgesl %-3d %10.2f %10.2f\n", n, factoring, held);
}

int main() {
    nonlinear();
    linear();
}
