/*
 * Sets up a call of the integrator core for a test problem and drives it to an output. The
 * constructor fills the call from the problem and makes callbacks that evaluate and count it; a
 * test may then change call and model before it goes on. advance() repeats the core call through
 * warnings, callOnce() makes one call and shows its status, and error() measures the result.
 */
#pragma once
#include "integrators/core.h"
#include "problems.h"
#include <algorithm>
#include <stdexcept>

// A problem under way with one of the methods, called as the run driver calls it.
struct Integration {
    CoreCall call;
    CoreCallbacks model;
    // Held by reference, so the problem has to outlive the run.
    const Problem& problem;
    // The evaluation that brings the count to maxEvaluations already answers stop: a limit of 10
    // leaves 9 good ones.
    int evaluations = 0, maxEvaluations = 1'000'000;    // counted by the problem

    Integration(int method, const Problem& problem, double RTOL, double ATOL) : problem(problem) {
        const int n = problem.size();
        call.method = method;
        call.NEQ = call.NRES = call.NF1 = call.inlineStates = n;
        call.T = problem.T;
        call.TOUT = problem.TOUT;
        call.Y = call.YP = problem.start;
        call.RTOL.assign(n, RTOL);
        call.ATOL.assign(n, ATOL);
        call.INFO.stiff = method == 3;
        if (method >= 11 && method <= 14) call.realControl.HMAX = 0.01;
        call.gridStart = problem.T;
        call.realControl.tReached = problem.T;
        // Needs T and Y, and YP at its full size, because it writes the slope straight into YP.
        restart();

        model.F = [this, f = problem.derivatives](Purpose, double t, const double* y, double* yp) {
            f(t, y, yp);
            return ++evaluations < maxEvaluations ? Evaluation::done : Evaluation::stop;
        };
        // The residual is f(t, y) - y'. This callback and FPROB look up model.F at each call, so a
        // test that replaces F changes them too.
        model.RES = [this](Purpose purpose, double t, const double* y, const double* yp, double* delta) {
            const Evaluation result = model.F(purpose, t, y, delta);
            for (int i = 0; i < call.NEQ; i++) delta[i] -= yp[i];
            return result;
        };
        // Without f there is nothing to evaluate, and nothing is counted.
        model.FPROB = [this](Purpose purpose, double t, const double* y, double* f, double*, double*) {
            return f ? model.F(purpose, t, y, f) : Evaluation::done;
        };
    }
    // The callbacks hold this, so those of a copy would still work on the first object.
    Integration(const Integration&) = delete;

    // As after an event.
    void restart() {
        call.INFO.state = CallState::start;
        // Asks the problem and not model.F, so a test's own F is not used and the evaluation is
        // not counted.
        problem.derivatives(call.T, call.Y.data(), call.YP.data());
    }

    void watch(std::vector<int> directions, void (*crossings)(double t, const double* y, double* G)) {
        call.NG = int(directions.size());
        call.JCROSS = directions;
        call.JROOT.assign(call.NG, 0);
        model.G = [crossings](double t, const double* y, double* G) {
            crossings(t, y, G);
            return Evaluation::done;
        };
    }

    // Goes on to TOUT or to an event, through all warnings. False after a failure.
    bool advance(double TOUT) {
        call.TOUT = TOUT;
        for (;;) {
            if (callCore(call, model) != 0) return false;
            if (int(call.IDID) > 0) return true;
            const CallStatus warnings[] = {CallStatus::muchWork, CallStatus::tolerancesTooSmall,
                                           CallStatus::stiff, CallStatus::denseOutput};
            if (std::find(std::begin(warnings), std::end(warnings), call.IDID) == std::end(warnings))
                return false;
            if (evaluations >= maxEvaluations) return false;
            call.INFO.state = CallState::resume;
            // A warning may come right at TOUT. Another call would then have no way to go and
            // could fail.
            if (call.T == TOUT) return true;
        }
    }

    // A single call. The next one goes on, whatever the status.
    CallStatus callOnce(double TOUT) {
        call.TOUT = TOUT;
        if (callCore(call, model) != 0) throw std::runtime_error("the call failed for good");
        // Unlike advance(), this resumes after every negative status, so a test can see what
        // follows a failure.
        if (int(call.IDID) < 0) call.INFO.state = CallState::resume;
        return call.IDID;
    }

    // Largest deviation from the given values in units of relative |y| + absolute.
    double error(const std::vector<double>& expected, double relative, double absolute) const {
        double largest = 0;
        for (int i = 0; i < call.NEQ; i++) {
            // With an expected value of 2, relative 1e-3 and absolute 1e-4 the unit is 2.1e-3.
            // Tests ask for a result below 1.
            const double deviation =
                std::abs(call.Y[i] - expected[i]) / (relative * std::abs(expected[i]) + absolute);
            if (!(deviation <= largest)) largest = deviation;
        }
        return largest;
    }
};
