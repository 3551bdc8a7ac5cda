#include "driver/interrupts.h"
#include "driver/report.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include "platform/clocks.h"
#include "solvers/nonlinear/qarnl.h"
#include "solvers/solver_hooks.h"
#include <atomic>
#include <cerrno>
#include <csignal>
#include <fcntl.h>
#include <limits>
#include <optional>
#include <poll.h>
#include <unistd.h>

// What the handlers leave for the gates.
static std::atomic<int> pressCount = 0;        // since the last gate that saw them
static std::atomic<bool> menuArmed = false;    // the last press came soon after the one before
static std::atomic<int> endingSignal = 0;

// The end of a run that reaches no gate any more. Only calls that a handler may make, and texts from before.

static std::string logPath, endedByInterrupt, endedByTermination;    // empty: there is no log
static bool isSilent = false, isGuest = false;

static std::string terminationText(int signal) {
    const char* const meaning = signal == SIGINT    ? " (= SIGINT; <CTRL> C).\n"
                                : signal == SIGTERM ? " (= SIGTERM; kill <process-ID>).\n"
                                                    : ".\n";
    return "\n" + simProgramName() + " terminated since signal " + std::to_string(signal) + " raised" +
           meaning;
}

static void prepareLastWords() {
    const MessageLog& log = simInstance().log;
    logPath = log.file ? log.logPath : "";
    isSilent = !log.errorStream;
    isGuest = simInstance().runControl.isGuest;
    endedByInterrupt = log.errorStream ? terminationText(SIGINT) : "";
    endedByTermination = log.errorStream ? terminationText(SIGTERM) : "";
}

static void putText(int descriptor, std::string_view text) {
    // A reader that has stopped must not keep us.
    pollfd wanted{descriptor, POLLOUT, 0};
    if (poll(&wanted, 1, 0) == 1 && write(descriptor, text.data(), text.size()) < 0) return;
}
static void putFile(const char* path, int flags, std::string_view text) {
    const int file = open(path, O_WRONLY | flags, 0666);
    if (file < 0) return;
    putText(file, text);
    close(file);
}

[[noreturn]] static void endAtOnce(int console, std::string_view text) {
    const char* const failed = "Failed\n\n";
    if (!isGuest) {
        unlink("success.");
        for (const char* path : {"failure.", "status."}) putFile(path, O_CREAT | O_TRUNC, failed);
    }
    if (!logPath.empty()) putFile(logPath.c_str(), O_APPEND, text);
    putText(console, text);
    _exit(2);
}
[[noreturn]] static void endAtOnce(int signal) {
    endAtOnce(STDOUT_FILENO, signal == SIGINT ? endedByInterrupt : endedByTermination);
}

void simEndWithoutMemory() {
    std::fflush(nullptr);
    endAtOnce(STDERR_FILENO, isSilent ? "" : "\nNot enough memory.\n");
}

// Handlers

static void simSigint(int signal) {
    static double lastPressTime = -std::numeric_limits<double>::infinity();
    const int error = errno;
    const double now = monotonicMilliseconds();
    menuArmed = now < lastPressTime + 2000;
    lastPressTime = now;
    if (++pressCount > 4) endAtOnce(signal);
    errno = error;
}

static void noteTermination(int signal) {
    static double firstTime;
    const int error = errno;
    const double now = monotonicMilliseconds();
    if (!endingSignal) firstTime = now;
    endingSignal = signal;
    // Some programs send it to the process and to its group; that is one wish.
    if (now > firstTime + 100) endAtOnce(signal);
    errno = error;
}

static sigset_t bothSignals() {
    sigset_t both;
    sigemptyset(&both);
    sigaddset(&both, SIGINT);
    sigaddset(&both, SIGTERM);
    return both;
}
static void handle(int signal, void (*handler)(int)) {
    struct sigaction action {};
    action.sa_handler = handler;
    action.sa_mask = bothSignals();
    sigaction(signal, &action, nullptr);
}

void simInstallInterrupts() {
    prepareLastWords();
    blockCallbacks().interruptGate = [] { simInterruptMenu(); };
    solverHooks().interrupt = simInterruptMenu;
    handle(SIGINT, simSigint);
    handle(SIGTERM, noteTermination);
}
void simReleaseInterrupts() {
    handle(SIGINT, SIG_DFL);
    handle(SIGTERM, SIG_DFL);
}

bool simWaitForInput(int descriptor) {
    // Signals come while it waits, not just before.
    const sigset_t both = bothSignals();
    sigset_t before;
    sigprocmask(SIG_BLOCK, &both, &before);
    const auto signalled = [] { return pressCount > 0 || endingSignal; };
    pollfd wanted{descriptor, POLLIN, 0};
    while (!signalled() && ppoll(&wanted, 1, nullptr, &before) < 0 && errno == EINTR) {
    }
    const bool isReady = !signalled();
    sigprocmask(SIG_SETMASK, &before, nullptr);
    return isReady;
}

// The menu

