/*
 * Solves small dense systems through one QARLIN call each and checks the solution, the failure
 * flag, the count of undetermined variables and the messages. LinearSystem owns the matrix and the
 * work arrays, so a second solve on the same object meets the mode and the factors that the first
 * one left. A test that wants a new factorisation sets mode back to 0. Singular systems are the
 * main subject: they get the solution nearest to a start vector, unless the remaining residual is
 * too large.
 */
#include "captured_messages.h"
#include "solvers/lapack.h"
#include "solvers/qarlin.h"
#include <cmath>
#include <gtest/gtest.h>
#include <numeric>
#include <vector>

using Vector = std::vector<double>;

namespace {

// A is stored by columns, and n follows from its size, so A has to be declared before n and the
// work arrays after it.
struct LinearSystem {
    Vector A;
    int n = std::lround(std::sqrt(A.size()));
    // NaN and -1 as first contents make a read of storage that was not yet written show up in the
    // results.
    Vector work = Vector(n * n + 6 * n, NAN);
    std::vector<int> iwork = std::vector<int>(2 * n + 1, -1);
    int mode = 0, failed = -1, eventFlag = 0, trace = 0;
    std::vector<const char*> names = {};

    // b is passed by value because QARLIN overwrites it with the solution, which is then returned.
    // Without a start vector a null pointer is passed, and the singular cases then get the
    // solution of least norm.
    Vector solve(Vector b, int options = 3, const Vector& start = {}, const double* resScale = nullptr,
                 const int* relax = nullptr) {
        QARLIN(7, options, A.data(), n, n, b.data(), start.empty() ? nullptr : start.data(), 2.5, eventFlag,
               &trace, work.data(), iwork.data(), mode, names.empty() ? nullptr : names.data(), failed, relax,
               resScale);
        return b;
    }
    // The last n elements of iwork are flags, 1 for a variable that the equations leave open, so
    // their sum is the number of such variables.
    int undetermined() const { return std::accumulate(iwork.begin() + n + 1, iwork.end(), 0); }
};

}    // namespace

static void expectNear(const Vector& x, const Vector& expected) {
    for (size_t i = 0; i < expected.size(); i++) EXPECT_NEAR(x[i], expected[i], 1e-10) << "element " << i;
}

static const Vector twiceTheSame = {1, 1, 1, 1};

TEST(Qarlin, RegularSystem) {
    for (int options = 0; options < 4; options++) {
        LinearSystem system{{4, 1, 0, 1, 3, 1, 0, 1, 2}};
        expectNear(system.solve({6, 10, 8}, options), {1, 2, 3});
        // The lowest bit of options selects how the system is factored, and the low two bits of
        // mode tell which kind of factors is held: 2 with the bit set, 1 without.
        EXPECT_EQ(system.mode & 3, options & 1 ? 2 : 1);
        EXPECT_EQ(system.undetermined(), 0);
        EXPECT_EQ(system.failed, 0);
    }
}

TEST(Qarlin, HeldFactorsServeANewRightSide) {
    for (int options : {2, 3}) {
        // Dividing each row of the diagonal matrix by its largest element gives the identity, so
        // scaling the rows is enough. In the second matrix each row already has 1 as its largest
        // element, and the column of 1e-9 needs the scaling.
        LinearSystem rows{{1e12, 0, 0, 0, 1, 0, 0, 0, 1e-12}}, columns{{1, 1, 1e-9, -1e-9}};
        expectNear(rows.solve({1e12, 1, 1e-12}, options), {1, 1, 1});
        EXPECT_NEAR(columns.solve({7, -1}, options)[1], 4e9, 1);
        EXPECT_EQ(rows.mode >> 8, 1);
        EXPECT_EQ(columns.mode >> 8, 2);

        // With the matrices gone, right answers can come only from the factors and scale factors
        // kept in the work arrays.
        rows.A.assign(9, NAN);
        columns.A.assign(4, NAN);
        expectNear(rows.solve({2e12, 3, 4e-12}, options), {2, 3, 4});
        const Vector x = columns.solve({2, 2}, options);
        EXPECT_NEAR(x[0], 2, 1e-10);
        EXPECT_NEAR(x[1], 0, 1e-5);    // 1e9 times less certain than x[0]
    }
}

TEST(Qarlin, SingularSystemGetsTheNearestSolution) {
    CapturedMessages messages;
    for (int options = 0; options < 4; options++) {
        LinearSystem system{twiceTheSame};
        expectNear(system.solve({2, 2}, options), {1, 1});
        EXPECT_EQ(system.undetermined(), 1);
        EXPECT_EQ(system.failed, 0);
        // All points with x + y = 2 solve the system. From (3, 0) the sum is 1 too large, and the
        // shortest way back takes 0.5 from both.
        expectNear(system.solve({2, 2}, options, {3, 0}), {2.5, -0.5});
        EXPECT_EQ(system.failed, 0);
    }
    LinearSystem ofRankTwo{{1, 2, 3, 4, 5, 6, 7, 8, 9}};
    // The right side is the first column, so (1, 0, 0) is a solution, and (1, -2, 1) can be added
    // in any multiple. The multiple -1/6 gives the least norm.
    expectNear(ofRankTwo.solve({1, 2, 3}, 1), {5. / 6, 1. / 3, -1. / 6});
    EXPECT_EQ(ofRankTwo.failed, 0);
    EXPECT_EQ(messages.text, "");
}

