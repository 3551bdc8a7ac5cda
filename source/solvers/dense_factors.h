#pragma once

// Factorisations that the linear solvers share, column-major and in place.

// LU factors, unless the estimated reciprocal condition number is at or below smallestRcond.
// work holds 4 n numbers, iwork n.
bool factorLU(int n, double* a, int lda, double smallestRcond, int* pivots, double* work, int* iwork);
void solveLU(int n, const double* a, int lda, const int* pivots, double* b);

// A = Q R P', with the columns in the order of their independence. When only the first `rank` of them count,
// R is reduced to a triangle of that size and further reflections.
struct OrthogonalFactors {
    int n;
    double* a;
    int lda;
    int* permutation;
    double* reflections;
    double* rankReflections;
};

struct Ranks {
    int reliable;    // columns that are independent by the tolerance
    int possible;    // columns that are independent within the precision of the numbers
};

void factorQR(const OrthogonalFactors& qr, double* work);    // 3 n numbers
Ranks estimateRanks(const OrthogonalFactors& qr, double tolerance, double* work1, double* work2);
void reduceToRank(const OrthogonalFactors& qr, int rank);

// The shortest solution takes two steps: b becomes Q'b, whose elements beyond the rank tell what the system
// cannot fulfil, and then the solution. undetermined marks the variables that the system leaves open.
void multiplyByQ(const OrthogonalFactors& qr, double* b);
void solveReduced(const OrthogonalFactors& qr, int rank, double* b, int* undetermined, double* work);
