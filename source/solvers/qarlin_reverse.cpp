/*
 * Solves a dense system A x = b that is given as a matrix or known only through evaluations of its
 * residual. QARLINrev is a state machine: InvRev holds the phase, while rw and iw keep b and the
 * next column number, so the caller must leave them alone between calls. Once the last column is
 * in, QARLINreport passes the system to QARLINbasic, which tries LU factors and falls back to QR
 * factors with a rank decision.
 */
#include "solvers/qarlin_reverse.h"
#include "messages/unit_lines.h"
#include "model_call.h"
#include "solvers/dense_factors.h"
#include <algorithm>
#include <cfloat>
#include <cmath>
#include <cstddef>

enum { regular, minimumNorm, inconsistent };    // status of a solution

static int solveByQR(const OrthogonalFactors& qr, double* b, double tol, int* flags, double* work) {
    const int n = qr.n;
    factorQR(qr, work);
    multiplyByQ(qr, b);
    const int rank = estimateRanks(qr, tol, work, work + n).reliable;
    // No choice of x changes the last n - rank elements of the transformed b, so they must vanish
    // within tol, an absolute bound. With n = 3 and rank 2 only b[2] is tested. A NaN fails the
    // comparison and counts as inconsistent.
    const auto fulfilled = [&](double residual) { return std::abs(residual) <= tol; };
    if (!std::all_of(b + rank, b + n, fulfilled)) return inconsistent;
    reduceToRank(qr, rank);
    solveReduced(qr, rank, b, flags, work + n);
    return rank < n ? minimumNorm : regular;
}

int QARLINbasic(int selector, double* A, int lda, int n, double* b, double tol, int* flags, double* work,
                int* ipiv, int& status) {
    status = regular;
    std::fill(flags, flags + n, 0);
    if (selector != 0 && selector != 1) return 0;

    bool solved = false;
    if (selector == 0) {
        const std::ptrdiff_t length = n;
        // LU works on a copy because solveByQR needs the original A if factorLU fails.
        for (int j = 0; j < n; j++) std::copy_n(A + j * std::ptrdiff_t(lda), n, work + j * length);
        solved = factorLU(n, work, n, tol, ipiv, work + n * length, ipiv + n);
        if (solved) solveLU(n, work, n, ipiv, b);
    }
    if (!solved) status = solveByQR({n, A, lda, ipiv, work, work + n}, b, tol, flags, work + n);
    if (!std::all_of(b, b + n, [](double x) { return std::isfinite(x); })) status = inconsistent;
    return 0;
}

int QARLINreport(int sysNr, int selector, double* A, int lda, int n, double* b, double time, int eventFlag,
                 int trace, double* work, int* iwork, int& failed) {
    const int warning = 1;
    int status, *flags = iwork;
    QARLINbasic(selector, A, lda, n, b, 1e7 * DBL_EPSILON, flags, work, iwork + n, status);
    failed = status == inconsistent;

    if (status == minimumNorm && eventFlag == 1 && (trace & Trace::minimumNorm)) {
        unitPutTextReal(warning, "... System of equations is singular at Time = ", time);
        unitPutTextInt(warning, "...    Linear system of equations number = ", sysNr);
        unitPutText(warning, "...    Variables X(i) which cannot be uniquely computed:");
        for (int i = 0; i < n; i++)
            if (flags[i]) unitPutTextInt(warning, "...     ", i + 1);
        unitPutText(warning, "... Simulation continues with minimum norm solution.");
    }
    if (status == inconsistent) {
        unitPutText(warning, " ");
        unitPutTextReal(warning, "LINEAR SYSTEM OF EQUATIONS IS SINGULAR AT TIME = ", time);
        unitPutTextInt(warning, "   linear system of equations number = ", sysNr);
        unitPutText(warning, " ");
    }
    return 0;
}

int QARLINrev(int& InvRev, int n, double* x, const double* r, double* A, int lda, double* rw, int* iw,
              double time, int eventFlag, int trace, int sysNr, int& failed) {
    enum { finished, atZero, atUnitVector = 3 };
    failed = 0;
    int& column = iw[0];
    double* b = rw;
    if (InvRev < 0) {
        std::fill(x, x + n, 0.0);
        InvRev = atZero;
        return 0;
    }
    // A 0 is rejected too: after a finished solution the caller must make InvRev negative again.
    if (InvRev != atZero && InvRev != atUnitVector) {
        unitPutTextInt(1, "... Wrong input argument of QARLIN, InvRev = ", InvRev);
        InvRev = finished;
        failed = 1;
        return 0;
    }

    if (InvRev == atZero) {
        // At zero f is -b. For f(x) = 2 x - 6, r is -6 and b becomes 6; at x = 1, r is -4 and the
        // column becomes -4 + 6 = 2.
        for (int i = 0; i < n; i++) b[i] = -r[i];
        column = 1;
    } else {
        double* element = A + (column - 1) * std::ptrdiff_t(lda);
        for (int i = 0; i < n; i++) element[i] = r[i] + b[i];
        column++;
    }
    if (column <= n) {
        std::fill(x, x + n, 0.0);
        x[column - 1] = 1;
        InvRev = atUnitVector;
        return 0;
    }
    QARLINreport(sysNr, 0, A, lda, n, b, time, eventFlag, trace, rw + n, iw + 1, failed);
    // The solution has replaced b. x is filled even when failed is 1.
    std::copy(b, b + n, x);
    InvRev = finished;
    return 0;
}
