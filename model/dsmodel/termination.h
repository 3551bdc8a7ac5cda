#pragma once
#include <string>

// The model wants the run to end. The pass goes on to its end.
void modelTerminate(const std::string& message);
void modelTerminatePending();    // after the event was handled as a new start
