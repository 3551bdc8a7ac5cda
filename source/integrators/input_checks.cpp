/*
 * Checks the input that several integrators share and turns a fault into a message with its
 * values. The first fault found is the one reported.
 */
#include "integrators/input_checks.h"
#include "messages/numbered_messages.h"

InputFault toleranceFault(const CoreCall& call) {
    for (int i = 0; i < call.NEQ; i++) {
        if (call.RTOL[i] < 0) return {6};
        if (call.ATOL[i] < 0) return {7};
    }
    return {};
}

InputFault bandFault(const CoreCall& call) {
    const int ML = call.intControl.ML, MU = call.intControl.MU;
    if (ML < 0 || ML >= call.NEQ) return {16, {}, {ML}};
    if (MU < 0 || MU >= call.NEQ) return {17, {}, {MU}};
    return {};
}

InputFault crossingFault(const CoreCall& call) {
    if (call.NG < 0) return {19, {}, {call.NG}};
    // The message counts the elements from 1.
    for (int i = 0; i < call.NG; i++)
        if (call.JCROSS[i] < -1 || call.JCROSS[i] > 1) return {23, {double(call.JCROSS[i])}, {i + 1}};
    return {};
}

int refuse(CoreCall& call, const InputFault& fault) {
    // The integrators test this state first, so later calls are refused as well until it is set
    // anew.
    call.INFO.state = CallState::failed;
    return rpderr_(fault.message, fault.reals, fault.ints);
}
