/*
 * Lets another process follow and steer a run through small files in the working folder.
 * runctlEnter claims the names of the results, runctlBegin clears the old marks, runctlPoll
 * reports progress and takes requests at output points, and runctlFinalStatus writes the outcome
 * and gives the names back. What they share lies in the RunControl of the instance. Lines of
 * "request." go to a callback; runctlApplyCommands carries out "set" commands on the vectors it is
 * given.
 */
#include "driver/run_control.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include "platform/clocks.h"
#include "platform/output_file.h"
#include "platform/paths.h"
#include "signals/signal_queries.h"
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <utility>

// One for the whole program, not one per instance. While none is set, lines that are due are
// dropped.
static RequestedLine runctlLineCallback;

void runctlSetLineCallback(RequestedLine callback) { runctlLineCallback = std::move(callback); }

// Files

bool runctlWriteFile(const std::string& path, const std::string& text) {
    // Others may hold the file for a moment.
    for (int attempt = 0; attempt < 100; attempt++) {
        // Each attempt opens and empties the file anew. The result of fclose counts too, as
        // buffered text may fail to reach the disk only there; release() hands the file over so
        // that it is not closed twice.
        File file(std::fopen(path.c_str(), "w"));
        if (file && std::fputs((text + '\n').c_str(), file.get()) >= 0 && std::fclose(file.release()) == 0)
            return true;
    }
    return false;
}

bool runctlTakeFile(const std::string& path, const std::function<void(const std::string& line)>& useLine) {
    const std::string backup = path + "bak";
    std::error_code error;
    // Clears what an earlier call may have left. The outcome does not matter, since rename sets
    // error again.
    std::filesystem::remove(backup, error);
    std::filesystem::rename(path, backup, error);
    if (error) return false;
    std::ifstream file(backup);
    // The file was there and has been taken, which is the answer even if it cannot be read. For
    // "stop." its presence is all that counts.
    if (!file) return true;
    for (std::string line; useLine && std::getline(file, line);) useLine(line);
    std::filesystem::remove(backup, error);
    return true;
}

bool runctlCheckRequest(const double* time, double* X, double* DP, double* W) {
    RunControl& control = simInstance().runControl;
    runctlTakeFile("request.", [&](const std::string& line) {
        // Collected first and handed on below, so lines can outlast this call. "Stop" takes effect
        // at once and is passed on like other lines.
        control.waiting.push_back(line);
        control.stop = control.stop || line == "Stop";
    });
    // Without a time the lines stay in waiting until a call that brings one.
    if (control.waitsForEvents && !time) return control.stop;
    // The list is emptied before the first callback runs, so each line is handed on once even if a
    // callback leads back here.
    for (const std::string& line : std::exchange(control.waiting, {}))
        if (runctlLineCallback) runctlLineCallback(line, time, X, DP, W);
    return control.stop;
}

// The start and the end

std::string runctlEnter(const std::vector<std::string>& results, bool simulates) {
    RunControl& control = simInstance().runControl;
    // Append mode, as "w" would wipe out what another run keeps in this file. If it cannot be
    // opened, only isWrittenElsewhere decides.
    control.names.reset(std::fopen("status.", "a+e"));
    for (const std::string& path : results) {
        control.isGuest = isWrittenElsewhere(path) ||
                          (control.names && !holdName(control.names, wholePath(path), simulates));
        if (!control.isGuest) continue;
        // Closing the file gives up the names already claimed for earlier paths in the list.
        control.names.reset();
        return busyText(path) + '\n';
    }
    return "";
}
void runctlVisit() {
    // A local handle: what it holds is given up again on return.
    const File names(std::fopen("status.", "a+e"));
    simInstance().runControl.isGuest = names && !holdAllNames(names);
}

static bool areOthers(const SimInstance& instance) {
    return instance.log.outputSuppressed || instance.runControl.isGuest;
}

void runctlBegin() {
    if (areOthers(simInstance())) return;
    for (const char* path : {"success.", "failure."}) removeOutput(path);
    for (const char* path : {"success.", "failure.", "status."}) {
        // "status." stays, as it holds names, and some folders keep all their files.
        std::error_code error;
        // Only for files that survived the removal; "status." is emptied but not removed.
        if (std::filesystem::is_regular_file(path, error)) std::filesystem::resize_file(path, 0, error);
    }
}

void runctlFinalStatus(bool success) {
    if (areOthers(simInstance())) return;
    const std::string text = success ? "Finished\n" : "Failed\n";
    std::error_code error;
    // The opposite mark goes first, so that an observer does not find both. "status." is written
    // last.
    std::filesystem::remove(success ? "failure." : "success.", error);
    for (const char* path : {success ? "success." : "failure.", "status."})
        if (!runctlWriteFile(path, text))
            simWriteMessage(2,
                            clocSprintf("Could not write to file \"%s\": %s.\n", path, std::strerror(errno)));
    simInstance().runControl.names.reset();
}

// The poll

