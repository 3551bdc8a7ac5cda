/*
 * Describes a switch that rests in off or on and passes through a waiting step only on the way to
 * on. The steps keep their next state in newActive, while isOff, isOn and T2.onDelay.u hold the
 * state before the event, from which the transitions are decided. Two timers and a blending switch
 * supply the time that is compared with the dwell time before a transition may fire.
 */
#pragma once
#include "controllers/signals.h"

// Switches on and off again by two conditions. Before each change it stays as it is for a minimum time, and
// on the way to "on" it waits.
struct Toggle : Component {
    struct Relations {
        OwnRelation leavesTrue, leavesFalse;
    };
    // The owner decides through the Given whether minimumTime is a parameter or computed.
    // nameSteps is called in the body because it refers to members declared further down, which
    // exist only then.
    Toggle(const Name& name, const Given& minimumTime, const Relations& relations)
        : Component(name),
          relations(relations),
          minimumTime("minimumTime", "Shortest time between two changes [s]", minimumTime) {
        nameSteps();
    }
    const Relations relations;

    Real minimumTime;
    // It is compared with mayLeaveFalse, which is 0 or 1, so it has to lie between the two.
    Real onThreshold{"onThreshold", "Value of a condition from which on the toggle switches on [1]",
                     parameter(0.5)};
    Real offThreshold{"offThreshold", "Value of a condition from which on the toggle switches off [1]",
                      parameter(0.5)};
    Real u1{"u1", "=1 to switch on [1]"};
    Real u2{"u2", "=1 to switch off [1]"};
    Real y{"y", "=1 if the toggle is on [1]"};

    // how long it has been on and off
    Timer timer{"timer", 0.001};
    // Runs while the toggle is off, as timer does while it is on. During the waiting isOn and
    // isOff are both false, so both timers fade.
    Timer timer1{"timer1", 0.001};
    // Its input is y: at 1 it passes the time of timer, at 0 that of timer1.
    BlendingSwitch switch1{"switch1", 0};
    Real timeOfStep{"greaterThreshold.u", "Time since the last change [s]"};
    Real dwellTimeIsOver{"and1.u2", "=1 if it may change again [1]"};
    Real dwellTime{"greaterThreshold.threshold", "Shortest time between two changes [s]"};

    // steps and the transitions between them
    struct Step : Component {
        Step(const Name& name, bool active)
            : Component(name),
              newActive("newActive", "=true if the step is active next",
                        discrete(active, Change::startFlag)) {}
        Boolean newActive;
        Boolean oldActive{"oldActive", "=true if the step was active before", discrete()};
    };
    // The one step that starts active, so the toggle starts off. Exactly one of False, True and
    // waitStep may start as true, since the transitions only pass this state on.
    Step False{"False", true};
    Step True{"True", false};
    // Not the opposite of isOn: both are false during the waiting.
    Boolean isOff{"False.outPort[1].available", "=true if the toggle is off", discrete(Change::state)};
    Boolean isOn{"True.outPort[1].available", "=true if the toggle is on", discrete(Change::state)};
    Real mayLeaveTrue{"T1.localCondition", "=1 if the toggle may switch off [1]"};
    Real mayLeaveFalse{"and1.y", "=1 if the toggle may switch on [1]"};
    Boolean leavesTrue{"T1.enableFire", "=true if the toggle may switch off", discrete()};
    struct DelayedTransition : Component {
        using Component::Component;
        Real waitTime{"waitTime", "Time in the waiting step [s]",
                      parameter(0.001, {.min = 1e-8, .max = 1e100})};
        // This T1 lies inside T2 and leads from off into the waiting; the T1 of leavesTrue leads
        // from on to off.
        Boolean begins{"T1.enableFire", "=true if the waiting may begin", discrete()};
        Boolean ends{"T2.enableFire", "=true if the waiting is over", discrete()};
        Step waitStep{"waitStep", false};
        struct OnDelay : Component {
            using Component::Component;
            Real delayTime{"delayTime", "Time to wait [s]"};
            Boolean u{"u", "=true while the toggle waits", discrete()};
            Boolean delaySignal{"delaySignal", "=true if the end of the waiting is planned",
                                discrete(Change::state)};
            // Counts only while delaySignal is true; the start at -1 plans nothing.
            Real t_next{"t_next", "Time at which the waiting ends [s]", discrete(-1, Change::state)};
            Boolean y{"y", "=true when the waiting is over", discrete()};
        } onDelay{"onDelay"};
    } T2{"T2"};

    void checkWaitTime() const;
    void dependentParameters();

    // Whether it is on, how long it has been so, and whether it changes. Each change takes several passes.
    bool read();
    void changeStates();
    void change(bool set, bool reset);

private:
    // One watches for the start of the waiting and the other for its end, so each needs a clause
    // of its own.
    const OwnClause begins, ends;    // of the waiting
    void nameSteps() const;
    void wait();
};
