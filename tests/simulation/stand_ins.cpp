/*
 * Defines three functions that do nothing and leave their arguments unchanged.
 */
#include "results/input_signals.h"

void dsuEvaluate(double, double*) {}
void dsuNextEvent(double&, bool&) {}
void dsuEventDone() {}
