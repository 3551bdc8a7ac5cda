/*
 * Runs method 10 on a point that a force holds on a circle, and on plain equations without
 * constraints. CircleRun puts derivatives, constraint and invariant into one FPROB callback; tests
 * then change its start values or wrap the callback so that it fails in a chosen way. A wrapper
 * first copies the old callback, because it still calls it after taking its place.
 */
#include "method_suites.h"

INSTANTIATE_TEST_SUITE_P(MEXX, AnyMethod, testing::Values(TestedMethod{10, false}));
INSTANTIATE_TEST_SUITE_P(MEXX, VariableSteps, testing::Values(TestedMethod{10, false}));

// Place and velocity of a point, and the multiplier of the force that pulls it to the centre.
static const Problem circle = {"circle",
                               0,
                               2,
                               {1, 0, 0, 1, 0.5},
                               {std::cos(2.), std::sin(2.), -std::sin(2.), std::cos(2.), 1},
                               [](double, const double* y, double* yp) {
                                   // Only four slopes are given: the multiplier y[4] has none and
                                   // must follow from the constraint. At radius 1 and speed 1 it
                                   // has to be 1, so the 0.5 at the start is only a guess to be
                                   // corrected.
                                   yp[0] = y[2];
                                   yp[1] = y[3];
                                   yp[2] = -y[4] * y[0];
                                   yp[3] = -y[4] * y[1];
                               }};

namespace {
// The force keeps the velocity along the circle; the radius is an invariant.
struct CircleRun : Integration {
    double impossibleFrom = 1e9;    // time from which on no force keeps the constraint

    // The callback holds this, so a CircleRun must stay where it was built: the callback of a copy
    // would still count in the first object.
    explicit CircleRun(bool withInvariant = true) : Integration(10, circle, 1e-8, 1e-8) {
        call.modelType = 2;
        call.NF1 = 4;
        call.NF4 = 1;
        call.NF5 = withInvariant;
        model.FPROB = [this](Purpose, double t, const double* y, double* f, double* g, double* h) {
            // Counts once per call, whichever of f, g and h are wanted; those not wanted are null.
            evaluations++;
            if (f) circle.derivatives(t, y, f);
            if (g) *g = t < impossibleFrom ? y[0] * y[2] + y[1] * y[3] : 1;
            if (h) *h = y[0] * y[0] + y[1] * y[1] - 1;
            return Evaluation::done;
        };
    }
};
}    // namespace

TEST(MEXX, FulfilsConstraintsWithColumnsOfAnyNumber) {
    for (int MAXORD : {0, 2, 4, 6, 24})
        for (bool withInvariant : {true, false}) {
            SCOPED_TRACE(MAXORD);
            CircleRun run(withInvariant);
            run.call.intControl.MAXORD = MAXORD;
            ASSERT_TRUE(run.advance(2));
            EXPECT_LT(run.error(circle.end, 0, 1e-6), 1);
            EXPECT_EQ(run.call.intControl.evaluations, run.evaluations);
            // A limit of 0 allows orders up to 24, while a limit of 2 still allows 4.
            EXPECT_LE(run.call.intControl.orderLast, MAXORD == 0 ? 24 : std::max(4, MAXORD));
        }
}

TEST(MEXX, StartsOnTheInvariant) {
    CircleRun run;
    run.call.Y[0] = 1.01;
    ASSERT_TRUE(run.advance(0.5));
    EXPECT_NEAR(std::hypot(run.call.Y[0], run.call.Y[1]), 1, 1e-9);
    EXPECT_NEAR(run.call.YP[2], -run.call.Y[4] * run.call.Y[0], 1e-6);
}

TEST(MEXX, FailsWhereAConstraintHasNoSolution) {
    CircleRun run;
    run.impossibleFrom = 1;
    EXPECT_FALSE(run.advance(2));
    // T stays at the last point reached, and Y must still be the solution there.
    EXPECT_LE(run.call.T, 1);
    EXPECT_NEAR(run.call.Y[0], std::cos(run.call.T), 1e-6);
}

// The place itself does not answer to the force.
TEST(MEXX, FailsIfTheMultipliersDoNotReachTheConstraint) {
    CircleRun run;
    const auto onVelocity = run.model.FPROB;
    run.model.FPROB = [&](Purpose purpose, double t, const double* y, double* f, double* g, double* h) {
        const Evaluation result = onVelocity(purpose, t, y, f, g, h);
        // The force changes only the velocities, and this constraint depends only on the place, so
        // its slope doesn't change with the multiplier and the matrix is 0. With the constraint on
        // the velocity it is -(x^2 + y^2) = -1.
        if (g) *g = y[0] * y[0] + y[1] * y[1] - 1;
        return result;
    };
    EXPECT_FALSE(run.advance(2));
    EXPECT_EQ(run.call.IDID, CallStatus::singularMatrix);
}

// The model has no answer to changed multipliers, until they are changed very little.
TEST(MEXX, TriesSmallerChangesOfAMultiplier) {
    for (const auto& [farthest, found] : {std::pair{1e-9, true}, {1e-12, false}}) {
        CircleRun run;
        run.call.Y[4] = 1;
        const auto answer = run.model.FPROB;
        run.model.FPROB = [&](Purpose purpose, double t, const double* y, double* f, double* g, double* h) {
            // Y[4] starts at 1, so a change of 1e-8 fails in both cases, but one of 1e-10 only in
            // the second.
            const bool changed = purpose == Purpose::jacobian && f && std::abs(y[4] - 1) > farthest;
            return changed && t == 0 ? Evaluation::failed : answer(purpose, t, y, f, g, h);
        };
        EXPECT_EQ(run.advance(0.5), found);
    }
}

TEST(MEXX, StartsFromRest) {
    // With slope 0 the first derivative is zero and gives no hint for the size of the first step.
    for (double slope : {0., 1e-4})
        for (double TOUT : {1., 1000.}) {
            Integration run(10, unitSlope, 1e-8, 1e-8);
            run.model.FPROB = [&](Purpose, double t, const double*, double* f, double*, double*) {
                *f = slope + t;
                return Evaluation::done;
            };
            ASSERT_TRUE(run.advance(TOUT));
            EXPECT_LT(run.error({slope * TOUT + TOUT * TOUT / 2}, 1e-7, 0), 1);
        }
}

TEST(MEXX, NeedsPositiveTolerances) {
    Integration run(10, growth, 0, 0);
    EXPECT_FALSE(run.advance(1));
    run.restart();
    run.call.ATOL[0] = 1e-12;
    EXPECT_EQ(run.callOnce(1), CallStatus::tolerancesTooSmall);
    EXPECT_GT(run.call.RTOL[0], 1e-12);
    ASSERT_TRUE(run.advance(1));
    EXPECT_LT(run.error(growth.end, 1e-10, 0), 1);
    run.restart();
    run.call.ATOL[0] = 0;
    EXPECT_EQ(run.callOnce(2), CallStatus::zeroWeight);
}
