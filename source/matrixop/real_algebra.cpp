#include "matrixop/real_algebra.h"
#include "matrixop/real_arrays.h"
#include <cmath>

RealArray RealScaleDiv(const RealArray& a, double t) {
    modelAssert(t != 0, "t!=0", "Division by zero in function RealScaleDiv");
    return RealScale(a, 1 / t);
}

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
    const double distance = step < 0 ? start - stop : stop - start, stride = std::fabs(step);
    const double error = stride == std::floor(stride) ? 0 : std::fabs(distance);
    const double tolerance =
        distance == std::floor(distance) ? error : std::fabs(start) + std::fabs(stop) + error;
    const double n = std::floor((distance + tolerance * 1.11022302462516e-16) / stride) + 1;

    // What no pool can hold, NaN too, is refused by the allocation.
    const long long count = n < 1 ? 0 : n < 1e9 ? (long long)n : 1LL << 31;
    const RealArray result{1, SizebufferAlloc(1), RealbufferAlloc(count)};
    *result.dims = int(count);
    for (int i = 0; i < count; i++) result.data[i] = start + i * step;
    return result;
}

RealArray RealLinspace(double x1, double x2, int n) {
    modelAssert(n >= 2, "n>=2", "Linspace number of point>=2");
    const RealArray result = RealAllocateVector(n);
    const double d = (x2 - x1) / (n - 1);
    for (int i = 0; i < n - 1; i++) result.data[i] = x1 + i * d;
    result.data[n - 1] = x2;
    return result;
}
