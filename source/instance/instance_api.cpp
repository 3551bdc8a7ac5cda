/*
 * Carries out what a host program asks of its instance, from creation through settings, start and
 * files to the end. Work that touches the model goes through hostCall, so helpers that ask for the
 * current instance find the right one. The settings blocks in the host state only wait there:
 * startInstance joins them with the start values of the instance into one record, applies it,
 * searches initial values, opens the results and prepares the solver. The flag initialized tells
 * whether a run exists; terminating or reading an input file clears it, after which the next start
 * goes through all steps again.
 */
#include "instance/instance_api.h"
#include "driver/final_step.h"
#include "dsmodel/model_error.h"
#include "initial/initial_values.h"
#include "instance/host_call.h"
#include "instance/instance_services.h"
#include "instance/sim_instance.h"
#include "instance/snapshot.h"
#include "platform/clocks.h"
#include "simulation/run_input.h"
#include "simulation/run_setup.h"
#include "simulation/settings_check.h"
#include "solvers/solver_hooks.h"
#include <algorithm>
#include <array>
#include <bit>
#include <memory>
#include <new>
#include <utility>

// The guard object is built before the work begins and destroyed after simGuarded has returned, so
// the instance is still the current one while a failure is being handled.
int hostCall(SimInstance* instance, const std::function<int(SimInstance&)>& work) {
    if (!instance) return 0;
    const InstanceInUse inUse(*instance);
    return simGuarded([&] { return work(*instance); });
}

static void announceFile(const std::string& path, const std::string& what) {
    simMessage(0, "... \"" + path + "\" " + what + "\n");
}

// The experiment: what the host asks for, and the start values of the instance.
static SimInput experimentOf(const SimInstance& instance) {
    // simInputFromInstance takes no argument and reads the current instance, so this one must be
    // in use already. The four assignments then let the wishes of the host and the start values
    // win over what the record held.
    SimInput record = simInputFromInstance();
    record.experiment = instance.host.experimentBlock;
    record.method = instance.host.methodBlock;
    record.output = instance.host.outputBlock;
    record.entries = instance.signals.initialValues;
    return record;
}
static void takeSettings(HostState& host, const SimInput& record) {
    host.experimentBlock = record.experiment;
    host.methodBlock = record.method;
    host.outputBlock = record.output;
}

// Creation

// The model learns of a new value at the next step. A new parameter changes what was computed from it.
static void noteNewValue(SimInstance& instance, int category) {
    // Comes before the early return, so that a value set before the start or an output also makes
    // the derivatives outdated.
    instance.services.jacobian.outdated = true;
    // Without a run there is nothing to correct, since the start reads all values anyway. The
    // lines below concern a run under way: only a parameter raises the restart counter, while
    // states and inputs just discard the computed level and set the flag valuesSet.
    if (!instance.host.initialized || category == Category::output) return;
    if (category == Category::parameter) instance.block.vectors.IUSER.restartCounter++;
    instance.run.integCallInfo.computedLevel = 0;
    instance.block.vectors.IUSER.valuesSet = 1;
}

// With a program name and without suppression the function returns before the streams are stored.
// The streams of the host are therefore taken in two cases: there is no program name, or the
// output is suppressed.
static void openLog(SimInstance& instance, const char* logPath, const char* programName,
                    std::FILE* infoStream, std::FILE* errorStream) {
    MessageLog& log = instance.log;
    simOpenLog(programName ? programName : "????", logPath ? logPath : "");
    if (programName) simSetLinePrefix();
    if (programName && !log.outputSuppressed) return;
    log.infoStream = infoStream;
    log.errorStream = errorStream;
}

