/*
 * Takes a model from its set-up to a run that is ready for its first step. integInit replaces the
 * run state and proposes settings, integModelStart passes the settings on and calls the model at
 * the start point, and integPrepare lays out the output grid and fills the call of the integrator.
 * They work on the run of the current instance and belong in this order, since the later ones use
 * the sizes, start vectors and JCROSS that the earlier ones leave there.
 */
#include "simulation/run_setup.h"
#include "instance/sim_instance.h"
#include "messages/numbered_messages.h"
#include "messages/text_format.h"
#include "messages/unit_lines.h"
#include "results/input_signals.h"
#include "simulation/events.h"
#include "simulation/method_registry.h"
#include "simulation/model_callbacks.h"
#include <cmath>

// The model

static void layOut(RunState& run, const ModelSetup& setup) {
    run.modelType = setup.modelType;
    run.stepEvents = setup.stepEvents;
    run.analyticJacobian = setup.analyticJacobian;
    run.x0 = setup.X;
    run.xd0 = setup.XD;
    run.xScale = setup.xScale;
    // The sizes given here also fix the length of values, through its default initializer: NX = 2,
    // NU = 1, NY = 1, NZ = 0 and NW = 3 make 1 + 2 + 1 + 1 + 0 + 3 + 2 = 10.
    run.row = run.before = {setup.NX, setup.NU, setup.NY, setup.NZ, setup.NW};
    run.zeroXD.assign(setup.NX, 0);
    run.core.JCROSS.assign(setup.NZ, 0);
    // The signal table keeps a bare pointer into the row. Whatever makes row.values allocate again
    // has to set this pointer again too.
    simInstance().signals.values.row = run.row.values.data();
}

// What a run does unless its experiment says otherwise.
static void proposeSettings(const ModelSetup& setup) {
    SimInstance& instance = simInstance();
    // Members that are not named here go back to their defaults, so settings made for an earlier
    // model do not live on.
    instance.experiment = {.StopTime = setup.experiment.StopTime,
                           .Increment = setup.experiment.Increment,
                           .nInterval = setup.experiment.nInterval,
                           .Tolerance = setup.experiment.Tolerance};
    instance.method = {.jac = setup.analyticJacobian && setup.modelType != 2, .teps = 1e-12, .delaym = 0};
    instance.output = {.lxd = 1, .lu = 1};
}

int integInit() {
    SimInstance& instance = simInstance();
    ModelSetup setup;
    if (dsblockSetup(setup)) return 1;
    // The run is emptied after the set-up has succeeded and before layOut fills it; the other way
    // round the sizes and start vectors would be lost.
    instance.run = {};
    layOut(instance.run, setup);
    proposeSettings(setup);
    integMethodDefault();
    return 0;
}

// The start of the model

static int traceOf(const MethodValues& method) {
    // Bit 0 of debug is a switch, not a trace bit: it lets pdebug choose by its level. With debug
    // = 1, pdebug = 10 gives events, initialization and results, and iterations need 11. The other
    // bits of debug pass through unchanged, whatever pdebug is.
    int trace = method.debug & ~1;
    if (method.debug & 1) {
        if (method.pdebug > 4) trace |= Trace::events | Trace::initialization;
        if (method.pdebug > 9) trace |= Trace::results;
        if (method.pdebug > 10) trace |= Trace::iterations;
        if (method.pdebug >= 80) trace |= Trace::minimumNorm;
    }
    return trace;
}

static void informModel(SimInstance& instance, bool fixedStep) {
    const ExperimentValues& experiment = instance.experiment;
    const MethodValues& method = instance.method;
    runSettings() = {.timeTolerance = method.teps,
                     .minimumDelay = method.delaym,
                     .StopTime = experiment.StopTime,
                     .eventEpsilon = method.eveps,
                     .Tolerance = experiment.Tolerance,
                     .resultPrecision = instance.output.lprec == 1 ? 3 : 2,
                     .trace = traceOf(method),
                     .eventIterationLimit = method.eviter,
                     .fixedStep = fixedStep};
}

double integStartTime() {
    const SimInstance& instance = simInstance();
    const std::vector<double>& tgrid = instance.run.tgrid;
    // With grid 2 the first given point is the start, and StartTime counts only if there are no
    // points.
    return instance.method.grid == 2 && !tgrid.empty() ? tgrid.front() : instance.experiment.StartTime;
}

void integStartRow() {
    RunState& run = simInstance().run;
    run.row.time() = integStartTime();
    std::ranges::copy(run.x0, run.row.X());
    std::ranges::copy(run.xd0, run.row.XD());
}

