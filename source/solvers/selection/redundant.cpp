/*
 * Picks a regular part of a redundant linear system by factoring a copy with row and column
 * pivots. redundantAnalyse stores the pivots in iwork and the choice in flags; redundantCheck
 * later factors new values with the same preferences and compares. The selected functions read the
 * flags to build a system of n rows: chosen equations first, then one for each free variable in
 * ascending order. X, out and q are matched to those rows by position only, so they must keep this
 * order.
 */
#include "solvers/selection/redundant.h"
#include "dsmodel/model_error.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include "solvers/selection/preferred_pivots.h"
#include <algorithm>
#include <numeric>

using namespace SelectionFlag;
using Matrix = ByColumns<double>;

namespace {
struct Pivots {
    // Interchanges counted from 1; a zero ends a list early.
    int *rows, *columns;
};
struct Analysis {
    int info, rank;
};
}    // namespace

// Factors a copy, with an advantage for the pivots that were chosen last. The new ones may replace them.
static Analysis factorCopy(const double* src, double* A, int ldsrc, int m, int n, int s, int k, int r,
                           int* iwork, Pivots pivots) {
    const int steps = std::min({k, m, n});
    for (int j = 0; j < n; j++) std::copy_n(src + j * std::ptrdiff_t(ldsrc), m, A + j * std::ptrdiff_t(m));
    int *rowMarks = iwork + 2 * k, *columnMarks = rowMarks + m, info;
    // Behind the k row pivots and k column pivots, iwork holds m row marks and n column marks.
    // They must be made before DGEFF2 runs, as it may write the new pivots over the old ones.
    pivotMarksBoth(steps, n, m, iwork, iwork + k, rowMarks, columnMarks);
    DGEFF2(m, n, r, s, steps, A, m, pivots.rows, pivots.columns, rowMarks, columnMarks, info);
    return {info, info > 0 ? info - 1 : steps};
}

static void reportSingular(const Analysis& result, int s) {
    if (result.info < 0)
        modelError(clocSprintf("Internal error for redundant system argument=%d\n", result.info));
    // A loss of rank after the first s steps is the expected redundancy and raises no error.
    if (result.info > 0 && result.info <= s)
        modelError(clocSprintf("Redundant linear system was too singular, rank=%d\n", result.rank));
}

// One group of flags: the equations or the variables.
static void updateFlags(int* flags, int count, const int* pivots, int rank) {
    int now = 0, before = 0;
    for (int i = 0; i < count; i++) {
        const bool isPivot = pivotPosition(pivots, rank, i + 1) <= rank;
        const int last = flags[i] & chosen ? chosenBefore : 0;
        // An earlier changed or countChanged is carried over, not cleared.
        flags[i] = (flags[i] & (analysed | changed | countChanged)) | last | (isPivot ? chosen : 0);
        now += isPivot;
        before += last != 0;
    }
    for (int i = 0; i < count; i++) {
        const int state = flags[i] & (chosen | chosenBefore | analysed);
        // The first analysis marks no change, as analysed is set only after this test. An entry
        // with flags 5 that is no longer chosen gets 6 and then 14, or 30 if the number of pivots
        // differs too.
        if (state == (analysed | chosen) || state == (analysed | chosenBefore))
            flags[i] |= now != before ? changed | countChanged : changed;
        flags[i] |= analysed;
    }
}

void redundantAnalyse(const double* src, double* A, int ldsrc, int m, int n, int s, int k, int r, int* iwork,
                      int* flags, double* X, const double* y, double* out) {
    const Pivots pivots{iwork, iwork + k};
    const Analysis result = factorCopy(src, A, ldsrc, m, n, s, k, r, iwork, pivots);
    reportSingular(result, s);
    if (result.info > 0) {
        // DGEFF2 also records interchanges for the failed step and those after it. The zeros cut
        // the lists at the rank, where pivotMarks stops next time.
        std::fill(pivots.rows + result.rank, pivots.rows + k, 0);
        std::fill(pivots.columns + result.rank, pivots.columns + k, 0);
    }

    int* variables = flags + m;
    updateFlags(flags, m, pivots.rows, result.rank);
    updateFlags(variables, n, pivots.columns, result.rank);
    if (!X) return;
    for (int i = 0; i < n; i++) {
        if (variables[i] & chosen) continue;
        // For n = 3 with only variable 1 free, X gets (0, 1, 0) and out gets y[1].
        std::fill(X, X + n, 0.0);
        X[i] = 1;
        X += n;
        *out++ = y[i];
    }
}

