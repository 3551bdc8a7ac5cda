#include "instance/sim_instance.h"
#include "results/input_signals.h"
#include "simulation/method_registry.h"

void dsuEvaluate(double, double*) {}
void dsuNextEvent(double&, bool&) {}
void dsuEventDone() {}

const MethodProperties& integMethodProperties(int method) {
    static const MethodProperties table[] = {{"DEABM", "", 0, false, false, false, false, -12, false, false},
                                             {"DEABM", "", 0, false, false, false, false, -12, false, false},
                                             {"LSODE1", "", 0, false, true, true, false, -12, false, false},
                                             {"LSODE2", "", 0, false, true, true, true, -5, false, false},
                                             {"LSODAR", "", 0, true, true, true, true, -12, false, false},
                                             {"DOPRI5", "", 0, false, false, false, false, 5, false, false},
                                             {"DOPRI8", "", 0, false, false, false, false, 8, false, false},
                                             {"GRK4T", "", 0, false, true, false, true, 4, false, false},
                                             {"DASSL", "", 1, true, true, false, true, -5, true, false},
                                             {"ODASSL", "", 2, true, true, false, true, -5, true, false},
                                             {"MEXX", "", 2, false, true, false, false, -24, false, false},
                                             {"EULER", "", 0, true, false, false, false, 1, false, true},
                                             {"RKFIX2", "", 0, true, false, false, false, 2, false, true},
                                             {"RKFIX3", "", 0, true, false, false, false, 3, false, true},
                                             {"RKFIX4", "", 0, true, false, false, false, 4, false, true},
                                             {"IDASSL", "", 3, false, true, false, true, -5, true, false}};
    return table[method > 0 && method < 16 ? method : 0];
}
void integMethodDefault() { simInstance().experiment.Algorithm = 4; }
void integMethodInfo() {
    SimInstance& s = simInstance();
    CoreCall& core = s.run.core;
    const MethodValues& m = s.method;
    core.INFO = {};
    if (integMethodProperties(core.method).fixedStep && s.method.grid == 3) s.method.grid = 1;
    core.INFO.everyStep = m.grid == 3;
    core.INFO.keepTSTOP = m.grid < 4 || m.dense <= 2;
    core.INFO.useJAC = m.jac;
    core.INFO.stiff = core.method == 3;
    core.INFO.askStepEvent = s.run.stepEvents;
    core.INFO.inlineModel = core.modelType == 3;
    core.realControl.HMAX = m.hmax;
    core.realControl.HMIN = m.hmin;
    core.realControl.H0 = m.h0;
    core.intControl.MAXORD = core.intControl.MAXORDS = m.ordmax;
    if (integMethodProperties(core.method).fixedStep)
        core.realControl.HMAX = s.experiment.MaxFixedStep > 0 ? s.experiment.MaxFixedStep : s.run.DT;
    integMethodRestart();
}
void integMethodRestart() {
    CoreCall& core = simInstance().run.core;
    core.INFO.state = CallState::start;
    core.intControl.orderLast = core.intControl.crossings = core.intControl.evaluations = 0;
    core.realControl.hLast = core.realControl.hSmallest = core.realControl.hLargest = 0;
}
void integMethodStatistics() {}
