#include "simulation/output_point.h"
#include "instance/sim_instance.h"
#include "simulation/method_registry.h"
#include "simulation/model_callbacks.h"

// DASSL tells the model of each point, unless it did so on the way there.
static void announcePoint(RunState& run) {
    if (run.announcedStep != run.core.T) integStepAccepted(run, run.core.T);
    run.announcedStep = -std::numeric_limits<double>::infinity();
}

bool integOutputPoint() {
    RunState& run = simInstance().run;
    const OutputSettings& output = simInstance().output;
    SignalRow& row = run.row;
    CallInfo& info = run.integCallInfo;
    evaluateInputs(run, run.core.T);
    if (evaluateDerivatives(run)) return false;
    const bool isRead = output.ly || simInstance().host.libraryStyle;    // a host reads what it likes
    if (isRead && blockG(info, row.point(), row.Y())) return false;

    // After a failure of the rest the point is stored, and the run ends.
    const int IERR = blockP(info, row.point(), row.W());
    run.afterResults = IERR ? RunStatus::failed : RunStatus::outputPoint;
    if (run.core.method == Method::DASSL) announcePoint(run);
    if (output.lperf) integMethodStatistics();
    run.counters.nResultPoints++;
    run.resultState = ResultState::row;
    return true;
}

bool integTerminate(double* Y) {
    RunState& run = simInstance().run;
    SignalRow& row = run.row;
    const bool succeeded = run.status == RunStatus::ended || run.status == RunStatus::terminated;
    const int IERR = blockT(succeeded, {run.core.T, row.X(), row.XD(), row.U()}, Y);
    return IERR == 0 || IERR == Status::terminate || endedAnEvent(IERR);
}
