/*
 * Calls the functions for time events at chosen times, without a model or an integrator. They
 * return the value that holds now and lower nextTimeEvent to the time at which it changes next.
 * What they remember lives in the instance or in a variable of the caller, and acceptSamples must
 * follow an event before the next one begins. The helper sampleTimes plays the part of the
 * simulation loop and jumps from one requested time to the next.
 */
#include "dsmodel/crossing_prediction.h"
#include "dsmodel/model_error.h"
#include "dsmodel/time_events.h"
#include <cmath>
#include <gtest/gtest.h>

namespace {

// A call at an event, with the words that time events use.
struct Event {
    ModelInstance instance;
    // 1e100 means that no event is asked for.
    Duser DUSER{.nextTimeEvent = 1e100};
    Iuser IUSER;
    ModelCallArguments call{.DUSER = &DUSER, .IUSER = &IUSER, .instance = instance};

    // The functions write through the call, and the tests read the same word here.
    double& next = DUSER.nextTimeEvent;
    Event() {
        instance.eventModeWord = instance.eventIteration = 1;
        instance.samples.resize(1);
    }
    // Another event, or another iteration of the same one.
    void at(double t, int iteration = 1) {
        instance.modelTime = t;
        instance.eventIteration = iteration;
        // Clears what one call reports. The samples keep their memory, as they do in a simulation.
        instance.discreteChanged = instance.iterateAgainWord = 0;
        next = 1e100;
    }
};

TEST(TimeEvents, TheEarliestCountsAndRoundingDoesNot) {
    // Two units in the last place above 2. Times this close are one event, and the later of them
    // is kept so that both conditions are reached by then, whichever was named first.
    const double late = 2.0000000000000009;
    const struct {
        std::vector<double> times;
        double next;
    } cases[] = {{{2, late}, late}, {{late, 2}, late}, {{2, 3}, 2}, {{3, 2}, 2}, {{3, late, 2, 4}, late}};
    for (const auto& c : cases) {
        Event event;
        for (double te : c.times) modelNextTimeEvent(event.call, te);
        EXPECT_EQ(event.next, c.next);
    }
}

TEST(TimeEvents, AConditionChangesAtItsTime) {
    Event event;
    // The condition's memory from one call to the next. The rows below run in order and depend on
    // it.
    int reached = 0;
    const struct {
        double t;
        bool reached, changed;
        double next;
    } calls[] = {{0.5, false, false, 1},
                 {1 - 1e-15, true, true, 1e100},
                 {1, true, false, 1e100},
                 {0.7, false, true, 1}};    // a step taken back
    for (const auto& c : calls) {
        event.at(c.t);
        EXPECT_EQ(modelTimeEvent(event.call, 1, reached), c.reached) << c.t;
        EXPECT_EQ(event.instance.discreteChanged, c.changed) << c.t;
        EXPECT_EQ(event.next, c.next) << c.t;
    }
    // Between events it stays as it is.
    event.at(5);
    event.instance.eventModeWord = 0;
    // The time is far beyond 1, but the last event left the condition false.
    EXPECT_FALSE(modelTimeEvent(event.call, 1, reached));
}

TEST(TimeEvents, IntegerFunctionsOfTime) {
    // For t / 0.5 at 0.7 the quotient is 1.4, so the value is 1 and the next event comes at 2 *
    // 0.5 = 1. With a negative factor the value falls.
    const struct {
        const char* name;
        bool divide;
        double a, t, value, next;
    } cases[] = {{"floor(t / 0.5)", true, 0.5, 0.7, 1, 1},
                 {"floor(t * 4)", false, 4, 0.3, 1, 0.5},
                 {"floor(-t)", false, -1, 0.3, -1, 1},
                 {"before 0", false, 1, -0.3, -1, 0}};
    for (const auto& c : cases) {
        Event event;
        event.at(c.t);
        EXPECT_EQ(modelTimeIntegerEvent(event.call, c.divide, c.a, 0, c.name), c.value) << c.name;
        EXPECT_NEAR(event.next, c.next, 1e-15) << c.name;
        EXPECT_TRUE(event.instance.discreteChanged) << c.name;

        // The same value again is no event; at the time asked for there is another one.
        acceptSamples(event.instance);
        event.at(c.t);
        modelTimeIntegerEvent(event.call, c.divide, c.a, 0, c.name);
        EXPECT_FALSE(event.instance.discreteChanged) << c.name;
        event.at(event.next);
        // At the event the value is the one that holds just after it: floor(-t) is already -2 at t
        // = 1, although -1 is the exact result there.
        EXPECT_EQ(modelTimeIntegerEvent(event.call, c.divide, c.a, 0, c.name), c.value + (c.a > 0 ? 1 : -1))
            << c.name;
    }
}

// Runs from event to event for 0.95 s and returns the times at which a sample fired.
std::vector<double> sampleTimes(auto sample) {
    Event event;
    event.instance.initCallWord = 1;
    // The initial call only sets the sample up; nothing is checked yet.
    sample(event, 1, 0);
    event.instance.initCallWord = 0;
    std::vector<double> times;
    for (double t = 0; t < 0.95;) {
        event.at(t);
        if (sample(event, 0, 1)) times.push_back(t);
        event.instance.eventIteration = 2;
        EXPECT_FALSE(sample(event, 0, 1)) << "second iteration at " << t;
        acceptSamples(event.instance);
        // The loop ends only because every event asks for a later one.
        EXPECT_GT(event.next, t);
        t = event.next;
    }
    return times;
}

TEST(TimeEvents, Samples) {
    using Times = std::vector<double>;
    const auto near = [](const Times& times, const Times& expected, const char* name) {
        // Leaves the lambda when the counts differ, so the loop below stays within both lists.
        ASSERT_EQ(times.size(), expected.size()) << name;
        for (size_t i = 0; i < times.size(); i++) EXPECT_NEAR(times[i], expected[i], 1e-14) << name;
    };
    near(sampleTimes([](Event& e, int init, int check) {
             return modelSampleEvent(e.call, 0.1, 0.3, 0, init, check);
         }),
         {0.1, 0.4, 0.7}, "sample");
    near(sampleTimes([](Event& e, int init, int check) {
             return modelSampleEventPre(e.call, 0, 0.25, 0, init, check);
         }),
         {0, 0.25, 0.5, 0.75}, "sample, counted from the last event");
    // The base clock ticks every 0.1 s, and the sample takes its ticks 1, 4 and 7.
    near(sampleTimes([](Event& e, int init, int check) {
             return modelSubSampleEvent(e.call, 0, 0.1, 1, 3, 0, init, check);
         }),
         {0.1, 0.4, 0.7}, "every third, one earlier");
}

TEST(TimeEvents, ASampleThatBeganBefore) {
    Event event;
    event.at(0.25);
    EXPECT_FALSE(modelSampleEvent(event.call, 0, 0.1, 0, 0, 1));
    EXPECT_DOUBLE_EQ(event.next, 0.3);
    // Samples at 0, 0.1 and 0.2 are already past. The one to come, at 0.3, is the fourth.
    EXPECT_EQ(event.instance.samples[0].current, 4);
}

TEST(TimeEvents, AnIntervalMustBePositive) {
    // NaN compares false with everything, so a check for interval <= 0 would let it pass.
    for (double interval : {0.0, -1.0, double(NAN)}) {
        Event event;
        EXPECT_THROW(modelSampleEvent(event.call, 0, interval, 0, 1, 1), ModelError);
        EXPECT_THROW(modelSampleEventPre(event.call, 0, interval, 0, 1, 1), ModelError);
    }
    Event event;
    EXPECT_THROW(modelSubSampleEvent(event.call, 0, 1, 0, 0, 0, 1, 1), ModelError);

    // A tiny one is as good as any other.
    event.at(1);
    EXPECT_TRUE(modelSampleEvent(event.call, 0, 1e-300, 0, 1, 1));
    // 1 + 1e-300 rounds to 1. The next event must still be later than the present time, or the
    // simulation would stand still.
    EXPECT_GT(event.next, 1);
}

}    // namespace
