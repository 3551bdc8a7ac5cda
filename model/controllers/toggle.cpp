#include "controllers/toggle.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/guards.h"
#include "dsmodel/pre_values.h"
#include "dsmodel/relations.h"
#include "dsmodel/time_events.h"
#include "matrixop/strings.h"

void Toggle::checkWaitTime() const {
    if (T2.waitTime >= 1e-8) return;
    const std::string message =
        std::string("Parameter waitTime >= 1e-8 required, but waitTime = ") + RealToString(T2.waitTime, 1, 0);
    failedAssertion(Expression("%1 >= 1E-08", T2.waitTime), message);
}

void Toggle::dependentParameters() {
    T2.onDelay.delayTime = T2.waitTime;
    dwellTime = minimumTime;
}

bool Toggle::read() {
    isOn = pre(True.newActive);
    y = isOn;
    return isOn;
}

void Toggle::count() {
    isOff = pre(False.newActive);
    timer.count(isOn);
    timer1.count(isOff);
}

bool Toggle::dwellTimeIsOver() {
    switch1.input(y);
    return switch1.blend(timer.y, timer1.y) > dwellTime;
}

void Toggle::wait() {
    DelayedTransition::OnDelay& delay = T2.onDelay;
    delay.u = pre(T2.waitStep.newActive);
    delay.delaySignal = pre(delay.delaySignal);
    delay.t_next = pre(delay.t_next);
    const bool begins = whenFires(numbers.clause, delay.u), ends = whenFires(numbers.clause + 1, !delay.u);
    if (begins || ends) {
        delay.delaySignal = begins;
        delay.t_next = runningInstance().modelTime + (begins ? double(delay.delayTime) : -1);
    }
    int isOver = delay.delaySignal && delay.y;
    if (delay.delaySignal) modelTimeEvent(delay.t_next, isOver);
    delay.y = isOver;
    T2.ends = delay.y && delay.u;
}

void Toggle::change(bool set, bool reset) {
    wait();
    const bool mayChange = dwellTimeIsOver();
    mayLeaveTrue = reset && mayChange;
    leavesTrue = isOn && greater(numbers.leavesTrue, mayLeaveTrue, 0.5);
    mayLeaveFalse = set && mayChange;
    T2.begins = isOff && greater(numbers.leavesFalse, mayLeaveFalse, 0.5);

    True.newActive = T2.ends || (isOn && !leavesTrue);
    False.newActive = leavesTrue || (isOff && !T2.begins);
    T2.waitStep.newActive = T2.begins || (T2.onDelay.u && !T2.ends);
}
