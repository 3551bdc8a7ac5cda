/*
 * Screens a call and returns the first fault found, as a number with the values concerned; an
 * empty InputFault means none. bdfFault leads: a start has its sizes checked first, because later
 * checks loop over NEQ. Starts and resumed calls then share the tests of the tolerances. They part
 * again at the end, where a start is judged by T and the way to TOUT, a resumed call by the
 * history in BdfState.
 */
#include "integrators/bdf/checks.h"
#include "integrators/error_norms.h"
#include <algorithm>
#include <cmath>

static InputFault sizeFault(const CoreCall& call) {
    const integIntControl& counts = call.intControl;
    if (call.method == Method::ODASSL) {
        if (call.NEQ < 1 || call.NRES < call.NEQ) return {37, {}, {call.NRES, call.NEQ}};
        // ML and MU are rows counted from 1 here, and MU may reach into the constraints, up to
        // NRES.
        if (call.INFO.equilibrate && (counts.ML < 1 || counts.MU > call.NRES)) return {16, {}, {counts.ML}};
        if (call.INFO.equilibrate && counts.MU < counts.ML) return {17, {}, {counts.MU}};
    } else {
        if (call.NEQ < 1) return {2, {}, {call.NEQ}};
        if (call.INFO.banded)
            if (const InputFault fault = bandFault(call)) return fault;
    }
    if (counts.MAXORD < 0 || counts.MAXORD > 5) return {3, {}, {counts.MAXORD}};
    return {};
}

static InputFault weightFault(const CoreCall& call) {
    if (const InputFault fault = toleranceFault(call)) return fault;
    const auto isZero = [](double tolerance) { return tolerance == 0; };
    if (std::all_of(call.RTOL.begin(), call.RTOL.end(), isZero) &&
        std::all_of(call.ATOL.begin(), call.ATOL.end(), isZero))
        return {8};
    return {};
}

static InputFault startFault(const CoreCall& call) {
    const double T = call.T, TOUT = call.TOUT, way = TOUT - T, TSTOP = call.realControl.TSTOP;
    // The negated comparison refuses NaN as well as 0. With ATOL 0, an unknown that starts at 0
    // would get the weight 0, by which the norms divide.
    for (int i = 0; i < call.NEQ; i++)
        if (!(call.RTOL[i] * std::abs(call.Y[i]) + call.ATOL[i] > 0)) return {13};
    if (std::abs(way) < 4 * UROUND * std::max(std::abs(T), std::abs(TOUT))) return {14, {TOUT, T}};
    if (way * call.realControl.H0 < 0) return {11, {TOUT, T}};
    if (!call.INFO.keepTSTOP) return {};
    if ((TSTOP - T) * way < 0) return {15, {TSTOP, T}};
    // The sign of way makes this hold in both directions: T = 0, TOUT = 10 and TSTOP = 5 give -5 *
    // 10 < 0, a fault.
    if ((TSTOP - TOUT) * way < 0) return {9, {TSTOP, TOUT}};
    return {};
}

static InputFault resumeFault(const CoreCall& call) {
    const BdfState& s = call.state.bdf;
    const double TSTOP = call.realControl.TSTOP;
    // H holds the direction of the history, which cannot turn: with H = 0.1 and T = 1, a TOUT of
    // 0.5 gives 0.05 > 0.
    if ((call.T - call.TOUT) * s.H > 0) return {11, {call.TOUT, call.T}};
    if (!call.INFO.keepTSTOP) return {};
    // Measured from TN and not from T, since the history may already reach further than the last
    // answer.
    if ((s.TN - TSTOP) * s.H > 0) return {15, {TSTOP, call.T}};
    if ((TSTOP - call.TOUT) * s.H < 0) return {9, {TSTOP, call.TOUT}};
    return {};
}

InputFault bdfFault(const CoreCall& call) {
    const bool starts = call.INFO.state == CallState::start;
    if (call.INFO.state == CallState::failed) return {21};
    if (starts)
        if (const InputFault fault = sizeFault(call)) return fault;
    if (call.T == call.TOUT) return {18, {call.T}};
    if (call.realControl.HMAX < 0) return {10, {call.realControl.HMAX}};
    if (call.method != Method::IDASSL)
        if (const InputFault fault = crossingFault(call)) return fault;
    if (const InputFault fault = weightFault(call)) return fault;
    return starts ? startFault(call) : resumeFault(call);
}
