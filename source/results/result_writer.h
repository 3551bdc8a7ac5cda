#pragma once
#include "trajectory/trajectory.h"

// The result file of a run. After every row it is whole, so that others can read it while the run goes on.
struct ResultWriter {
    std::unique_ptr<Atrajectory> description = {};
    std::vector<int> valueIndex = {};    // of the columns, in a row of signals
    std::vector<float> singles = {};     // the row on its way to the file, in its precision
    std::vector<double> doubles = {};
    AmatPutFile file = {};
    bool isOpen = false;
    bool resultStarted = false;     // a row is stored, or there is no file to wait for
    bool reportOnSignal = false;    // a terminating signal prints the report of the run
};

// Of the current instance. Results: 0, or 1 after a message.
int resOpen(const std::string& path, bool indexAbscissa);    // the abscissa is called "Index", not "Time"
int resStoreRow();                                           // what the resultState of the run says
int resClose();
int resCloseAt(bool patchFinal, double finalTime);    // constants end at this time, not at the StopTime
void resReportOnSignal();

float resClampFloat(double x);    // numbers beyond the range of float become the largest one
