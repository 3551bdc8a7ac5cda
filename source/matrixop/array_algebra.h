/*
 * Arithmetic for arrays of doubles and of integers, written once as templates. The overloads of
 * plus, minus and times make the difference between the two types, so the templates use them
 * instead of operators. The plain forms allocate a result and hand it to their "into" form, which
 * checks the sizes and fills it; setElements and multiply hold the loops for this. Elements are
 * reached through one flat list, and matrices lie row by row, unlike those of AmatMatrix.
 */
#pragma once
#include "matrixop/array_operations.h"
#include <limits>

// Arithmetic and matrix algebra for reals and integers. real_algebra.h and integer_algebra.h give them the
// names that model code uses. A form "into" fills an array that is there already.
namespace arrays {

// Integers wrap round.
inline double plus(double a, double b) { return a + b; }
inline double minus(double a, double b) { return a - b; }
inline double times(double a, double b) { return a * b; }
// Overflow of a signed int is undefined in C++, that of unsigned is not: 2147483647 + 1 gives
// -2147483648 here.
inline int plus(int a, int b) { return int(unsigned(a) + unsigned(b)); }
inline int minus(int a, int b) { return int(unsigned(a) - unsigned(b)); }
inline int times(int a, int b) { return int(unsigned(a) * unsigned(b)); }

// Element by element

template <class T>
ArrayOf<T> setElements(const ArrayOf<T>& res, const ArrayOf<T>& a, const auto& value, const char* message) {
    // The loop counts the elements of a and would run past the end of a smaller res.
    modelAssert(matchingSizes(res, a), Condition<T>{"%1MatchingSizes(res,a)"}, message);
    const long long n = nrElements(a);
    // value gets the flat index and needs nothing but the operands' elements at that index, so res
    // may be the same array as an operand.
    for (long long i = 0; i < n; i++) res.data[i] = value(i);
    return res;
}
template <class T> ArrayOf<T> addInto(const ArrayOf<T>& res, const ArrayOf<T>& a, const ArrayOf<T>& b) {
    // setElements compares res with a alone, so b has to be compared here.
    modelAssert(matchingSizes(a, b), Condition<T>{"%1MatchingSizes(a,b)"},
                "Add of arrays require arguments of matching size");
    return setElements(
        res, a, [&](long long i) { return plus(a.data[i], b.data[i]); },
        "Add of arrays require result of matching size");
}
template <class T> ArrayOf<T> subtractInto(const ArrayOf<T>& res, const ArrayOf<T>& a, const ArrayOf<T>& b) {
    modelAssert(matchingSizes(a, b), Condition<T>{"%1MatchingSizes(a,b)"},
                "Subtract of arrays require arguments of matching size");
    return setElements(
        res, a, [&](long long i) { return minus(a.data[i], b.data[i]); },
        "Subtract of arrays require result of matching size");
}
template <class T> ArrayOf<T> scaleInto(const ArrayOf<T>& res, const ArrayOf<T>& a, T x) {
    return setElements(
        res, a, [&](long long i) { return times(x, a.data[i]); },
        "Array times scalar require result of matching size");
}
template <class T> ArrayOf<T> negateInto(const ArrayOf<T>& res, const ArrayOf<T>& a) {
    // Through times, so that integers wrap: the smallest int has no positive counterpart and stays
    // as it is.
    return setElements(
        res, a, [&](long long i) { return times(T(-1), a.data[i]); },
        "Negating a matrix require result of matching size");
}
template <class T> ArrayOf<T> add(const ArrayOf<T>& a, const ArrayOf<T>& b) {
    // The result takes its size from a; whether b fits is checked in addInto.
    return addInto(allocateLike(a), a, b);
}
template <class T> ArrayOf<T> subtract(const ArrayOf<T>& a, const ArrayOf<T>& b) {
    return subtractInto(allocateLike(a), a, b);
}
template <class T> ArrayOf<T> scale(const ArrayOf<T>& a, T x) { return scaleInto(allocateLike(a), a, x); }
template <class T> ArrayOf<T> negate(const ArrayOf<T>& a) { return negateInto(allocateLike(a), a); }

// Over all elements

template <class T> T reduce(const ArrayOf<T>& a, T result, const auto& step) {
    // Goes from the first element to the last, which fixes the rounding of sums of doubles. An
    // array without elements gives back the start value.
    const long long n = nrElements(a);
    for (long long i = 0; i < n; i++) result = step(result, a.data[i]);
    return result;
}
template <class T> T sum(const ArrayOf<T>& a) {
    return reduce(a, T(0), [](T s, T x) { return plus(s, x); });
}
template <class T> T sumAbs(const ArrayOf<T>& a) {
    // The smallest int stays negative in this, since its negation wraps to itself.
    return reduce(a, T(0), [](T s, T x) { return plus(s, x < 0 ? times(T(-1), x) : x); });
}
template <class T> T product(const ArrayOf<T>& a) {
    return reduce(a, T(1), [](T p, T x) { return times(p, x); });
}
template <class T> T max(const ArrayOf<T>& a) {
    // Starts from the lowest finite value, which is also the answer for an empty array. A NaN is
    // passed over, because a comparison with it is false.
    return reduce(a, std::numeric_limits<T>::lowest(), [](T m, T x) { return x > m ? x : m; });
}
template <class T> T min(const ArrayOf<T>& a) {
    // For an empty array the answer is the largest value of T.
    return reduce(a, std::numeric_limits<T>::max(), [](T m, T x) { return x < m ? x : m; });
}

// Vectors

template <class T> ArrayOf<T> outerProduct(const ArrayOf<T>& a, const ArrayOf<T>& b) {
    modelAssert(a.ndims == 1, "a.ndims==1", "Outerproduct require a vector as first argument");
    modelAssert(b.ndims == 1, "b.ndims==1", "Outerproduct require a vector as second argument");
    const ArrayOf<T> result = allocateMatrix<T>(a.dims[0], b.dims[0]);
    T* to = result.data;
    // The loops run in the order in which the result lies in memory, so one pointer is enough:
    // (1,2) and (3,4,5) give 3, 4, 5, 6, 8, 10.
    for (int i = 0; i < a.dims[0]; i++)
        for (int j = 0; j < b.dims[0]; j++) *to++ = times(a.data[i], b.data[j]);
    return result;
}
template <class T> ArrayOf<T> cross(const ArrayOf<T>& x, const ArrayOf<T>& y) {
    modelAssert(x.ndims == 1 && y.ndims == 1, "(x.ndims==1)&&(y.ndims==1)", "cross requires vector input");
    // Checked after ndims, because dims[0] says something about a vector only if there is one
    // dimension.
    modelAssert(x.dims[0] == 3, "x.dims[0]==3", "cross requires 3-vector input for first argument");
    modelAssert(y.dims[0] == 3, "y.dims[0]==3", "cross requires 3-vector input for second argument");
    // Indices count from 0: component(1, 2) is x2*y3 - x3*y2. For x = (1,0,0) and y = (0,1,0) the
    // last component is 1*1 - 0*0 = 1, which gives (0,0,1).
    const auto component = [&](int i, int j) {
        return minus(times(x.data[i], y.data[j]), times(x.data[j], y.data[i]));
    };
    return vectorConstruct({component(1, 2), component(2, 0), component(0, 1)});
}
template <class T> ArrayOf<T> skew(const ArrayOf<T>& x) {
    modelAssert(x.ndims == 1, "x.ndims==1", "skew requires vector input");
    modelAssert(x.dims[0] == 3, "x.dims[0]==3", "skew requires 3-vector input");
    const T x1 = x.data[0], x2 = x.data[1], x3 = x.data[2];
    // Hides the function minus with two arguments within this function.
    const auto minus = [](T value) { return times(T(-1), value); };
    const ArrayOf<T> result = allocateMatrix<T>(3, 3);
    // Row by row, such that the matrix times y equals cross(x, y). For (1,2,3) the rows are 0 -3
    // 2, then 3 0 -1, then -2 1 0.
    std::ranges::copy(std::initializer_list<T>{0, minus(x3), x2, x3, 0, minus(x1), minus(x2), x1, 0},
                      result.data);
    return result;
}
template <class T> T scalarProduct(const ArrayOf<T>& a, const ArrayOf<T>& b) {
    modelAssert(a.ndims == 1, "a.ndims==1", "Scalar product requires vector as first operand");
    modelAssert(b.ndims == 1, "b.ndims==1", "Scalar product requires vector as second operand");
    modelAssert(a.dims[0] == b.dims[0], "a.dims[0]==b.dims[0]",
                "Scalar product requires vectors of matching size");
    // Stays 0 for vectors without elements.
    T s = 0;
    for (int k = 0; k < a.dims[0]; k++) s = plus(s, times(a.data[k], b.data[k]));
    return s;
}

// Matrices

template <class T> ArrayOf<T> diagonal(const ArrayOf<T>& v) {
    modelAssert(v.ndims == 1, "a.ndims==1", "diagonal requires vector input");
    const int n = v.dims[0];
    // Filled with zeros first, because the loop sets nothing beside the diagonal.
    const ArrayOf<T> result = fill(allocateMatrix<T>(n, n), T(0));
    // One row down and one column on is n + 1 elements further: for n = 3 the places are 0, 4 and
    // 8.
    for (int i = 0; i < n; i++) result.data[i * n + i] = v.data[i];
    return result;
}
template <class T> ArrayOf<T> identity(int n) {
    const ArrayOf<T> result = fill(allocateMatrix<T>(n, n), T(0));
    for (int i = 0; i < n; i++) result.data[i * n + i] = 1;
    return result;
}

// result(i, j) = sum over k of a(i, k) b(k, j). A vector counts as one row or one column.
template <class T> void multiply(T* result, const T* a, const T* b, int rows, int inner, int columns) {
    // a moves on by a whole row, so a[k] is element (i, k). The result is written while a and b
    // are still being read, so it must not share memory with them. Sizes are not checked here; the
    // "into" forms do that.
    for (int i = 0; i < rows; i++, a += inner)
        for (int j = 0; j < columns; j++) {
            T s = 0;
            // Steps down column j of b. With rows (1,2), (3,4) and (5,6), (7,8) the first sum is
            // 1*5 + 2*7 = 19, and the result is 19, 22, 43, 50. With inner = 0 the sums are 0.
            for (int k = 0; k < inner; k++) s = plus(s, times(a[k], b[k * columns + j]));
            *result++ = s;
        }
}
template <class T>
ArrayOf<T> multiplyMMInto(const ArrayOf<T>& res, const ArrayOf<T>& a, const ArrayOf<T>& b) {
    // The counts of dimensions are checked before the sizes, since dims[1] means nothing for a
    // vector.
    modelAssert(res.ndims == 2, "res.ndims==2", "Matrix multiply gives a matrix as result");
    modelAssert(a.ndims == 2, "a.ndims==2", "Matrix multiply requires that first operand is a matrix");
    modelAssert(b.ndims == 2, "b.ndims==2", "Matrix multiply requires that second operand is a matrix");
    modelAssert(res.dims[0] == a.dims[0], "res.dims[0]==a.dims[0]",
                "Matrix multiply requires that first dimension of result and first argument match");
    modelAssert(res.dims[1] == b.dims[1], "res.dims[1]==b.dims[1]",
                "Matrix multiply requires that second dimension of result and second argument match");
    modelAssert(a.dims[1] == b.dims[0], "a.dims[1]==b.dims[0]",
                "Matrix multiply requires that inner dimensions of operands match");
    // Takes the inner size from a; the check before makes it the number of rows of b as well.
    multiply(res.data, a.data, b.data, a.dims[0], a.dims[1], b.dims[1]);
    return res;
}
template <class T>
ArrayOf<T> multiplyMVInto(const ArrayOf<T>& res, const ArrayOf<T>& a, const ArrayOf<T>& b) {
    modelAssert(a.ndims == 2, "a.ndims==2", "Matrix times vector requires a matrix as first operand");
    modelAssert(b.ndims == 1, "b.ndims==1", "Matrix times vector requires a vector as second operand");
    modelAssert(res.ndims == 1, "res.ndims==1", "Matrix times vector gives a vector result");
    modelAssert(res.dims[0] == a.dims[0], "res.dims[0]==a.dims[0]",
                "Matrix times vector: requires size(M*v,1)=size(M,1)");
    modelAssert(a.dims[1] == b.dims[0], "a.dims[1]==b.dims[0]",
                "Matrix times vector: requires size(M,2)==size(v,1)");
    // The vector is a matrix with one column, so b[k * 1 + 0] is simply b[k].
    multiply(res.data, a.data, b.data, a.dims[0], a.dims[1], 1);
    return res;
}
template <class T>
ArrayOf<T> multiplyVMInto(const ArrayOf<T>& res, const ArrayOf<T>& a, const ArrayOf<T>& b) {
    modelAssert(a.ndims == 1, "a.ndims==1", "Vector times matrix requires a vector as first operand");
    modelAssert(b.ndims == 2, "b.ndims==2", "Vector times matrix requires a matrix as second operand");
    modelAssert(res.ndims == 1, "res.ndims==1", "Vector times matrix gives a vector result");
    modelAssert(res.dims[0] == b.dims[1], "res.dims[0]==b.dims[1]",
                "Vector times matrix: requires size(v*M,1)=size(M,2)");
    modelAssert(a.dims[0] == b.dims[0], "a.dims[0]==b.dims[0]",
                "Vector times matrix: requires size(v,1)=size(M,1)");
    // The vector is the one row of the left matrix, and its length is the inner size.
    multiply(res.data, a.data, b.data, 1, a.dims[0], b.dims[1]);
    return res;
}
// The new result has its size before the checks, even if an operand lacks the dimension.
template <class T> int sizeIfAny(const ArrayOf<T>& a, int i) { return i <= a.ndims ? a.dims[i - 1] : 0; }
template <class T> ArrayOf<T> multiplyMM(const ArrayOf<T>& a, const ArrayOf<T>& b) {
    // sizeIfAny counts dimensions from 1 and gives 0 for one that is lacking. If b is a vector,
    // the result gets 0 columns, and the check of b.ndims in multiplyMMInto can still report the
    // real reason.
    return multiplyMMInto(allocateMatrix<T>(sizeIfAny(a, 1), sizeIfAny(b, 2)), a, b);
}
template <class T> ArrayOf<T> multiplyMV(const ArrayOf<T>& a, const ArrayOf<T>& b) {
    return multiplyMVInto(allocateVector<T>(sizeIfAny(a, 1)), a, b);
}
template <class T> ArrayOf<T> multiplyVM(const ArrayOf<T>& a, const ArrayOf<T>& b) {
    return multiplyVMInto(allocateVector<T>(sizeIfAny(b, 2)), a, b);
}

template <class T> ArrayOf<T> power(const ArrayOf<T>& a, int n) {
    modelAssert(n >= 0, "n>=0", "Matrices can only be raised to positive integer");
    modelAssert(a.ndims == 2, "a.ndims==2",
                "Matrix raised to a positive integer requires a matrix as first operand");
    modelAssert(a.dims[0] == a.dims[1], "a.dims[0]==a.dims[1]",
                "Matrix raised to a positive integer requires a square matrix as first operand");
    // Reached with 0 only if the caller asks for it, because the recursion ends at 1.
    if (n == 0) return identity<T>(a.dims[0]);
    if (n == 1) return a;
    // An odd n goes down by one, an even n is halved, so the multiplications grow with the
    // logarithm of n. For n = 10 the exponents are 10, 5, 4, 2, 1: four multiplications instead of
    // nine.
    const ArrayOf<T> h = power(a, n % 2 ? n - 1 : n / 2);
    // Odd: the even power below times a. Even: the half power squared. multiplyMM allocates a new
    // result, so h can be both operands.
    return multiplyMM(h, n % 2 ? a : h);
}

}    // namespace arrays
