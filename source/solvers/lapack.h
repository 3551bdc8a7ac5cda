/*
 * Gives C++ access to Fortran routines that scale, factor and solve with dense column-major
 * matrices. Scalars go by address too, so even a constant needs a variable to point to. The factor
 * routines overwrite the matrix with what the solving ones read, so they must run first, and their
 * pivots or reflection factors must be passed on unchanged.
 */
#pragma once
#include <cstddef>

// The LAPACK and BLAS routines in use. The length of each text argument follows the arguments.
extern "C" {
void dgeequ_(const int* m, const int* n, const double* a, const int* lda, double* r, double* c,
             double* rowcnd, double* colcnd, double* amax, int* info);
// Applies the factors of dgeequ_ where they are worth it; equed tells which, and the right side
// and the solution must be scaled to match.
void dlaqge_(const int* m, const int* n, double* a, const int* lda, const double* r, const double* c,
             const double* rowcnd, const double* colcnd, const double* amax, char* equed, std::size_t);

void dgetrf_(const int* m, const int* n, double* a, const int* lda, int* ipiv, int* info);
void dgetrs_(const char* trans, const int* n, const int* nrhs, const double* a, const int* lda,
             const int* ipiv, double* b, const int* ldb, int* info, std::size_t);
double dlange_(const char* norm, const int* m, const int* n, const double* a, const int* lda, double* work,
               std::size_t);
// anorm is the norm of the matrix before dgetrf_, of the kind that the first argument names.
void dgecon_(const char* norm, const int* n, const double* a, const int* lda, const double* anorm,
             double* rcond, double* work, int* iwork, int* info, std::size_t);

void dgeqpf_(const int* m, const int* n, double* a, const int* lda, int* jpvt, double* tau, double* work,
             int* info);
void dlaic1_(const int* job, const int* j, const double* x, const double* sest, const double* w,
             const double* gamma, double* sestpr, double* s, double* c);
void dtzrqf_(const int* m, const int* n, double* a, const int* lda, double* tau, int* info);
// c1 and c2 are two parts of one matrix, so a reflection can join rows that are not adjacent.
void dlatzm_(const char* side, const int* m, const int* n, const double* v, const int* incv,
             const double* tau, double* c1, double* c2, const int* ldc, double* work, std::size_t);
void dorm2r_(const char* side, const char* trans, const int* m, const int* n, const int* k, double* a,
             const int* lda, const double* tau, double* c, const int* ldc, double* work, int* info,
             std::size_t, std::size_t);
void dgemv_(const char* trans, const int* m, const int* n, const double* alpha, const double* a,
            const int* lda, const double* x, const int* incx, const double* beta, double* y, const int* incy,
            std::size_t);
}