void redundantAnalysePlain(const double* src, double* A, int ldsrc, int m, int n, int s, int k, int* iwork,
                           int* flags, double* X, const double* y, double* out) {
    redundantAnalyse(src, A, ldsrc, m, n, s, k, 0, iwork, flags, X, y, out);
}

int redundantCheck(const double* src, double* A, int ldsrc, int m, int n, int s, int k, int r, int* iwork,
                   const int* flags) {
    if (simIUSER().perturbed) return 0;

    // The trial pivots lie behind the marks, so the accepted pivots in iwork stay as they are. A
    // and the marks are overwritten.
    const Pivots trial{iwork + 2 * k + m + n, iwork + 3 * k + m + n};
    std::copy(iwork, iwork + 2 * k, trial.rows);
    const auto [info, rank] = factorCopy(src, A, ldsrc, m, n, s, k, r, iwork, trial);
    if (info != 0 && info <= s) return 1;

    const auto differs = [rank](const int* group, int count, const int* pivots) {
        for (int i = 0; i < count; i++)
            if (bool(group[i] & chosen) != (pivotPosition(pivots, rank, i + 1) <= rank)) return true;
        return false;
    };
    return differs(flags, m, trial.rows) || differs(flags + m, n, trial.columns);
}

int redundantCheckPlain(const double* src, double* A, int ldsrc, int m, int n, int s, int k, int* iwork,
                        const int* flags) {
    return redundantCheck(src, A, ldsrc, m, n, s, k, 0, iwork, flags);
}

void selectedRows(const double* src, int ldsrc, double* dst, int lddst, int m, int n, const int* flags) {
    const ByColumns<const double> from{src, ldsrc};
    const Matrix to{dst, lddst};
    int row = 0;
    // row never exceeds i, so when dst is src no row is overwritten before it has been read.
    for (int i = 0; i < m && row < n; i++) {
        if (!(flags[i] & chosen)) continue;
        for (int j = 0; j < n; j++) to(row, j) = from(i, j);
        row++;
    }
    for (int variable = 0; variable < n && row < n; variable++) {
        if (flags[m + variable] & chosen) continue;
        for (int j = 0; j < n; j++) to(row, j) = j == variable;
        row++;
    }
}

void selectedRowsCopy(const double* src, double* dst, int ldsrc, int m, int n, const int* flags) {
    selectedRows(src, ldsrc, dst, n, m, n, flags);
}

// Returns how many there are.
static int selectValues(int m, int n, const double* values, double* selected, const int* flags) {
    int count = 0;
    for (int i = 0; i < m && count < n; i++)
        if (flags[i] & chosen) selected[count++] = values[i];
    return count;
}

void selectedSystem(double* A, double* b, const double* q, int lda, int m, int n, const int* flags) {
    selectedRows(A, lda, A, lda, m, n, flags);
    const int count = selectValues(m, n, b, b, flags);
    if (count == n) return;
    if (!q) modelError("Unexpected loss of rank for linear system.");
    std::copy(q, q + n - count, b + count);
}

void selectedRhs(int mCount, int N, double* out, const int* flags, const double* x, const double* M,
                 const double* v, const double* w) {
    const int count = selectValues(mCount, N, x, out, flags);
    // If column t of M is (0, 1, 0), v is (4, 7, 9) and w[t] is 5, the element is 7 - 5 = 2. With
    // a null M the places behind the chosen values are left untouched.
    for (int t = 0; M && t < N - count; t++)
        out[count + t] = std::inner_product(v, v + N, M + t * std::ptrdiff_t(N), 0.0) - w[t];
}
