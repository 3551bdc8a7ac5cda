/*
 * Takes one command line to an exit code. simMainEntry prepares the console descriptors and
 * signals, runCall reads the options, checks the files and opens the log, and run chooses between
 * an explanation, a refusal and act, which loads the experiment and performs one run or a series.
 * A ProgramCall carries the options, the input and the state of the run through these steps. The
 * file checks come before the log is opened, because their result decides where the log goes.
 */
#include "driver/sim_main.h"
#include "driver/final_step.h"
#include "driver/interrupts.h"
#include "driver/multi_run.h"
#include "instance/sim_instance.h"
#include "simulation/method_registry.h"
#include "simulation/run_input.h"
#include "simulation/run_setup.h"
#include "solvers/solver_hooks.h"
#include <csignal>
#include <fcntl.h>
#include <new>
#include <unistd.h>

// 1 comes only from a series in which multiRunOpen reports a name that is too long; other failures
// end with 2.
static const int success = 0, nameTooLong = 1, failure = 2;

// Calls that only say something

static bool wantsHelp(const Options& options) {
    return options.action == Action::examples || options.action == Action::usage;
}

static int explain(const Options& options) {
    if (options.complaint && !options.complaint->empty()) simMessage(2, *options.complaint);
    simMessage(0, options.action == Action::examples ? examplesText : usageText(simProgramName()));
    // Help that was asked for counts as success; the same text shown only because of a complaint
    // ends with 2.
    return wantsHelp(options) ? success : failure;
}

static int refuseFiles() {
    simMessage(0, simProgramName() + ": more than two file names given\n\n" + usageText(simProgramName()));
    return failure;
}

// The experiment

static void useTimerDefaults() {
    // These values go into the instance, not into call.input, so they must be set before
    // setUpModel takes the input from there.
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
    if (integInit()) return false;
    if (options.timerDefaults) useTimerDefaults();
    call.input = simInputFromInstance();
    // Without a defaults file there is nothing left that could fail.
    return options.defaultsFile.empty() ||
           readExperiment(call, options.defaultsFile, "qarvion default input file");
}

// A series of runs

static void prepareSeries(ProgramCall& call, MultiRunFiles& files) {
    const Options& options = call.options;
    simInstance().runControl.multiRun = true;
    if (!options.resultNumber) call.input.output.lres = 0;
    call.resultNumber = options.resultNumber.value_or(0);
    if (options.rowsPerPoint) {
        call.input.method.grid = 1;
        call.input.method.evgrid = 0;
        // The callback keeps a reference to files, so it may be called only while runSeries, which
        // owns them, is active.
        call.afterOutputPoint = [&files] { return multiRunWriteRow(files, true, false) == 0; };
    }
    if (options.quiet) simDropInformation();
}

static bool endRun(ProgramCall& call, MultiRunFiles& files, bool succeeded) {
    // simTerminalSection stands first so that it is also called after a failed run; the other way
    // round, && would skip it.
    if (call.hasRun) succeeded = simTerminalSection() && succeeded;
    if (!call.options.rowsPerPoint && multiRunWriteRow(files, succeeded, true)) return false;
    // The result is closed before success is looked at, so a failed run that ends the series has
    // its result closed too. After a failure the series continues only if the files have a
    // terminal column set.
    if (resClose() || !(succeeded || files.hasTerminal)) return false;
    simResetModel();
    call.hasRun = false;
    return true;
}

static int runSeries(ProgramCall& call) {
    const Options& options = call.options;
    MultiRunFiles files;
    prepareSeries(call, files);
    // Only the returns leave this loop. For a series of three good runs multiRunOpen is called
    // four times, and the fourth answer, none, gives the exit code 0.
    for (;;) {
        const NextRun next = multiRunOpen(options.multiOutFile, options.multiInFile, options.multiHeaderFile,
                                          call.input, files);
        if (next == NextRun::none) return success;
        if (next == NextRun::nameTooLong) return nameTooLong;
        if (next == NextRun::failed) return failure;

        call.outlivesFailures = files.hasTerminal;
        if (files.hasLinearize) call.linearizeNumber = files.linearizeValue;
        const ActionResult result = performRun(call);
        // A failed run may be outlived, but a result other than succeeded or runFailed ends the
        // series at once, without endRun and so without a closing row.
        const bool goesOn =
            result == ActionResult::succeeded || (result == ActionResult::runFailed && call.outlivesFailures);
        if (!goesOn || !endRun(call, files, result == ActionResult::succeeded)) return failure;
    }
}

