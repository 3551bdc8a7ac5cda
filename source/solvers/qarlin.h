#pragma once

// Solves A x = b; x replaces b. The factors stay in work (n n + 6 n numbers) and iwork (2 n + 1) for the next
// call, until the caller sets mode to 0 since the matrix has changed. A system that leaves variables open
// gets the solution nearest to xStart. failed becomes 1 when there is none. Returns 0. options: 1 skips the
// LU factors, 2 scales rows and columns. trace, names, xStart, relax and resScale may be null. relax holds
// three words: the first allows for a worse condition, the third for any residual.
int QARLIN(int sysNr, int options, const double* A, int lda, int n, double* b, const double* xStart,
           double time, int eventFlag, const int* trace, double* work, int* iwork, int& mode,
           const char* const* names, int& failed, const int* relax, const double* resScale);

// The same without some of the arguments.
int QARLINnamed(int sysNr, int options, const double* A, int lda, int n, double* b, double time,
                int eventFlag, const int* trace, double* work, int* iwork, int& mode,
                const char* const* names, int& failed);
int QARLINrelaxed(int sysNr, int options, const double* A, int lda, int n, double* b, double time,
                  int eventFlag, const int* trace, double* work, int* iwork, int& mode,
                  const char* const* names, int& failed, const int* relax);
int QARLINplain(int sysNr, int options, const double* A, int lda, int n, double* b, double time,
                int eventFlag, const int* trace, double* work, int* iwork, int& mode, int& failed);

// Sets the system to zero before its elements are filled in. ierr is 1 when it is larger than its storage.
int QARLINclear(double* A, int lda, int n, double* b, int& ierr);
