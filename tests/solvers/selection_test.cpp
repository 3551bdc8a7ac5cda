/*
 * Tests how equations and variables are chosen when a system has too many, too few or changing
 * equations. The pivoting routines come first; they prefer the pivots of an earlier choice, so
 * that small changes of the matrix do not switch it. On top of them, one group picks independent
 * equations from a redundant set and another completes the active equations by free variables that
 * keep their current values. Choices persist in the arrays passed from call to call, and
 * simIUSER() holds state shared by all tests.
 */
#include "dsmodel/model_error.h"
#include "instance/sim_instance.h"
#include "solvers/lapack.h"
#include "solvers/selection/preferred_pivots.h"
#include "solvers/selection/redundant.h"
#include "solvers/selection/variable_selection.h"
#include <cmath>
#include <gtest/gtest.h>
#include <vector>

using Numbers = std::vector<double>;
using Words = std::vector<int>;

TEST(PreferredPivots, WithoutPreferencesLikeLapack) {
    for (const auto& [m, n] : {std::pair{4, 4}, {5, 3}, {3, 5}, {1, 1}}) {
        Numbers a(m * n);
        // The second column is zero, so the elimination meets a missing pivot and info has to
        // agree as well.
        for (int i = 0; i < m * n; i++) a[i] = i / m == 1 ? 0 : std::sin(1 + 7 * i);
        Numbers expected = a;
        Words pivots(std::min(m, n)), expectedPivots = pivots;
        int info, expectedInfo;
        dgetrfWeighted(m, n, a.data(), m, pivots.data(), nullptr, info);
        dgetrf_(&m, &n, expected.data(), &m, expectedPivots.data(), &expectedInfo);
        EXPECT_EQ(info, expectedInfo);
        EXPECT_EQ(pivots, expectedPivots);
        for (int i = 0; i < m * n; i++) EXPECT_NEAR(a[i], expected[i], 1e-14);
    }
}

// A flag of 0 marks a former pivot, here the second element. The other one wins only if 0.9 times
// its size is larger: 0.9 * 1.1 = 0.99 loses against 1, 0.9 * 1.12 = 1.008 wins.
TEST(PreferredPivots, FormerPivotsWinUntilOthersAreANinthLarger) {
    const struct {
        double former, other;
        int pivot;
    } cases[] = {{1, 1, 2}, {1, 1.1, 2}, {1, 1.12, 1}, {0, 0, 1}};
    for (const auto& [former, other, pivot] : cases) {
        Numbers column = {other, former};
        int flags[] = {1, 0}, pivots[1], columnPivots[1], info;
        dgetf2Weighted(2, 1, column.data(), 2, pivots, flags, info);
        EXPECT_EQ(pivots[0], pivot);
        EXPECT_EQ(flags[0], pivot == 1);    // they move with their rows

        Numbers row = {other, former};
        int columnFlags[] = {1, 0};
        DGEFF2(1, 2, 0, 1, 1, row.data(), 1, pivots, columnPivots, nullptr, columnFlags, info);
        EXPECT_EQ(columnPivots[0], pivot);
    }
}

TEST(PreferredPivots, LeadingRowsAndColumns) {
    const Numbers matrix = {1, 2, 1, 2, 1, 0, 9, 8, 7};    // by columns
    // The first r columns and the first s rows are served before others. With r = 2 the 9 in the
    // third column is passed over for a 2. With s = 2 and proportional leading rows, the 5 in the
    // third row is not taken and info = 2 names the step without a pivot. With neither, the 9 in
    // row 1, column 3 comes first, then row 3, column 2. Pivots count from 1 and describe
    // successive interchanges.
    const struct {
        int r, s, k;
        Numbers a;
        Words rows, columns;
        int info;
    } cases[] = {
        {0, 0, 3, matrix, {1, 3, 3}, {3, 2, 3}, 0},
        {2, 0, 3, matrix, {1, 2, 3}, {2, 2, 3}, 0},
        {0, 1, 2, {1e-9, 0, 0, 0, 1e-9, 0, 0, 0, 1}, {1, 3}, {1, 3}, 0},
        {0, 1, 2, {1e-12, 0, 0, 0, 1e-9, 0, 0, 0, 0}, {1, 2}, {1, 2}, 2},
        {0, 2, 2, {1, 2, 0, 1, 2, 0, 0, 0, 5}, {2, 2}, {1, 2}, 2},
        {0, 0, 1, Numbers(9, NAN), {1}, {1}, 1},
    };
    for (const auto& c : cases) {
        Numbers a = c.a;
        Words rows(c.k), columns(c.k);
        int info;
        DGEFF2(3, 3, c.r, c.s, c.k, a.data(), 3, rows.data(), columns.data(), nullptr, nullptr, info);
        EXPECT_EQ(info, c.info);
        EXPECT_EQ(rows, c.rows);
        EXPECT_EQ(columns, c.columns);
    }
}

