#pragma once
#include "platform/file.h"
#include <functional>
#include <vector>

// Small files in the working folder through which another process follows a run and commands it: "status."
// tells how far it is, "request." and "stop." tell it what to do, "success." or "failure." how it ended.
struct RunControl {
    bool multiRun = false;      // set during a series of runs, which is not disturbed
    int callCount = 0;          // output points since the last look at the clock
    double lastPoll = -1;       // when the files were looked at; below 0: never
    bool continuous = false;    // from the first command on files are looked at at every output point
    unsigned setNumber = 0;     // the highest one of a "set" command; status lines begin with it
    bool stop = false;          // "request." said so
    File names = {};            // "status.", where runs that go on hold the names of their results
    bool isGuest = false;       // of such a run, to which these files and the log belong
};

// A line of "request.", and what it may change.
using RequestedLine =
    std::function<void(const std::string& line, const double* time, double* X, double* DP, double* W)>;
void runctlSetLineCallback(RequestedLine);

// Before a call touches anything. A run is refused, with the reason, if another one writes its results.
std::string runctlEnter(const std::vector<std::string>& results, bool simulates);
void runctlVisit();    // by a call that runs nothing

void runctlBegin();                      // forgets how the run before ended
int runctlPoll(double time);             // at an output point; 1: the run must stop
void runctlFinalStatus(bool success);    // once, at the end: others may run now

bool runctlCheckRequest(const double* time, double* X, double* DP, double* W);    // true: the run must stop
// Commands "set 7l name value", with ; between them.
void runctlApplyCommands(const std::string& text, const double* time, double* X, double* DP, double* W);

// Moves the file away before it reads it, so that nothing written meanwhile is lost. False: there is none.
bool runctlTakeFile(const std::string& path,
                    const std::function<void(const std::string& line)>& useLine = {});
bool runctlWriteFile(const std::string& path, const std::string& text);
