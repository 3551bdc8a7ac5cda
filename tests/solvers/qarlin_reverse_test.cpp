/*
 * Checks a linear solver that is given no matrix, just values of the function. QARLINrev puts a
 * point into x and returns, the caller writes A x - b for that point into r, and the next call
 * goes on from there. The exchange starts with state -1 and ends when state is 0. The arrays have
 * to live through all calls.
 */
#include "captured_messages.h"
#include "solvers/qarlin_reverse.h"
#include <cmath>
#include <gtest/gtest.h>
#include <vector>

using Vector = std::vector<double>;

// f(x) = A x - b, with A by columns.
TEST(QarlinReverse, SolvesWhatCanOnlyBeEvaluated) {
    const struct {
        Vector A, b, x;
        bool singular, fails;
    } cases[] = {
        {{2}, {4}, {2}, false, false},
        {{4, 1, 0, 1, 3, 1, 0, 1, 2}, {6, 10, 8}, {1, 2, 3}, false, false},
        {{1, 1, 1, 1}, {2, 2}, {1, 1}, true, false},
        {{1, 1, 1, 1}, {2, 3}, {}, true, true},
        {{1, 1, 1, 1}, {2, NAN}, {}, true, true},
        {{NAN}, {1}, {}, true, true},
    };
    for (const auto& [A, b, solution, singular, fails] : cases) {
        CapturedMessages messages;
        const int n = b.size();
        // x starts as NaN, so the first evaluation yields usable numbers only if the solver has
        // set x before.
        Vector x(n, NAN), r(n), matrix(n * n), work(n * n + 5 * n);
        std::vector<int> iwork(3 * n + 1);
        int state = -1, failed = -1, calls = 0;
        do {
            QARLINrev(state, n, x.data(), r.data(), matrix.data(), n, work.data(), iwork.data(), 0.5, 1,
                      0x1000, 9, failed);
            calls++;
            for (int i = 0; i < n; i++) {
                r[i] = -b[i];
                for (int j = 0; j < n; j++) r[i] += A[i + n * j] * x[j];
            }
        } while (state != 0 && calls < 10);
        // An affine function of n unknowns is fixed by n + 1 values, and one more call ends the
        // exchange: n = 3 takes 5 calls.
        EXPECT_EQ(calls, n + 2);
        EXPECT_EQ(failed, fails);
        for (size_t j = 0; j < solution.size(); j++) EXPECT_NEAR(x[j], solution[j], 1e-10);
        EXPECT_EQ(messages.contain("LINEAR SYSTEM OF EQUATIONS IS SINGULAR AT TIME = 0.5\n"), fails);
        EXPECT_EQ(messages.contain("... Simulation continues with minimum norm solution.\n"),
                  singular && !fails);
    }
}

TEST(QarlinReverse, WrongStateEndsTheExchange) {
    CapturedMessages messages;
    int state = 2, failed = 0, iwork[4];
    double x = 7, work[6];
    // All three arrays are the same x, so a write to one of them would show as a change of the 7.
    QARLINrev(state, 1, &x, &x, &x, 1, work, iwork, 0, 0, 0, 1, failed);
    EXPECT_EQ(state, 0);
    EXPECT_EQ(failed, 1);
    EXPECT_EQ(x, 7);
    EXPECT_EQ(messages.text, "... Wrong input argument of QARLIN, InvRev = 2\n");
}
