/*
 * Runs a machine of three steps, off, waiting and on, of which one is active at a time. Each pass
 * takes the active step from the values before the event, decides which transition fires and
 * writes the newActive flags that a later pass gets through pre. read comes first, then
 * changeStates, which hands isOn and the fresh isOff to the timers, then change, which needs both.
 * change takes timer.y and timer1.y as they stand, so Timer::read has to refresh them before it.
 */
#include "controllers/toggle.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/guards.h"
#include "dsmodel/pre_values.h"
#include "dsmodel/relations.h"
#include "dsmodel/time_events.h"
#include "matrixop/strings.h"

// Each step is entered by one transition and left by another.
void Toggle::nameSteps() const {
    static constexpr const char *enters = "=true if a transition into the step fires",
                                *leaves = "=true if a transition out of the step fires";
    // leavesTrue both leaves True and enters False, as switching off has no waiting in between.
    // The way to on has two transitions, T2.begins and T2.ends, with waitStep between them.
    alsoNamed("False.inport_fire", enters, leavesTrue);
    alsoNamed("False.outport_fire", leaves, T2.begins);
    alsoNamed("T2.waitStep.inport_fire", enters, T2.begins);
    alsoNamed("T2.waitStep.outport_fire", leaves, T2.ends);
    alsoNamed("True.inport_fire", enters, T2.ends);
    alsoNamed("True.outport_fire", leaves, leavesTrue);

    // the ports between them
    struct Port {
        const char* name;
        const Boolean& variable;
    };
    static constexpr const char *available = "=true if the step before is active",
                                *occupied = "=true if the step is active",
                                *fires = "=true if the transition fires";
    for (const auto& [port, active] :
         {Port{"T1.inPort.available", isOn}, Port{"T2.inPort.available", isOff},
          Port{"T2.T1.inPort.available", isOff}, Port{"T2.T2.inPort.available", T2.onDelay.u},
          Port{"T2.waitStep.outPort[1].available", T2.onDelay.u}})
        alsoNamed(port, available, active);
    for (const auto& [port, active] :
         {Port{"False.inPort[1].occupied", isOff}, Port{"True.inPort[1].occupied", isOn},
          Port{"T2.waitStep.inPort[1].occupied", T2.onDelay.u}, Port{"False.active", isOff},
          Port{"True.active", isOn}, Port{"T2.active", T2.onDelay.u},
          Port{"T2.waitStep.active", T2.onDelay.u}})
        alsoNamed(port, occupied, active);
    for (const auto& [port, fired] : {Port{"T1.fire", leavesTrue}, Port{"T1.outPort.set", leavesTrue},
                                      Port{"T2.T1.fire", T2.begins}, Port{"T2.T1.outPort.set", T2.begins},
                                      Port{"T2.T2.fire", T2.ends}, Port{"T2.T2.outPort.set", T2.ends}})
        alsoNamed(port, fires, fired);
    alsoNamed("False.activePort", isOff);
    alsoNamed("False.activeLogical", isOff);
    alsoNamed("True.activePort", y);
    alsoNamed("T2.outPort[1].available", "=true while the toggle waits", T2.onDelay.u);
    alsoNamed("switch1.u1", timer.y);
    alsoNamed("switch1.u2", y);
    alsoNamed("switch1.u3", timer1.y);
    alsoNamed("switch1.y", timeOfStep);
    alsoNamed("greaterThreshold.y", dwellTimeIsOver);
    alsoNamed("and1.u1", u1);
}

void Toggle::checkWaitTime() const {
    if (T2.waitTime >= 1e-8) return;
    const std::string message =
        std::string("Parameter waitTime >= 1e-8 required, but waitTime = ") + RealToString(T2.waitTime, 1, 0);
    failedAssertion(Expression("%1 >= 1E-08", T2.waitTime), message);
}

// Has to run before change, which compares with dwellTime and, through wait, plans with delayTime.
void Toggle::dependentParameters() {
    T2.onDelay.delayTime = T2.waitTime;
    dwellTime = minimumTime;
}

bool Toggle::read() {
    isOn = pre(True.newActive);
    y = isOn;
    return isOn;
}

void Toggle::changeStates() {
    isOff = pre(False.newActive);
    timer.changeStates(isOn);
    timer1.changeStates(isOff);
}

void Toggle::wait() {
    DelayedTransition::OnDelay& delay = T2.onDelay;
    delay.u = pre(T2.waitStep.newActive);
    delay.delaySignal = pre(delay.delaySignal);
    delay.t_next = pre(delay.t_next);
    const bool hasBegun = whenFires(begins, delay.u), hasEnded = whenFires(ends, !delay.u);
    if (hasBegun || hasEnded) {
        delay.delaySignal = hasBegun;
        // A wait of 0.001 s that begins at 2 s is planned to end at 2.001 s. When the waiting
        // stops, the time moves 1 s into the past and delaySignal is false, so no event is asked
        // for.
        delay.t_next = runningInstance().modelTime + (hasBegun ? double(delay.delayTime) : -1);
    }
    // The last answer goes in as the start value for modelTimeEvent. Without a planned end it is
    // false.
    int isOver = delay.delaySignal && delay.y;
    if (delay.delaySignal) modelTimeEvent(delay.t_next, isOver);
    delay.y = isOver;
    T2.ends = delay.y && delay.u;
}

void Toggle::change(bool set, bool reset) {
    wait();
    switch1.input(y);
    timeOfStep = switch1.blend(timer.y, timer1.y);
    dwellTimeIsOver = timeOfStep > dwellTime;
    u1 = set;
    u2 = reset;
    mayLeaveTrue = reset && dwellTimeIsOver;
    // mayLeaveTrue is 0 or 1, so a threshold of 0.5 asks for both the condition and the end of the
    // dwell time. The relation is evaluated only while the toggle is on.
    leavesTrue = isOn && greater(relations.leavesTrue, mayLeaveTrue, double(offThreshold));
    mayLeaveFalse = set && dwellTimeIsOver;
    T2.begins = isOff && greater(relations.leavesFalse, mayLeaveFalse, double(onThreshold));

    // From one active step exactly one follows. Each transition therefore stands in two of these
    // lines, where it enters a step and where it leaves one; with only one of them the toggle
    // would be in two steps or in none.
    True.newActive = T2.ends || (isOn && !leavesTrue);
    False.newActive = leavesTrue || (isOff && !T2.begins);
    T2.waitStep.newActive = T2.begins || (T2.onDelay.u && !T2.ends);
}
