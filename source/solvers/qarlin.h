#pragma once

// Solves A x = b; x replaces b. Returns the status of the solution.
int QARLIN(int sysNr, int options, const double* A, int lda, int n, double* b, const double* xStart,
           double time, int eventFlag, const int* trace, double* work, int* iwork, int& mode,
           const char* const* names, int& failed, const int* relax, const double* resScale);
int QARLINplain(int sysNr, int options, const double* A, int lda, int n, double* b, double time,
                int eventFlag, const int* trace, double* work, int* iwork, int& mode, int& failed);
