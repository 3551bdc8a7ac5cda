/*
 * Factors a square matrix into Q and R, updates the factors after a rank-one change and computes a
 * step of limited length from them. qrfac leaves Householder vectors, which qform expands to Q.
 * r1updt changes R and leaves its rotations coded in v and w, so that r1mpyq can repeat them on
 * the columns of Q. dogleg works in the order of the pivots and brings x back to the order of the
 * variables at its end. Packed R keeps row j in n - j elements, the diagonal first.
 */
#include "solvers/nonlinear/linear_algebra.h"
#include "messages/log.h"
#include "messages/text_format.h"
#include "model_call.h"
#include <algorithm>
#include <cfloat>
#include <cmath>
#include <cstddef>

// Turns a place in R into the index from 0 of the variable there. Arrays kept by variable, such as
// diag and u, have to be read through it.
static int columnOf(const int* pivots, int j) { return pivots ? pivots[j] - 1 : j; }

// Keeps scale * scale * sum equal to the sum of squares so far, so that no large or tiny element
// is squared by itself. For (3, 4) the sum goes from 1 to 1 + 9/16 = 1.5625 while scale becomes 4,
// and the result is 4 * 1.25 = 5.
double QarNLnorm(int n, const double* x) {
    if (n == 1) return std::abs(x[0]);
    double scale = 0, sum = 1;
    for (int i = 0; i < n; i++) {
        const double size = std::abs(x[i]);
        if (!std::isfinite(size)) return DBL_MAX;
        if (size > scale) {
            sum = 1 + sum * (scale / size) * (scale / size);
            scale = size;
        } else if (size != 0) {
            sum += (size / scale) * (size / scale);
        }
    }
    return scale * std::sqrt(sum);
}

namespace {

// Names the variables whose column has nothing left of its own.
class SmallPivotReport {
public:
    // The norms are judged here, before the elimination changes them; add can then tell columns
    // small from the start from those that became small.
    SmallPivotReport(int n, const double* columnNorms)
        : smallFromTheStart(std::any_of(columnNorms, columnNorms + n, isSmall)) {}

    static bool isSmall(double norm) { return norm < 1e-9; }

    void add(int variable, const char* const* names, const double* x, double pivot, bool last) {
        if (!begun)
            simConsoleWrite("The non-linear system is difficult to solve, this could either be\n"
                            "due to a dependency between equations, or due to bad start-values.");
        if (!begun && !smallFromTheStart)
            simConsoleWrite(
                "Note: None of the columns are small on their own - the problem only occurred after "
                "eliminating other dependencies between variables.");
        begun = true;
        simConsoleWrite(clocSprintf("Variable %d(%.400s)=%g has small pivot %g and is hard to solve%s",
                                    variable + 1, names ? names[variable] : "?", x[variable], pivot,
                                    last ? "." : ","));
    }

private:
    bool smallFromTheStart, begun = false;
};

}    // namespace

// Reflects the columns after j so that column j gets zeros below its diagonal. Returns the new diagonal
// element.
static double reflect(int n, double* A, int j) {
    const int rows = n - j;
    double* v = A + j * std::ptrdiff_t(n) + j;
    double norm = QarNLnorm(rows, v);
    if (norm == 0) return 0;
    // With the sign of v[0] the quotient v[0] / norm is not negative, so adding 1 cancels no
    // digits and v[0] ends between 1 and 2. Column (3, 4) gives v = (1.6, 0.8) and the diagonal
    // element -5.
    if (v[0] < 0) norm = -norm;
    for (int i = 0; i < rows; i++) v[i] /= norm;
    v[0] += 1;
    for (int k = 1; k < n - j; k++) {
        double* column = v + k * std::ptrdiff_t(n);
        double sum = 0;
        for (int i = 0; i < rows; i++) sum += v[i] * column[i];
        // v'v equals 2 v[0] after the scaling, so this division is all that the reflection needs.
        // For (3, 4) itself the sum is 8 and the factor 5, which leaves (-5, 0).
        const double factor = sum / v[0];
        for (int i = 0; i < rows; i++) column[i] -= factor * v[i];
    }
    return -norm;
}

