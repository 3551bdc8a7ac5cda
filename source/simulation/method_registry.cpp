/*
 * Chooses the integration method and prepares the integrator's part of the current run.
 * integMethodInfo carries the settings over into the core call and ends with integMethodRestart,
 * so core.method and core.T must be set before it is called. Apart from the lookup by name, the
 * functions work on the shared simInstance().
 */
#include "simulation/method_registry.h"
#include "instance/sim_instance.h"
#include "messages/fixed_text.h"

int integMethodByName(std::string name) {
    std::vector<std::string> names;
    for (const MethodProperties& method : integMethods()) names.push_back(method.name);
    int method;
    termMatchName(name, 0, names, method);
    return method;
}

void integMethodDefault() {
    SimInstance& instance = simInstance();
    const RunState& run = instance.run;
    int& Algorithm = instance.experiment.Algorithm;
    // Fixed steps take precedence over the model type. MaxFixedStep is replaced only by a positive
    // sample time.
    if (simIUSER().fixedStep) {
        Algorithm = Method::EULER;
        const double sample = simDUSER().smallestSample;
        if (sample > 0) instance.experiment.MaxFixedStep = sample;
        return;
    }
    switch (run.modelType) {
    // LSODAR can locate roots, which a model with crossing functions needs.
    case 0: Algorithm = run.row.NZ > 0 ? Method::LSODAR : Method::DEABM; break;
    case 1: Algorithm = Method::DASSL; break;
    case 2: Algorithm = Method::ODASSL; break;
    case 3: Algorithm = Method::IDASSL; break;
    default: Algorithm = Method::DEABM;
    }
}

void integMethodInfo() {
    SimInstance& instance = simInstance();
    MethodValues& settings = instance.method;
    RunState& run = instance.run;
    CoreCall& core = run.core;
    const int method = core.method;
    const bool fixedStep = integMethodProperties(method).fixedStep;
    // Fixed steps don't go with points chosen by the integrator. The change is written back to the
    // settings, so that the output grid follows it too.
    if (fixedStep && settings.grid == 3) settings.grid = 1;

    core.INFO = {
        .everyStep = settings.grid == 3 && instance.block.restartMode == 0,
        .keepTSTOP = settings.grid < 4 || settings.dense <= 2,
        .useJAC = settings.jac != 0,
        .stiff = method == Method::LSODE2,
        .askStepEvent = run.stepEvents,
        .inlineModel = run.modelType == 3,
    };
    core.realControl.HMAX = settings.hmax;
    core.realControl.HMIN = settings.hmin;
    core.realControl.H0 = settings.h0;
    int &MAXORD = core.intControl.MAXORD, &MAXORDS = core.intControl.MAXORDS;
    MAXORD = settings.ordmax;
    MAXORDS = method == Method::LSODAR ? settings.ordmax : 0;
    if (method == Method::MEXX && MAXORD == 1) MAXORD = 2;
    // This overrides the limits set above and must come after them. With MaxFixedStep = 0 and DT =
    // 0.02, HMAX becomes 0.02.
    if (fixedStep) {
        const double MaxFixedStep = instance.experiment.MaxFixedStep;
        core.realControl.HMAX = MaxFixedStep > 0 ? MaxFixedStep : run.DT;
        MAXORD = integMethodProperties(method).order;
    }
    run.integCallInfo = {};
    integMethodRestart();
}

// T must already be where the integrator shall begin, as tReached is taken from it. Crossings not
// yet added to the run's counters are lost here; restartIntegrator saves them first.
void integMethodRestart() {
    CoreCall& core = simInstance().run.core;
    core.INFO.state = CallState::start;
    core.intControl.orderLast = core.intControl.evaluations = core.intControl.crossings = 0;
    core.realControl.hLast = 0;
    core.realControl.tReached = core.T;
}

void integMethodStatistics() {
    RunState& run = simInstance().run;
    const CoreCall& core = run.core;
    const MethodProperties& properties = integMethodProperties(core.method);
    const bool isOneStep = properties.order > 0;
    // The other methods may have stepped beyond T, so for them the time reached is noted.
    run.performance = {.time = isOneStep || core.method == Method::MEXX ? core.T : core.realControl.tReached,
                       .step = core.realControl.hLast,
                       .evaluations = run.counters.nFEvals - run.counters.nFEvalsAtOutput,
                       .order = isOneStep ? properties.order : core.intControl.orderLast};
    // The next difference starts here: 500 evaluations now, after 420 at the last output, gave 80.
    run.counters.nFEvalsAtOutput = run.counters.nFEvals;
}
