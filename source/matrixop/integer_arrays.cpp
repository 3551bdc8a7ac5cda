/*
 * Converts real numbers to integers, singly or as arrays, and prints integer arrays.
 */
#include "matrixop/integer_arrays.h"
#include "matrixop/print.h"
#include <cmath>
#include <limits>

static int truncated(double x) {
    // Tested before the conversion, since int(x) is undefined outside the range; NaN fails the
    // comparisons and gives the smallest integer too. -2147483648.5 passes, as it truncates to
    // -2147483648.
    return x > -2147483649. && x < 2147483648. ? int(x) : std::numeric_limits<int>::min();
}
// floor goes first: -1.5 gives -2, where truncated alone gives -1.
int IntegerFloor(double x) { return truncated(std::floor(x)); }

IntegerArray IntegerFromReal(const double* data, Sizes dims) {
    const IntegerArray result = IntegerAllocate(dims);
    std::transform(data, data + arrays::nrElements(result), result.data, truncated);
    return result;
}
IntegerArray IntegerFloorArray(const RealArray& a) {
    const IntegerArray result = IntegerAllocateDims(a.ndims, a.dims);
    std::transform(a.data, a.data + arrays::nrElements(a), result.data, IntegerFloor);
    return result;
}

int IntegerPrint(const IntegerArray& a) {
    return arrays::print(a, [&](int i) { modelPrintMatrixElement("", i, 1, a.data[i]); });
}
