#pragma once
#include "dsblock5/impulse_state.h"
#include "model_call.h"

// Impulses let states jump at events. The model multiplies each with what it does to the derivatives; the
// impulses are counted from 0.

// At the start of each pass of a model with impulses. With trace the handling is described in the log.
void DiracAllocate(int count, int trace);

// While the condition holds, impulses that make v1 and v2 equal; and that bring v to zero, but only push.
double DiracSymmetricImpulse(int condition, double v1, double v2, int impulseNr);
double DiracPositiveImpulse(int condition, double v, int impulseNr);

// An impulse of size a when the condition becomes true, of size b when it becomes false.
double DiracImpulseEdge(int entering, double a, double b, int impulseNr);
// The part of it that is still to come.
double DiracImpulseFraction(int entering, double a, double b, int impulseNr);
// A value that is a while the condition is true, else b. It goes from one to the other during the impulse.
double DiracIntegral(int entering, double a, double b, int impulseNr);

// After an event: finds the impulses and moves the states. Returns the status of the call.
int DiracHandleImpulses(ModelCallArguments& call);

// The jump is over, conditions that have changed stay so.
void DiracUpdateState();

// Solves a system of n equations, column by column, for one right-hand side; the result is that of LAPACK.
int DiracSolve(double* matrix, int n, double* rightHandSide);
