#pragma once

// LU factors of dense and banded matrices. ipvt counts from 1; info is 0, or the number of the last pivot
// that is zero. job 0 solves A x = b, any other one A' x = b; x replaces b.
void dgefa(double* a, int lda, int n, int* ipvt, int& info);
void dgesl(const double* a, int lda, int n, const int* ipvt, double* b, int job);

// Element (i, j) of a matrix with ml diagonals below and mu above the main one stands in row i - j + ml + mu
// of column j. The first ml rows are room for the factors.
void dgbfa(double* abd, int lda, int n, int ml, int mu, int* ipvt, int& info);
void dgbsl(const double* abd, int lda, int n, int ml, int mu, const int* ipvt, double* b, int job);

// Factors and estimates the reciprocal condition number. z becomes a vector that A nearly maps to zero.
void dgeco(double* a, int lda, int n, int* ipvt, double& rcond, double* z);

// Solves A x = b after a look at the condition. For a singular matrix ierr is 1 and b stays as it is.
void dgeslChecked(double* a, int lda, int n, double* b, double* z, int* ipvt, int& ierr);