static bool mayLook(const RunControl& control) {
    // Once commands have come in, neither a series of runs nor the pace of a clock holds the poll
    // back.
    if (control.continuous) return true;
    // A run that keeps pace with a clock has no time to lose.
    const bool keepsPace = simIUSER().fixedStep && simInstance().run.fixedStepRate > 10;
    return control.callCount >= 10 && !control.multiRun && !keepsPace;
}

// Every tenth call looks at the clock. Whether a second has passed.
static bool isTimeToLook(RunControl& control) {
    // With output points 50 ms apart, calls 10 and 20 come 450 and 950 ms after the first and are
    // too early; call 30, at 1450 ms, is the first to return true.
    if (control.callCount < 10) return false;
    control.callCount = 0;
    const double now = monotonicMilliseconds();
    if (now < control.lastPoll + 1000) return false;
    control.lastPoll = now;
    return true;
}

static void tellProgress(const RunControl& control, double time) {
    if (!simInstance().results.resultStarted) return;
    // After "set 7l ..." the line begins with "7l ", which shows the sender that this command has
    // been carried out.
    const std::string number = control.setNumber ? std::to_string(control.setNumber) + "l " : "";
    runctlWriteFile("status.", number + clocSprintf("Simulating: Time= %-10.4g\n", time));
}

int runctlPoll(double time) {
    RunControl& control = simInstance().runControl;
    control.callCount++;
    // The first call only starts the clock, so the first timed look comes a second later at the
    // earliest.
    if (control.lastPoll < 0) control.lastPoll = monotonicMilliseconds();
    if (!mayLook(control)) return 0;
    // Called even when continuous is set, because it also keeps the count and the clock.
    const bool timed = isTimeToLook(control);
    if (!timed && !control.continuous) return 0;
    tellProgress(control, time);
    // No vectors at hand here, hence the null pointers. "request." is looked at on each call that
    // gets this far, "stop." only when the second is over.
    return runctlCheckRequest(nullptr, nullptr, nullptr, nullptr) || (timed && runctlTakeFile("stop."));
}

// Commands

// Only states, parameters and auxiliary variables have a place for a value.
static double* findValue(const std::string& name, int& sign, double* X, double* DP, double* W) {
    int group, index;
    sigFindByName(name, group, index, sign);
    if (index < 0) return nullptr;    // the time stands in front of the states
    switch (group) {
    case Group::X: return X + index;
    case Group::P: return DP + index;
    case Group::W: return W + index;
    default: return nullptr;
    }
}

// ignored means recognised without a value being stored; it still counts as applied in
// runctlApplyCommands.
enum class Command { unknown, ignored, valueSet };

// "7l name value"
static Command setValue(const std::string& words, double* X, double* DP, double* W) {
    unsigned number;
    int end = 0;
    // The l is a plain letter to be matched, and %n does not count as a conversion. For "7 a 3"
    // the result is 1 but end stays 0, so the second test is needed to refuse it.
    if (clocSscanf(words, "%ul%n", &number, &end) != 1 || end == 0) return Command::unknown;
    std::istringstream rest(words.substr(end));
    std::string name, valueText;
    double value;
    if (!(rest >> name >> valueText) || clocSscanf(valueText, "%lg", &value) != 1) return Command::unknown;

    int sign = 1;
    double* const place = findValue(name, sign, X, DP, W);
    // Leaves before the number is recorded: a command without effect does not show up in the
    // status lines.
    if (!place) return Command::ignored;
    *place = sign * value;
    unsigned& highest = simInstance().runControl.setNumber;
    // A lower number that arrives later does not take the count back.
    highest = std::max(highest, number);
    return Command::valueSet;
}

static Command apply(const std::string& command, double* X, double* DP, double* W) {
    int end = 0;
    // end moves only if "set" was matched, and blanks before it are skipped. For " set 7l a 3" it
    // becomes 5 and setValue gets "7l a 3".
    clocSscanf(command, " set %n", &end);
    if (end) return setValue(command.substr(end), X, DP, W);
    double pace;
    const bool setsPace =
        clocSscanf(command, " tscale_=%lg", &pace) == 1 || clocSscanf(command, " realtime_=%lg", &pace) == 1;
    return setsPace ? Command::ignored : Command::unknown;
}

void runctlApplyCommands(const std::string& text, const double* time, double* X, double* DP, double* W) {
    if (!time) return modelMessage("Ignoring message " + text + " since no vectors\n");
    // A semicolon alone is enough to count as applied, even if no part of the text is recognised.
    bool anyApplied = text.find(';') != std::string::npos, anySet = false;
    std::istringstream commands(text);
    for (std::string command; std::getline(commands, command, ';');) {
        const Command result = apply(command, X, DP, W);
        anyApplied |= result != Command::unknown;
        anySet |= result == Command::valueSet;
    }
    if (anyApplied) simInstance().runControl.continuous = true;
    // Raised once for the whole text, however many values it set.
    if (anySet) simIUSER().restartCounter++;
}
