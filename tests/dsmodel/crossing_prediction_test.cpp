/*
 * Checks how the prediction of a crossing scales the next step. The fixture makes a first point in
 * event mode, then passes one point after the other with time and crossing value to the
 * prediction, which keeps its history in the instance, so the order of the points matters.
 */
#include "dsmodel/crossing_prediction.h"
#include <gtest/gtest.h>

namespace {

// Calls at one point after the other, each with the crossing function z of a single relation.
struct Points {
    ModelInstance instance;
    double Z[2] = {}, F[1] = {};
    Duser DUSER{.stepFactor = 1, .nextTimeEvent = 1e100};
    Iuser IUSER;
    ModelCallArguments call{.F = F, .Z = Z, .DUSER = &DUSER, .IUSER = &IUSER, .instance = instance};

    explicit Points(double z) {
        instance.relations.resize(1);
        instance.relations[0].evaluated = 1;
        instance.eventModeWord = 1;
        at(0, z);
        instance.eventModeWord = 0;
        call.demandLevel = Demand::derivatives;
    }
    double at(double t, double z) {
        instance.modelTime = t;
        Z[0] = Z[1] = z;
        F[0] = 10;
        modelCrossingPredict(call, 1);
        return DUSER.stepFactor;
    }
};

TEST(CrossingPrediction, ShortensOneStepAndMakesUpForItInTheNext) {
    Points run(1);
    // The last point stands still, so the way to zero is taken as straight.
    EXPECT_EQ(run.at(1, 1), 1);
    // From 1 to 0.2 in one unit of time, zero is 0.25 away; with 0.2 added the factor is 0.45.
    EXPECT_DOUBLE_EQ(run.at(2, 0.2), 0.2 / 0.8 + 0.2);
    EXPECT_DOUBLE_EQ(run.F[0], 4.5);
    EXPECT_DOUBLE_EQ(run.at(2, 0.2), 0.45) << "the same point again";
    // The next step makes up for the short one: 2 - 0.45 = 1.55.
    EXPECT_DOUBLE_EQ(run.at(3, -0.1), 1.55);
    EXPECT_EQ(run.at(4, -1), 1);
    EXPECT_EQ(run.F[0], 10);
}

TEST(CrossingPrediction, GoesALittleBeyondTheRootOfACurve) {
    const auto z = [](double t) { return (3.6 * 3.6 - t * t) / 4; };
    Points run(z(0));
    for (double t : {1, 2}) EXPECT_EQ(run.at(t, z(t)), 1);
    // The root at 3.6 is 0.6 away. A straight line through the last two points would put it at
    // 0.79.
    const double factor = run.at(3, z(3));
    EXPECT_GT(factor, 0.6);
    EXPECT_LT(factor, 0.7);
}

TEST(CrossingPrediction, MeetsATimeEvent) {
    Points run(1);
    run.at(1, 1);
    run.DUSER.nextTimeEvent = 2.3;
    EXPECT_DOUBLE_EQ(run.at(2, 1), 0.3);
    EXPECT_DOUBLE_EQ(run.at(3, 1), 1.7);
}

TEST(CrossingPrediction, LeavesOutRelationsThatRest) {
    Points run(1);
    run.at(1, 1);
    run.instance.relations[0].evaluated = 0;
    EXPECT_EQ(run.at(2, 0.2), 1);
}

}    // namespace