TEST(PreferredPivots, MarksWhatIsNoPivot) {
    // Pivots are interchanges, so they have to be replayed: {3, 3} swaps 1 with 3, then 2 with 3,
    // which puts rows 3 and 1 in front and leaves row 2 marked. A 0 ends the list, and an empty
    // list marks nothing.
    const struct {
        Words pivots, marks;
    } cases[] = {
        {{3, 3}, {0, 1, 0}},
        {{0, 0}, {0, 0, 0}},
        {{2, 0}, {1, 0, 1}},
        {{1, 2}, {0, 0, 1}},
    };
    for (const auto& [pivots, expected] : cases) {
        Words marks(3, 7);
        pivotMarks(2, 3, pivots.data(), marks.data());
        EXPECT_EQ(marks, expected);
    }
}

// m equations in n variables, by columns.
struct Redundant {
    // The first s equations have priority. flags holds m entries for the equations, then n for the
    // variables: 1 means chosen now, 2 chosen by the analysis before, 8 that this differs, and 4
    // is set in each entry.
    int m, n, s;
    Numbers matrix;
    Words iwork = Words(4 * std::min(m, n) + m + n), flags = Words(m + n);
    Numbers X = Numbers(n * n, NAN), out = Numbers(n, NAN), factors = Numbers(m * n);

    void analyse(const Numbers& y) {
        redundantAnalysePlain(matrix.data(), factors.data(), m, m, n, s, std::min(m, n), iwork.data(),
                              flags.data(), X.data(), y.data(), out.data());
    }
    // Returns 1 if the stored choice no longer suits the matrix, without making a new one.
    int check() {
        return redundantCheckPlain(matrix.data(), factors.data(), m, m, n, s, std::min(m, n), iwork.data(),
                                   flags.data());
    }
};

TEST(RedundantSystem, KeepsItsChoice) {
    Redundant system{3, 2, 2, {4, 1, 4, 1, 3, 1}};
    system.analyse({5, 6});
    EXPECT_EQ(system.flags, (Words{5, 5, 4, 5, 5}));
    EXPECT_EQ(system.check(), 0);
    system.analyse({5, 6});
    EXPECT_EQ(system.flags, (Words{7, 7, 4, 7, 7}));

    system.matrix = {4.2, 1, 4.3, 1, 3, 1};
    EXPECT_EQ(system.check(), 0);

    // Without leading equations the third one may replace the first.
    system.s = 0;
    // 5 exceeds 4 by more than a ninth, so the third equation should take over. While perturbed is
    // set, the check does not ask for that, but a new analysis still switches.
    system.matrix = {4, 1, 5, 1, 3, 1};
    EXPECT_EQ(system.check(), 1);
    simIUSER() = {.perturbed = 1};
    EXPECT_EQ(system.check(), 0);
    system.analyse({5, 6});
    EXPECT_EQ(system.flags, (Words{4 + 2 + 8, 7, 4 + 1 + 8, 7, 7}));
    // The state is shared, so later tests need it cleared.
    simIUSER() = {};
}

TEST(RedundantSystem, CompletesTheEquationsByFreeVariables) {
    Redundant system{2, 3, 0, {1, 2, 4, 8, 0, 0}};    // x + 4 y = 9 twice
    // The second equation has the larger coefficients and is chosen, with y as its pivot. x and z
    // stay free, so out receives their current values 5 and 7, and the columns of X pick them out.
    system.analyse({5, 6, 7});
    EXPECT_EQ(system.flags, (Words{4, 5, 4, 5, 4}));
    EXPECT_EQ(system.out[0], 5);
    EXPECT_EQ(system.out[1], 7);
    EXPECT_EQ(Numbers(system.X.begin(), system.X.begin() + 6), (Numbers{1, 0, 0, 0, 0, 1}));

    Numbers A = {1, 2, 0, 4, 8, 0, 0, 0, 0}, b = {9, 18, 0}, copy(9);
    selectedRowsCopy(A.data(), copy.data(), 3, 2, 3, system.flags.data());
    // The system becomes 2 x + 8 y = 18, x = 5, z = 7, which is regular and gives y = 1.
    selectedSystem(A.data(), b.data(), system.out.data(), 3, 2, 3, system.flags.data());
    EXPECT_EQ(A, (Numbers{2, 1, 0, 8, 0, 0, 0, 0, 1}));
    EXPECT_EQ(copy, A);
    EXPECT_EQ(b, (Numbers{18, 5, 7}));

    const Numbers right = {9, 18}, M = {1, 0, 0, 0, 0, 1, 0, 0, 0}, v = {5, 6, 7}, w = {1, 2};
    Numbers out(3);
    selectedRhs(2, 3, out.data(), system.flags.data(), right.data(), M.data(), v.data(), w.data());
    // The first element is the right side of the chosen equation. The others are the columns of M
    // times v, less w: 5 - 1 and 7 - 2.
    EXPECT_EQ(out, (Numbers{18, 4, 5}));
}

// Returns the text of the ModelError that the call throws, or an empty string without one, so a
// search for the expected text fails in that case too.
static std::string errorOf(const auto& call) {
    try {
        call();
    } catch (const ModelError& error) {
        return error.text;
    }
    return "";
}

