#pragma once
#include "diagnostics/crossing_diagnostics.h"
#include "diagnostics/event_log.h"
#include "diagnostics/solver_summary.h"
#include "diagnostics/step_diagnostics.h"
#include "driver/model_libraries.h"
#include "driver/report.h"
#include "driver/run_control.h"
#include "dsblock/block_state.h"
#include "dsblock/work_storage.h"
#include "dsblock5/impulse_state.h"
#include "experiment/settings.h"
#include "instance/host_state.h"
#include "instance/model_state.h"
#include "instance/services_state.h"
#include "messages/log.h"
#include "results/input_signals.h"
#include "results/result_writer.h"
#include "signals/signal_table.h"
#include "simulation/run_state.h"
#include "visit_fields.h"

// All state of a run: one record for each group of the runtime, which alone writes it. Source files include
// this header, others never do.
struct SimInstance {
    MessageLog log;
    ExperimentValues experiment;
    MethodValues method;
    OutputSettings output;
    SignalStore signals;
    BlockState block;
    ModelState modelState;
    ImpulseState impulses;
    EventLog eventLog;
    StepDiagnostics stepDiagnostics;
    CrossingDiagnostics crossings;
    SolverSummary solverSummary;
    WorkStorage work;
    RunState run;
    ResultWriter results;
    InputSignals inputs;
    HostState host;
    ServicesState services;
    RunTimes times;
    RunControl runControl;
    ModelLibraries libraries;
};

// What a run goes on from, with the state of the model in place. Files with what they hold, streams,
// callbacks and external objects stay as they are.
void visitFields(SimInstance& i, auto&& visitor) {
    visitEach(i, visitor, i.experiment, i.method, i.signals, i.block, i.impulses, i.crossings, i.run,
              i.inputs, i.host, i.services,
              leftOut(i.log, i.output, i.modelState, i.eventLog, i.stepDiagnostics, i.solverSummary, i.work,
                      i.results, i.times, i.runControl, i.libraries));
    visitor(modelInstance());
    modelVisitMemory(i.block.model.description, visitor);
}

SimInstance& simInstance();    // the current one; without one, that of the program
SimInstance& simInstanceOfProgram();
SimInstance& simSetInstance(SimInstance& instance);
void simClearInstance();

// Makes an instance the current one for as long as a call of its host lasts, with its state of the model.
class InstanceInUse {
public:
    explicit InstanceInUse(SimInstance& instance);
    ~InstanceInUse();
    InstanceInUse(const InstanceInUse&) = delete;
    InstanceInUse& operator=(const InstanceInUse&) = delete;

private:
    SimInstance* const before;
};

void simInstanceReset(int suppress = 0);

Iuser& simIUSER();
Duser& simDUSER();
bool simTraces(int bits);    // whether one of them is set in the trace word