// Returns 1 on success, the reverse of integInit and instStringVarsAlloc, where 0 means success.
// It reads outputSuppressed and waitsForEvents, so both must be settled before the call.
static int setUpModel(SimInstance& instance) {
    if (integInit()) return 0;
    if (!instance.log.outputSuppressed) blockCallbacks().runControl = runctlPoll;
    if (instance.runControl.waitsForEvents)
        blockCallbacks().beforeEvent = [](const ModelCallArguments& call) {
            runctlCheckRequest(&call.time, call.X, call.DP, call.W);
            return false;
        };
    solverHooks().solved = simSetNonlinearTag;
    // The callback keeps a reference to the instance. That holds because the instance lives on the
    // heap and stays at its address until simApiFree, and the callback is stored in the instance
    // itself.
    instance.signals.values.changed = [&instance](int category, int, double) {
        noteNewValue(instance, category);
    };
    // Gives the three settings blocks their first contents, so a host that changes only one of
    // them starts with the others as they are here.
    takeSettings(instance.host, simInputFromInstance());
    return instStringVarsAlloc() == 0;
}

// Runs outside hostCall, as there is no instance yet that could be the current one. Lack of memory
// therefore has to be caught here and becomes a null pointer.
static std::unique_ptr<SimInstance> newInstance() {
    try {
        return std::make_unique<SimInstance>();
    } catch (const std::bad_alloc&) {
        return nullptr;
    }
}

SimInstance* simApiCreate(const HostHeader* hostHeader, const char* logPath, const char* resultPath,
                          const char* programName, std::FILE* infoStream, std::FILE* errorStream,
                          MessageCallback messageCallback, int runControl, const char* dllDirectory,
                          int suppress) {
    std::unique_ptr<SimInstance> instance = newInstance();
    // For a null instance hostCall returns 0 without doing the work, and simApiFree below accepts
    // null as well, so a failed allocation takes the same path as a failed setup.
    const int created = hostCall(instance.get(), [&](SimInstance& i) {
        simInstanceReset(suppress);
        i.host.libraryStyle = true;
        if (hostHeader) i.host.hostHeader = *hostHeader;
        if (resultPath) i.host.resultPath = resultPath;
        i.log.messageCallback = std::move(messageCallback);
        // 0 sets neither flag, 1 only continuous, 2 both. This precedes setUpModel, which installs
        // the event callback according to waitsForEvents.
        i.runControl.continuous = runControl != 0;
        i.runControl.waitsForEvents = runControl > 1;
        openLog(i, logPath, programName, infoStream, errorStream);
        if (programName) simMessage(0, std::string(programName) + " started\n");
        simLoadModelDlls(dllDirectory ? dllDirectory : "");
        return setUpModel(i);
    });
    // From here on the host owns the instance and has to give it back through simApiFree. After a
    // failure simApiFree takes it over instead, with status 0.
    if (created) return instance.release();
    simApiFree(instance.release(), 0);
    return nullptr;
}

SimInstance* simApiCreateDefault(const HostHeader* hostHeader, const char* logPath, const char* resultPath,
                                 const char* programName, std::FILE* infoStream, std::FILE* errorStream,
                                 MessageCallback messageCallback, int runControl) {
    return simApiCreate(hostHeader, logPath, resultPath, programName, infoStream, errorStream,
                        std::move(messageCallback), runControl, nullptr, 0);
}

// Start

static int findInitialValues(SimInput& record) {
    // The status is that of ivpSolve, and the caller treats only values above 0 as failure.
    // cpuStart stays in milliseconds while cpuInit is converted to seconds. The state scales are
    // read from the record after the search has worked on it.
    RunTimes& times = simInstance().times;
    times.cpuStart = cpuMilliseconds();
    const int status = ivpSolve(record, false, true);    // the next run starts from the same table
    times.cpuInit = (cpuMilliseconds() - times.cpuStart) / 1000;
    dsinStateScales(record, simInstance().run.xScale.data());
    return status;
}

// resOpen is called in all three cases, also when nothing will be written. Without a path lres is
// set to 0 through the reference, so the setting in the instance changes too and not just a local
// copy.
static bool openResults(SimInstance& instance) {
    const std::string& path = instance.host.resultPath;
    int& lres = instance.output.lres;
    if (path.empty()) {
        lres = 0;
        simMessage(0, "results will NOT be written since no file given.\n");
    } else if (lres) {
        announceFile(path, "creating (simulation result file)");
    } else {
        simMessage(0, "results will NOT be written to file \"" + path + "\", because \"lres=0\".\n");
    }
    return resOpen(path, false) == 0;
}