int integModelStart() {
    SimInstance& instance = simInstance();
    RunState& run = instance.run;
    const MethodProperties& properties = integMethodProperties(instance.experiment.Algorithm);
    const bool isEuler = properties.fixedStep && properties.order == 1;
    informModel(instance, properties.fixedStep);
    simIUSER().prediction = isEuler ? 2 : 0;
    // A fixedStep of 1 in simIUSER() admits nothing but a fixed-step method of order 1.
    if (simIUSER().fixedStep == 1 && !isEuler) {
        dserrs_(2, 79);
        return 1;
    }

    const double MaxFixedStep = instance.experiment.MaxFixedStep;
    // A rate of 0 says that no step is given, and the test keeps the division away from zero. A
    // MaxFixedStep of 0.01 gives 100.
    run.fixedStepRate = properties.fixedStep && MaxFixedStep != 0 ? 1 / MaxFixedStep : 0;
    run.integCallInfo = {};
    // startPoint() takes its time from core.T and its inputs from the row, so both are set before
    // blockS is called.
    run.core.T = run.row.time() = integStartTime();
    dsuEvaluate(run.core.T, run.row.U());
    // TEVENT goes in as the start time, and what blockS leaves in it goes on to noteTimeEvent.
    double TEVENT = run.core.T;
    if (blockS(run.startPoint(), TEVENT, run.core.JCROSS.data())) return 1;
    noteTimeEvent(run, TEVENT);
    return 0;
}

// The output grid

// The finer one of Increment and nInterval counts.
static int chooseInterval(SimInstance& instance) {
    ExperimentValues& experiment = instance.experiment;
    const double length = experiment.StopTime - experiment.StartTime;
    double& DT = instance.run.DT;
    DT = experiment.Increment;
    // For a length of 10 and an Increment of 0.5, nInterval = 100 brings DT down to 0.1, while
    // nInterval = 10 would give 1 and leaves DT at 0.5. Without intervals the Increment has to be
    // positive. A length of zero does not shrink a given Increment to 0.
    if (experiment.nInterval < 1) {
        if (DT > 0) return 0;
        dserrs_(2, 40);
        return 1;
    } else if (!(DT > 0)) {
        DT = length / experiment.nInterval;
    } else if (length > 0 && length / experiment.nInterval < DT) {
        DT = length / experiment.nInterval;
        if (experiment.Increment - DT > 1e-12)
            termWriteLine("... communication stepsize DT changed to " + clocSprintf("%-11.5e", DT));
        experiment.Increment = DT;
    }
    return 0;
}

static void chooseIntervalOfModel(SimInstance& instance) {
    double increment;
    if (BLO3GETST(increment)) {
        instance.run.DT = increment;
    } else {
        // If the model names no increment, the DT from chooseInterval stands and the grid becomes
        // equidistant.
        dserrs_(1, 72);
        instance.method.grid = 1;
    }
}

// A model that samples wants no longer steps than its smallest interval.
static void obeySamples(SimInstance& instance, bool fixedStep) {
    const double sample = simDUSER().smallestSample;
    if (simIUSER().fixedStep != 2 || !(sample > 0)) return;
    // A method that chooses its own steps gets the sample interval as its initial step, in place
    // of the h0 in the settings.
    if (!fixedStep) {
        instance.method.h0 = sample;
        return;
    }
    double& MaxFixedStep = instance.experiment.MaxFixedStep;
    // Without a MaxFixedStep one step fills the output interval. With DT = 0.1 and a sample of
    // 0.02, MaxFixedStep becomes 0.02, and fitFixedSteps then puts 5 steps into the interval.
    const double step = MaxFixedStep != 0 ? MaxFixedStep : instance.run.DT;
    if (step <= sample) return;
    modelMessage(
        clocSprintf("NOTE: Decreasing fixed step-size\n from %g to sampling rate %g.", step, sample));
    MaxFixedStep = sample;
}

// The output interval becomes a multiple of the fixed step.
static void fitFixedSteps(RunState& run, double step) {
    run.fixedSteps = 1;
    if (step == 0 || step == run.DT) return;
    // Rounds to the nearest count: DT = 0.1 with a step of 0.03 gives 3 steps and DT = 0.09, and a
    // note. A step of 0.025 gives 4 steps and no note, as the ratio is within 1e-6 of a whole
    // number.
    const double before = run.DT, steps = std::floor(before / step + 0.5);
    if (step > before) {
        run.DT = step;
        modelMessage(clocSprintf("NOTE: Increasing communication step-size\n from %g to fixed step-size %g.",
                                 before, step));
        return;
    }
    // The count is capped because a double beyond the range of int must not be converted; DT still
    // uses the full count.
    run.fixedSteps = int(std::min<double>(steps, std::numeric_limits<int>::max()));
    run.DT = steps * step;
    if (std::abs(before / step - steps) > 1e-6)
        modelMessage(
            clocSprintf("NOTE: Adjusting communication step-size\n from %g to %g which is closest multiple "
                        "of fixed step-size",
                        before, run.DT));
}

