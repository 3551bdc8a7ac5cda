#include "instance/instance_services.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include <cmath>
#include <limits>

// Texts. Each instance has its own, so they need no copies.

static const size_t longestText = 500;

static bool hasText(const SimInstance& instance, int category, int index) {
    return instance.services.stringsOpen && category == Category::stringParameter && index >= 0 &&
           size_t(index) < instance.block.vectors.strings.size();
}

int instStringVarsAlloc() {
    SimInstance& instance = simInstance();
    if (instance.services.stringsOpen) return -1;
    for (std::string& text : instance.block.vectors.strings) text = text.substr(0, longestText);
    instance.services.stringsOpen = true;
    return 0;
}

void instStringVarsFree() { simInstance().services.stringsOpen = false; }

const char* instGetString(SimInstance* instance, int category, int index) {
    const bool known = instance && hasText(*instance, category, index);
    return known ? instance->block.vectors.strings[index].c_str() : nullptr;
}

int instSetString(SimInstance* instance, int category, int index, const std::string& text) {
    if (!instance) return 0;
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

int instInputDerivativeSet(int order, SimInstance* instance, int input, double value) {
    if (!instance) return -1;
    const int nInputs = instance->run.row.NU;
    if (order < 1 || order > maxOrder || input < 0 || input >= nInputs) return -1;
    InputDerivatives& d = instance->inputs.derivatives;
    if (d.nInputs != nInputs) {
        try {
            d = {.nInputs = nInputs, .values = std::vector<double>(size_t(maxOrder + 1) * nInputs)};
        } catch (const std::bad_alloc&) {
            return -1;
        }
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
        if (!complaint.empty())
            simMessage(1, complaint);
        else if (instInputDerivativeSet(orders[i], instance, indexOf(inputs[i]), values[i]))
            return 0;
    }
    return 1;
}

void instInputDerivativesAnchor(SimInstance* instance, double time) {
    if (!instance || instance->inputs.derivatives.highestOrder == 0) return;
    InputDerivatives& d = instance->inputs.derivatives;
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
    instance.services.previousOutputs.time = row.time();
    instance.services.previousOutputs.Y.assign(row.Y(), row.Y() + row.NY);
}

// The model may have been evaluated since the time that the integrator knows of, and without its outputs.
void integKeepStepValues(double) {
    RunState& run = simInstance().run;
    blockG(run.integCallInfo, run.row.point(), run.row.Y());
    instKeepOutputs();
}

static double outputDerivative(SimInstance& instance, int output) {
    const PreviousOutputs& previous = instance.services.previousOutputs;
    SignalRow& row = instance.run.row;
    const double dt = row.time() - previous.time;
    const bool moved = !previous.Y.empty() && std::abs(dt) >= std::numeric_limits<double>::epsilon();
    return moved ? (row.Y()[output] - previous.Y[output]) / dt : 0;
}

int GetRealOtuputDerivatives(SimInstance* instance, std::span<const ValueReference> outputs,
                             const int* orders, double* values) {
    if (!instance) return 0;
    const InstanceInUse inUse(*instance);
    for (size_t i = 0; i < outputs.size(); i++) {
        const int output = indexOf(outputs[i]);
        if (orders[i] != 1)
            simMessage(1, clocSprintf("GetRealOtuputDerivatives: order of #r%d# is %d. Only Order 1 is "
                                      "suported for output derivatives, no otuput derivaive will be set for "
                                      "this variable",
                                      outputs[i], orders[i]));
        else if (categoryOf(outputs[i]) != Category::output)
            values[i] = 0;
        else if (output >= instance->run.row.NY)
            simMessage(2, clocSprintf("GetRealOtuputDerivatives: valuereference #r%d# is not valid. Ignoring",
                                      outputs[i]));
        else
            values[i] = outputDerivative(*instance, output);
    }
    return 1;
}
