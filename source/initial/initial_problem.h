#pragma once
#include "dsblock/block_calls.h"
#include <string>
#include <vector>

// Which variables may change so that a run can start, and what is wanted of the others. The model has the
// values; their scales are those of the nominal values.
struct IvpData {
    double tolerance = 1e-4;

    // Tuners: variables that may change
    std::vector<std::string> tunerNames;
    std::vector<double> tuner, tunerScale, tunerWeight, desiredTuner, tunerMin, tunerMax;
    std::vector<double*> tunerPointer;

    // Residue equations: computed variables that must have a given value
    std::vector<std::string> residueNames;
    std::vector<double> residue, residueScale, fixedOutput;
    std::vector<const double*> fixedOutputPointer;

    // Computed variables that shall come near to a given value, and how far all together are from theirs
    std::vector<double> outputScale, outputWeight, desiredOutput;
    std::vector<const double*> desiredOutputPointer;
    double criterion = 0;

    int nTuner() const { return int(tuner.size()); }
    int nResidue() const { return int(residue.size()); }
    int nDesired() const { return int(desiredOutput.size()); }
};

// eventFailed: no other solver can help.
enum class IvpOutcome { solved, stopped, failed, eventFailed };

double ivpDeviation(double value, double target, double scale);

// Evaluate the model with the tuners. False after a message. The first one is for a search, where every point
// is a new start; the other one ends a calculation that has nothing to solve.
bool ivpEvaluate(IvpData&);
bool ivpEvaluateFinally(IvpData&);

bool ivpEvaluateResidues(IvpData&);    // false as well where they are no numbers
double ivpResidueNorm(const IvpData&);

EventOutcome ivpPassEvent();    // the model handles what happens at the start