void qrfac(int n, double* A, int* pivots, double* rdiag, double* wa, const char* const* names,
           const double* x, int trace) {
    const std::ptrdiff_t lda = n;
    for (int j = 0; j < n; j++) {
        // rdiag follows the norm of what is left of a column, wa keeps the norm from its last full
        // computation. The diagonal of R replaces rdiag[j] once column j is done.
        rdiag[j] = wa[j] = QarNLnorm(n, A + j * lda);
        if (pivots) pivots[j] = j + 1;
    }
    SmallPivotReport report(n, rdiag);
    for (int j = 0; j < n; j++) {
        if (pivots) {
            const int largest = std::max_element(rdiag + j, rdiag + n) - rdiag;
            if ((trace & Trace::debug) && report.isSmall(rdiag[largest]))
                report.add(pivots[largest] - 1, names, x, rdiag[largest], j == n - 1);
            if (largest != j) {
                // Whole columns are swapped, with the finished rows of R above j, so that R stays
                // consistent with pivots.
                std::swap_ranges(A + j * lda, A + j * lda + n, A + largest * lda);
                std::swap(rdiag[j], rdiag[largest]);
                std::swap(wa[j], wa[largest]);
                std::swap(pivots[j], pivots[largest]);
            }
        }
        rdiag[j] = reflect(n, A, j);
        // The remaining norms serve only to choose pivots. If even the largest was zero, nothing
        // is left to update.
        if (!pivots || rdiag[j] == 0) continue;

        // The norms of what is left of the other columns; anew where too little is left for the formula.
        for (int k = j + 1; k < n; k++) {
            if (rdiag[k] == 0) continue;
            // Row j now belongs to R and its element leaves the norm: norm 5 with element 3 leaves
            // 5 * sqrt(1 - 0.36) = 4.
            const double share = A[j + k * lda] / rdiag[k];
            rdiag[k] *= std::sqrt(std::max(0.0, 1 - share * share));
            const double left = rdiag[k] / wa[k];
            // True once about 6.7e-8 or less of the reference norm is left, where the repeated
            // subtraction has lost its digits.
            if (0.05 * left * left <= DBL_EPSILON)
                rdiag[k] = wa[k] = QarNLnorm(n - j - 1, A + j + 1 + k * lda);
        }
    }
}

// Overwrites the vectors in place, and clears R above the diagonal, so R has to be copied out
// before. wa takes n elements of scratch.
void qform(int n, double* Q, double* wa) {
    const std::ptrdiff_t ldq = n;
    for (int j = 1; j < n; j++) std::fill(Q + j * ldq, Q + j * ldq + j, 0.0);
    // Going backwards, the columns after k are still zero in row k and above. Each reflection
    // therefore needs only the rows and columns from k on.
    for (int k = n - 1; k >= 0; k--) {
        double* own = Q + k * ldq;
        std::copy(own + k, own + n, wa + k);
        std::fill(own + k, own + n, 0.0);
        own[k] = 1;
        // reflect leaves a zero here for a column that had nothing to eliminate; its reflection is
        // the identity, and dividing by wa[k] would fail.
        if (wa[k] == 0) continue;
        for (int j = k; j < n; j++) {
            double *column = Q + j * ldq, sum = 0;
            for (int i = k; i < n; i++) sum += column[i] * wa[i];
            const double factor = sum / wa[k];
            for (int i = k; i < n; i++) column[i] -= factor * wa[i];
        }
    }
}

namespace {

// A rotation in a plane, and the one number that it is kept as.
struct Rotation {
    double cosine, sine;

    Rotation inverse() const { return {cosine, -sine}; }
    void apply(double& x, double& y) const {
        const double rotated = cosine * x - sine * y;
        y = sine * x + cosine * y;
        x = rotated;
    }
};

}    // namespace

