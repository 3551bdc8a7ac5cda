/*
 * Evaluates the model at the start point with given tuners and turns its outputs into scaled
 * residues. The tuners are written through their pointers, then blockF, blockG and blockP run in
 * this order, and the residues are read back through the output pointers. A search takes
 * ivpEvaluate, which counts every point as a restart; ivpEvaluateFinally passes pending events
 * first if values are known, and may ignore a terminate command.
 */
#include "initial/initial_problem.h"
#include "instance/sim_instance.h"
#include <algorithm>
#include <cmath>

// Relative where the target is large enough: 102 against 100 gives 0.02, and so does -102 against
// -100. Near a target of 0 the scale takes over, which avoids dividing by almost nothing.
double ivpDeviation(double value, double target, double scale) {
    return std::abs(target) > 1e-4 * scale ? value / target - 1 : (value - target) / scale;
}

// Evaluation

static void setTuners(IvpData& ivp) {
    for (int i = 0; i < ivp.nTuner(); i++) *ivp.tunerPointer[i] = ivp.tuner[i];
}

static int finalStatus(int status) {
    if (status != Status::terminate) return status;
    const bool goesOn = simIUSER().knownValues;
    modelMessage(goesOn ? "Ignoring terminate at starting point and continuing simulating."
                        : "Error: Terminate command at starting point.");
    return goesOn ? 0 : status;
}

static bool ivpEvaluateModel(bool final) {
    RunState& run = simInstance().run;
    SignalRow& row = run.row;
    const BlockPoint start = run.startPoint();
    CallInfo info;
    const auto succeeded = [final](int status) { return (final ? finalStatus(status) : status) == 0; };

    const int status =
        row.NX > 0 ? blockF(info, {start.T, start.X, run.zeroXD.data(), start.U}, start.XD) : 0;
    // Only blockF may also report the end of an event; the other two must give 0. A part of the
    // model without variables is skipped and counts as done.
    if ((endedAnEvent(status) || succeeded(status)) &&
        (row.NY == 0 || succeeded(blockG(info, start, row.Y()))) &&
        (row.NW == 0 || succeeded(blockP(info, start, row.W()))))
        return true;
    simMessage(2, "error when evaluating model.\n");
    return false;
}

bool ivpEvaluate(IvpData& ivp) {
    simIUSER().restartCounter++;
    setTuners(ivp);
    return ivpEvaluateModel(false);
}

EventOutcome ivpPassEvent() {
    RunState& run = simInstance().run;
    CallInfo info;
    double TEVENT = run.core.T;
    return blockV(info, run.startPoint(), TEVENT);
}

// Where a run goes on, an event may be due that the last run did not handle any more. After it the parameters
// count as if somebody had just set them, since the last run may have had others. Only then has everything
// changed that changes at events.
bool ivpEvaluateFinally(IvpData& ivp) {
    setTuners(ivp);
    if (simIUSER().knownValues) {
        if (ivpPassEvent() == EventOutcome::failure) return false;
        simIUSER().restartCounter++;
        if (ivpPassEvent() == EventOutcome::failure) return false;
    }
    return ivpEvaluateModel(true);
}

// Residues

bool ivpEvaluateResidues(IvpData& ivp) {
    if (!ivpEvaluate(ivp)) return false;
    // Collected apart, because nResidue() is the size of ivp.residue and must not grow in the
    // loop. It also leaves the last finite residues in place when this point has none.
    std::vector<double> residue;
    for (int j = 0; j < ivp.nResidue(); j++)
        residue.push_back(ivpDeviation(*ivp.fixedOutputPointer[j], ivp.fixedOutput[j], ivp.residueScale[j]));
    const bool areNumbers = std::ranges::all_of(residue, [](double r) { return std::isfinite(r); });
    if (areNumbers) ivp.residue = residue;
    return areNumbers;
}

// The sum of the absolute values, so 0.01 and -0.02 give 0.03 and do not cancel out.
double ivpResidueNorm(const IvpData& ivp) {
    double norm = 0;
    for (const double residue : ivp.residue) norm += std::abs(residue);
    return norm;
}
