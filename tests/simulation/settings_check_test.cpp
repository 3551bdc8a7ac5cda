/*
 * Checks integCheckSettings() with tables of cases. Each case changes the settings of a fresh
 * RunOfModel through a lambda, calls the check, then looks at its result, the printed messages
 * and, where a setting may be repaired, the value left behind. A result of 1 means refused; 0
 * means accepted, also when something was corrected on the way. Expected messages are given as
 * indices into dserrsTexts or as literal text.
 */
#include "messages/numbered_messages.h"
#include "models/models.h"
#include "simulation/method_registry.h"
#include "simulation/run_of_model.h"
#include "simulation/settings_check.h"
#include <cmath>
#include <gtest/gtest.h>

namespace {

// NaN is tried beside negative values because ordered comparisons with it are false: a test such
// as x < 0 lets it pass, while !(x >= 0) catches it.
const double notANumber = std::nan(""), infinite = INFINITY;

// The beginning of a numbered message, up to its first value.
std::string textOf(int message) {
    // When a text has no '%', find() gives npos and substr() keeps the whole text.
    const std::string text = dserrsTexts[message];
    return text.substr(0, text.find('%'));
}

}    // namespace

// Each change must make the check return 1 and print the message listed with it. Algorithm is
// tried beyond both ends of its range: 0 and one more than the number of methods get the same
// message 10.
TEST(Settings, Refused) {
    using Change = void (*)(SimInstance&);
    const struct {
        int message;
        Change change;
    } cases[] = {
        {5, [](SimInstance& i) { i.experiment.StopTime = notANumber; }},
        {5, [](SimInstance& i) { i.experiment.StopTime = -1; }},
        {5, [](SimInstance& i) { i.experiment.StartTime = -infinite; }},
        {6, [](SimInstance& i) { i.experiment.Increment = -0.1; }},
        {6, [](SimInstance& i) { i.experiment.Increment = notANumber; }},
        {7, [](SimInstance& i) { i.experiment.nInterval = 0; }},
        {8, [](SimInstance& i) { i.experiment = {.StopTime = 1, .Increment = 1, .nInterval = -1}; }},
        {9, [](SimInstance& i) { i.experiment.Tolerance = 0; }},
        {9, [](SimInstance& i) { i.experiment.Tolerance = notANumber; }},
        {10, [](SimInstance& i) { i.experiment.Algorithm = 0; }},
        {10, [](SimInstance& i) { i.experiment.Algorithm = int(integMethods().size()) + 1; }},
        {11, [](SimInstance& i) { i.run.modelType = 1; }},
        {77, [](SimInstance& i) { i.run.modelType = 3; }},
        {78, [](SimInstance& i) { i.experiment.Algorithm = Method::IDASSL; }},
        {14, [](SimInstance& i) { i.method.grid = 6; }},
        {15, [](SimInstance& i) { i.method.nt = 0; }},
        {16, [](SimInstance& i) { i.method.dense = 0; }},
        {17, [](SimInstance& i) { i.method.evgrid = 2; }},
        {69, [](SimInstance& i) { i.method.evu = -1; }},
        {18, [](SimInstance& i) { i.method.evuord = -1; }},
        {19, [](SimInstance& i) { i.method.error = 3; }},
        {20, [](SimInstance& i) { i.method.jac = 3; }},
        {21, [](SimInstance& i) { i.method.xd0c = 2; }},
        {22, [](SimInstance& i) { i.method.f3 = 2; }},
        {23, [](SimInstance& i) { i.method.f4 = 2; }},
        {24, [](SimInstance& i) { i.method.f5 = 2; }},
        {25, [](SimInstance& i) { i.method.debug = -1; }},
        {26, [](SimInstance& i) { i.method.pdebug = 0; }},
        {27, [](SimInstance& i) { i.method.fmax = -1; }},
        {28, [](SimInstance& i) { i.method.ordmax = -1; }},
        {29, [](SimInstance& i) { i.method.hmax = -1; }},
        {30, [](SimInstance& i) { i.method.hmin = notANumber; }},
        {31, [](SimInstance& i) { i.method.h0 = infinite; }},
        {32, [](SimInstance& i) { i.method.teps = -1; }},
        {33, [](SimInstance& i) { i.method.eveps = 0; }},
        {34, [](SimInstance& i) { i.method.eviter = 0; }},
        {35, [](SimInstance& i) { i.method.delaym = -1; }},
        {75, [](SimInstance& i) { i.method.tscale = 0; }},
        {2, [](SimInstance& i) { i.run.modelType = 2, i.method.f5 = 1; }},
        {3,
         [](SimInstance& i) {
             // Out of range, f3 and f4 have messages 22 and 23. Here both are 1, and message 3 is
             // expected for the combination with modelType 2 and this Algorithm.
             i.run.modelType = 2, i.experiment.Algorithm = 8, i.method.f3 = i.method.f4 = 1;
         }},
        {4, [](SimInstance& i) { i.run.modelType = 2, i.experiment.Algorithm = 10, i.method.f3 = 1; }},
        {70, [](SimInstance& i) { i.experiment.Algorithm = Method::RKFIX3, i.method.grid = 3; }},
        {60, [](SimInstance& i) { i.output.lshare = 2; }},
        {60, [](SimInstance& i) { i.output.lres = 3; }},
    };
    for (const auto& c : cases) {
        // A new run for each case, so that no change reaches the next one.
        RunOfModel run(inputsModel);
        c.change(run.instance);
        EXPECT_EQ(integCheckSettings(), 1) << c.message;
        EXPECT_TRUE(run.says(textOf(c.message))) << c.message << ": " << run.messages;
    }
}