TEST(RedundantSystem, SingularSystemsEndTheEvaluation) {
    Redundant singular{2, 2, 2, {1, 2, 2, 4}};
    EXPECT_NE(errorOf([&] { singular.analyse({0, 0}); }).find("too singular, rank=1\n"), std::string::npos);
    EXPECT_EQ(singular.check(), 1);

    Numbers A(4), b(2);
    // One variable is left free, but no values for free variables are passed.
    const Words flags = {5, 4, 5, 4};
    const auto assemble = [&] { selectedSystem(A.data(), b.data(), nullptr, 2, 2, 2, flags.data()); };
    EXPECT_NE(errorOf(assemble).find("Unexpected loss of rank for linear system."), std::string::npos);
}

// Three variables. The first equation always counts.
struct Varying {
    Numbers J, q = {1, 2, 3}, W = Numbers(9), X = Numbers(9), w = Numbers(3), rvec = Numbers(4);
    Words iwork = Words(13);

    // Rows of zeros must be dropped first, since the second step expects the active equations at
    // the top. Both work in place on J and q, while iwork and rvec carry the choice to the next
    // call.
    void assemble(const Numbers& v) {
        dropZeroRowsTracked(1, J.data(), q.data(), 1, 3, 3, iwork.data(), rvec.data());
        selectionSystemTracked(J.data(), W.data(), q.data(), 1, 3, 3, iwork.data(), X.data(), v.data(),
                               w.data(), rvec.data());
    }
};

TEST(VariableSelection, CompletesTheActiveEquations) {
    // 2 x + y = 1, nothing, z = 3
    Varying system{{2, 0, 0, 1, 0, 0, 0, 0, 1}};
    system.assemble({5, 6, 7});
    // The third equation moves up into the empty second row, and y, which no pivot determines,
    // fills the last row with its current value 6.
    EXPECT_EQ(system.J, (Numbers{2, 0, 0, 1, 0, 1, 0, 1, 0}));
    EXPECT_EQ(system.q, (Numbers{1, 7, 6}));    // the new equation starts from the current z
    EXPECT_EQ(system.rvec, (Numbers{0, 1, 0, 7}));

    // It was active before: its right side counts.
    system.J = {2, 0, 0, 1, 0, 0, 0, 0, 1};
    system.q = {1, 2, 3};
    system.assemble({5, 6, 7});
    EXPECT_EQ(system.q, (Numbers{1, 3, 6}));

    // No equation but the first.
    system.J = {2, 0, 0, 1, 0, 0, 0, 0, 0};
    // q still holds the values from the last call; only its first element is used, the others are
    // replaced by the current y and z.
    system.assemble({5, 6, 7});
    EXPECT_EQ(system.J, (Numbers{2, 0, 0, 1, 1, 0, 0, 0, 1}));
    EXPECT_EQ(system.q, (Numbers{1, 6, 7}));
}

TEST(VariableSelection, ReportsAChoiceThatIsOutOfDate) {
    Iuser& IUSER = simIUSER() = {};
    Numbers J = {2, 0, 1.9, 0}, W(4), X(4), q = {1, 0}, s = {8};
    Words iwork(9);
    iwork[6] = 1;
    selectionUpdatePlain(J.data(), W.data(), 1, 1, 2, iwork.data(), X.data());
    EXPECT_EQ(X[1], 1);    // y is free

    // x is the pivot. A coefficient of 2.2 for y is within a ninth of 2, while 2.3 is not, and two
    // zeros leave no pivot at all. perturbed holds back the report.
    const struct {
        double x, y;
        int perturbed, changed;
    } cases[] = {{2, 2.2, 0, 0}, {2, 2.3, 1, 0}, {2, 2.3, 0, 1}, {0, 0, 0, 1}};
    for (const auto& [x, y, perturbed, changed] : cases) {
        IUSER.perturbed = perturbed;
        IUSER.stepEvent = 0;
        J = {x, 0, y, 0};
        selectionSystemKeep(J.data(), W.data(), q.data(), 2, 2, iwork.data(), X.data(), s.data());
        EXPECT_EQ(IUSER.stepEvent, changed);
        // The outdated choice is still used in each case: the second row stays y = 8 until the
        // choice is updated.
        EXPECT_EQ(J, (Numbers{x, 0, y, 1}));
        EXPECT_EQ(q, (Numbers{1, 8}));
    }
}

TEST(VariableSelection, SingularEquationsKeepTheChoice) {
    Numbers J = {2, 0, 1, 0}, W(4), X(4);
    const Numbers nominal = {1, 4};
    Words iwork(9);
    selectionUpdate(J.data(), W.data(), 1, 1, 2, iwork.data(), X.data(), nominal.data());
    // The row for the free variable is scaled by its nominal value, 1 / 4.
    EXPECT_EQ(X[1], 0.25);
    const Numbers chosen = X;
    const int pivot = iwork[0];
    // Without a usable pivot the update must leave X and the pivots as they were, so that the last
    // valid choice stays in force.
    J = {0, 0, 0, 0};
    selectionUpdate(J.data(), W.data(), 1, 1, 2, iwork.data(), X.data(), nominal.data());
    EXPECT_EQ(X, chosen);
    EXPECT_EQ(iwork[0], pivot);
}
