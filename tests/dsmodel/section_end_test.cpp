/*
 * Runs small scripted models through initializations, steps and events, and looks at what
 * modelPreUpdate leaves behind. The script computes the variables in the sections that are open
 * and then calls modelPreUpdate, which compares them with their remembered values. Depending on
 * the kind of change, the event is repeated or ends with a special status. The results are read
 * from modelInstance(), the instance that the model and the test share. The last test follows the
 * older and newer solutions with their times.
 */
#include "dsmodel/homotopy.h"
#include "dsmodel/scripted_model.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include <gtest/gtest.h>

namespace {

// What a change of a discrete variable does to the event in which it happens.
TEST(PreValues, AChangeActsByItsKind) {
    const struct {
        Change change;
        int passes, status;
    } cases[] = {{Change::signal, 1, 0},
                 {Change::state, 2, 0},
                 {Change::startFlag, 2, Status::nothingChanged},
                 {Change::crossing, 1, Status::onlyCrossings}};
    for (const auto& c : cases) {
        int passes = 0;
        ScriptedModel model(
            [&](ModelCallArguments& call) {
                passes++;
                // The variable equals the time, so it is 0 after the initialization and changes to
                // 1 in the event at time 1.
                if (openLevel(call, 3)) call.W[0] = call.time;
                modelPreUpdate(call, SectionEnd::simulation);
            },
            {.a = {c.change}});
        model.evaluate(Demand::initialization);
        EXPECT_EQ(modelInstance().preValues[0].value, 0);

        passes = 0;
        EXPECT_THROW(model.evaluateAnew(Demand::auxiliaries, 1), std::logic_error);    // not between events
        EXPECT_EQ(modelInstance().preValues[0].value, 0);
        EXPECT_EQ(model.evaluateAnew(Demand::event, 1), c.status) << int(c.change);
        // The refused evaluation above had already counted one pass before it threw.
        EXPECT_EQ(passes, 1 + c.passes) << int(c.change);
        EXPECT_EQ(modelInstance().preValues[0].value, 1);
        // The same time gives the same value again, so even the kinds that ask for another pass
        // find nothing to do.
        EXPECT_EQ(model.evaluateAnew(Demand::event, 1), Status::nothingChanged);
    }
}

TEST(PreValues, AnInitializationStartsWithTheStartValue) {
    std::vector<double> before;
    ScriptedModel model(
        [&](ModelCallArguments& call) {
            if (openInitialEquations(call)) call.Y[0] = 5;
            if (openInitialPass(call)) modelPreUpdate(call, SectionEnd::initialization);
            // One entry for each pass: the previous value as the simulation equations would see
            // it, before the last update of the pass overwrites it.
            before.push_back(call.instance.preValues[0].value);
            modelPreUpdate(call, SectionEnd::simulation);
        },
        {.y = {Change::state}});
    EXPECT_EQ(model.evaluate(Demand::initialization), 0);
    // The initial equations count as a change. The first pass with simulation equations starts from 2 again.
    EXPECT_EQ(before, (std::vector<double>{5, 2, 5}));

    // A run that goes on from known values knows this one too.
    before.clear();
    model.y = 7;
    // With known values the initial equations stay closed. The 5 is not assigned, and the 7 set
    // above lasts through both passes.
    model.IUSER.knownValues = 1;
    EXPECT_EQ(model.evaluate(Demand::initialization), 0);
    EXPECT_EQ(before, (std::vector<double>{7, 7}));
}

// The solutions from which a search starts, with their times.
struct Kept {
    double older, newer, olderTime, newerTime;
    bool operator==(const Kept&) const = default;
};
std::ostream& operator<<(std::ostream& out, const Kept& k) {
    return out << k.older << ' ' << k.newer << " at " << k.olderTime << ' ' << k.newerTime;
}

TEST(SolutionHistory, FollowsTheAcceptedPoints) {
    ScriptedModel model(
        [&](ModelCallArguments& call) {
            if (openInitialPass(call)) modelPreUpdate(call, SectionEnd::parameters);
            if (openLevel(call, 1)) call.W[0] = 10 + call.time;
            if (openLevel(call, 3)) call.W[1] = 20 + call.time;
            modelPreUpdate(call, SectionEnd::simulation);
        },
        {.y = {Change::signal}, .a = {.solvedAt = 1}, .b = {.solvedAt = 3}});
    const auto kept = [](int i) {
        const SolutionHistory& h = modelInstance().history;
        // The two variables are solved at different levels and so have separate times: the first
        // at level 1, the second at level 3.
        const SolutionTimes& times = i == 0 ? h.times : h.auxiliaryTimes;
        return Kept{h.solutions[i].older, h.solutions[i].newer, times.older, times.newer};
    };
    constexpr double none = SolutionTimes::none;
    // Stands for the integrator accepting a step. The evaluation before it computes the solution;
    // this call enters it into the history.
    const auto acceptStep = [&](double time) {
        ModelCallArguments call = model.arguments(0, time);
        modelPreUpdateEntry(model.model, call);
    };

    model.evaluate(Demand::initialization);
    EXPECT_EQ(kept(0), (Kept{0, 10, none, 0}));
    EXPECT_EQ(kept(1), (Kept{0, 20, none, 0}));

    // Derivatives do not open level 3, so the second variable keeps the 20 of time 0. When the
    // crossing functions at time 2 compute it again, its history goes from time 0 straight to 2.
    model.evaluateAnew(Demand::derivatives, 1);
    acceptStep(1);
    EXPECT_EQ(kept(0), (Kept{10, 11, 0, 1}));
    EXPECT_EQ(kept(1), (Kept{0, 20, none, 0}));    // not computed since

    model.evaluateAnew(Demand::crossings, 2);
    acceptStep(2);
    EXPECT_EQ(kept(0), (Kept{11, 12, 1, 2}));
    EXPECT_EQ(kept(1), (Kept{20, 22, 0, 2}));

    // An event in which nothing changes leaves no trace, another one does.
    EXPECT_EQ(model.evaluateAnew(Demand::event, 3), Status::nothingChanged);
    EXPECT_EQ(kept(0), (Kept{11, 12, 1, 2}));
    // A changed signal is enough to make the event count. Its solutions enter the history without
    // an accepted step.
    model.y = 7;
    EXPECT_EQ(model.evaluateAnew(Demand::event, 3), 0);
    EXPECT_EQ(kept(0), (Kept{12, 13, 2, 3}));
    EXPECT_EQ(kept(1), (Kept{22, 23, 2, 3}));
}

}    // namespace
