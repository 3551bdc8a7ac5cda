/*
 * Factors dense and banded matrices by Gaussian elimination with row exchanges, solves with the
 * factors and estimates the condition. The public functions turn their storage into a start
 * address and a stride and hand over to the shared factor, solve and solveTransposed. A solve
 * needs the matrix and ipvt just as the factoring left them, and divides by the pivots, so info
 * should be looked at first. dgeco runs the solves in both directions on a vector of its own to
 * see how much the inverse can magnify.
 */
#include "solvers/linpack.h"
#include "messages/unit_lines.h"
#include <algorithm>
#include <cmath>
#include <cstddef>

// The element (i, j) of a matrix stands at a[i + j * stride]. That holds for band storage too, with a stride
// that is one less than the length of a column; so both share their routines.
using Stride = std::ptrdiff_t;

static void addMultiple(double* y, double factor, const double* x, int count) {
    if (factor == 0) return;
    for (int i = 0; i < count; i++) y[i] += factor * x[i];
}

static double product(const double* x, const double* y, int count) {
    double sum = 0;
    for (int i = 0; i < count; i++) sum += x[i] * y[i];
    return sum;
}

static void factor(double* a, Stride stride, int n, int below, int above, int* ipvt, int& info) {
    info = 0;
    // An exchange can bring up a row that reaches further right. With one diagonal on either side
    // and row 1 as the first pivot, column 2 must be updated too, not just column 1.
    int lastColumn = 0;    // that the pivot rows reach
    for (int k = 0; k < n; k++) {
        double* column = a + k * stride;
        int lastRow = std::min(k + below, n - 1);
        while (lastRow > k && column[lastRow] == 0) lastRow--;
        int pivot = k;
        for (int i = k + 1; i <= lastRow; i++)
            if (std::abs(column[i]) > std::abs(column[pivot])) pivot = i;
        ipvt[k] = pivot + 1;
        // The rest of the column is zero as well, so there is nothing to eliminate. The loop goes
        // on, which is why info ends as the last such pivot.
        if (column[pivot] == 0) {
            info = k + 1;
            continue;
        }
        std::swap(column[pivot], column[k]);
        // Stored with the sign turned, so that elimination here and in solve adds multiples.
        const double multiplier = -1 / column[k];
        for (int i = k + 1; i <= lastRow; i++) column[i] *= multiplier;

        lastColumn = std::max(lastColumn, std::min(pivot + above, n - 1));
        // Rows are exchanged from here to the right only; the multipliers of earlier columns stay
        // where they are.
        for (int j = k + 1; j <= lastColumn; j++) {
            double* other = a + j * stride;
            std::swap(other[pivot], other[k]);
            addMultiple(other + k + 1, other[k], column + k + 1, lastRow - k);
        }
    }
}

static void solve(const double* a, Stride stride, int n, int below, int above, const int* ipvt, double* b) {
    for (int k = 0; k < n - 1; k++) {
        // Exchanges and elimination must alternate, because factor did not exchange the
        // multipliers of earlier columns.
        std::swap(b[ipvt[k] - 1], b[k]);
        addMultiple(b + k + 1, b[k], a + k * stride + k + 1, std::min(below, n - 1 - k));
    }
    for (int k = n - 1; k >= 0; k--) {
        const double* column = a + k * stride;
        const int firstRow = std::max(0, k - above);
        b[k] /= column[k];
        addMultiple(b + firstRow, -b[k], column + firstRow, k - firstRow);
    }
}

static void solveTransposed(const double* a, Stride stride, int n, int below, int above, const int* ipvt,
                            double* b) {
    // The factors in reverse: first U' from the top, then the multipliers from the bottom, with
    // the exchanges undone last to first.
    for (int k = 0; k < n; k++) {
        const double* column = a + k * stride;
        const int firstRow = std::max(0, k - above);
        b[k] = (b[k] - product(column + firstRow, b + firstRow, k - firstRow)) / column[k];
    }
    for (int k = n - 2; k >= 0; k--) {
        b[k] += product(a + k * stride + k + 1, b + k + 1, std::min(below, n - 1 - k));
        std::swap(b[ipvt[k] - 1], b[k]);
    }
}

void dgefa(double* a, int lda, int n, int* ipvt, int& info) { factor(a, lda, n, n, n, ipvt, info); }

void dgesl(const double* a, int lda, int n, const int* ipvt, double* b, int job) {
    (job == 0 ? solve : solveTransposed)(a, lda, n, n, n, ipvt, b);
}

void dgbfa(double* abd, int lda, int n, int ml, int mu, int* ipvt, int& info) {
    // Makes element (i, j) stand at a[i + j * stride]. With ml = mu = 1 and lda = 4, element (2,
    // 1) is abd[7], which is a[2 + 1 * 3].
    double* a = abd + ml + mu;
    const Stride stride = lda - 1;
    // Exchanges can fill up to ml diagonals above the band. They are cleared because the
    // elimination adds to them, whatever the caller left there.
    for (int j = mu + 1; j < n; j++)
        std::fill(a + j * stride + std::max(0, j - ml - mu), a + j * stride + j - mu, 0.0);
    factor(a, stride, n, ml, mu, ipvt, info);
}