// The settings that integInit() leaves must pass the check unchanged. A result of 0 alone would
// not show that, since corrected settings give 0 as well.
TEST(Settings, ThoseOfAModelAreGood) {
    for (const ModelDescription* model :
         {&ballModel, &pendulumModel(), &homotopyModel, &inputsModel, &stiffModel}) {
        RunOfModel run(*model);
        ASSERT_EQ(integInit(), 0);
        // Copies, not references: they keep the state before the check for the comparison after
        // it.
        const ExperimentValues experiment = run.experiment;
        const MethodValues method = run.method;
        EXPECT_EQ(integCheckSettings(), 0);
        EXPECT_EQ(run.experiment, experiment);
        EXPECT_EQ(run.method, method);
    }
}

// These settings do not stop a run: the check returns 0, prints exactly the listed text, and the
// chosen setting then holds the value in the last column.
TEST(Settings, Corrected) {
    const struct {
        const char* what;
        void (*change)(SimInstance&);
        const char* messages;    // all of them
        double (*setting)(const SimInstance&);
        // Compared without a tolerance. In the second case an Increment of 0.3 with 2 intervals
        // becomes 3 intervals of 1.0 / 3, which fill a length of 1, where three steps of 0.3 reach
        // only 0.9.
        double corrected;
    } cases[] = {
        {"a grid finer than the Increment", [](SimInstance& i) { i.experiment.Increment = 0.3; },
         "... communication grid size dT changed to 1.00000e-01\n",
         [](const SimInstance& i) { return i.experiment.Increment; }, 0.1},
        {"an Increment finer than the grid",
         [](SimInstance& i) { i.experiment.Increment = 0.3, i.experiment.nInterval = 2; },
         "... number of communication intervals nCom changed to 3\n"
         "... communication grid size dT changed to 3.33333e-01\n",
         [](const SimInstance& i) { return i.experiment.Increment; }, 1.0 / 3},
        {"an Increment too fine to count", [](SimInstance& i) { i.experiment.Increment = 1e-12; },
         "... number of communication intervals nCom changed to 0\n",
         [](const SimInstance& i) { return double(i.experiment.nInterval); }, 0},
        {"a negative fixed step", [](SimInstance& i) { i.experiment.MaxFixedStep = -1; }, "",
         [](const SimInstance& i) { return i.experiment.MaxFixedStep; }, 0},
        {"HMIN above HMAX", [](SimInstance& i) { i.method.hmax = 0.1, i.method.hmin = 0.2; },
         "... minimum stepsize HMIN bigger than maximum stepsize HMAX.\n"
         "    Reduced to HMIN = 1.00000e-01 (= HMAX)\n",
         [](const SimInstance& i) { return i.method.hmin; }, 0.1},
        {"limits that the method ignores",
         [](SimInstance& i) {
             i.experiment.Algorithm = Method::DOPRI5;
             // The 0.5 expected for h0 shows that a limit which the method ignores is reported but
             // keeps its value.
             i.method.h0 = i.method.hmax = i.method.hmin = 0.5;
             i.method.ordmax = i.method.jac = 1;
         },
         "\n... Initial stepsize H0 ignored for used integration method DOPRI5\n"
         "... Maximum stepsize HMAX ignored for used integration method DOPRI5\n"
         "... Maximum integrator order ORDMAX ignored for used integration method DOPRI5\n"
         "... Minimum stepsize HMIN ignored for used integration method DOPRI5\n"
         "... Symbolic calculation of Jacobian not used by integration method DOPRI5\n",
         [](const SimInstance& i) { return i.method.h0; }, 0.5},
    };
    for (const auto& c : cases) {
        RunOfModel run(inputsModel);
        c.change(run.instance);
        EXPECT_EQ(integCheckSettings(), 0) << c.what;
        // The whole text is compared, so an additional message fails too, and the case with an
        // empty text must be silent.
        EXPECT_EQ(run.messages, c.messages) << c.what;
        EXPECT_EQ(c.setting(run.instance), c.corrected) << c.what;
    }
}

