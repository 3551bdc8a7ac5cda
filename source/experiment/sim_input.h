#pragma once
#include "experiment/settings.h"
#include "signals/signal_table.h"
#include "text_memory.h"

// An experiment, as the file "dsin.txt" and its siblings hold it.
struct SimInput {
    ExperimentValues experiment;
    MethodValues method;
    OutputSettings output;
    std::vector<double> tgrid;    // the points of grid 2

    // The variables with start values. That of a string parameter stands in place of its description.
    std::vector<std::string_view> names, descriptions;    // descriptions may be missing altogether
    std::vector<InitialVariable> entries;
    TextMemory texts;    // for those that are not the model's

    void describe(size_t variable, std::string_view description);
};

// Results: 0, or 1 with the reason in amatMessageBuffer().
int dsinWrite(const std::string& path, bool binary, const SimInput&, const std::string& description);
int dsinWriteOld(const std::string& path, bool binary, const SimInput&, const std::string& description);

// Reads all versions into a record that has the variables of the model: others on file are reported and
// ignored. A record without variables takes those of the file. After a failure nothing is changed.
int aqarvionRead(const std::string& path, SimInput&);
OutputSettings
aqarvionOutput(const std::string& path);    // these alone; the usual ones if they are not there

double dsinNominalScale(double nominal);
void dsinStateScales(const SimInput&, double* scales);    // one for each state
