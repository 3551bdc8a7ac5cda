#pragma once
#include "integrators/core.h"

inline double* differences(BdfState& s, int order) { return s.PHI.data() + size_t(order) * s.WT.size(); }

// Norm of a vector of NEQ elements in units of the weights WT.
double RPDA_norm(const CoreCall& call, const double* v);

// The solution of the given order at time t, from the history.
void RPDA_interp(const BdfState& s, int order, double t, double* Y, double* YP);

// Makes T, Y and YP the beginning of a history, whose next step is H.
void beginHistory(CoreCall& call);

// Prepares the history for a step of size H and order K, and takes that back. Returns the factor that turns
// the norm of the correction into the error of the step.
double enterStep(BdfState& s);
void leaveStep(BdfState& s, double TOLD);

// The unknowns at the end of the step, as the history foretells them.
void predictStep(CoreCall& call);

// Adds the corrected step, of the given order, to the history.
void extendHistory(BdfState& s, int order);
