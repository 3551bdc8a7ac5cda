/*
 * Computes with arrays of doubles: division by a number, a relative difference, number ranges and
 * the inverse of a matrix. Arguments are tested with modelAssert before the work starts. Results
 * come from the pools, so a function that needs work space takes its result first and sets the
 * mark after it.
 */
#include "matrixop/real_algebra.h"
#include "matrixop/real_arrays.h"
#include "solvers/qarlin.h"
#include <cmath>

// Multiplies by 1 / t, so an element can differ from a true division in its last bit.
RealArray RealScaleDiv(const RealArray& a, double t) {
    modelAssert(t != 0, "t!=0", "Division by zero in function RealScaleDiv");
    return RealScale(a, 1 / t);
}

// Only the numbers of elements must agree, so 2 by 3 compares with 3 by 2. The + 1 avoids division
// by zero. The order matters: 1 against 3 gives 2 / 2 = 1, 3 against 1 gives 2 / 4 = 0.5.
double RealDiff(const RealArray& a, const RealArray& b) {
    const long long n = arrays::nrElements(a);
    modelAssert(n == arrays::nrElements(b), "max_elem==RealNrElements(b)", "Diff");
    double sum = 0;
    for (long long i = 0; i < n; i++) sum += std::fabs(a.data[i] - b.data[i]) / (std::fabs(a.data[i]) + 1);
    return sum;
}

// The last element may lie beyond stop by a rounding error.
RealArray RealRange(double start, double stop, double step) {
    modelAssert(step != 0, "stride!=0", "range requires non-zero stride");
    // Both are positive when step leads towards stop: 5 to 1 by -2 gives distance 4, stride 2 and
    // 3 elements.
    const double distance = step < 0 ? start - stop : stop - start, stride = std::fabs(step);
    const double error = stride == std::floor(stride) ? 0 : std::fabs(distance);
    const double tolerance =
        distance == std::floor(distance) ? error : std::fabs(start) + std::fabs(stop) + error;
    // From 0 to 0.3 by 0.1 the plain quotient is just below 3 and would lose the last element. The
    // tolerance 0.6 lifts it to 3, so n is 4.
    const double n = std::floor((distance + tolerance * 1.11022302462516e-16) / stride) + 1;

    // What no pool can hold, NaN too, is refused by the allocation.
    const long long count = n < 1 ? 0 : n < 1e9 ? (long long)n : 1LL << 31;
    const RealArray result{1, SizebufferAlloc(1), RealbufferAlloc(count)};
    *result.dims = int(count);
    // Multiplying keeps rounding errors from adding up over the elements.
    for (int i = 0; i < count; i++) result.data[i] = start + i * step;
    return result;
}

RealArray RealLinspace(double x1, double x2, int n) {
    modelAssert(n >= 2, "n>=2", "Linspace number of point>=2");
    const RealArray result = RealAllocateVector(n);
    const double d = (x2 - x1) / (n - 1);
    for (int i = 0; i < n - 1; i++) result.data[i] = x1 + i * d;
    // Set directly, as x1 + (n - 1) * d could miss x2 by rounding.
    result.data[n - 1] = x2;
    return result;
}

RealArray RealInverse(const RealArray& A) {
    modelAssert(A.ndims == 2, "A.ndims==2", "Can only invert matrices");
    modelAssert(A.dims[0] == A.dims[1], "A.dims[0]==A.dims[1]", "Can only invert square matrices");
    const int n = A.dims[0];
    // Taken before the mark, so that it outlasts RestoreMark. Row i of the identity is the
    // right-hand side of solve i and is overwritten with the solution.
    const RealArray inverse = RealIdentity(n);
    const PoolMark saved = SaveMark();
    // 6LL makes the product a long long, which a large n needs. For n = 3 this is 31 numbers.
    double* const work = RealbufferAlloc(n * (n + 6LL) + 4);
    int* const iwork = IntegerbufferAlloc(2LL * n + 1);

    // The solver takes the rows of A as columns. So it finds the rows of the inverse.
    const int options = 3;
    int mode = 0, failed = 0;
    for (int i = 0; i < n; i++) {
        double* const row = inverse.data + i * n;
        QARLINplain(0, options, A.data, n, n, row, 0, 0, nullptr, work, iwork, mode, failed);
        // A 1 by 1 matrix that can't be solved gives 0, a larger one a model error.
        if (failed && n == 1)
            *row = 0;
        else
            modelAssert(!failed, "IError==0", "Inverse failed");
    }
    RestoreMark(saved);
    return inverse;
}
