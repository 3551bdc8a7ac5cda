/*
 * Checks how methods 8, 9 and 15 get their iteration matrix, by differences or from the model's
 * own JAC. The first test solves a linear chain with several ways to build the matrix and compares
 * step counts, evaluations and end state with a reference run. The second lets the model fail
 * while the matrix is built and records which changes of the state are tried.
 */
#include "integration.h"
#include <gtest/gtest.h>

// A chain of 30 states: y_i' = y_(i-1) - 2 y_i + y_(i+1), or that as residuals.
static constexpr int N = 30;
static const Problem chain = {
    "chain", 0, 3, std::vector<double>(N, 1), {}, [](double, const double* y, double* yp) {
        for (int i = 0; i < N; i++) yp[i] = (i > 0 ? y[i - 1] : 0) - 2 * y[i] + (i < N - 1 ? y[i + 1] : 0);
    }};

// Columns three apart touch no common row of a tridiagonal matrix, so one evaluation can serve a
// whole group. For k = 0 the columns are 0, 3, ..., 27; rows 2 to 4 belong to column 3, and row
// 29, which no column of this group touches, keeps -1.
static ColumnGroups everyThird() {
    ColumnGroups groups;
    for (int k = 0; k < 3; k++) {
        std::vector<int> columns, rowColumn(N, -1);
        for (int column = k; column < N; column += 3) {
            columns.push_back(column);
            for (int row = std::max(0, column - 1); row <= std::min(N - 1, column + 1); row++)
                rowColumn[row] = column;
        }
        groups.columns.push_back(columns);
        groups.rowColumn.push_back(rowColumn);
    }
    return groups;
}

static void setBanded(CoreCall& call) {
    call.INFO.banded = true;
    call.intControl.ML = call.intControl.MU = 1;
}

// Differences by single columns, by groups and by bands; the matrix from the model. All serve the same steps.
TEST(BdfMatrix, CostsAsManyEvaluationsAsItHasGroups) {
    const ColumnGroups groups = everyThird();
    Integration single(8, chain, 1e-6, 1e-6);
    ASSERT_TRUE(single.advance(3));
    const integIntControl& expected = single.call.intControl;
    ASSERT_GT(expected.jacobians, 3);
    const int iterations = expected.evaluations - N * expected.jacobians;

    // The residual is f(y) - y', so the matrix is df/dy minus CJ times the identity. PD is stored
    // by columns; in band form the diagonal lies in row 1 and the entry above it in row 0. Only
    // the three diagonals are written.
    const auto JAC = [](double, const double*, const double*, double CJ, double* PD, int NROWPD) {
        const bool banded = NROWPD != N;
        for (int column = 0; column < N; column++)
            for (int row = std::max(0, column - 1); row <= std::min(N - 1, column + 1); row++)
                PD[(banded ? row - column + 1 : row) + column * NROWPD] = row == column ? -2 - CJ : 1;
        return Evaluation::done;
    };
    const struct {
        int method, modelType, columns;
        void (*prepare)(CoreCall&);
        bool withGroups;
    } cases[] = {{8, 0, 3, [](CoreCall&) {}, true},
                 {8, 1, 3, [](CoreCall&) {}, true},
                 {8, 0, 3, setBanded, false},
                 {8, 1, 3, setBanded, false},
                 {8, 1, N, [](CoreCall&) {}, false},
                 {15, 0, N, [](CoreCall&) {}, false},
                 {9, 0, N, [](CoreCall&) {}, false},
                 {8, 0, 0, [](CoreCall& call) { call.INFO.useJAC = true; }, false},
                 {8, 0, 0,
                  [](CoreCall& call) {
                      setBanded(call);
                      call.INFO.useJAC = true;
                  },
                  false}};
    for (const auto& c : cases) {
        Integration run(c.method, chain, 1e-6, 1e-6);
        run.call.modelType = c.modelType;
        c.prepare(run.call);
        run.model.JAC = JAC;
        if (c.withGroups) run.model.columnGroups = &groups;
        ASSERT_TRUE(run.advance(3));
        const integIntControl& counts = run.call.intControl;
        EXPECT_EQ(counts.steps, expected.steps);
        EXPECT_EQ(counts.evaluations - c.columns * counts.jacobians, iterations);
        EXPECT_LT(run.error(single.call.Y, 0, 1e-9), 1);
    }
}

TEST(BdfMatrix, TriesOtherChangesWhereTheModelFails) {
    // In the last case the state is a thousandth of ATOL, and the second change is expected at a
    // thousandth of the first. From there on each is -1/5 of the one before.
    const struct {
        int method;
        double y, ATOL;
        std::vector<double> changes;    // in units of the first
    } cases[] = {{8, 1, 1e-6, {1, -1. / 5, 1. / 25, -1. / 125}},
                 {9, 1, 1e-6, {1, -1. / 5, 1. / 25, -1. / 125}},
                 {8, 1e-3, 1, {1, 1e-3, -1e-3 / 5, 1e-3 / 25}}};
    for (const auto& c : cases)
        for (size_t failures : {3, 4}) {
            const Problem still = {"still", 0,  1,
                                   {c.y},   {}, [](double, const double*, double* yp) { yp[0] = 0; }};
            Integration run(c.method, still, 0, c.ATOL);
            std::vector<double> changes;
            run.model.RES = [&](Purpose purpose, double, const double* y, const double* yp, double* delta) {
                delta[0] = -yp[0];
                // Evaluations for the steps go through, so that just the others fail. The slope is
                // zero and the state stays at c.y, which makes y[0] - c.y the change being tried.
                if (purpose == Purpose::step) return Evaluation::done;
                changes.push_back(y[0] - c.y);
                return changes.size() > failures ? Evaluation::done : Evaluation::failed;
            };
            // Three failures leave the fourth change to succeed. After four, method 8 counts one
            // corrector failure and goes on, while method 9 gives up.
            EXPECT_EQ(run.advance(1), failures == 3 || c.method == 8);
            EXPECT_EQ(run.call.intControl.correctorFailures, failures == 4);
            ASSERT_GE(changes.size(), 4u);
            for (int i = 0; i < 4; i++) EXPECT_NEAR(changes[i] / changes[0] / c.changes[i], 1, 1e-5);
        }
}