// Like the test above, but for messages known by number, of which only the beginnings are
// compared.
TEST(Settings, CorrectedWithAWarning) {
    const struct {
        std::vector<int> messages;
        void (*change)(SimInstance&);
        int (*setting)(const SimInstance&);
        int corrected;
    } cases[] = {
        {{73},
         [](SimInstance& i) { i.method.fexcep = 2; },
         [](const SimInstance& i) { return i.method.fexcep; },
         1},
        {{74},
         [](SimInstance& i) { i.method.shared = 5; },
         [](const SimInstance& i) { return i.method.shared; },
         1},
        {{1}, [](SimInstance& i) { i.method.jac = 1; }, [](const SimInstance& i) { return i.method.jac; }, 0},
        {{37, 36},
         [](SimInstance& i) {
             // The time 1 occurs twice, for which 37 and then 36 are expected, and grid becomes 3.
             // The rising times 0, 1, 2 in the last case are kept with grid 2.
             i.method.grid = 2, i.run.tgrid = {0, 1, 1, 2};
         },
         [](const SimInstance& i) { return i.method.grid; },
         3},
        {{36},
         [](SimInstance& i) { i.method.grid = 2; },
         [](const SimInstance& i) { return i.method.grid; },
         3},
        {{71},
         [](SimInstance& i) { i.method.grid = 2, i.experiment.Algorithm = Method::RKFIX4; },
         [](const SimInstance& i) { return i.method.grid; },
         1},
        {{},
         [](SimInstance& i) {
             i.method.grid = 2, i.run.tgrid = {0, 1, 2};
         },
         [](const SimInstance& i) { return i.method.grid; },
         2},
    };
    for (const auto& c : cases) {
        RunOfModel run(pendulumModel());
        c.change(run.instance);
        EXPECT_EQ(integCheckSettings(), 0);
        size_t position = 0;
        for (const int message : c.messages) {
            // Each search starts where the last message was found, which checks the order. After a
            // miss position is npos, so the searches that follow miss too.
            position = run.messages.find(textOf(message), position);
            EXPECT_NE(position, std::string::npos) << message << ": " << run.messages;
        }
        // With an empty list the loop checks nothing, so silence is checked here.
        EXPECT_EQ(run.messages.empty(), c.messages.empty());
        EXPECT_EQ(c.setting(run.instance), c.corrected);
    }
}