// A line of at most 99 characters; what it has beyond them is dropped. Nothing: there will be none.
static std::optional<std::string> readLine() {
    simFlushMessages();
    std::string line;
    for (;;) {
        if (!simWaitForInput(STDIN_FILENO)) return {};
        char c;
        if (read(STDIN_FILENO, &c, 1) != 1) return line.empty() ? std::nullopt : std::optional(line);
        if (c == '\n') return line;
        if (line.size() < 99) line += c;
    }
}

static size_t skipBlanks(const std::string& text, size_t from, const char* blanks = " ") {
    return std::min(text.find_first_not_of(blanks, from), text.size());
}

bool simLogSwitch(const std::string& text, int& word, int mask, const std::string& label) {
    size_t value = 0;
    while (value < text.size() && std::isalpha(static_cast<unsigned char>(text[value]))) value++;
    value = skipBlanks(text, value, " =");
    switch (value < text.size() ? text[value] : 0) {
    case 'r': simMessage(0, label + " was reset\n"); return true;
    case '0':
    case 'f': word &= ~mask; break;
    case '1':
    case 't': word |= mask; break;
    }
    simMessage(0, label + " = " + (word & mask ? " true\n" : "false\n"));
    return false;
}

static const char logItems[] =
    "log event(le), log norm(ln), log singular(ls)=log and continue for singular systems\n"
    " log iterationsnonlinear(li), log debugnonlinear(ld), log resultnonlinear(lr)\n";

// What follows the "l" of a command like "log event true" or "le true".
static void logCommand(const std::string& text) {
    static const struct {
        char letter;
        int Iuser::*word;
        int mask;
        const char* label;
    } items[] = {{'e', &Iuser::trace, Trace::events, "Write event status"},
                 {'n', &Iuser::trace, Trace::steps, "Write dominating component in norm"},
                 {'i', &Iuser::trace, Trace::iterations, "Write non linear iterations"},
                 {'d', &Iuser::trace, Trace::debug, "Write debug information for nonlinear"},
                 {'r', &Iuser::trace, Trace::results, "Write results of solving nonlinear systems"},
                 {'s', &Iuser::allowSingular, 1, "Allow inconsistent singular systems"}};

    const size_t word = text.starts_with("og") ? 2 : text.starts_with('o') ? 1 : 0;
    const size_t start = skipBlanks(text, word);
    for (const auto& item : items) {
        if (start == text.size() || text[start] != item.letter) continue;
        if (!simInstance().block.isSetUp) return;
        const bool reset = simLogSwitch(text.substr(start + 1), simIUSER().*item.word, item.mask, item.label);
        if (reset && item.mask == Trace::steps) diagClearCounters();
        diagWatchRun();
        return;
    }
    simMessage(0, std::string("Logging command: ") + logItems +
                      "How to use: log event true, log norm false, and log norm reset\n");
}

static void showCommands(bool inSolver) {
    simMessage(0, inSolver ? "Enter command: continue(c), quit(q), stop non-linear with diagnostics(s),\n"
                           : "Enter command: continue(c), quit(q),\n");
    simMessage(0, " log event(le), log norm(ln), log singular(ls)=log & allow singular systems\n"
                  " log iterationsnonlinear(li), log debugnonlinear(ld), log resultnonlinear(lr)\n"
                  "Logging command syntax: log event true, log norm false, and log norm reset\n");
}

static int menu(bool inSolver) {
    pressCount = 0;    // from now on CTRL-C ends the run
    for (;;) {
        showCommands(inSolver);
        const std::optional<std::string> line = readLine();
        if (!line) simFatalSignal(endingSignal ? int(endingSignal) : SIGINT);
        const char command = line->empty() ? 0 : line->front();
        if (command == 'c') return 0;
        if (command == 's' && inSolver) return 1;
        if (command == 'q' || command == 's') simFatalSignal(SIGINT);
        if (command == 'l') logCommand(line->substr(1));
    }
}

// The gates

static void showStatus(int evaluations, int n, const double* x, const char* const* names) {
    simMessage(0, "\n\n");
    if (evaluations >= 0) {
        simMessage(0, clocSprintf("In non-linear solver after %d function evaluations:\n", evaluations));
        if (n > 0) QarNLprintValues(n, x, names, 0);
    }
    simReport(Report::probe);
    simBlockProfiling();
    if (simTraces(Trace::solverSummary)) simNonlinearSummary();
}

int simInterruptMenu(int evaluations, int n, const double* x, const char* const* names) {
    if (endingSignal) simFatalSignal(endingSignal);
    if (pressCount == 0) return 0;
    const bool opensMenu = pressCount.exchange(0) > 1 || menuArmed;
    showStatus(evaluations, n, x, names);
    if (opensMenu) return menu(evaluations >= 0);
    simMessage(0, "Press CTRL-C twice to interrupt qarvion.exe\n\n");
    simFlushMessages();
    return 0;
}

void simFatalSignal(int signal) {
    simMessage(0, "\n");
    const SimInstance& instance = simInstance();
    if (instance.block.isSetUp) blockC();
    resClose();
    if (instance.results.reportOnSignal) simReport(Report::failure);
    simMessage(0, terminationText(signal));
    simCloseLog(2);
    runctlFinalStatus(false);
    std::exit(2);
}
