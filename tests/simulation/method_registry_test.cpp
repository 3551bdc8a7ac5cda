/*
 * Checks how integration methods are found by name, chosen for a model and told their limits. The
 * registry functions work on the shared instance: integMethodDefault takes the model type and
 * sampling data from it and writes the choice into the experiment. A RunOfModel therefore has to
 * exist first, and what a test wants to differ is set after it is built.
 */
#include "models/models.h"
#include "simulation/method_registry.h"
#include "simulation/run_of_model.h"
#include <gtest/gtest.h>

TEST(Methods, HaveNamesThatMayBeShort) {
    for (int method = 1; integHasMethod(method); method++)
        EXPECT_EQ(integMethodByName(integMethodProperties(method).name), method);
    // The beginning of a name is enough if it decides: RKFIX could be RKFIX2 or RKFIX3 and gives
    // 0, as does X, with which no name begins. Blanks at the end do no harm.
    const struct {
        const char* name;
        int method;
    } cases[] = {{"DE", Method::DEABM},
                 {"M", Method::MEXX},
                 {"LSODE", 0},
                 {"LSODAR  ", Method::LSODAR},
                 {"RKFIX", 0},
                 {"X", 0},
                 {"", 0}};
    for (const auto& c : cases) EXPECT_EQ(integMethodByName(c.name), c.method) << c.name;
}

TEST(Methods, EachModelHasItsDefault) {
    const struct {
        const ModelDescription& model;
        int modelType, Algorithm;
    } cases[] = {{ballModel, 0, Method::LSODAR},
                 {pendulumModel(), 0, Method::DEABM},
                 {pendulumModel(), 1, Method::DASSL},
                 {pendulumModel(), 2, Method::ODASSL},
                 {pendulumModel(), 3, Method::IDASSL}};
    for (const auto& c : cases) {
        RunOfModel run(c.model);
        run.run.modelType = c.modelType;
        integMethodDefault();
        EXPECT_EQ(run.experiment.Algorithm, c.Algorithm);
    }

    // A model that samples, or solves its steps itself
    RunOfModel run(ballModel);
    simIUSER().fixedStep = 2;
    simDUSER().smallestSample = 0.02;
    integMethodDefault();
    EXPECT_EQ(run.experiment.Algorithm, Method::EULER);
    EXPECT_EQ(run.experiment.MaxFixedStep, 0.02);
}

TEST(Methods, TellTheIntegratorItsLimits) {
    // An order out of range is moved to the nearest limit: 1 becomes 2 for MEXX, 9 becomes 3 for
    // RKFIX3. RKFIX3 also cannot choose its output points, so grid 3 turns into 1, and its step is
    // the output interval 1 / 10 instead of hmax.
    const struct {
        int Algorithm, ordmax;
        int MAXORD, MAXORDS;
        double HMAX;
        bool stiff;
    } cases[] = {
        {Method::DEABM, 3, 3, 0, 0.5, false},  {Method::LSODE2, 0, 0, 0, 0.5, true},
        {Method::LSODAR, 4, 4, 4, 0.5, false}, {Method::MEXX, 1, 2, 0, 0.5, false},
        {Method::RKFIX3, 9, 3, 0, 0.1, false},
    };
    for (const auto& c : cases) {
        RunOfModel run(pendulumModel());
        run.experiment.Algorithm = c.Algorithm;
        run.method.grid = 3;
        run.method.ordmax = c.ordmax;
        run.method.hmax = 0.5;
        run.method.h0 = 0.25;
        run.method.hmin = 0.125;
        ASSERT_TRUE(run.prepare());
        const CoreCall& core = run.run.core;
        EXPECT_EQ(core.intControl.MAXORD, c.MAXORD);
        EXPECT_EQ(core.intControl.MAXORDS, c.MAXORDS);
        EXPECT_EQ(core.realControl.HMAX, c.HMAX);
        EXPECT_EQ(core.realControl.H0, 0.25);
        EXPECT_EQ(core.realControl.HMIN, 0.125);
        EXPECT_EQ(core.INFO.stiff, c.stiff);
        EXPECT_EQ(core.INFO.everyStep, c.Algorithm != Method::RKFIX3);
        EXPECT_TRUE(core.INFO.keepTSTOP);
        EXPECT_EQ(run.method.grid, c.Algorithm == Method::RKFIX3 ? 1 : 3);
    }
}

TEST(Methods, ReportHowTheyFare) {
    for (const int method : {Method::LSODAR, Method::DOPRI8, Method::DASSL, Method::MEXX, Method::RKFIX2}) {
        RunOfModel run(pendulumModel());
        run.experiment.Algorithm = method;
        run.instance.output.lperf = 1;
        int evaluations = 0;
        ASSERT_TRUE(run.prepare());
        RunStatus status;
        while ((status = aadsbs()) == RunStatus::outputPoint) evaluations += run.run.performance.evaluations;
        ASSERT_EQ(status, RunStatus::ended);
        const PerformanceIndicators& p = run.run.performance;
        EXPECT_GE(p.time, 1);
        EXPECT_GT(p.step, 0);
        EXPECT_GT(p.order, 0);
        // The indicator holds the evaluations since the previous output point, so its sum over the
        // points must give the counter of the whole run.
        EXPECT_EQ(evaluations, run.run.counters.nFEvals);
    }
}