void dgbsl(const double* abd, int lda, int n, int ml, int mu, const int* ipvt, double* b, int job) {
    (job == 0 ? solve : solveTransposed)(abd + ml + mu, lda - 1, n, ml, ml + mu, ipvt, b);
}

static double sumOfMagnitudes(const double* x, int count) {
    double sum = 0;
    for (int i = 0; i < count; i++) sum += std::abs(x[i]);
    return sum;
}

static void scale(double* x, int count, double factor) {
    for (int i = 0; i < count; i++) x[i] *= factor;
}

// Solves U' w = e, where each element of e is 1 or -1, whichever makes w grow more.
static void growingSolution(const double* a, Stride lda, int n, double* w) {
    std::fill(w, w + n, 0.0);
    double size = 1;    // of the elements of e, smaller after w was rescaled
    for (int k = 0; k < n; k++) {
        const double diagonal = a[k + k * lda];
        // The sign opposite to w[k] makes the two add up in size - w[k].
        if (w[k] != 0) size = std::copysign(size, -w[k]);
        // Keeps w[k] within 1. With size 1, w[k] = -1 and diagonal 0.5, everything shrinks by 0.25
        // and w[k] becomes 0.5 / 0.5. A zero diagonal clears what came before, and w goes on from
        // a 1.
        if (std::abs(size - w[k]) > std::abs(diagonal)) {
            const double smaller = std::abs(diagonal) / std::abs(size - w[k]);
            scale(w, n, smaller);
            size *= smaller;
        }
        const auto element = [&](double e) { return diagonal == 0 ? 1 : (e - w[k]) / diagonal; };
        const double plus = element(size), minus = element(-size);
        double growthPlus = std::abs(size - w[k]), growthMinus = std::abs(-size - w[k]);
        for (int j = k + 1; j < n; j++) {
            growthPlus += std::abs(w[j] + plus * a[k + j * lda]);
            growthMinus += std::abs(w[j] + minus * a[k + j * lda]);
        }
        w[k] = growthPlus < growthMinus ? minus : plus;
        for (int j = k + 1; j < n; j++) w[j] += w[k] * a[k + j * lda];
    }
}

void dgeco(double* a, int lda, int n, int* ipvt, double& rcond, double* z) {
    const Stride stride = lda;
    double norm = 0;
    // Must come before dgefa, which overwrites the matrix.
    for (int j = 0; j < n; j++) norm = std::max(norm, sumOfMagnitudes(a + j * stride, n));
    int info;
    dgefa(a, lda, n, ipvt, info);

    double length = 1;    // of the right side, in the scale of z
    const auto rescale = [&](double factor) {
        scale(z, n, factor);
        length *= factor;
    };
    const auto normalise = [&] { rescale(1 / sumOfMagnitudes(z, n)); };
    const auto keepSmall = [&](int k) {
        if (std::abs(z[k]) > 1) rescale(1 / std::abs(z[k]));
    };

    // A' y = e for a right side that makes y large.
    growingSolution(a, stride, n, z);
    normalise();
    for (int k = n - 1; k >= 0; k--) {
        z[k] += product(a + k * stride + k + 1, z + k + 1, n - 1 - k);
        keepSmall(k);
        std::swap(z[ipvt[k] - 1], z[k]);
    }
    normalise();
    // y now has length 1, so from here length follows y alone, and its ratio to the normalised z
    // measures the growth.
    length = 1;

    // A z = y
    for (int k = 0; k < n; k++) {
        std::swap(z[ipvt[k] - 1], z[k]);
        addMultiple(z + k + 1, z[k], a + k * stride + k + 1, n - 1 - k);
        keepSmall(k);
    }
    normalise();
    for (int k = n - 1; k >= 0; k--) {
        const double diagonal = a[k + k * stride];
        // Prevents overflow in the division. With a zero diagonal and a nonzero z[k] the factor is
        // 0, so length and rcond become 0 too.
        if (std::abs(z[k]) > std::abs(diagonal)) rescale(std::abs(diagonal) / std::abs(z[k]));
        z[k] = diagonal == 0 ? 1 : z[k] / diagonal;
        addMultiple(z, -z[k], a + k * stride, k);
    }
    normalise();
    rcond = norm == 0 ? 0 : length / norm;
}

void dgeslChecked(double* a, int lda, int n, double* b, double* z, int* ipvt, int& ierr) {
    double rcond;
    dgeco(a, lda, n, ipvt, rcond, z);
    // The sum exceeds 1 only for an rcond above about 1.1e-14: 1e-13 passes, while 1e-15 is lost
    // in rounding.
    const bool regular = 1 + 0.01 * rcond > 1;    // not for a condition that is no number
    ierr = !regular;
    if (regular) {
        dgesl(a, lda, n, ipvt, b, 0);
        return;
    }
    unitPutText(1, "--- Error in Qarela model:");
    unitPutText(1, "---    System of equations is singular.");
    unitPutTextReal(1, "---   Condition number = ", rcond);
}
