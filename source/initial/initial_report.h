#pragma once
#include "initial/initial_problem.h"

// Tables of a search for initial values, in the log.
void ivpPrintData(const IvpData&);                         // all that is known before it begins
void ivpPrintTable(const IvpData&, bool withCriterion);    // how far it has come

bool ivpTraces(int bits);    // whether the log shall show one of these things
