#pragma once

// LU factors of dense and banded matrices. ipvt counts from 1; info is 0, or the first column without a
// pivot.
void dgefa(double* a, int lda, int n, int* ipvt, int& info);
void dgesl(const double* a, int lda, int n, const int* ipvt, double* b, int job);
void dgbfa(double* abd, int lda, int n, int ml, int mu, int* ipvt, int& info);
void dgbsl(const double* abd, int lda, int n, int ml, int mu, const int* ipvt, double* b, int job);
