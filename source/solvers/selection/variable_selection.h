#pragma once

// Systems of n variables whose equations come and go: those up to `start` always count, those from there to
// `end` while one of their coefficients is not zero. The variables that the active equations leave free keep
// given values. All matrices have n rows; iwork holds 4 n + 1 numbers and begins with zeros, and X gets a
// column for each free variable.

// Moves the active equations together, after looking for them if recount is set. The second one moves the
// right side q too and notes in rvec, which holds 2 (end - start) numbers, which equations have become
// active.
void dropZeroRows(int recount, double* J, int start, int end, int n, int* iwork);
void dropZeroRowsTracked(int recount, double* J, double* q, int start, int end, int n, int* iwork,
                         double* rvec);

// Chooses the free variables. count: the number of active equations, d: nominal values or null, W: work.
void selectionUpdate(const double* J, double* W, int count, int start, int n, int* iwork, double* X,
                     const double* d);
void selectionUpdatePlain(const double* J, double* W, int count, int start, int n, int* iwork, double* X);

// Whether a new choice would differ, or fail.
int selectionCheck(const double* J, double* W, int count, int n, int* iwork, const double* X,
                   const double* d);
int selectionCheckPlain(const double* J, double* W, int count, int n, int* iwork, const double* X);

// Choose and add the equations that keep the free variables at their values in v, which come back in w. The
// first one gives equations that have become active the right side that v fulfils.
void selectionSystemTracked(double* J, double* W, double* q, int start, int end, int n, int* iwork, double* X,
                            const double* v, double* w, double* rvec);
void selectionSystem(double* J, double* W, double* q, int start, int n, int* iwork, double* X,
                     const double* v, double* w);

// Adds such equations for the old choice, with the values s, unless there are `prev` active ones. A choice
// that is out of date is reported to the model.
void selectionSystemKeep(double* J, double* W, double* q, int prev, int n, int* iwork, const double* X,
                         const double* s);
