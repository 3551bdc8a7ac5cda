/*
 * Extends count equations in n variables to n equations by adding rows that hold the free
 * variables at given values. The dropZeroRows functions pack the nonzero rows and leave their
 * number in iwork[3 n], which the selectionSystem functions read, so packing comes first. In front
 * of that number iwork has n places each for accepted pivots, marks and trial pivots, and behind
 * it the active marks. It must survive between calls, because the last pivots steer the next
 * choice.
 */
#include "solvers/selection/variable_selection.h"
#include "instance/sim_instance.h"
#include "solvers/selection/preferred_pivots.h"
#include <algorithm>
#include <numeric>

using Matrix = ByColumns<double>;

static bool isZeroRow(const Matrix& J, int n, int row) {
    for (int j = 0; j < n; j++)
        if (J(row, j) != 0) return false;
    return true;
}

static void moveActiveRows(int recount, double* j, double* q, int start, int end, int n, int* iwork,
                           double* rvec) {
    const Matrix J{j, n};
    int &count = iwork[3 * n], *active = &count + 1;
    if (recount) {
        // Rows before start count as active without a test. With start = 1, end = 4 and only row 2
        // zero, count becomes 3 and row 3 moves to place 2.
        count = start;
        for (int i = start; i < end; i++) {
            // The old mark must be read before it is replaced, as rvec records the rows that turn
            // from zero to nonzero.
            const bool wasActive = active[i];
            active[i] = !isZeroRow(J, n, i);
            count += active[i];
            if (!rvec) continue;
            rvec[i - start] = active[i] && !wasActive;
            rvec[end - start + i - start] = 0;
        }
    }
    if (count == end) return;
    for (int i = start, to = start; i < end; i++) {
        if (!active[i]) continue;
        for (int column = 0; column < n; column++) J(to, column) = J(i, column);
        if (q) q[to] = q[i];
        to++;
    }
}

void dropZeroRows(int recount, double* J, int start, int end, int n, int* iwork) {
    moveActiveRows(recount, J, nullptr, start, end, n, iwork, nullptr);
}

void dropZeroRowsTracked(int recount, double* J, double* q, int start, int end, int n, int* iwork,
                         double* rvec) {
    moveActiveRows(recount, J, q, start, end, n, iwork, rvec);
}

// Pivots of the variables; those of the last choice have an advantage. False for a singular choice.
static bool choose(const double* J, double* W, int count, int n, int* iwork, const double* d, int* pivots) {
    int *marks = iwork + n, info;
    // W gets the transpose, so the row interchanges pick variables, not equations.
    transposeScaled(n, J, W, count, d);
    pivotMarks(count, n, iwork, marks);
    dgetrfWeighted(n, count, W, n, pivots, marks, info);
    return info == 0;
}

void selectionUpdate(const double* J, double* W, int count, int start, int n, int* iwork, double* X,
                     const double* d) {
    int* pivots = iwork;
    int* trial = iwork + 2 * n;
    // A singular trial leaves the previous pivots and X in place, and selectionSystem goes on with
    // them.
    if (!choose(J, W, count, n, iwork, d, trial)) return;
    std::copy(trial, trial + count, pivots);

    // There is room for n - start vectors but only n - count are set. The others stay zero.
    std::fill(X, X + std::ptrdiff_t(n) * (n - start), 0.0);
    for (int i = 0; i < n; i++) {
        if (pivotPosition(pivots, count, i + 1) <= count) continue;
        X[i] = 1 / (d ? d[i] : 1);
        X += n;
    }
}

void selectionUpdatePlain(const double* J, double* W, int count, int start, int n, int* iwork, double* X) {
    selectionUpdate(J, W, count, start, n, iwork, X, nullptr);
}

int selectionCheck(const double* J, double* W, int count, int n, int* iwork, const double* X,
                   const double* d) {
    if (simIUSER().perturbed) return 0;

    int* trial = iwork + 2 * n;
    if (!choose(J, W, count, n, iwork, d, trial)) return 1;
    for (int i = 0; i < n; i++) {
        if (pivotPosition(trial, count, i + 1) <= count) continue;
        // The vectors in X are ordered by free variable. If the first stands for variable 2 and
        // the trial frees variable 0, X[0] is 0 and the choice differs.
        if (X[i] == 0) return 1;
        X += n;
    }
    return 0;
}

int selectionCheckPlain(const double* J, double* W, int count, int n, int* iwork, const double* X) {
    return selectionCheck(J, W, count, n, iwork, X, nullptr);
}

// The last equations: the products of X's columns with the variables have these values.
static void keepFreeVariables(double* j, double* q, int count, int n, const double* X, const double* values) {
    const Matrix J{j, n};
    for (int row = count; row < n; row++) {
        for (int column = 0; column < n; column++) J(row, column) = *X++;
        q[row] = *values++;
    }
}

void selectionSystem(double* J, double* W, double* q, int start, int n, int* iwork, double* X,
                     const double* v, double* w) {
    const int count = iwork[3 * n];
    selectionUpdatePlain(J, W, count, start, n, iwork, X);
    for (int j = 0; j < n - start; j++) w[j] = std::inner_product(v, v + n, X + j * std::ptrdiff_t(n), 0.0);
    keepFreeVariables(J, q, count, n, X, w);
}

void selectionSystemTracked(double* j, double* W, double* q, int start, int end, int n, int* iwork, double* X,
                            const double* v, double* w, double* rvec) {
    const Matrix J{j, n};
    const int* active = iwork + 3 * n + 1;
    int row = start;
    for (int i = start; i < end; i++) {
        double &becameActive = rvec[i - start], &value = rvec[end - start + i - start];
        // A row that has just become active gets its product with v as right side, so v already
        // fulfils it: row (1, 2) and v = (3, 1) give 5. The mark is kept only for a nonzero
        // product.
        if (becameActive != 0) {
            value = 0;
            for (int column = 0; column < n; column++) value += J(row, column) * v[column];
            if (value == 0) becameActive = 0;
            q[row] = value;
        }
        // row is the packed place of equation i, so dropZeroRowsTracked must have moved the rows
        // before.
        row += active[i];
    }
    selectionSystem(j, W, q, start, n, iwork, X, v, w);
}

void selectionSystemKeep(double* J, double* W, double* q, int prev, int n, int* iwork, const double* X,
                         const double* s) {
    const int count = iwork[3 * n];
    // A different choice is only signalled through stepEvent; X and the accepted pivots stay in
    // force for this call.
    if (selectionCheckPlain(J, W, count, n, iwork, X)) simIUSER().stepEvent = 1;
    if (count != prev) keepFreeVariables(J, q, count, n, X, s);
}
