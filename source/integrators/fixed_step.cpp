#include "integrators/call_endings.h"
#include "integrators/input_checks.h"
#include "integrators/methods.h"
#include <algorithm>
#include <cmath>

namespace {

struct StepEnd {
    double time;
    bool last;    // of this call
};

}    // namespace

static const RungeKuttaRule& rule(const CoreCall& call) { return integMethodProperties(call.method).rule; }

static bool hasCrossings(const CoreCall& call) { return call.NG > 0 || call.alwaysCrossings; }

static bool evaluateCrossings(CoreCall& call, const CoreCallbacks& model, double t, std::vector<double>& G) {
    call.intControl.crossings++;
    return model.G(t, call.Y.data(), G.data()) == Evaluation::done;
}

static bool start(CoreCall& call, const CoreCallbacks& model) {
    FixedStepState& s = call.state.fixedStep;
    s.stages.assign(rule(call).stages * size_t(call.NEQ), 0);
    s.argument.assign(call.NEQ, 0);
    s.next.assign(call.NEQ, 0);
    s.GOLD.assign(call.NG, 0);
    s.GNEW.assign(call.NG, 0);
    call.JROOT.assign(call.NG, 0);
    call.realControl.hLast = 0;
    call.intControl.evaluations = call.intControl.crossings = call.intControl.steps = 0;
    return !hasCrossings(call) || evaluateCrossings(call, model, call.T, s.GNEW);
}

// The next point of the grid, or TOUT or the next time event if they lie a rounding error behind it. Steps
// are counted from the start of the grid, so that errors don't add up.
static StepEnd nextStepEnd(CoreCall& call, double snap) {
    const double step = call.realControl.HMAX, event = call.nextTimeEvent;
    if (step <= 0) return {call.TOUT, true};
    double end = call.gridStart + ++call.gridSteps * step;
    if (end < event && event < end + snap && event < call.TOUT) end = event;
    if (end >= call.TOUT) return {end, true};
    if (call.TOUT <= end + snap) return {call.TOUT, true};
    return {end, false};
}

// The outputs that the model holds belong to its latest evaluation.
static double latestEvaluation(const CoreCall& call, double h) {
    if (call.intControl.steps == 0) return call.T;
    const RungeKuttaRule& r = rule(call);
    return call.T - (1 - r.nodes[r.stages - 1]) * h;
}

static void combine(const CoreCall& call, const double* factors, int count, double h, double* result) {
    const double* stages = call.state.fixedStep.stages.data();
    for (int i = 0; i < call.NEQ; i++) {
        double sum = 0;
        for (int k = 0; k < count; k++) sum += factors[k] * stages[size_t(k) * call.NEQ + i];
        result[i] = call.Y[i] + h * sum;
    }
}

// Ends with errorTests, before the step, if a state would not be finite. Once the model could be evaluated at
// the start of the step, that is the last good point.
static bool takeStep(CoreCall& call, const CoreCallbacks& model, double end, double& lastGood) {
    FixedStepState& s = call.state.fixedStep;
    const RungeKuttaRule& r = rule(call);
    const double start = call.T, h = end - start;
    for (int k = 0; k < r.stages; k++) {
        combine(call, r.coefficients[k], k, h, s.argument.data());
        const double t = r.nodes[k] == 1 ? end : r.nodes[k] * h + start;
        double* derivative = s.stages.data() + size_t(k) * call.NEQ;
        if (model.F(Purpose::step, t, s.argument.data(), derivative) != Evaluation::done) return false;
        lastGood = start;
    }
    combine(call, r.weights, r.stages, r.stages == 1 ? call.eulerFactor * h : h, s.next.data());
    call.intControl.evaluations += r.stages;

    if (!std::all_of(s.next.begin(), s.next.end(), [](double y) { return std::isfinite(y); })) {
        call.IDID = CallStatus::errorTests;
        return true;
    }
    call.T = end;
    std::swap(call.Y, s.next);
    noteStep(call, h, integMethodProperties(call.method).order);
    call.intControl.steps++;
    call.IDID = CallStatus::reached;
    return true;
}

static bool changesSign(double before, double after) {
    return before == 0 || after == 0 || (before > 0 && after < 0) || (before < 0 && after > 0);
}

// Looks for crossing functions that changed sign since the start of the call.
static bool searchCrossings(CoreCall& call, const CoreCallbacks& model, double stepStart) {
    FixedStepState& s = call.state.fixedStep;
    if (!evaluateCrossings(call, model, call.T, s.GNEW)) return false;
    bool found = false;
    for (int i = 0; i < call.NG; i++) {
        call.JROOT[i] = changesSign(s.GOLD[i], s.GNEW[i]);
        found = found || call.JROOT[i];
    }
    if (model.searched)
        model.searched(stepStart, s.GOLD.data(), call.T, s.GNEW.data(), call.JROOT.data(), found);
    if (found) call.IDID = CallStatus::root;
    return true;
}

// A crossing goes before an event that the model wants, and that before a plain return. A step that reaches a
// time event needs no search; if it is watched, the search must not change the course of the run.
static bool lookForEvents(CoreCall& call, const CoreCallbacks& model, double stepStart) {
    if (call.INFO.askStepEvent && model.stepEvent()) call.IDID = CallStatus::stepEvent;
    if (!hasCrossings(call)) return true;
    if (call.T < call.nextTimeEvent) return searchCrossings(call, model, stepStart);
    if (model.searched) {
        const CallStatus status = call.IDID;
        const std::vector<double> crossings = call.state.fixedStep.GNEW;
        searchCrossings(call, model, stepStart);
        call.state.fixedStep.GNEW = crossings;
        call.IDID = status;
    }
    return true;
}

// Goes back to the last good point, which lies at most one step before.
static int fail(CoreCall& call, double lastGood) {
    if (call.T != lastGood) std::swap(call.Y, call.state.fixedStep.next);
    call.T = lastGood;
    return endFailedCall(call);
}

int RPDOF1(CoreCall& call, const CoreCallbacks& model) {
    if (call.INFO.state == CallState::failed) return refuse(call, {21});
    if (call.NEQ < 1) return refuse(call, {2, {}, {call.NEQ}});
    if (call.INFO.state == CallState::start) {
        if (!start(call, model)) return endFailedCall(call);
        call.INFO.state = CallState::resume;
        call.IDID = CallStatus::reached;
        if (call.T == call.TOUT) return 0;
    }

    const double snap = 1e-9 * std::max(std::abs(call.TOUT - call.T), std::abs(call.TOUT));
    double lastGood = call.T;
    call.state.fixedStep.GOLD = call.state.fixedStep.GNEW;
    for (bool last = false; !last;) {
        const double stepStart = call.T;
        const StepEnd end = nextStepEnd(call, snap);
        if (end.last && model.keepStepValues)
            model.keepStepValues(latestEvaluation(call, end.time - stepStart));
        if (!takeStep(call, model, end.time, lastGood)) return fail(call, lastGood);
        if (call.IDID == CallStatus::errorTests) {
            call.INFO.state = CallState::failed;
            return 0;
        }
        if (!lookForEvents(call, model, stepStart)) return fail(call, lastGood);
        last = end.last || call.IDID != CallStatus::reached || call.T >= call.nextTimeEvent;
    }
    return 0;
}
