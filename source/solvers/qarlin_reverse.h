#pragma once

// Solves f(x) = A x - b = 0 for a caller who can only evaluate f. He starts with a negative InvRev and, until
// it comes back 0, puts f(x) into r and calls again: n + 2 calls in all. rw holds n n + 5 n numbers, iw 3 n
// + 1.
int QARLINrev(int& InvRev, int n, double* x, const double* r, double* A, int lda, double* rw, int* iw,
              double time, int eventFlag, int trace, int sysNr, int& failed);

// Solves A x = b and reports a singular system. selector: 0 tries LU factors first, 1 takes QR factors, which
// replace A. work holds n n + 4 n numbers, iwork 3 n.
int QARLINreport(int sysNr, int selector, double* A, int lda, int n, double* b, double time, int eventFlag,
                 int trace, double* work, int* iwork, int& failed);

// status: 0 a regular system, 1 the shortest of many solutions, 2 none. flags mark the variables that the
// system leaves open. ipiv holds 2 n numbers.
int QARLINbasic(int selector, double* A, int lda, int n, double* b, double tol, int* flags, double* work,
                int* ipiv, int& status);
