#pragma once
#include "platform/file.h"
#include <ctime>
#include <vector>

// Which components of the solution hold the integration up: a block for each step in "diagnostics.txt", a
// summary in "diagnostics_summary.txt" and in the report of the run. Only while steps are traced.
struct StepDiagnostics {
    struct Component {
        int limits = 0, dominates = 0, exceeds = 0;    // steps in which it did so
    };
    std::vector<Component> components;
    File file;
    bool opened = false;    // once in a run, also when it failed
    std::time_t lastFlush = 0;
};

// For any file with diagnostics, unless it is the log.
File openForWriting(const char* path, bool isReported);

// After an error test. rejected: 1 if the step was, 2 after a corrector that did not converge. A component
// contributes scale * q / p to the error, or scale * p * q without divide.
void diagLogStep(double time, double stepSize, int order, int rejected, int n, const double* p,
                 const double* q, double error, double scale, int divide);

// Names the iteration variables that kept the corrector from converging.
void diagCorrectorReport(double time, int end, const double* p, const double* q, double norm, int divide);

void diagStepSummary(double time);              // for the report of the run
void diagSummaryFile(int code, double time);    // code 1: the run has ended
void diagClearCounters();
bool diagClose();    // false: "diagnostics.txt" lacks a part, which has had its message
