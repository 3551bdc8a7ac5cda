/*
 * Runs the fixed point iteration between a continuous unknown y and a discrete flag, with both
 * sides scripted by the test. In each pass the solving function takes the next value from
 * solutions, and then a decide function sets the flag or evaluates relations and says whether
 * something changed. The fixture collects the outcome, which is whether it was solved, the number
 * of passes, the status, y and the messages, so that most tests compare one value. The mode of the
 * event, the trace and the homotopy flags are set in the instance and in IUSER before a run.
 */
#include "dsmodel/mixed_system.h"
#include "dsmodel/relations.h"
#include "instance/sim_instance.h"
#include "variables/declarations.h"
#include <functional>
#include <gtest/gtest.h>

namespace {

// y follows from a flag, and the flag from two relations of y. The test says how.
class MixedSystems : public testing::Test {
protected:
    MixedSystems() {
        m.relations.resize(3);
        // Only the auxiliary variables get memory. The array of pointers may be local, but the
        // values it points to belong to the fixture.
        std::array<double*, 7> vectors{};
        vectors[int(Kind::auxiliary)] = values.data();
        declarations.bind(vectors);
        simInstance().log.messageCallback = [this](int, const std::string& text) {
            log += text + "\n";
            return 0;
        };
        IUSER.trace = Trace::events;
    }
    // The callback holds a pointer to this fixture and must not outlive it.
    ~MixedSystems() { simInstance().log.messageCallback = {}; }

    struct Variables : Component {
        using Component::Component;
        Real y{"y", "Solution"};
        Boolean flag{"flag", "=true in the second state"};
    };
    Declarations declarations;
    Variables v{"v"};
    // Must come after the variables, whose start values it takes from the declarations.
    std::vector<double> values = declarations.startValues(Kind::auxiliary);
    Real* const variables[1] = {&v.y};

    ModelInstance m;
    double Z[6] = {};
    Duser DUSER;
    Iuser IUSER;
    ModelCallArguments call{.time = 2.5, .Z = Z, .DUSER = &DUSER, .IUSER = &IUSER, .instance = m};
    std::string log;

    std::vector<double> solutions = {1};    // of the passes, the last one for all that follow
    std::function<bool()> fails = [] { return false; };
    int passes = 0;