// Turns (eliminated, kept) into (0, r).
static Rotation eliminating(double eliminated, double kept, double& code) {
    // The larger number is the divisor, so the quotient cannot exceed 1 in size. Both must not be
    // zero, which the callers ensure by skipping a zero to eliminate.
    if (std::abs(kept) < std::abs(eliminated)) {
        const double cotangent = kept / eliminated;
        const double sine = 0.5 / std::sqrt(0.25 + 0.25 * cotangent * cotangent);
        const double cosine = sine * cotangent;
        // The code is the sine if that is the smaller one, otherwise 1 / cosine, whose size
        // exceeds 1. Eliminating 4 against 3 gives cosine 0.6 and code 1.667, eliminating 3
        // against 4 gives code 0.6. A cosine too small to invert is coded as 1.
        code = std::abs(cosine) * DBL_MAX > 1 ? 1 / cosine : 1;
        return {cosine, sine};
    }
    const double tangent = eliminated / kept;
    const double cosine = 0.5 / std::sqrt(0.25 + 0.25 * tangent * tangent);
    code = cosine * tangent;
    return {cosine, code};
}

static Rotation decode(double code) {
    // The size of the code tells which number was kept; the other one is positive by the choice in
    // eliminating. Code 0 gives the identity, so a skipped element needs no mark of its own.
    if (std::abs(code) > 1) return {1 / code, std::sqrt(1 - 1 / (code * code))};
    return {std::sqrt(1 - code * code), code};
}

// Turns v into a multiple of the last unit vector, which fills the last row of R, and clears that row again.
void r1updt(int n, double* R, const double* u, double* v, double* w, int& sing, const int* pivots) {
    const int last = n - 1;
    // Starts at the last element of packed R and steps back a row at a time; after the first sweep
    // it stands at the beginning of R for the second.
    double code, *row = R + n * std::ptrdiff_t(n + 1) / 2 - 1;
    w[last] = *row;
    for (int j = last - 1; j >= 0; j--) {
        row -= n - j;
        w[j] = 0;
        if (v[j] == 0) continue;
        const Rotation rotation = eliminating(v[j], v[last], code);
        rotation.apply(v[j], v[last]);
        v[j] = code;
        for (int i = j; i < n; i++) rotation.apply(row[i - j], w[i]);
    }
    // v now has only its last element, so the rank-one term touches just the last row, held in w.
    // u is in the order of the variables, R in that of the pivots.
    for (int i = 0; i < n; i++) w[i] += v[last] * u[columnOf(pivots, i)];

    sing = 0;
    for (int j = 0; j < last; j++) {
        if (w[j] != 0) {
            // The inverse is taken because the pair is passed the other way round here: the kept
            // diagonal first, the eliminated element second.
            const Rotation rotation = eliminating(w[j], row[0], code).inverse();
            for (int i = j; i < n; i++) rotation.apply(row[i - j], w[i]);
            w[j] = code;
        }
        // A zero on the diagonal is only reported through sing; the update still runs to its end.
        if (row[0] == 0) sing = 1;
        row += n - j;
    }
    *row = w[last];
    if (*row == 0) sing = 1;
}

// The order of both sweeps has to be that of r1updt, as the rotations share the last column and do
// not commute. The last elements of v and w are no codes and are not read.
void r1mpyq(int m, int n, double* A, const double* v, const double* w) {
    double* lastColumn = A + (n - 1) * std::ptrdiff_t(m);
    const auto rotate = [&](int j, Rotation rotation) {
        double* column = A + j * std::ptrdiff_t(m);
        for (int i = 0; i < m; i++) rotation.apply(column[i], lastColumn[i]);
    };
    for (int j = n - 2; j >= 0; j--) rotate(j, decode(v[j]));
    for (int j = 0; j < n - 1; j++) rotate(j, decode(w[j]).inverse());
}

