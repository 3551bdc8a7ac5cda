/*
 * Builds integer ranges and combines arrays of truth values, where anything but 0 counts as true
 * and results are 0 or 1.
 */
#include "matrixop/integer_algebra.h"

IntegerArray IntegerRange(int start, int stop, int step) {
    modelAssert(step != 0, "stride!=0", "range requires non-zero stride");
    // Computed as long long, since the difference of two int values can exceed int.
    const long long distance = 1LL * stop - start;
    // A step that points away from stop gives an empty range. Otherwise the division drops the
    // incomplete step, so 1 to 6 by 2 gives 5/2+1=3 elements: 1, 3, 5. Equal ends give one
    // element, whatever the step.
    const long long n = distance != 0 && (distance < 0) != (step < 0) ? 0 : distance / step + 1;
    const IntegerArray result{1, SizebufferAlloc(1), IntegerbufferAlloc(n)};
    *result.dims = int(n);
    for (int i = 0; i < n; i++) result.data[i] = int(start + 1LL * i * step);
    return result;
}

static IntegerArray combine(const IntegerArray& a, const IntegerArray& b, const char* message,
                            auto operation) {
    modelAssert(arrays::matchingSizes(a, b), "IntegerMatchingSizes(a,b)", message);
    const IntegerArray result = arrays::allocateLike(a);
    std::transform(a.data, a.data + arrays::nrElements(a), b.data, result.data, operation);
    return result;
}
IntegerArray IntegerAnd(const IntegerArray& a, const IntegerArray& b) {
    return combine(a, b, "and of arrays require arguments of matching size",
                   [](int x, int y) { return int(x && y); });
}
IntegerArray IntegerOr(const IntegerArray& a, const IntegerArray& b) {
    return combine(a, b, "or of arrays require arguments of matching size",
                   [](int x, int y) { return int(x || y); });
}
IntegerArray IntegerNot(const IntegerArray& a) {
    const IntegerArray result = arrays::allocateLike(a);
    std::transform(a.data, a.data + arrays::nrElements(a), result.data, [](int x) { return int(!x); });
    return result;
}
