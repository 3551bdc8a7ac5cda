#pragma once
#include "experiment/sim_input.h"
#include "platform/file.h"

// A series of runs. Each row of one table holds start values; a second file names what to report of each run;
// the reports make up the third one. "#5" is the open descriptor 5.
struct MultiRunFiles {
    struct Output {
        int group, index, sign;    // as sigFindByName says, or one of the codes in the source file
        bool operator==(const Output&) const = default;
    };
    File input, output;    // those that were opened by name are closed at the end
    std::FILE* in = nullptr;
    int out = -1;                   // the descriptor of the output
    std::vector<int> params;        // which start value a column holds
    std::vector<Output> outputs;    // what each column reports
    bool hasTerminal = false;       // failed runs are reported too, and the next one follows
    bool hasLinearize = false;
    int linearizeValue = 0;    // of the present run
    int runs = 0;              // begun so far
};

// nameTooLong asks for exit code 1. Both failures have their message.
enum class NextRun { ready, none, failed, nameTooLong };

// Puts the start values of the next run into the experiment. The first call opens the files.
NextRun multiRunOpen(const std::string& outPath, const std::string& inPath, const std::string& headerPath,
                     SimInput&, MultiRunFiles&);

// One row. announce: says in the log that a run is done. Returns 0, or 1 after a message.
int multiRunWriteRow(MultiRunFiles&, bool succeeded, bool announce);