// Each setup function reports failure by a value other than 0, and the first failure ends the
// preparation. The results are already open at this point, so the caller has to close them when
// this returns false.
static bool prepareRun(SimInstance& instance, const SimInput& record) {
    if (simSolverSetup()) return false;
    simFixStateScaleSigns(record);
    if (integPrepare()) return false;
    diagWatchRun();
    instance.run.callbacks.keepStepValues = integKeepStepValues;
    return true;
}

// Stands for the parameters from which the model has made its tables and other objects; 1 if there are none.
static uint64_t numberOfStart(const SimInstance& instance) {
    const auto exists = [](const ExternalObjectSlot& slot) { return slot.object != nullptr; };
    // Without tables and external objects nothing was made from the parameters, so all such starts
    // share the number 1, whatever their parameters are.
    if (qarTables().empty() && std::ranges::none_of(modelExternalObjects(), exists)) return 1;
    const BlockVectors& v = instance.block.vectors;
    // The number is built from the bytes of the parameters and then from the texts, in their
    // order. The same parameters thus lead to the same number again.
    uint64_t number = mixBytes(1, v.DP.data(), std::span(v.DP).size_bytes());
    for (const std::string& text : v.strings) number = mixBytes(number, text.data(), text.size());
    return number;
}

// A second call during a run returns true at once and changes nothing. The flags that mark a run
// are set at the very end, so after a failure the next call begins again from the model reset.
bool startInstance(SimInstance& instance) {
    HostState& host = instance.host;
    if (host.initialized) return true;
    runctlBegin();
    simResetModel();
    host.startNumber = 0;
    simIUSER().knownValues = 0;
    SimInput record = experimentOf(instance);
    simInputApply(record);
    // The order matters: results are opened only after the settings were accepted and the initial
    // values found, so a start that fails earlier does not touch the result file.
    if (integCheckSettings() || findInitialValues(record) > 0 || !openResults(instance)) return false;
    if (!prepareRun(instance, record)) {
        resClose();
        return false;
    }
    simReport(Report::start);
    resReportOnSignal();
    instKeepOutputs();
    instJacobianOutdated();

    host.initialized = instance.signals.values.started = true;
    // Taken after the search for initial values, from the parameters as the run will use them.
    host.startNumber = numberOfStart(instance);
    host.loopEntered = false;
    host.answer = StepAnswer::reached;
    host.stepAnchor = instance.run.core.T;
    // 0 means that it is not yet known whether the steps of the host are multiples of the fixed
    // ones.
    host.stepAnchorState = 0;
    return true;
}

int simApiInitialize(SimInstance* instance) {
    return hostCall(instance, [](SimInstance& i) { return startInstance(i); });
}
void simApiInitializeOnly(SimInstance* instance) { simApiInitialize(instance); }

// End

// Between the steps a run has not ended by itself.
static void endRun(SimInstance& instance, bool succeeded) {
    RunState& run = instance.run;
    // A run standing at an output point becomes an ended one, while another status stays as it is.
    // Failure is applied last and overrides both.
    if (run.status == RunStatus::outputPoint) run.status = RunStatus::ended;
    if (!succeeded) run.status = RunStatus::failed;
}
static void forgetRun(SimInstance& instance) {
    // Has to look at initialized before the next line clears it, since input derivatives are freed
    // only where a run existed.
    if (instance.host.initialized) instInputDerivativesFree(&instance);
    instance.host.initialized = instance.host.loopEntered = instance.signals.values.started = false;
    instance.host.startNumber = 0;
}

// Can be called without a run: then the terminal section is skipped, but the results are closed
// and the model is reset all the same. The host's reset function is called after the results are
// closed and before the model is reset, while initialized still has its value.
int simApiTerminate(SimInstance* instance, int& flag) {
    return hostCall(instance, [&](SimInstance& i) {
        if (i.host.initialized) {
            endRun(i, flag != 0);
            // simTerminalSection stands first in the condition so that it runs even if flag is 0.
            // The result is 0 or 1: a flag of 5 becomes 1 if the section succeeds.
            flag = simTerminalSection() && flag;
        }
        if (resClose()) flag = 0;
        const HostHeader& header = i.host.hostHeader;
        if (header.version > 1 && header.reset) header.reset(&i);
        simResetModel();
        forgetRun(i);
        return 1;
    });
}