// Solves R x = b for a triangle that may have zeros on its diagonal. A solution that would overflow is
// scaled.
static void gaussNewton(int n, const double* R, const double* b, double* x) {
    const double* row = R + n * std::ptrdiff_t(n + 1) / 2;
    double scale = 1;
    for (int j = n - 1; j >= 0; j--) {
        row -= n - j;
        double sum = 0, pivot = row[0];
        for (int i = j + 1; i < n; i++) sum += row[i - j] * x[i];
        // A zero pivot becomes DBL_EPSILON times the largest element of its column in R, or
        // DBL_EPSILON for a column of zeros, so the division stays possible.
        if (pivot == 0) {
            const double* element = R + j;    // of column j, from the first row on
            for (int i = 0; i <= j; i++) {
                pivot = std::max(pivot, std::abs(*element));
                element += n - i - 1;
            }
            pivot = pivot == 0 ? DBL_EPSILON : DBL_EPSILON * pivot;
        }
        x[j] = (b[j] * scale - sum) / pivot;
        if (std::abs(x[j]) > 1e200) {
            // The right-hand side still to come is scaled along with the elements already found,
            // so x keeps its direction and only its length is lost.
            scale *= 1e-50;
            for (int i = j; i < n; i++) x[i] *= 1e-50;
        }
    }
}

// Between the gradient and the Gauss-Newton step x, where the scaled length reaches delta. Lengths are those
// of the scaled vectors.
static void shorten(int n, const double* R, const double* diag, const double* qtb, double delta,
                    double length, double* x, double* gradient, double* work, const int* pivots) {
    std::fill(gradient, gradient + n, 0.0);
    const double* row = R;
    for (int j = 0; j < n; j++) {
        for (int i = j; i < n; i++) gradient[i] += row[i - j] * qtb[j];
        gradient[j] /= diag[columnOf(pivots, j)];
        row += n - j;
    }
    const double slope = QarNLnorm(n, gradient), reach = delta / length;
    double cauchy = 0, alpha = reach;
    if (slope != 0) {
        // The second division by diag takes the gradient from scaled back to plain variables; its
        // scaled length is then 1.
        for (int j = 0; j < n; j++) gradient[j] = gradient[j] / slope / diag[columnOf(pivots, j)];
        row = R;
        for (int j = 0; j < n; j++) {
            work[j] = 0;
            for (int i = j; i < n; i++) work[j] += row[i - j] * gradient[i];
            row += n - j;
        }
        const double curvature = QarNLnorm(n, work);
        // The distance along the gradient at which the linear model has its smallest residual.
        // With R = 2, qtb = 4, diag = 1 and delta = 1 it is 8 / 4 = 2, beyond delta, so alpha
        // stays 0 and x becomes 1 instead of 2.
        cauchy = slope / curvature / curvature;
        alpha = 0;
        if (cauchy < delta) {
            const double residual = QarNLnorm(n, qtb), share = cauchy / delta;
            const double t = residual / slope * (residual / length) * share;
            const double rest = (1 - share) * (1 + share);
            // Solves the quadratic equation for the point between both steps whose scaled length
            // is delta. The root stands in the denominator, and rest is a product, to avoid
            // differences of nearly equal numbers.
            const double root = std::sqrt((t - reach) * (t - reach) + (1 - reach * reach) * rest);
            alpha = reach * rest / (t - reach * share * share + root);
        }
    }
    // If the gradient vanishes, cauchy is 0 and alpha is delta / length, which merely cuts the
    // Gauss-Newton step.
    for (int j = 0; j < n; j++) x[j] = (1 - alpha) * std::min(cauchy, delta) * gradient[j] + alpha * x[j];
}

void dogleg(int n, const double* R, const double* diag, const double* qtb, double delta, double* x,
            double* wa1, double* wa2, const int* pivots, bool fullStep) {
    gaussNewton(n, R, qtb, x);
    for (int j = 0; j < n; j++) wa2[j] = diag[columnOf(pivots, j)] * x[j];
    const double length = QarNLnorm(n, wa2);
    // wa2 may be overwritten from here on, since only its length was needed.
    if (length > delta && !fullStep) shorten(n, R, diag, qtb, delta, length, x, wa1, wa2, pivots);
    if (!pivots) return;
    // The permutation needs a copy, as writing x in place would destroy elements not yet moved.
    std::copy(x, x + n, wa2);
    for (int j = 0; j < n; j++) x[columnOf(pivots, j)] = wa2[j];
}