// One call

static int act(ProgramCall& call) {
    const Options& options = call.options;
    runctlBegin();
    removeStaleFiles(options);
    if (!setUpModel(call)) return failure;
    blockCallbacks().runControl = runctlPoll;
    solverHooks().solved = simSetNonlinearTag;
    // Writing an input file needs only the defaults, so this leaves before the model DLLs are
    // loaded and the experiment is read.
    if (options.action == Action::writeInput)
        return writeInputFile(call) == ActionResult::succeeded ? success : failure;
    simLoadModelDlls();
    if (!readExperiment(call, inputFile(options), "qarvion input file")) return failure;
    if (options.multiRun) return runSeries(call);
    return performRun(call) == ActionResult::succeeded ? success : failure;
}

// Where files must stay as they are, the log stays on the console.
static void openLog(const Options& options, bool isAccepted) {
    // The name "nolog" is handed on even after a refusal; another name is then replaced by
    // /dev/null.
    const bool toFile = isAccepted || options.logFile == "nolog";
    simOpenLog(options.programPath, toFile ? options.logFile : "/dev/null");
    simInstallInterrupts();
    simMessage(0, simProgramName() + " started\n");
}

static int run(ProgramCall& call, const std::string& refusal) {
    const Options& options = call.options;
    // Complaints and help come before the refusal, so a call with wrong options gets the usage
    // text and not a message about its files.
    if (options.complaint || wantsHelp(options)) return explain(options);
    if (options.linePrefix) simSetLinePrefix();
    if (options.files.size() > 2) return refuseFiles();
    if (refusal.empty()) return act(call);
    simMessage(2, refusal);
    return failure;
}

static int runCall(int argc, char** argv) {
    simInstanceReset();
    const Options options = readOptions(argc, argv);
    std::string refusal = overwriteComplaint(options);
    if (startsRun(options) && refusal.empty())
        refusal = runctlEnter(resultFiles(options), options.action == Action::simulate);
    else
        runctlVisit();
    openLog(options, refusal.empty() && !simInstance().runControl.isGuest);
    ProgramCall call{.options = options};
    // Starts as failure: if run is left without returning a value, the final step still gets 2.
    int exitCode = failure;
    simGuarded([&] { return exitCode = run(call, refusal); });
    return simFinalStep(call, exitCode);
}

// A file that took the place of a closed console would get its messages.
static void occupyClosedConsole() {
    int descriptor;
    // open gives the lowest free descriptor. If only 1 is closed, the first open returns 1, which
    // stays open, and the next returns 3, which ends the loop and is closed again.
    while ((descriptor = open("/dev/null", O_RDWR)) >= 0 && descriptor <= STDERR_FILENO) {
    }
    if (descriptor >= 0) close(descriptor);
}

// What nobody reads any more is dropped, and a file that may not grow is like a full disk. A handler, unlike
// an ignored signal, stays here: commands that the run starts meet their pipes as they always do.
static void outliveRefusedOutput() {
    // signal returns the previous setting. If the caller had the signal ignored, that is put back,
    // so started commands inherit it as before.
    for (const int refusal : {SIGPIPE, SIGXFSZ})
        if (std::signal(refusal, [](int) {}) == SIG_IGN) std::signal(refusal, SIG_IGN);
}

int simMainEntry(int argc, char** argv) {
    occupyClosedConsole();
    outliveRefusedOutput();
    try {
        return runCall(argc, argv);
    } catch (const std::bad_alloc&) {    // there is no room for the message either, or no log yet
        // This branch has no value to return, so simEndWithoutMemory must not come back.
        simEndWithoutMemory();
    }
}
