/*
 * Supplies the values of the model inputs during a simulation, from a trajectory file or from
 * polynomials that a host continues. dsuLoad reads the file and ties its signals to the names of
 * the inputs; dsuEvaluate then fills U for a given time, and the event methods pass on the jumps
 * of the trajectory. They share the InputSignals of the current instance. Polynomials go before
 * the trajectory, and without either U stays as it is.
 */
#include "results/input_signals.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include "signals/signal_queries.h"
#include <cerrno>
#include <cmath>
#include <cstring>
#include <new>

static InputSignals& inputSignals() { return simInstance().inputs; }

// Loading

static std::vector<std::string> inputNames() {
    std::vector<std::string> names;
    for (int i = 0; i < sigInputCount(); i++) names.push_back(sigInputName(i));
    return names;
}

// One name a line, as far as a message may go.
static std::string withNames(std::string text, const std::vector<std::string>& names) {
    // Five covers the three spaces, the line end and one to spare. The first name that does not
    // fit ends the list, even if a shorter one follows.
    const size_t longest = 1500, lineEnds = 5;
    for (const std::string& name : names) {
        if (text.size() + name.size() + lineEnds >= longest) break;
        text += "   " + name + '\n';
    }
    return text;
}

static int reportNoFile(const std::string& path, const std::vector<std::string>& names, bool printWarnings) {
    // Read first, since the calls below may change errno.
    const std::string systemError = std::strerror(errno);
    // The reader's message tells the cases apart. If the file was opened but not read, that
    // message is printed before the buffer is overwritten.
    const bool isClosed = amatMessageBuffer().starts_with("Not possible to open file");
    if (!isClosed) simMessage(1, amatMessageBuffer());
    const std::string reason = isClosed ? "could not be opened\n(" + systemError + ")" : "could not be read";
    amatMessageBuffer() =
        withNames(clocSprintf("The following model input signals are assumed to be at their start-value "
                              "during\nsimulation, since file \"%s\" %s:\n",
                              path.c_str(), reason.c_str()),
                  names);
    if (printWarnings) simMessage(1, amatMessageBuffer());
    return -1;
}

static void prepareEvaluation(InputSignals& inputs, const std::string& path,
                              const std::vector<std::string>& names, double startTime, bool printWarnings) {
    // 1: some inputs are not in the file, and the message buffer has their names. Above 1 the
    // trajectory is dropped, so dsuEvaluate does not use it.
    const int result = atrajEvalInit(*inputs.trajectory, &names, startTime);
    if (result == 1 && printWarnings)
        simMessage(1, clocSprintf("The following model input signals are not defined by the trajectory "
                                  "on\nfile \"%s\" and are assumed to be at their start-value during "
                                  "simulation:\n%s",
                                  path.c_str(), amatMessageBuffer().c_str()));
    if (result > 1) {
        simMessage(1, amatMessageBuffer());
        inputs.trajectory.reset();
    }
}

int dsuLoad(const std::string& givenPath, double startTime, bool printWarnings, bool& indexAbscissa) {
    const int hardwareClock = 5;
    InputSignals& inputs = inputSignals();
    inputs.trajectory.reset();
    indexAbscissa = false;
    const std::vector<std::string> names = inputNames();
    if (names.empty() || simInstance().method.grid == hardwareClock) return 0;

    const std::string path = givenPath.empty() ? "dsu.txt" : givenPath;
    simMessage(0, clocSprintf("... \"%.300s\" loading (input signals u)\n", path.c_str()));
    // Cleared so that an ENOMEM below can't be left from an earlier call.
    errno = 0;
    inputs.trajectory = atrajRead(path, MatrixType::doubleMatrix);
    if (!inputs.trajectory && errno == ENOMEM) throw std::bad_alloc();    // it would be another run
    if (!inputs.trajectory) return reportNoFile(path, names, printWarnings);
    // Asked before the next call, which may drop the trajectory.
    indexAbscissa = atrajSignalName(*inputs.trajectory, 0) == "Index";
    prepareEvaluation(inputs, path, names, startTime, printWarnings);
    return 0;
}

void dsuFree() { inputSignals().trajectory.reset(); }

// Evaluation

void dsuEvaluate(double T, double* U) {
    InputSignals& inputs = inputSignals();
    if (inputs.derivatives.highestOrder > 0)
        dsuFromDerivatives(T, U);
    else if (inputs.trajectory)
        atrajEvalDouble(*inputs.trajectory, T, U);
}

void dsuFromDerivatives(double T, double* U) {
    InputDerivatives& d = inputSignals().derivatives;
    if (d.highestOrder == 0 || std::isnan(d.anchorTime) || T == d.evaluatedTime) return;
    d.evaluatedTime = T;
    // Before the anchor the inputs have their values at the anchor.
    const double dt = std::max(T - d.anchorTime, 0.0);
    for (int j = 0; j < d.nInputs; j++) {
        double change = 0;
        // Horner's scheme for the Taylor sum, highest order first. With dt = 2 and derivatives 3
        // and 4, order 2 gives (0 + 4) * 2 / 2 = 4 and order 1 gives (4 + 3) * 2 / 1 = 14, the
        // same as 3 * 2 + 4 * 2 * 2 / 2.
        for (int k = d.highestOrder; k > 0; k--) change = (change + d.values[k * d.nInputs + j]) * dt / k;
        U[j] = d.values[j] + change;
    }
}

// Jumps

void dsuNextEvent(double& nextTime, bool& pending) {
    const InputSignals& inputs = inputSignals();
    if (!inputs.trajectory) return;
    int isPending = 0;
    nextTime = atrajNextEvent(*inputs.trajectory, isPending);
    pending = isPending;
}

void dsuEventDone() {
    InputSignals& inputs = inputSignals();
    if (inputs.trajectory) atrajEventDone(*inputs.trajectory);
}
