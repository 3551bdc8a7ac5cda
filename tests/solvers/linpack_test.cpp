/*
 * Checks the dense and banded LU routines: solutions are multiplied back with the original matrix,
 * and pivots, info and condition estimates are compared with values worked out by hand. Matrices
 * lie column by column in flat vectors. Factoring overwrites its argument, so each case factors a
 * copy or keeps one.
 */
#include "captured_messages.h"
#include "solvers/linpack.h"
#include <cmath>
#include <gtest/gtest.h>
#include <vector>

using Vector = std::vector<double>;

static Vector product(const Vector& a, const Vector& x, bool transposed) {
    const size_t n = x.size();
    Vector y(n);
    for (size_t i = 0; i < n; i++)
        for (size_t j = 0; j < n; j++) y[i] += (transposed ? a[j + i * n] : a[i + j * n]) * x[j];
    return y;
}

// Two diagonals below and one above, small in the main diagonal so that rows change places.
TEST(Linpack, DenseAndBandedAgree) {
    // Six rows per column: four for the band itself and ml = 2 more on top, where row exchanges
    // create new elements.
    const int n = 12, ml = 2, mu = 1, rows = 2 * ml + mu + 1;
    // NAN marks what is never set, so that using such an element would spoil the solution.
    Vector dense(n * n), banded(rows * n, NAN), b(n);
    for (int j = 0; j < n; j++) {
        b[j] = 1 + j % 5;
        // Row i of column j goes to band row i - j + 3, so the main diagonal is in row 3, counted
        // from 0, and the lowest diagonal in row 5.
        for (int i = std::max(0, j - mu); i <= std::min(n - 1, j + ml); i++)
            dense[i + j * n] = banded[i - j + ml + mu + j * rows] =
                std::sin(1 + 7 * i + 3 * j) + (i == j + 2);
    }
    const Vector matrix = dense;

    int info, pivots[n], bandPivots[n];
    dgefa(dense.data(), n, n, pivots, info);
    ASSERT_EQ(info, 0);
    dgbfa(banded.data(), rows, n, ml, mu, bandPivots, info);
    ASSERT_EQ(info, 0);
    // Job 0 solves with the matrix, job 1 with its transpose, and product() follows the same flag.
    for (int job : {0, 1}) {
        Vector x = b, bandX = b;
        dgesl(dense.data(), n, n, pivots, x.data(), job);
        dgbsl(banded.data(), rows, n, ml, mu, bandPivots, bandX.data(), job);
        const Vector ax = product(matrix, x, job), bandAx = product(matrix, bandX, job);
        for (int i = 0; i < n; i++) {
            EXPECT_NEAR(ax[i], b[i], 1e-12);
            EXPECT_NEAR(bandAx[i], b[i], 1e-12);
        }
    }
}

// Here info is the number, from 1, of the last zero pivot. The matrix of four ones has a good
// first pivot, but elimination leaves 1 - 1 = 0 for the second, so info is 2.
TEST(Linpack, PivotsAndSingularMatrices) {
    const struct {
        Vector a;
        int info;
        std::vector<int> pivots;
    } cases[] = {
        {{0}, 1, {1}},
        {{2}, 0, {1}},
        {{0, 0, 1, 2}, 1, {1, 2}},
        {{1, 1, 1, 1}, 2, {1, 2}},
        {{0, 0, 0, 0}, 2, {1, 2}},
        {{1, -3, 3, 0, 1, 0, 0, 0, 1}, 0, {2, 3, 3}},    // the first of two equal candidates
    };
    for (const auto& [matrix, expected, expectedPivots] : cases) {
        const int n = expectedPivots.size();
        Vector a = matrix;
        std::vector<int> pivots(n);
        int info;
        dgefa(a.data(), n, n, pivots.data(), info);
        EXPECT_EQ(info, expected);
        EXPECT_EQ(pivots, expectedPivots);
    }
}

TEST(Linpack, ConditionEstimate) {
    const struct {
        Vector a;
        double rcond;
    } cases[] = {
        {{0, 0, 0, 0}, 0},
        {{1, 0, 0, 1}, 1},
        {{1, 0, 0, 1e-6}, 1e-6},
        {{4, 2, 1, 3}, 10. / 36},    // norms 6 and 6 / 10
    };
    for (const auto& [matrix, expected] : cases) {
        Vector a = matrix, z(2);
        int pivots[2];
        double rcond;
        dgeco(a.data(), 2, 2, pivots, rcond, z.data());
        // The routine only estimates, hence the wide relative tolerance; for an expected 0 it
        // shrinks to nothing and demands exactly 0.
        EXPECT_NEAR(rcond, expected, 0.3 * expected);
    }
}

// A singular system must leave the right-hand side {6, 7} as it was. The regular one gives {1, 2},
// since 4 * 1 + 2 = 6 and 1 + 3 * 2 = 7.
TEST(Linpack, CheckedSolveReportsASingularSystem) {
    CapturedMessages messages;
    const struct {
        Vector a;
        int error;
        Vector x;
    } cases[] = {
        {{4, 1, 1, 3}, 0, {1, 2}},
        {{1, 1, 1, 1}, 1, {6, 7}},
        {{NAN, 1, 1, 1}, 1, {6, 7}},
    };
    for (const auto& [matrix, expected, x] : cases) {
        Vector a = matrix, b = {6, 7}, z(2);
        int pivots[2], error;
        messages.text.clear();
        dgeslChecked(a.data(), 2, 2, b.data(), z.data(), pivots, error);
        EXPECT_EQ(error, expected);
        EXPECT_NEAR(b[0], x[0], 1e-12);
        EXPECT_NEAR(b[1], x[1], 1e-12);
        EXPECT_EQ(messages.contain("System of equations is singular."), error != 0);
    }
}
