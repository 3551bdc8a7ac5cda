#include "driver/sim_main.h"
#include "driver/final_step.h"
#include "driver/run_files.h"
#include "instance/sim_instance.h"
#include "simulation/method_registry.h"
#include "simulation/run_input.h"
#include "simulation/run_setup.h"

static const int success = 0, failure = 2;

// Calls that only say something

static bool wantsHelp(const Options& options) {
    return options.action == Action::examples || options.action == Action::usage;
}

static int explain(const Options& options) {
    if (options.complaint && !options.complaint->empty()) simMessage(2, *options.complaint);
    simMessage(0, options.action == Action::examples ? examplesText : usageText(simProgramName()));
    return wantsHelp(options) ? success : failure;
}

static int refuseFiles() {
    simMessage(0, simProgramName() + ": more than two file names given\n\n" + usageText(simProgramName()));
    return failure;
}

// The experiment

static void useTimerDefaults() {
    SimInstance& instance = simInstance();
    instance.experiment.Increment = 0.1;
    instance.experiment.nInterval = 0;
    instance.experiment.Algorithm = Method::EULER;
    instance.method.grid = 5;
    instance.method.shared = 1;
    instance.output.lshare = 1;
}

static bool readExperiment(ProgramCall& call, const std::string& path, const std::string& kind) {
    simMessage(0, "... \"" + path + "\" loading (" + kind + ")\n");
    if (aqarvionRead(path, call.input) == 0) return true;
    simMessage(2, amatMessageBuffer());
    return false;
}

static bool setUpModel(ProgramCall& call) {
    const Options& options = call.options;
    if (integInit(1)) return false;
    if (options.timerDefaults) useTimerDefaults();
    call.input = simInputFromInstance();
    return options.defaultsFile.empty() ||
           readExperiment(call, options.defaultsFile, "qarvion default input file");
}

// One call

static int act(ProgramCall& call) {
    const Options& options = call.options;
    removeStaleFiles(options);
    if (!setUpModel(call)) return failure;
    if (options.action == Action::writeInput)
        return writeInputFile(call) == ActionResult::succeeded ? success : failure;
    if (!readExperiment(call, inputFile(options), "qarvion input file")) return failure;
    return performRun(call) == ActionResult::succeeded ? success : failure;
}

// A log that would be written over an input stays on the console.
static void openLog(const Options& options, bool mayWrite) {
    const bool toFile = mayWrite || options.logFile == "nolog";
    simOpenLog(options.programPath, toFile ? options.logFile : "/dev/null");
    simMessage(0, simProgramName() + " started\n");
}

static int run(ProgramCall& call) {
    const Options& options = call.options;
    const std::string overwrites = overwriteComplaint(options);
    openLog(options, overwrites.empty());
    if (options.complaint || wantsHelp(options)) return explain(options);
    if (options.linePrefix) simSetLinePrefix();
    if (options.files.size() > 2) return refuseFiles();
    if (overwrites.empty()) return act(call);
    simMessage(2, overwrites);
    return failure;
}

int simMainEntry(int argc, char** argv) {
    simInstanceReset();
    const Options options = readOptions(argc, argv);
    ProgramCall call{options};
    const int exitCode = run(call);
    return simFinalStep(call, exitCode);
}