static int layOutGrid(SimInstance& instance, bool fixedStep) {
    RunState& run = instance.run;
    if (chooseInterval(instance)) return 1;
    if (instance.method.grid == 4) chooseIntervalOfModel(instance);
    // The samples may be compared with DT and may set MaxFixedStep, so this stands after the
    // choice of DT and before fitFixedSteps.
    obeySamples(instance, fixedStep);
    run.fixedSteps = 0;
    if (fixedStep) fitFixedSteps(run, instance.experiment.MaxFixedStep);

    const bool given = instance.method.grid == 2;
    run.t0 = integStartTime();
    // Grid 2 needs points here. checkGrid sees to that by choosing another grid when tgrid is
    // empty.
    run.tEnd = given ? run.tgrid.back() : instance.experiment.StopTime;
    // The margin is relative, 1e-12 for an end at 10, and lies before the end for negative times
    // too. An end at 0 has none.
    run.tEndLimit = run.tEnd - 1e-13 * std::abs(run.tEnd);
    run.tNext = run.gridPoint = run.previousTOUT = run.t0;
    run.tgridIndex = 0;
    run.incrementStart = run.t0;
    run.incrementCount = 0;
    return 0;
}

// The integrator

// A negative scale stands for a state whose error is absolute.
static void setTolerances(RunState& run, double Tolerance) {
    run.core.ATOL.assign(run.row.NX, Tolerance);
    run.core.RTOL.assign(run.row.NX, Tolerance);
    for (int i = 0; i < run.row.NX; i++) {
        if (run.xScale[i] >= 0) continue;
        // The sign has done its work once RTOL is 0, and the divisions in startIntegrator need the
        // positive scale. With a scale of -100 and a Tolerance of 1e-4, the error allowed in the
        // state itself is 0.01.
        run.xScale[i] = -run.xScale[i];
        run.core.RTOL[i] = 0;
    }
}

static void startIntegrator(SimInstance& instance, const MethodProperties& properties) {
    RunState& run = instance.run;
    CoreCall& core = run.core;
    // blockS was given JCROSS to fill in integModelStart, so it is carried across the reset of
    // core.
    const std::vector<int> JCROSS = core.JCROSS;
    core = {};
    core.method = instance.experiment.Algorithm;
    core.intControl.orderLargest = std::max(properties.order, 0);
    core.modelType = run.modelType;
    core.JCROSS = JCROSS;
    core.NEQ = core.NRES = core.NF1 = core.inlineStates = run.row.NX;
    core.NG = run.row.NZ;
    core.T = core.TOUT = core.gridStart = run.t0;
    setTolerances(run, instance.experiment.Tolerance);
    core.Y.resize(run.row.NX);
    core.YP.resize(run.row.NX);
    for (int i = 0; i < run.row.NX; i++) {
        core.Y[i] = run.x0[i] / run.xScale[i];
        core.YP[i] = run.xd0[i] / run.xScale[i];
    }
    integCallbacks(run);
    integMethodInfo();
    core.INFO.inlineModel = false;    // no model solves the corrector itself
    // Where the output points are not equidistant, a step leads from one to the next.
    if (properties.fixedStep && instance.experiment.MaxFixedStep == 0 && instance.method.grid != 1)
        core.realControl.HMAX = 0;
    // A missing analytic Jacobian is no reason to stop: after a message the run goes on without
    // it.
    if (core.INFO.useJAC && !run.analyticJacobian) {
        dserrs_(1, 1);
        core.INFO.useJAC = false;
    }
    run.counters = {};
    run.fLimit = instance.method.fmax;
}

// The run

int integPrepare() {
    SimInstance& instance = simInstance();
    RunState& run = instance.run;
    const int Algorithm = instance.experiment.Algorithm;
    // The method has to be known before its properties are looked up.
    if (!integHasMethod(Algorithm)) {
        dserrs_(2, 10, {}, {Algorithm});
        return 1;
    }
    const MethodProperties& properties = integMethodProperties(Algorithm);
    if (run.row.NZ > 0 && !properties.stateEvents) {
        dserrs_(2, 45, {}, {run.row.NZ}, {properties.name});
        return 1;
    }
    if (layOutGrid(instance, properties.fixedStep)) return 1;
    startIntegrator(instance, properties);

    integStartRow();
    // Only the values are copied, so that the row before the first event is already a valid one.
    run.before.values = run.row.values;
    run.integCallInfo = {};
    run.eventFlags = {};
    run.announcedStep = -std::numeric_limits<double>::infinity();
    run.resultState = ResultState::nothing;
    run.ACTION = RunAction::start;
    run.status = run.afterResults = RunStatus::outputPoint;
    simIUSER().valuesSet = 0;
    return 0;
}
