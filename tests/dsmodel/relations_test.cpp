/*
 * Drives relations and when-clauses directly on a ModelInstance, with no model behind it. A
 * relation remembers its truth and an offset in the instance, and writes to Z the distance by
 * which the integrator finds the switching point. The truth changes at events; between them the
 * remembered one is returned. A change sets iterateAgainWord, which asks for another pass. The
 * tests set by hand the words that tell events, iterations and demands apart, and they clear
 * iterateAgainWord themselves before looking at it.
 */
#include "dsmodel/relation_indicators.h"
#include "dsmodel/relations.h"
#include "dsmodel/scripted_model.h"
#include "dsmodel/sections.h"
#include "variables/declarations.h"
#include <gtest/gtest.h>

namespace {

// A call with two relations and one when-clause.
struct Event {
    // The call refers to the members beside it, so an Event must not be copied: the copy's call
    // would still work on the Z and the words of the first one.
    ModelInstance m;
    // Two places for each of the two relations: relation 1 uses Z[0], relation 2 uses Z[2].
    double Z[4] = {};
    Duser DUSER;
    Iuser IUSER;
    ModelCallArguments call{.Z = Z, .DUSER = &DUSER, .IUSER = &IUSER, .instance = m};
    Event() {
        m.relations.resize(2);
        m.whenClauses.resize(1);
        m.eventModeWord = m.eventIteration = 1;
    }
};

TEST(Relations, KeepTheirTruthNearTheSwitchingPoint) {
    Event event;
    // The rows build on one another through the remembered state. At 5e-11 the relation becomes
    // true and its offset moves to -1e-10, so -5e-11 is still above the switching point and stays
    // true. At -1.5e-10 it is below, becomes false, and the offset changes sign.
    const struct {
        double value;
        bool truth;
        double offset;
    } steps[] = {{-1, false, 1e-16},
                 {-5e-11, false, 1e-16},
                 {5e-11, true, -1e-10},
                 {-5e-11, true, -1e-10},
                 {-1.5e-10, false, 1e-10}};
    for (const auto& s : steps) {
        event.m.iterateAgainWord = 0;
        const bool before = event.m.relations[0].state;
        EXPECT_EQ(relation(event.call, 1, s.value, Is::greater, 0, "", ""), s.truth) << s.value;
        EXPECT_DOUBLE_EQ(event.m.relations[0].offset, s.offset) << s.value;
        // The offset is part of the crossing function. In the third row Z[0] is 5e-11 + 1e-10 =
        // 1.5e-10, clearly positive right after the switch.
        EXPECT_DOUBLE_EQ(event.Z[0], s.value - s.offset) << s.value;
        EXPECT_EQ(event.m.iterateAgainWord, s.truth != before) << s.value;
    }
}

TEST(Relations, BeyondTheModelsDescriptionAreRefusedByName) {
    Event event;
    const auto refusal = [](const auto& use) -> std::string {
        try {
            use();
        } catch (const std::logic_error& error) {
            return error.what();
        }
        return "";
    };
    EXPECT_EQ(refusal([&] { relation(event.call, 3, 1, Is::less, 2, "", ""); }),
              "Relation 3 is beyond the 2 of the model's description");
    EXPECT_EQ(refusal([&] { whenFires(event.call, 1, true); }),
              "When-clause 1 is beyond the 1 of the model's description");
    // Relations count from 1 and when-clauses from 0. Relation 2 is therefore the last valid one,
    // while when-clause 1 is already too far.
    EXPECT_EQ(refusal([&] { relation(event.call, 2, 1, Is::less, 2, "", ""); }), "");
}

TEST(Relations, Operators) {
    const struct {
        Is is;
        bool below, equal, above;
    } cases[] = {{Is::greater, false, false, true},
                 {Is::less, true, false, false},
                 {Is::greaterOrEqual, false, true, true},
                 {Is::lessOrEqual, true, true, false}};
    const Declarations declarations;
    const OwnRelation first = 1;
    for (const auto& c : cases) {
        const std::pair<double, bool> sides[] = {{1, c.below}, {2, c.equal}, {3, c.above}};
        for (const auto& [left, truth] : sides) {
            // A new event for each side, because a truth remembered from the side before would
            // shift the switching point.
            Event event;
            EXPECT_EQ(relation(event.call, 1, left, c.is, 2, "", ""), truth) << int(c.is) << ' ' << left;
            EXPECT_EQ(relation(first, left, c.is, 2), truth);    // without a call
        }
    }
}

TEST(Relations, ChangeAtEventsOnly) {
    Event event;
    EXPECT_TRUE(relation(event.call, 2, 5, Is::greater, 0, "", ""));
    event.m.eventModeWord = 0;
    EXPECT_TRUE(relation(event.call, 2, -5, Is::greater, 0, "", ""));
    EXPECT_LT(event.Z[2], 0);    // the integrator sees that an event is due
    event.m.eventModeWord = 1;
    EXPECT_FALSE(relation(event.call, 2, -5, Is::greater, 0, "", ""));
}

// A relation that turns its own condition round would hold up the event for ever.
TEST(Relations, WidenTheDistanceWhenTheyKeepSwitching) {
    Event event;
    std::vector<double> distances;
    // The loop counts in the instance's own eventIteration, since the relation reads from there
    // how long the event has lasted.
    for (event.m.eventIteration = 1; event.m.eventIteration <= 14; event.m.eventIteration++) {
        // The value contradicts the present truth, so the relation switches as long as its
        // distance is below 3e-5. With the offset at -1e-4, a true relation sees -3e-5 + 1e-4 =
        // 7e-5 and stays true.
        const double value = event.m.relations[0].state ? -3e-5 : 3e-5;
        relation(event.call, 1, value, Is::greater, 0, "", "");
        distances.push_back(std::abs(event.m.relations[0].offset));
    }
    EXPECT_DOUBLE_EQ(distances[4], 1e-10);
    EXPECT_DOUBLE_EQ(distances[5], 1e-9);
    EXPECT_DOUBLE_EQ(distances.back(), 1e-4);    // wide enough: the truth stays
    EXPECT_DOUBLE_EQ(distances[distances.size() - 2], 1e-4);
}

TEST(CrossingRelations, RestUntilTheSidesWereFarApart) {
    Event event;
    const auto isLess = [&](int eventMode, int demand, double value) {
        event.m.eventModeWord = eventMode;
        event.call.demandLevel = demand;
        // A pass at an event or for the crossing functions starts with the relation not yet
        // evaluated.
        if (eventMode || demand == Demand::crossings) event.m.relations[0].evaluated = 0;
        event.m.iterateAgainWord = event.m.crossingSeen = 0;
        return modelRelationCrossing(event.call, 1, value, Is::less, 0, "", "");
    };
    // Near zero it follows the value and asks for no event.
    EXPECT_FALSE(isLess(0, Demand::derivatives, 0.05));
    EXPECT_TRUE(isLess(0, Demand::derivatives, -0.05));
    // A constant while the relation rests: the value was -0.05, and Z[0] does not follow it.
    EXPECT_EQ(event.Z[0], 0.1);
    // Once far away, an event decides.
    EXPECT_FALSE(isLess(0, Demand::derivatives, 1));
    EXPECT_FALSE(isLess(0, Demand::crossings, 1));
    EXPECT_DOUBLE_EQ(event.Z[0], 1 + 1e-10);
    EXPECT_FALSE(isLess(0, Demand::derivatives, -0.01));
    // The value has passed zero, but between events the truth stays false. The sign of the
    // crossing function tells the integrator about it, and the event in the next call makes the
    // relation true.
    EXPECT_DOUBLE_EQ(event.Z[1], -0.01 + 1e-10);
    EXPECT_TRUE(isLess(1, Demand::event, -0.01));
    EXPECT_TRUE(event.m.iterateAgainWord && event.m.crossingSeen);
    EXPECT_GT(event.Z[0], 0);
}

TEST(WhenClauses, FireOnceWhenTheirConditionBecomesTrue) {
    Event event;
    // The rows are successive passes over one clause. A true condition fires only if an earlier
    // pass at an event saw it false: the third row arms the clause, the fifth fires it, and the
    // sixth finds it used up.
    const struct {
        int initCall, eventMode;
        bool condition, fires;
    } passes[] = {{1, 1, true, false},                                               // true from the start
                  {0, 1, true, false}, {0, 1, false, false}, {0, 0, true, false},    // not between events
                  {0, 1, true, true},  {0, 1, true, false},  {0, 1, false, false}, {0, 1, true, true}};
    for (const auto& p : passes) {
        event.m.initCallWord = p.initCall;
        event.m.eventModeWord = p.eventMode;
        event.m.iterateAgainWord = 0;
        EXPECT_EQ(whenFires(event.call, 0, p.condition), p.fires) << &p - passes;
        EXPECT_EQ(event.m.iterateAgainWord, p.fires);
        // The end of a pass at an event.
        if (p.eventMode) event.m.whenClauses[0].armed = event.m.whenClauses[0].armedNext;
    }
}

}    // namespace
