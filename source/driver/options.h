#pragma once
#include <optional>
#include <string>
#include <vector>

enum class Action { examples, usage, writeInput, linearize, trim, simulate };

// What the command line asks for. Paths that are empty stand for the usual file.
struct Options {
    std::string programPath = "qarvion";
    Action action = Action::simulate;
    std::optional<std::string> complaint = {};    // why nothing can run; empty: the usage text says enough
    std::vector<std::string> files = {};          // what is read, and what is written

    std::string defaultsFile = {}, inputSignalFile = {};
    std::string logFile = "dslog.txt", finalStatesFile = "dsfinal.txt";    // "nolog": none
    bool binary = false, oldFormat = false, timerDefaults = false;
    bool defaultKinds = false;    // the result of a trim asks for no further search
    bool verify = false;          // writes what was read
    bool linePrefix = false;
    std::optional<std::string> command = {};    // for the shell, after the end

    bool multiRun = false, quiet = false, rowsPerPoint = false;
    std::optional<int> resultNumber = {};    // the result files begin behind it; none: there are none
    std::string multiInFile = "multIn.csv", multiHeaderFile = "multOutHeader.csv",
                multiOutFile = "multOut.csv";    // "#5" is the open descriptor 5
};
Options readOptions(int argc, char** argv);

std::string usageText(const std::string& program);
extern const char* const examplesText;
