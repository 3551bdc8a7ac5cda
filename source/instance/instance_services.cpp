/*
 * Gives a host access to the texts of string parameters, takes the derivatives it sets for inputs
 * and works out those of outputs. Input derivatives go into a table with a row for each order; at
 * the start of a step the anchor fills row 0 with the present inputs, so that the polynomials
 * begin there. For outputs, instKeepOutputs notes a point and its parameters before the run goes
 * on. The outputs there are evaluated only when a derivative is asked for, then kept until the
 * next point is noted.
 */
#include "instance/instance_services.h"
#include "instance/host_call.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include <cmath>
#include <limits>

// Texts. Each instance has its own, so they need no copies.

static bool hasText(const SimInstance& instance, int category, int index) {
    return instance.services.stringsOpen && category == Category::stringParameter && index >= 0 &&
           size_t(index) < instance.block.vectors.strings.size();
}

int instStringVarsAlloc() {
    SimInstance& instance = simInstance();
    if (instance.services.stringsOpen) return -1;
    // Snapshots reserve longestText characters for each text, so a longer one would change their
    // size.
    for (std::string& text : instance.block.vectors.strings) text = text.substr(0, longestText);
    instance.services.stringsOpen = true;
    return 0;
}

void instStringVarsFree() { simInstance().services.stringsOpen = false; }

// The pointer leads into the text that the instance holds, so it is good at most until
// instSetString replaces that text.
const char* instGetString(SimInstance* instance, int category, int index) {
    const bool known = instance && hasText(*instance, category, index);
    return known ? instance->block.vectors.strings[index].c_str() : nullptr;
}

int instSetString(SimInstance* instance, int category, int index, const std::string& text) {
    if (!instance) return 0;
    // The Jacobian and simIUSER belong to the current instance, so this one has to be current
    // before either is touched.
    const InstanceInUse inUse(*instance);
    instJacobianOutdated();
    if (!hasText(*instance, category, index)) return 0;

    const SignalValues& values = instance->signals.values;
    if (values.started) simIUSER().restartCounter++;
    instance->block.vectors.strings[index] = text.substr(0, longestText);
    if (values.changed) values.changed(category, index, 0);
    return 1;
}

// Derivatives of inputs

static const int maxOrder = 12;

// Lays the table out as maxOrder + 1 rows of nInputs values, all 0. With 2 inputs it has 13 * 2 =
// 26 values, and order 3 of input 1 is at 3 * 2 + 1 = 7. A table of the right width keeps its
// values; another width drops what was set.
static void makeRoom(InputDerivatives& d, int nInputs) {
    if (d.nInputs == nInputs) return;
    d = {.nInputs = nInputs, .values = std::vector<double>(size_t(maxOrder + 1) * nInputs)};
}

int instInputDerivativeSet(int order, SimInstance* instance, int input, double value) {
    if (!instance) return -1;
    const int nInputs = instance->run.row.NU;
    if (order < 1 || order > maxOrder || input < 0 || input >= nInputs) return -1;
    InputDerivatives& d = instance->inputs.derivatives;
    try {
        makeRoom(d, nInputs);
    } catch (const std::bad_alloc&) {
        return -1;
    }
    d.highestOrder = std::max(d.highestOrder, order);
    d.values[size_t(order) * nInputs + input] = value;
    return 0;
}

// What keeps the derivative of an input from being stored, if anything does.
static std::string inputComplaint(ValueReference reference, int order) {
    if (order < 1)
        return clocSprintf("SetRealInputDerivatives: order of #r%d# is %d which is less than 1, no input "
                           "derivaive will be set for this variable",
                           reference, order);
    if (order > maxOrder)
        return clocSprintf("SetRealInputDerivatives: max order is %d order of #r%d# is %d which is more than "
                           "12, no input derivaive will be set for this variable",
                           maxOrder, reference, order);
    if (categoryOf(reference) != Category::input)
        return clocSprintf("SetRealInputDerivatives: variable #r%d# is not an input, no input derivaive will "
                           "be set for this variable",
                           reference);
    return "";
}