    struct Outcome {
        bool solved;
        int passes, status;
        double y;
        std::string log;
        bool operator==(const Outcome&) const = default;
        // Called by GoogleTest, which finds it by the type of its argument, to show an outcome
        // when a comparison fails.
        friend void PrintTo(const Outcome& o, std::ostream* out) {
            *out << o.solved << ' ' << o.passes << " passes, status " << o.status << ", " << o.y << '\n'
                 << o.log;
        }
    };
    Outcome run(MixedSystem::Section section, const std::function<bool()>& decide) {
        log.clear();
        // A run starts from a clean count and status, while the flag, the relations and the rest
        // of the instance carry over from the run before.
        passes = call.statusWord = 0;
        m.modelTime = call.time;
        MixedSystem system{section, {2, 2}};
        const bool solved = system.run(
            call, variables,
            [&] {
                // When the passes outnumber the solutions, the index stops at the last one: with
                // {0, 1} the third pass gives 1 again.
                v.y = solutions[std::min(size_t(passes++), solutions.size() - 1)];
                return !fails();
            },
            decide);
        return {solved, passes, call.statusWord, v.y, log};
    }
    // The flag takes a new value; true when it changed.
    bool set(bool value) {
        const bool changed = v.flag != value;
        v.flag = value;
        return changed;
    }
};
using enum MixedSystem::Section;

TEST_F(MixedSystems, RepeatUntilNoFlagChanges) {
    for (const auto section : {initialization, simulation}) {
        v.flag = false;
        // The first pass already confirms the flag. In the next line the flag changes in the first
        // pass, and a second one is needed to see that it now stays.
        EXPECT_EQ(run(section, [&] { return set(false); }), (Outcome{true, 1, 0, 1, ""}));
        EXPECT_EQ(run(section, [&] { return set(true); }), (Outcome{true, 2, 0, 1, ""}));
    }
}

TEST_F(MixedSystems, GiveUpAfterThirteenPasses) {
    const std::string text = "Fix point iteration did not converge at time : 2.5\n";
    // The flag changes in every pass, so the iteration can end only by its limit.
    const auto toggle = [&] { return set(!v.flag); };
    const struct {
        MixedSystem::Section section;
        int trace, iterates;
        Outcome outcome;
    } cases[] = {{initialization, Trace::events, 0, {false, 13, 1, 1, text}},
                 {initialization, 0, 0, {false, 13, 1, 1, text}},
                 {initialization, Trace::quiet, 0, {false, 13, 1, 1, ""}},
                 {simulation, Trace::events, 0, {false, 13, 1, 1, text}},
                 {simulation, 0, 0, {false, 13, 1, 1, ""}},
                 {simulation, 0, 1, {true, 13, 0, 1, ""}}};    // the event goes on anyway
    for (const auto& c : cases) {
        IUSER.trace = c.trace;
        m.iterateAgainWord = c.iterates;
        EXPECT_EQ(run(c.section, toggle), c.outcome) << int(c.section) << ' ' << c.trace;
    }

    // Between events a pass that fails is repeated, too.
    fails = [] { return true; };
    IUSER.trace = m.iterateAgainWord = 0;
    std::string repeats;
    for (int i = 0; i < 13; i++) repeats += "Fixed point iterating to handle problem.\n";
    // The flag never changes here, so the repeats come from the failures alone. With trace 0, the
    // message about missing convergence stays away in a simulation.
    EXPECT_EQ(run(simulation, [] { return false; }), (Outcome{false, 13, 1, 1, repeats}));
}

TEST_F(MixedSystems, ShortenTheStepToTheFirstChangeOfSign) {
    m.eventModeWord = 1;
    // As y runs from 0 to 1, its value is also the fraction of the step. The step ends 0.001
    // behind the first change, at 0.501 for 0.5. If another change lies nearer, it ends halfway
    // between them: 0.30025 for 0.3 and 0.3005. Changes only 1e-13 apart count as one, and 0.9995
    // + 0.001 would pass the end, so that step stays whole.
    const struct {
        double first, second;    // where the relations change, with y from 0 to 1
        double end;
        std::string message;
    } cases[] = {{0.5, 2, 0.501, "Shorter attempt for mixed equation system 0.501\n"},
                 {0.3, 0.3005, 0.30025, "Shorter attempt for mixed equation system 0.30025\n"},
                 {0.3, 0.3 + 1e-13, 0.301, "Shorter attempt for mixed equation system 0.301\n"},
                 {0.9995, 2, 1, ""}};
    for (const auto& c : cases) {
        solutions = {0, 1, 1};
        std::vector<double> decidedAt;
        const auto decide = [&] {
            decidedAt.push_back(v.y);
            relation(call, 2, v.y, Is::greater, c.first, "", "");
            relation(call, 3, v.y, Is::greater, c.second, "", "");
            // Reports a change after the first pass only. What follows the second pass therefore
            // comes from the relations and not from this answer.
            return decidedAt.size() == 1;
        };
        const Outcome outcome = run(simulation, decide);
        EXPECT_TRUE(outcome.solved);
        EXPECT_EQ(outcome.y, 1);
        EXPECT_EQ(outcome.log.find("Shorter") != std::string::npos, c.end < 1);
        EXPECT_NE(outcome.log.find(c.message), std::string::npos) << outcome.log;
        // The whole step was taken, so there is no shortened point to look at.
        if (c.end == 1) continue;
        ASSERT_GE(decidedAt.size(), 4u);
        // The decisions were made at 0, at 1, at the shortened end and then at 1 again.
        EXPECT_NEAR(decidedAt[2], c.end, 1e-12);
        EXPECT_EQ(decidedAt[3], 1);    // another pass
    }
}

TEST_F(MixedSystems, TakeEachStepWholeBetweenEvents) {
    solutions = {0, 1};
    int decisions = 0;
    // The relation changes its sign at 0.5 here as well, but outside an event nothing is shortened
    // and two decisions are enough.
    const Outcome outcome = run(simulation, [&] {
        relation(call, 2, v.y, Is::greater, 0.5, "", "");
        return ++decisions == 1;
    });
    EXPECT_EQ(outcome, (Outcome{true, 2, 0, 1, ""}));
}

TEST_F(MixedSystems, HandleFailedSolutions) {
    const std::string repeats = "Fixed point iterating to handle problem.\n",
                      homotopy = "Solving using global homotopy-method.\n";
    const struct {
        MixedSystem::Section section;
        bool changes, event, hasHomotopy, homotopyRuns;
        Outcome outcome;
    } cases[] = {{initialization, false, true, true, false, {false, 1, 1, 1, ""}},
                 {initialization, true, true, true, false, {false, 1, 0, 1, homotopy}},
                 {initialization, true, true, false, false, {true, 2, 0, 1, repeats}},
                 {initialization, true, true, true, true, {true, 2, 0, 1, repeats}},
                 {simulation, false, false, true, false, {true, 2, 0, 1, repeats}},
                 {simulation, true, true, true, false, {true, 2, 0, 1, repeats}},
                 {simulation, false, true, true, false, {true, 1, 0, 1, ""}}};
    for (const auto& c : cases) {
        // Assigning new contents keeps the object itself, to which the call still refers.
        m = ModelInstance{};
        m.relations.resize(3);
        m.eventModeWord = c.event;
        m.homotopyUsed = c.hasHomotopy;
        m.homotopyActive = c.homotopyRuns;
        // The pass is counted before this is asked, so exactly the first one fails.
        fails = [&] { return passes == 1; };
        v.flag = false;
        EXPECT_EQ(run(c.section, [&] { return set(c.changes); }), c.outcome) << &c - cases;
        EXPECT_EQ(m.errorCode, c.outcome.log == homotopy ? Status::startHomotopy : 0);
        EXPECT_EQ(m.homotopyActive, c.homotopyRuns || c.outcome.log == homotopy);

        // At an event without changes the whole model is evaluated again.
        const bool leaves = c.section == simulation && c.event && !c.changes;
        EXPECT_EQ(m.iterateAgainWord && m.discreteChanged && m.keepNewInit, leaves) << &c - cases;

        // The failure does not reach the next call.
        m.errorCode = 0;
        fails = [] { return false; };
        v.flag = false;
        EXPECT_EQ(run(c.section, [&] { return set(true); }), (Outcome{true, 2, 0, 1, ""}));
    }
}

}    // namespace
