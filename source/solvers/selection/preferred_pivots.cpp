/*
 * Factors matrices in place while favouring the pivots of an earlier factorisation, and reads the
 * choice back from the interchanges. pivotMarks replays stored interchanges to flag the indices
 * that were no pivots, the factorisation lowers the weight of flagged candidates and records new
 * interchanges, and pivotPosition then tells which indices won. Pivot lists count from 1, matrix
 * elements from 0.
 */
#include "solvers/selection/preferred_pivots.h"
#include <algorithm>
#include <cmath>

using Matrix = ByColumns<double>;

// An unflagged 1.0 beats a flagged 1.1, which weighs 0.99, but loses to a flagged 1.2 with 1.08.
// In DGEFF2 a flagged row and column together give 0.81.
static double preference(const int* flags, int index) { return flags && flags[index] ? 0.9 : 1; }

static void swapFlags(int* flags, int a, int b) {
    if (flags) std::swap(flags[a], flags[b]);
}

static void swapRows(const Matrix& A, int n, int a, int b) {
    if (a == b) return;
    // All n columns are swapped, so the multipliers already stored left of the diagonal stay with
    // their rows.
    for (int j = 0; j < n; j++) std::swap(A(a, j), A(b, j));
}

static void divideByPivot(const Matrix& A, int m, int k) {
    for (int i = k + 1; i < m; i++) A(i, k) /= A(k, k);
}

static void eliminate(const Matrix& A, int m, int n, int k) {
    for (int j = k + 1; j < n; j++)
        for (int i = k + 1; i < m; i++) A(i, j) -= A(i, k) * A(k, j);
}

void dgetf2Weighted(int m, int n, double* a, int lda, int* ipiv, int* flags, int& info) {
    info = m < 0 ? -1 : n < 0 ? -2 : lda < std::max(1, m) ? -4 : 0;
    if (info != 0) return;

    const Matrix A{a, lda};
    for (int k = 0; k < std::min(m, n); k++) {
        const auto weight = [&](int i) { return std::abs(A(i, k)) * preference(flags, i); };
        int pivot = k;
        for (int i = k + 1; i < m; i++)
            if (weight(i) > weight(pivot)) pivot = i;
        ipiv[k] = pivot + 1;
        swapFlags(flags, pivot, k);
        if (A(pivot, k) != 0) {
            swapRows(A, n, pivot, k);
            divideByPivot(A, m, k);
        } else if (info == 0) {
            info = k + 1;
        }
        // After a step without a pivot, column k is zero from the diagonal down, so this subtracts
        // nothing.
        eliminate(A, m, n, k);
    }
}

void dgetrfWeighted(int m, int n, double* A, int lda, int* ipiv, int* flags, int& info) {
    dgetf2Weighted(m, n, A, lda, ipiv, flags, info);
}

void DGEFF2(int m, int n, int r, int s, int k, double* a, int lda, int* rowPiv, int* colPiv, int* rowFlags,
            int* colFlags, int& info) {
    info = m < 0                     ? -1
           : n < 0                   ? -2
           : k < 0 || k > m || k > n ? -4
           : lda < std::max(1, m)    ? -6
           : r < 0 || r > k          ? -3
                                     : 0;
    if (info != 0) return;

    const Matrix A{a, lda};
    for (int step = 0; step < k; step++) {
        // With s = 2, r = 1 and a 4 by 3 matrix, step 0 searches rows 0 and 1 of column 0, step 1
        // row 1 of columns 1 and 2, and step 2 rows 2 and 3 of column 2.
        const int rows = step < s ? std::min(s, m) : m, columns = step < r ? r : n;
        int row = step, column = step;
        double largest = 0;
        for (int i = step; i < rows; i++)
            for (int j = step; j < columns; j++) {
                const double weight = std::abs(A(i, j)) * preference(rowFlags, i) * preference(colFlags, j);
                if (!(weight > largest)) continue;
                largest = weight;
                row = i;
                column = j;
            }
        rowPiv[step] = row + 1;
        colPiv[step] = column + 1;
        swapFlags(rowFlags, row, step);
        swapFlags(colFlags, column, step);
        // The threshold applies to the element itself, not to its weight.
        if (std::abs(A(row, column)) > (step < s ? 0 : 1e-8)) {
            swapRows(A, n, row, step);
            if (column != step) std::swap_ranges(&A(0, step), &A(0, step) + m, &A(0, column));
            divideByPivot(A, m, step);
        } else if (info == 0) {
            info = step + 1;
        }
        eliminate(A, m, n, step);
    }
}

// With ipiv = {3, 3} and two steps, index 1 moves to 3 and then to 2, index 3 moves to 1, and
// index 2 moves to 3. So 2 is the index that is no pivot.
int pivotPosition(const int* ipiv, int steps, int index) {
    for (int step = 1; step <= steps; step++) {
        if (index == step)
            index = ipiv[step - 1];
        else if (index == ipiv[step - 1])
            index = step;
    }
    return index;
}

void pivotMarks(int count, int end, const int* ipiv, int* marks) {
    std::fill(marks, marks + end, 0);
    const int steps = int(std::find(ipiv, ipiv + count, 0) - ipiv);
    if (steps == 0) return;
    for (int i = 1; i <= end; i++) marks[i - 1] = pivotPosition(ipiv, steps, i) > steps;
}

void pivotMarksBoth(int count, int nCols, int nRows, const int* rowPiv, const int* colPiv, int* rowMarks,
                    int* colMarks) {
    pivotMarks(count, nRows, rowPiv, rowMarks);
    pivotMarks(count, nCols, colPiv, colMarks);
}

void transposeScaled(int n, const double* src, double* dst, int count, const double* d) {
    const ByColumns<const double> from{src, n};
    const Matrix to{dst, n};
    for (int j = 0; j < n; j++) {
        // Starting at 1 keeps the divisor above zero for an empty row. With d[j] = 2 the elements
        // 2 and 4 become 1 and 2, size is 4, and the row ends as 0.25 and 0.5.
        double size = 1;
        for (int i = 0; i < count; i++) {
            to(j, i) = from(i, j) / (d ? d[j] : 1);
            size += std::abs(to(j, i));
        }
        for (int i = 0; d && i < count; i++) to(j, i) /= size;
    }
}