// Also serves an instance whose creation failed or that never started: it then reports nothing,
// but simEndRun is still called. The experiment is handed over only if the step loop was entered.
static void finish(SimInstance& instance, bool succeeded) {
    const HostState& host = instance.host;
    if (host.initialized) {
        endRun(instance, succeeded);
        simReport(succeeded ? Report::success : Report::failure);
    }
    const Options options;
    ProgramCall call{.options = options, .hasRun = host.loopEntered};
    if (call.hasRun) call.input = experimentOf(instance);
    simEndRun(call, succeeded);
}

int simApiFree(SimInstance* instance, int status, int, int) {
    if (!instance) return 2;
    // Takes ownership, so the instance is deleted on return, after simFreeModelState has used it.
    // The pointer of the host is invalid from then on.
    const std::unique_ptr<SimInstance> owned(instance);
    hostCall(instance, [&](SimInstance& i) {
        finish(i, status != 0);
        return 1;
    });
    simFreeModelState(*instance);
    return status;
}

// Settings

template <class Block> static Block zeros() {
    // Sets every byte to 0 and so bypasses default values that the block may declare for its
    // members.
    return std::bit_cast<Block>(std::array<char, sizeof(Block)>{});
}

void simApiGetExperiment(ExperimentValues& out, const SimInstance* instance) {
    out = instance ? instance->host.experimentBlock : zeros<ExperimentValues>();
}
void simApiSetExperiment(SimInstance* instance, const ExperimentValues& values) {
    if (instance) instance->host.experimentBlock = values;
}

static const int openEnd = 8;    // in the grid of a host

void simApiGetMethod(MethodValues& out, const SimInstance* instance) {
    out = instance ? instance->host.methodBlock : zeros<MethodValues>();
    // Puts the bit back that simApiSetMethod took out, so the host reads the grid it has set.
    if (instance && instance->host.hostFlag) out.grid |= openEnd;
}
void simApiSetMethod(SimInstance* instance, const MethodValues& values) {
    if (!instance) return;
    instance->host.methodBlock = values;
    // The bit is kept apart from the grid. A grid of 13 is stored as 5 with hostFlag true, and
    // simApiGetMethod returns 13 again. Reading an input file replaces methodBlock but leaves
    // hostFlag alone.
    instance->host.methodBlock.grid &= ~openEnd;
    instance->host.hostFlag = values.grid & openEnd;
}

void simApiGetOutput(OutputSettings& out, const SimInstance* instance) {
    out = instance ? instance->host.outputBlock : zeros<OutputSettings>();
}
void simApiSetOutput(SimInstance* instance, const OutputSettings& values) {
    if (instance) instance->host.outputBlock = values;
}

// Small things

SimInstance* simApiSetHostPointerA(SimInstance* instance, void* value) {
    if (instance) instance->host.hostPointerA = value;
    return instance;
}
SimInstance* simApiSetHostPointerB(SimInstance* instance, void* value) {
    if (instance) instance->host.hostPointerB = value;
    return instance;
}
void* simApiGetHostPointerA(const SimInstance* instance) {
    return instance ? instance->host.hostPointerA : nullptr;
}
void* simApiGetHostPointerB(const SimInstance* instance) {
    return instance ? instance->host.hostPointerB : nullptr;
}

void simApiMessage(SimInstance* instance, int level, const std::string& text) {
    hostCall(instance, [&](SimInstance&) { return simMessage(level, text); });
}

double simApiTime(const SimInstance* instance) {
    if (!instance) return 0;
    // Before the start there is no model time yet, so the host gets the StartTime it has asked
    // for.
    return instance->host.initialized ? instance->run.core.T : instance->host.experimentBlock.StartTime;
}

// Files