int SetRealInputDerivatives(SimInstance* instance, std::span<const ValueReference> inputs, const int* orders,
                            const double* values) {
    if (!instance) return 0;
    const InstanceInUse inUse(*instance);
    for (size_t i = 0; i < inputs.size(); i++) {
        const std::string complaint = inputComplaint(inputs[i], orders[i]);
        // A complaint costs only this entry. A number beyond the inputs or a lack of memory ends
        // the call with 0, and the entries before it stay stored.
        if (!complaint.empty())
            simMessage(1, complaint);
        else if (instInputDerivativeSet(orders[i], instance, indexOf(inputs[i]), values[i]))
            return 0;
    }
    return 1;
}

void instInputDerivativesAnchor(SimInstance* instance, double time) {
    if (!instance) return;
    InputDerivatives& d = instance->inputs.derivatives;
    makeRoom(d, instance->run.row.NU);    // before somebody needs it: snapshots keep their size
    if (d.highestOrder == 0) return;
    std::copy_n(instance->run.row.U(), d.nInputs, d.values.begin());
    d.anchorTime = d.evaluatedTime = time;
}

void instInputDerivativesFree(SimInstance* instance) {
    if (instance) instance->inputs.derivatives = {};
}

// Derivatives of outputs

void instKeepOutputs() {
    SimInstance& instance = simInstance();
    SignalRow& row = instance.run.row;
    PreviousOutputs& previous = instance.services.previousOutputs;
    // Time, states and inputs lie one after the other in the row, right before the outputs, so one
    // range takes them all.
    previous.point.assign(&row.time(), row.Y());
    previous.DP = instance.block.vectors.DP;
    previous.Y.clear();
}

// The model may have been evaluated since the time that the integrator knows of.
void integKeepStepValues(double) { instKeepOutputs(); }

// Overwrites the parameters and the restart counter of the block, so it must run inside
// simAskModel, which puts them back. If it fails, Y stays empty and the next request tries again.
static int evaluatePrevious(SimInstance& instance) {
    PreviousOutputs& previous = instance.services.previousOutputs;
    SignalRow& row = instance.run.row;
    BlockVectors& vectors = instance.block.vectors;
    std::ranges::copy(previous.DP, vectors.DP.begin());
    vectors.IUSER.restartCounter = modelInstance().lastRestartCount;    // what the host has set comes later
    std::vector<double> F(row.NX), Y(row.NY);
    CallInfo info;
    double* const X = previous.point.data() + 1;
    const BlockPoint point{previous.point[0], X, row.XD(), X + row.NX};
    if (blockF(info, point, F.data()) || blockG(info, point, Y.data())) return 1;
    previous.Y = Y;
    return 0;
}

int GetRealOtuputDerivatives(SimInstance* instance, std::span<const ValueReference> outputs,
                             const int* orders, double* values) {
    return hostCall(instance, [&](SimInstance& i) {
        const PreviousOutputs& previous = i.services.previousOutputs;
        SignalRow& row = i.run.row;
        // Before initialization the earlier point is not read; a dt of 0 then makes the
        // derivatives of outputs 0.
        const double dt = i.host.initialized ? row.time() - previous.point[0] : 0;
        const bool moved = std::abs(dt) >= std::numeric_limits<double>::epsilon();
        if (moved && previous.Y.empty() && simAskModel([&] { return evaluatePrevious(i); })) return 0;

        for (size_t k = 0; k < outputs.size(); k++) {
            const int output = indexOf(outputs[k]);
            // Another order, or an output number out of range, leaves values[k] as the host passed
            // it, and the call still returns 1. Otherwise, with an output of 3 at time 1 and 4 at
            // time 1.5, the result is (4 - 3) / 0.5 = 2.
            if (orders[k] != 1)
                simMessage(1,
                           clocSprintf("GetRealOtuputDerivatives: order of #r%d# is %d. Only Order 1 is "
                                       "suported for output derivatives, no otuput derivaive will be set for "
                                       "this variable",
                                       outputs[k], orders[k]));
            else if (categoryOf(outputs[k]) != Category::output)
                values[k] = 0;
            else if (output >= row.NY)
                simMessage(
                    2, clocSprintf("GetRealOtuputDerivatives: valuereference #r%d# is not valid. Ignoring",
                                   outputs[k]));
            else
                values[k] = moved ? (row.Y()[output] - previous.Y[output]) / dt : 0;
        }
        return 1;
    });
}
