#pragma once
#include "experiment/sim_input.h"
#include "platform/file.h"

// Characters from a file or a pipe. While it waits for them, the run obeys signals.
struct TableText {
    File file = {};
    std::string path = {}, buffer = {};
    size_t next = 0;
    int error = 0;            // why nothing more could be read
    bool isInLine = false;    // behind a number that others follow

    int read();    // EOF at the end
    void putBack(int c) { next -= c != EOF; }
};

// A series of runs. Each row of one table holds start values, a second file names what to report of each run,
// and the reports make up the third one. "#5" is the open descriptor 5.
struct MultiRunFiles {
    struct Parameter {
        std::string name;
        int entry;    // of the experiment, or what else the column holds
    };
    struct Output {
        int group, index, sign;    // as sigFindByName says
    };
    TableText in;
    File out;
    std::vector<InitialVariable> entries;    // of the experiment, as each run begins with them
    std::vector<Parameter> params;
    std::vector<Output> outputs;    // what a column reports
    bool hasTerminal = false;       // failed runs are reported too, and the next one follows
    bool hasLinearize = false;
    int linearizeValue = 0;    // of the present run
    int runs = 0;              // read so far
};

// Both failures have their message; the second one asks for exit code 1.
enum class NextRun { ready, none, failed, nameTooLong };

// Puts the start values of the next run into the experiment. The first call opens the files.
NextRun multiRunOpen(const std::string& outPath, const std::string& inPath, const std::string& headerPath,
                     SimInput&, MultiRunFiles&);

// One row. announce: says in the log that a run is done. Returns 0, or 1 after a message.
int multiRunWriteRow(MultiRunFiles&, bool succeeded, bool announce);