int simApiReadInput(SimInstance* instance, const std::string& path) {
    return hostCall(instance, [&](SimInstance& i) {
        SimInput record = simInputFromInstance();
        // The run is dropped before the file is read, so it is gone even if reading fails. Neither
        // the terminal section nor the reset function of the host is called on this path.
        forgetRun(i);
        resClose();
        announceFile(path, "loading (qarvion input file)");
        if (aqarvionRead(path, record)) {
            simMessage(2, amatMessageBuffer());
            return 0;
        }
        // The hook gets the record by reference and comes before the settings are taken, so what
        // it changes counts for the host settings and the instance alike.
        if (i.host.recordHook) i.host.recordHook(record);
        takeSettings(i.host, record);
        simInputApply(record);
        return 1;
    });
}

int simApiWriteInput(SimInstance* instance, const std::string& path) {
    return hostCall(instance, [&](SimInstance& i) {
        SimInput record = experimentOf(i);
        // With a run the start values in the record give way to the present ones; without one they
        // are written as they are.
        if (i.host.initialized) simInputFinalValues(record);
        if (i.host.recordHook) i.host.recordHook(record);
        announceFile(path, "creating (qarvion input file).");
        if (dsinWrite(path, false, record, "Generated by Qarvion") == 0) return 1;
        simMessage(2, amatMessageBuffer());
        return 0;
    });
}

// States look only at desiredCount, the default case at both arguments. With useDesired 0 and
// desiredCount 3 a state is continuing, but an output is free.
static int kindOf(int category, bool useDesired, int desiredCount) {
    switch (category) {
    case Category::parameter:
    case Category::input:
    case Category::stringParameter: return InitialKind::fixed;
    case Category::state: return desiredCount ? InitialKind::continuing : InitialKind::fixed;
    default: return useDesired && desiredCount > 0 ? InitialKind::continuing : InitialKind::free;
    }
}

int simApiSetInitialKinds(SimInstance* instance, int useDesired, int desiredCount) {
    if (!instance) return 0;
    if (instance->host.initialized) return 1;
    // Changes the start values kept in the instance, which experimentOf copies into the record of
    // the next start.
    for (InitialVariable& v : instance->signals.initialValues)
        v.kind = int8_t(kindOf(v.category, useDesired, desiredCount));
    return 0;
}

int simApiLinearize(SimInstance* instance, AlinearSystem& out) {
    return hostCall(instance, [&](SimInstance& i) {
        if (!startInstance(i)) return 0;
        // The record is taken after the start, and simInputFinalValues moves it to where the run
        // is, so the model is linearized there and not at the start values.
        SimInput reached = simInputFromInstance();
        simInputFinalValues(reached);
        return int(linLinearize(reached, out) == 0);
    });
}

// Texts

std::u16string utf8ToUtf16(const std::string& text) {
    std::u16string units;
    for (size_t i = 0; i < text.size();) {
        const unsigned char lead = text[i];
        // The first byte tells the length: below 0xc0 the byte stands alone, 0xc0 to 0xdf begins
        // two bytes, 0xe0 to 0xef three, and higher values four.
        const int length = lead < 0xc0 ? 1 : lead < 0xe0 ? 2 : lead < 0xf0 ? 3 : 4;
        // A character cut off at the end of the text is dropped, which also keeps the loop below
        // from reading past the end.
        if (i + length > text.size()) break;
        // The mask removes the length bits of the first byte, and each further byte adds six bits.
        // For e2 82 ac the value goes from 2 to 0x82 to 0x20ac.
        char32_t character = length == 1 ? lead : lead & (0x7f >> length);
        for (int k = 1; k < length; k++) character = character << 6 | (text[i + k] & 0x3f);
        i += length;
        if (character < 0x10000) {
            units += char16_t(character);
        } else {
            // 0xd7c0 is 0xd800 less 0x40, which takes off the 0x10000 that a surrogate pair leaves
            // out. 0x1f600 gives 0xd7c0 + 0x7d = 0xd83d and 0xdc00 + 0x200 = 0xde00.
            units += char16_t(0xd7c0 + (character >> 10));
            units += char16_t(0xdc00 + (character & 0x3ff));
        }
    }
    return units;
}
