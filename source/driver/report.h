#pragma once
#include <string>

// What a run says of itself, in the log.
enum class Report { start, success, failure, probe };    // probe: while it goes on
void simReport(Report);

// How long the parts of a run take, by the clocks of platform/.
struct RunTimes {
    double cpuStart = 0;    // milliseconds, when the present part began
    double cpuInit = 0;     // seconds
};

int simSolverSetup();    // says which equations are integrated; 1: it cannot be

// A result with the start values as its only point, for those who look for the cause of a failure. Returns 0,
// or 1 after a message.
int simFailurePoint(const std::string& path, bool indexAbscissa);