TEST(Qarlin, RefusesWhatIsNoSolution) {
    const struct {
        Vector A, b;
        bool fails;
    } cases[] = {
        {twiceTheSame, {2, 3}, true},   {twiceTheSame, {NAN, 2}, true}, {twiceTheSame, {INFINITY, 2}, true},
        {{NAN, 0, 0, 1}, {1, 1}, true}, {{4, 1, 1, 3}, {NAN, 2}, true}, {{0, 0, 0, 0}, {0, 1}, true},
        {{0, 0, 0, 0}, {0, 0}, false},
    };
    // The last entry lifts the limit on the residual, even where it is NaN.
    const int anyResidual[] = {0, 0, 1};
    for (const auto& [A, b, fails] : cases) {
        CapturedMessages messages;
        LinearSystem system{A};
        system.solve(b);
        EXPECT_EQ(system.failed, fails);
        EXPECT_EQ(messages.contain("NOT ACCEPTING SINCE TOO LARGE RESDIUAL"), fails) << messages.text;
        system.mode = 0;
        system.solve(b, 3, {}, nullptr, anyResidual);
        EXPECT_EQ(system.failed, 0);
    }
}

TEST(Qarlin, UsesMoreOfTheRankWhereTheSolutionNeedsIt) {
    LinearSystem system{{1, 0, 0, 1e-12}};
    expectNear(system.solve({1, 0}, 1), {1, 0});
    EXPECT_EQ(system.undetermined(), 1);
    // The matrix stays the same, but the held factors are dropped, so the rank is decided again
    // for the new right side.
    system.mode = 0;
    // Leaving out the pivot 1e-12 would leave a residual of 1e-3, so it has to be used: 1e-3 /
    // 1e-12 = 1e9.
    expectNear(system.solve({1, 1e-3}, 1), {1, 1e9});
    EXPECT_EQ(system.undetermined(), 0);
    EXPECT_EQ(system.failed, 0);
}

TEST(Qarlin, ResidualScaleAllowsForLessExactSystems) {
    CapturedMessages messages;
    const double scale = 1;
    LinearSystem system{twiceTheSame};
    system.solve({2, 2.0001}, 3, {1, 1});
    EXPECT_EQ(system.failed, 1);
    // The best compromise has x + y = 2.00005 and misses both equations by 0.00005, which is
    // accepted only with the scale.
    system.solve({2, 2.0001}, 3, {1, 1}, &scale);
    EXPECT_EQ(system.failed, 0);
}

TEST(Qarlin, ReportsNamesOfOpenVariables) {
    const std::string longName(150, 'v');
    const struct {
        int eventFlag, trace;
        bool reported;
    } cases[] = {{0, 0x1000, false}, {1, 0, false}, {1, 0x1000, true}};
    for (const auto& [eventFlag, trace, reported] : cases) {
        CapturedMessages messages;
        LinearSystem system{twiceTheSame};
        system.eventFlag = eventFlag;
        system.trace = trace;
        // Both variables have the same name and the value 1, so the expected text does not depend
        // on which of them is reported as open.
        system.names = {longName.c_str(), longName.c_str()};
        system.solve({2, 2});
        EXPECT_EQ(messages.text, !reported ? ""
                                           : "... System of equations is singular at Time = 2.5\n"
                                             "...    Linear system of equations number = 7\n"
                                             "... Variables which cannot be uniquely computed:\n" +
                                                 longName.substr(0, 140) +
                                                 "... = 1\n"
                                                 "... Simulation continues with minimum norm solution.\n");
    }
}

TEST(Qarlin, ClearsASystemThatFitsItsStorage) {
    CapturedMessages messages;
    Vector A(6, 1), b(3, 1);
    int error = -1;
    // The storage has 3 rows but the system only 2, so the third element of each column and of b
    // keeps its 1.
    QARLINclear(A.data(), 3, 2, b.data(), error);
    EXPECT_EQ(error, 0);
    EXPECT_EQ(A, (Vector{0, 0, 1, 0, 0, 1}));
    EXPECT_EQ(b, (Vector{0, 0, 1}));
    QARLINclear(A.data(), 3, 4, b.data(), error);
    EXPECT_EQ(error, 1);
    EXPECT_TRUE(messages.contain("MaxMat"));
}

TEST(Lapack, WrongArgumentsDoNotEndTheProcess) {
    const int n = -1, lda = 1;
    double a = 1;
    int pivot, info = 0;
    // LAPACK reports an illegal argument as minus its position. The reference error handler would
    // stop the program here instead of returning.
    dgetrf_(&n, &n, &a, &lda, &pivot, &info);
    EXPECT_EQ(info, -1);
}
