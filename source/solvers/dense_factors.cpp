/*
 * Solves square linear systems through LAPACK, with LU factors for well-conditioned matrices and
 * column-pivoted QR factors for those that may be singular. factorLU leaves in a and pivots what
 * solveLU reads. The QR functions share the arrays of one OrthogonalFactors and build on each
 * other: factorQR, estimateRanks, reduceToRank, multiplyByQ and at last solveReduced. reduceToRank
 * and solveReduced must get the same rank.
 */
#include "solvers/dense_factors.h"
#include "solvers/lapack.h"
#include <algorithm>
#include <cfloat>
#include <cmath>

static const int one = 1;

bool factorLU(int n, double* a, int lda, double smallestRcond, int* pivots, double* work, int* iwork) {
    // Taken before dgetrf_ overwrites a, since dgecon_ needs the norm of the matrix itself.
    const double norm = dlange_("1", &n, &n, a, &lda, work, 1);
    int info;
    dgetrf_(&n, &n, a, &lda, pivots, &info);
    if (info != 0) return false;
    double rcond = 0;
    dgecon_("1", &n, a, &lda, &norm, &rcond, work, iwork, &info, 1);
    return rcond > smallestRcond;
}

void solveLU(int n, const double* a, int lda, const int* pivots, double* b) {
    int info;
    dgetrs_("N", &n, &one, a, &lda, pivots, b, &n, &info, 1);
}

void factorQR(const OrthogonalFactors& qr, double* work) {
    // Zero leaves a column free to move; any other value would hold it at the front.
    std::fill(qr.permutation, qr.permutation + qr.n, 0);
    int info;
    dgeqpf_(&qr.n, &qr.n, qr.a, &qr.lda, qr.permutation, qr.reflections, work, &info);
}

// Follows the smallest and the largest singular value of the leading triangle as it grows. Rounding errors
// of the factors leave up to two units in the last place where a singular value is zero.
Ranks estimateRanks(const OrthogonalFactors& qr, double tolerance, double* work1, double* work2) {
    double *smallestVector = work1, *largestVector = work2;
    smallestVector[0] = largestVector[0] = 1;
    double smallest = std::abs(qr.a[0]), largest = smallest;
    const int first = qr.a[0] != 0;
    Ranks rank{first, first};
    const double rounding = qr.n * DBL_EPSILON;
    while (rank.possible < qr.n) {
        const int k = rank.possible, forLargest = 1, forSmallest = 2;
        const double* column = qr.a + k * std::ptrdiff_t(qr.lda);
        double nextSmallest, s1, c1, nextLargest, s2, c2;
        dlaic1_(&forSmallest, &k, smallestVector, &smallest, column, column + k, &nextSmallest, &s1, &c1);
        dlaic1_(&forLargest, &k, largestVector, &largest, column, column + k, &nextLargest, &s2, &c2);
        if (nextSmallest < rounding * nextLargest) break;

        // reliable stops for good at the first column that fails the tolerance, while possible may
        // go on: if the second of three fails, reliable stays 1 and possible can still reach 3.
        if (tolerance * nextLargest <= nextSmallest && rank.reliable == k) rank.reliable++;
        for (int i = 0; i < k; i++) {
            smallestVector[i] *= s1;
            largestVector[i] *= s2;
        }
        smallestVector[k] = c1;
        largestVector[k] = c2;
        smallest = nextSmallest;
        largest = nextLargest;
        rank.possible++;
    }
    return rank;
}

void reduceToRank(const OrthogonalFactors& qr, int rank) {
    int info;
    if (rank < qr.n) dtzrqf_(&rank, &qr.n, qr.a, &qr.lda, qr.rankReflections, &info);
}

void multiplyByQ(const OrthogonalFactors& qr, double* b) {
    double work;
    int info;
    dorm2r_("L", "T", &qr.n, &one, &qr.n, qr.a, &qr.lda, qr.reflections, b, &qr.n, &work, &info, 1, 1);
}

void solveReduced(const OrthogonalFactors& qr, int rank, double* b, int* undetermined, double* work) {
    const int n = qr.n;
    const std::ptrdiff_t lda = qr.lda;
    // Drops the part of Q'b that no solution can reach; a caller that wants it must read it
    // before.
    std::fill(b + rank, b + n, 0.0);

    // An element that is zero stays so, even if its equation is zero as well.
    for (int k = rank - 1; k >= 0; k--) {
        const double* column = qr.a + k * lda;
        if (b[k] == 0) continue;
        b[k] /= column[k];
        for (int i = 0; i < k; i++) b[i] -= b[k] * column[i];
    }
    if (rank < n) {
        // Each reflection joins element i with the n - rank elements at the end: with n = 5 and
        // rank = 3 it spans 3 elements.
        const int rows = n - rank + 1;
        for (int i = 0; i < rank; i++)
            dlatzm_("L", &rows, &one, qr.a + i + rank * lda, &qr.lda, qr.rankReflections + i, b + i, b + rank,
                    &n, work, 1);
    }

    // With permutation {3, 1, 2}, work[0] goes to b[2]; without the copy that would overwrite an
    // element still to be moved.
    std::copy(b, b + n, work);
    for (int i = 0; i < n; i++) {
        const int variable = qr.permutation[i] - 1;
        b[variable] = work[i];
        undetermined[variable] = i >= rank;
    }
}
