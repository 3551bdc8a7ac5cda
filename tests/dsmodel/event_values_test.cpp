/*
 * Checks values that hold still between events and change only at them: rounded numbers, signs and
 * simple relations, and also the rule that a differentiated condition stays continuous while one
 * event iterates. The tests call the functions directly, with an instance and call arguments built
 * by hand, and feed them sequences of inputs. What is remembered from step to step lies in the
 * instance or in a variable of the test, so the order of the steps in a table matters.
 */
#include "dsmodel/evaluate.h"
#include "dsmodel/event_values.h"
#include "dsmodel/model_error.h"
#include <cmath>
#include <gtest/gtest.h>

namespace {

TEST(EventValues, RoundingChangesAtEventsOnly) {
    ModelInstance instance;
    instance.relations.resize(1);
    double Z[2];
    Duser DUSER;
    Iuser IUSER;
    ModelCallArguments call{.Z = Z, .DUSER = &DUSER, .IUSER = &IUSER, .instance = instance};
    // Both flags are cleared first, so what the test finds in them afterwards comes from this call
    // alone.
    const auto evaluate = [&](double x, Rounding rounding, bool event) {
        instance.eventModeWord = event;
        instance.iterateAgainWord = instance.discreteChanged = 0;
        return modelCheckRounding(call, 1, x, rounding, "integer(x)");
    };
    const struct {
        const char* name;
        Rounding rounding;
        double first, low, high;    // a value and the ends of the interval in which it rounds alike
    } cases[] = {{"floor", std::floor, 2.5, 2, 3}, {"ceil", std::ceil, -2.5, -3, -2}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const double r = evaluate(c.first, c.rounding, true);
        EXPECT_EQ(r, c.rounding(c.first));
        EXPECT_TRUE(instance.iterateAgainWord && instance.discreteChanged);

        // The crossing functions change their sign just beyond the interval.
        const struct {
            double x;
            bool beyond;
        } points[] = {{c.low - 1e-9, true}, {c.low, false}, {c.high, false}, {c.high + 1e-9, true}};
        // Between events the old result stays: floor still gives 2 at 3 + 1e-9. Both ends count as
        // inside, so at exactly 3 the product of the crossing functions is not positive yet.
        for (const auto& p : points) {
            EXPECT_EQ(evaluate(p.x, c.rounding, false), r);
            EXPECT_EQ(Z[0] * Z[1] > 0, p.beyond) << p.x;
        }
        EXPECT_FALSE(instance.discreteChanged);
        // The same point at an event is rounded anew: floor gives 3, and ceil of -2 + 1e-9 gives
        // -1.
        EXPECT_EQ(evaluate(c.high + 1e-9, c.rounding, true), r + 1);
    }
}

TEST(EventValues, OnlyTheIterationsOfOneEventMustBeContinuous) {
    const struct {
        const char* name;
        double value, time;
        bool enabled, fails;
    } cases[] = {{"close", 1.0015, 1, true, false},
                 {"jump", 1.01, 1, true, true},
                 {"not at an event", 1.01, 1, false, false},
                 {"later", 1.01, 1.5, true, false}};
    Duser DUSER;
    Iuser IUSER;
    for (const auto& c : cases) {
        ModelInstance instance;
        instance.modelTime = 1;
        ModelCallArguments call{.DUSER = &DUSER, .IUSER = &IUSER, .instance = instance};
        const RunningCall running(call);
        ContinuousValue last;
        // Leaves 1 at time 1 in last, for the second call to compare with. At the same time a
        // difference of 0.0015 passes and one of 0.01 does not.
        modelCheckContinuity(true, "x", last, 1);
        instance.modelTime = c.time;
        std::string report;
        try {
            EXPECT_EQ(modelCheckContinuity(c.enabled, "if a then b else c", last, c.value), c.value);
        } catch (const ModelError& error) {
            report = error.text;
        }
        EXPECT_EQ(report, c.fails ? "\nModel error - differentiated if-then-else was not continuous:\n"
                                    " if a then b else c\n Value jumped from 1 to 1.01.\n"
                                  : "")
            << c.name;
    }
}

TEST(EventValues, ASignLeavesZeroLaterThanItReturns) {
    const RelationTest test{.relation = "x", .difference = "", .eventEpsilon = 0.1};
    int sign = 0;
    // The sign leaves zero at 0.1 itself, still holds at 0.01 and goes back at 0. From -0.2 to 0.2
    // it turns from -1 to 1 in a single call.
    const std::pair<double, int> steps[] = {{0.08, 0},  {0.1, 1},   {0.01, 1}, {0, 0},
                                            {-0.08, 0}, {-0.2, -1}, {0.2, 1}};
    for (const auto& [value, expected] : steps) {
        const int before = sign;
        EXPECT_EQ(eventSignIndicator(sign, value, test), before != expected);
        EXPECT_EQ(sign, expected) << value;
    }
    double epsilon = 0.1;
    // The return to zero raises epsilon from 0.1 to 1, so 0.5 is not enough to leave zero again.
    EXPECT_TRUE(eventSignIndicatorAdaptive(sign, 0, epsilon, test));
    EXPECT_EQ(epsilon, 1);
    EXPECT_FALSE(eventSignIndicatorAdaptive(sign, 0.5, epsilon, test));
}

TEST(EventValues, ASimpleRelationSwitchesAtADistance) {
    const RelationTest test{.relation = "x > 0", .difference = "x", .eventEpsilon = 0.1};
    Relation relation;
    // The value -0.05 comes twice with different outcomes, because the state holds until the value
    // is far enough on the other side.
    const std::pair<double, bool> steps[] = {
        {-0.05, false}, {0.05, false}, {0.15, true}, {-0.05, true}, {-0.15, false}};
    for (const auto& [value, expected] : steps) {
        relation.value = value;
        eventRelationSimple(relation, test);
        EXPECT_EQ(bool(relation.state), expected) << value;
    }
}

}    // namespace
