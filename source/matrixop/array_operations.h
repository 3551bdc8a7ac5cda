/*
 * Builds, copies, joins, reshapes and transposes arrays made of a number of dimensions, a pointer
 * to the sizes and a pointer to the elements, with the last index varying fastest. Family picks
 * the pools for an element type, Shape carries the sizes into the checks, and nrElements turns
 * them into the count for allocating and copying. A new array gets its sizes first, since
 * allocateElements computes the count from them. Functions such as view, promote and subArray
 * describe elements that stay shared, so writing through the result changes the source.
 */
#pragma once
#include "dsmodel/model_error.h"
#include "matrixop/work_pools.h"
#include <algorithm>

// Operations on arrays of any element type. real_arrays.h, integer_arrays.h and string_arrays.h give them the
// names that model code uses. New arrays lie in the work pools, their elements are not cleared.
namespace arrays {

// Has no general definition, so an element type without a specialisation below does not compile.
template <class T> struct Family;
template <> struct Family<double> {
    static constexpr auto name = "Real";
    static constexpr auto &allocate = RealbufferAlloc, &allocateNon = RealbufferNonAlloc;
};
template <> struct Family<int> {
    static constexpr auto name = "Integer";
    static constexpr auto &allocate = IntegerbufferAlloc, &allocateNon = IntegerbufferNonAlloc;
};
template <> struct Family<const char*> {
    static constexpr auto name = "String";
    static constexpr auto &allocate = StringbufferAlloc, &allocateNon = StringbufferNonAlloc;
};

// A condition for reports, in which %1 stands for the name of the family.
template <class T> struct Condition {
    // Kept as a pattern; fillIn runs on conversion to std::string, so for int "%1NrElements(a)==1"
    // becomes IntegerNrElements(a)==1.
    const char* text;
    operator std::string() const { return fillIn(text, {Family<T>::name}); }
};

// The sizes of any array.
struct Shape {
    int ndims;
    const int* dims;
    Shape(int ndims, const int* dims) : ndims(ndims), dims(dims) {}
    // Not explicit, so that an array can be passed where a Shape is expected. The sizes are
    // pointed to, not copied, and must outlive the Shape.
    template <class T> Shape(const ArrayOf<T>& a) : ndims(a.ndims), dims(a.dims) {}
};
inline bool matchingSizes(const Shape& a, const Shape& b) {
    return a.ndims == b.ndims && std::equal(a.dims, a.dims + a.ndims, b.dims);
}
// More than any pool holds stays more; a negative size gives -1.
inline long long nrElements(const Shape& a) {
    long long n = 1;
    for (int i = 0; i < a.ndims; i++) {
        if (a.dims[i] < 0) return -1;
        // Limiting each product to 2^31 keeps the next one below 2^62, so it cannot overflow:
        // 70000 by 70000 gives 2147483648, not 4900000000. A later size of 0 still gives 0.
        n = std::min(n * a.dims[i], 1LL << 31);
    }
    return n;
}

// New arrays

// The sizes alone.
template <class T> void dims(ArrayOf<T>& result, int ndims, const int* sizes) {
    result.ndims = ndims;
    // The sizes are copied, so changing result.dims later leaves the source alone; cat and
    // transpose rely on this.
    result.dims = SizebufferAlloc(ndims);
    std::copy_n(sizes, ndims, result.dims);
}
template <class T> void allocateElements(ArrayOf<T>& a) { a.data = Family<T>::allocate(nrElements(a)); }
template <class T> ArrayOf<T> allocateDims(int ndims, const int* sizes) {
    ArrayOf<T> a;
    dims(a, ndims, sizes);
    allocateElements(a);
    return a;
}
template <class T> ArrayOf<T> allocate(Sizes sizes) {
    return allocateDims<T>(int(sizes.size()), sizes.begin());
}
template <class T> ArrayOf<T> allocateLike(const ArrayOf<T>& a) { return allocateDims<T>(a.ndims, a.dims); }
template <class T> ArrayOf<T> allocateMatrix(int m, int n) { return allocate<T>({m, n}); }
template <class T> ArrayOf<T> allocateVector(int n) { return allocate<T>({n}); }

// Arrays that stay until the program ends.
template <class T> void dimsNon(ArrayOf<T>& result, int ndims, const int* sizes) {
    result.ndims = ndims;
    result.dims = SizebufferNonAlloc(ndims);
    std::copy_n(sizes, ndims, result.dims);
}
template <class T> ArrayOf<T> persistentArray(int ndims, const int* sizes) {
    ArrayOf<T> a;
    dimsNon(a, ndims, sizes);
    a.data = Family<T>::allocateNon(nrElements(a));
    return a;
}

template <class T> ArrayOf<T> copy(const ArrayOf<T>& a) {
    const ArrayOf<T> result = allocateLike(a);
    std::copy_n(a.data, nrElements(a), result.data);
    return result;
}
template <class T> ArrayOf<T> fill(const ArrayOf<T>& a, T value) {
    // Writes into the elements of a itself: const protects the pointers in a, not what they point
    // to.
    std::fill_n(a.data, nrElements(a), value);
    return a;
}
template <class T> ArrayOf<T> fillAllocate(T value, Sizes sizes) { return fill(allocate<T>(sizes), value); }
template <class T> ArrayOf<T> vectorConstruct(std::initializer_list<T> values) {
    const ArrayOf<T> result = allocateVector<T>(int(values.size()));
    std::copy(values.begin(), values.end(), result.data);
    return result;
}

// An array of the given sizes, followed by those of a; the elements are missing yet.
template <class T> ArrayOf<T> arrayOfArrays(Sizes leading, const ArrayOf<T>& a) {
    const int n = int(leading.size());
    const ArrayOf<T> result{n + a.ndims, SizebufferAlloc(n + a.ndims), nullptr};
    // The inner copy returns the place behind the leading sizes, where those of a continue: {3}
    // and a 2 by 4 array give 3 by 2 by 4.
    std::copy_n(a.dims, a.ndims, std::copy(leading.begin(), leading.end(), result.dims));
    return result;
}
// A copy of a at each place of an array of the given sizes.
template <class T> ArrayOf<T> fillArray(const ArrayOf<T>& a, Sizes sizes) {
    ArrayOf<T> result = arrayOfArrays(sizes, a);
    allocateElements(result);
    T* to = result.data;
    for (long long copies = nrElements({int(sizes.size()), sizes.begin()}); copies > 0; copies--)
        to = std::copy_n(a.data, nrElements(a), to);
    return result;
}
template <class T> ArrayOf<T> arrayConstruct(std::initializer_list<ArrayOf<T>> parts) {
    // The first part sets the sizes for the result, so there must be at least one.
    const ArrayOf<T>& first = *parts.begin();
    for (const ArrayOf<T>& next : parts)
        modelAssert(matchingSizes(first, next), Condition<T>{"%1MatchingSizes(first,next)"},
                    "Arrays in array must be of equal sizes");
    ArrayOf<T> result = arrayOfArrays({int(parts.size())}, first);
    allocateElements(result);
    T* to = result.data;
    for (const ArrayOf<T>& next : parts) to = std::copy_n(next.data, nrElements(next), to);
    return result;
}

// Arrays one behind the other along dimension k.
template <class T> ArrayOf<T> cat(int k, std::initializer_list<ArrayOf<T>> parts) {
    const ArrayOf<T>& first = *parts.begin();
    modelAssert(k >= 1 && k <= first.ndims, "(k>=1)&&(k<=first.ndims)", "No such dimension for cat");
    int length = 0;
    for (const ArrayOf<T>& a : parts) {
        modelAssert(a.ndims == first.ndims, "a.ndims==first.ndims",
                    "Number of dimensions must match for cat");
        for (int j = 0; j < a.ndims; j++)
            modelAssert(j == k - 1 || first.dims[j] == a.dims[j], "first.dims[j]==a.dims[j]",
                        "Sizes must match for cat");
        length += a.dims[k - 1];
    }
    ArrayOf<T> result;
    dims(result, first.ndims, first.dims);
    result.dims[k - 1] = length;
    allocateElements(result);

    // The result is put together in rounds, one for each combination of the indices before
    // dimension k. Joining 2 by 3 and 2 by 1 along k=2 gives outer=2 and blocks of 3 and 1
    // elements, so a row of the result takes 3 from the first and 1 from the second. For k=1 outer
    // is 1 and whole arrays follow one another.
    const long long outer = nrElements({k - 1, first.dims});
    T* to = result.data;
    for (long long o = 0; o < outer; o++)
        for (const ArrayOf<T>& a : parts) {
            const long long block = nrElements({a.ndims - k + 1, a.dims + k - 1});
            to = std::copy_n(a.data + o * block, block, to);
        }
    return result;
}

// Elements and sizes

int linearIndex(int ndims, const int* dims, Sizes indices);    // the place of an element, from 0

template <class T> T element(const ArrayOf<T>& a, Sizes indices) {
    return a.data[linearIndex(a.ndims, a.dims, indices)];
}
template <class T> void setElement(T value, const ArrayOf<T>& a, Sizes indices) {
    a.data[linearIndex(a.ndims, a.dims, indices)] = value;
}
// Copies into the existing storage of a, whose sizes and pointers do not change, so the sizes must
// agree beforehand.
template <class T> void assign(const ArrayOf<T>& a, const ArrayOf<T>& b) {
    modelAssert(matchingSizes(a, b), Condition<T>{"%1MatchingSizes(a,b)"}, "Array dimensions did not match");
    std::copy_n(b.data, nrElements(b), a.data);
}
template <class T> int size(const ArrayOf<T>& a, int i) {
    modelAssert(i >= 1 && i <= a.ndims, "(i>=1)&&(i<=a.ndims)", "Size must be between 1 and ndims of array");
    return a.dims[i - 1];
}
template <class T> IntegerArray sizeVector(const ArrayOf<T>& a) {
    const IntegerArray result = allocateVector<int>(a.ndims);
    std::copy_n(a.dims, a.ndims, result.data);
    return result;
}

// Other forms of the same elements

template <class T> ArrayOf<T> view(T* data, Sizes sizes) {
    ArrayOf<T> result{0, nullptr, data};
    dims(result, int(sizes.size()), sizes.begin());
    return result;
}
template <class T> ArrayOf<T> promote(const ArrayOf<T>& a, int n) {
    modelAssert(n >= a.ndims, "n>=a.ndims", "Promote cannot decrease number of dimensions");
    const ArrayOf<T> result{n, SizebufferAlloc(n), a.data};
    // Trailing sizes of 1 leave the order of the elements as it is, so a.data can be shared: size
    // 3 promoted to n=3 becomes 3 by 1 by 1.
    std::fill(std::copy_n(a.dims, a.ndims, result.dims), result.dims + n, 1);
    return result;
}
template <class T> ArrayOf<T> fromScalar(T x, int n) {
    // An array without dimensions has one element; promote then gives it n sizes of 1.
    const ArrayOf<T> one{0, nullptr, Family<T>::allocate(1)};
    *one.data = x;
    return promote(one, n);
}
template <class T> T scalar(const ArrayOf<T>& a) {
    modelAssert(nrElements(a) == 1, Condition<T>{"%1NrElements(a)==1"},
                "scalar requires exactly one element");
    return *a.data;
}
template <class T> ArrayOf<T> vector(const ArrayOf<T>& a) { return view(a.data, {int(nrElements(a))}); }
template <class T> ArrayOf<T> matrix(const ArrayOf<T>& a) {
    // Missing dimensions count as 1, so a vector of 3 becomes 3 by 1. Sizes beyond the second are
    // dropped here, and the comparison of counts below rejects 2 by 3 by 2, as 12 is not 6.
    const ArrayOf<T> result = view(a.data, {a.ndims < 1 ? 1 : a.dims[0], a.ndims < 2 ? 1 : a.dims[1]});
    modelAssert(nrElements(a) == nrElements(result), Condition<T>{"%1NrElements(a)==%1NrElements(res)"},
                "matrix requires size(x,i)=1 for i>2");
    return result;
}
// The part number j, from 0, below the first k dimensions.
template <class T> ArrayOf<T> subArray(int k, int j, const ArrayOf<T>& a) {
    // Sizes and elements both point into a. For a 2 by 3 by 4 array, k=1 and j=1 give the 3 by 4
    // part that starts at element 12.
    const Shape rest(a.ndims - k, a.dims + k);
    return {rest.ndims, a.dims + k, a.data + j * nrElements(rest)};
}

// Transposed arrays

// Exchanges the first two dimensions.
template <class T> ArrayOf<T> transpose(const ArrayOf<T>& a) {
    modelAssert(a.ndims >= 2, "a.ndims>=2", "transpose requires ndims>=2");
    ArrayOf<T> result;
    dims(result, a.ndims, a.dims);
    std::swap(result.dims[0], result.dims[1]);
    allocateElements(result);
    // What lies below the first two dimensions moves as one block, a single element for a matrix.
    // A 2 by 3 matrix is read at places 0, 3, 1, 4, 2, 5.
    const long long block = nrElements({a.ndims - 2, a.dims + 2});
    T* to = result.data;
    for (int j = 0; j < a.dims[1]; j++)
        for (int i = 0; i < a.dims[0]; i++)
            to = std::copy_n(a.data + (1LL * i * a.dims[1] + j) * block, block, to);
    return result;
}
template <class T> ArrayOf<T> symmetric(const ArrayOf<T>& a) {
    modelAssert(a.ndims == 2, "a.ndims==2", "symmetric requires ndims==2");
    modelAssert(a.dims[0] == a.dims[1], "a.dims[0]==a.dims[1]", "symmetric requires square matrix");
    const ArrayOf<T> result = allocateLike(a);
    const int n = a.dims[0];
    // Takes the upper triangle for both halves: row 1, column 0 gets the element at row 0, column
    // 1, and what a holds below the diagonal is ignored.
    for (int i = 0; i < n; i++)
        for (int j = 0; j < n; j++) result.data[i * n + j] = a.data[std::min(i, j) * n + std::max(i, j)];
    return result;
}

// Calls action(place of the element) for all elements, the first index varies fastest.
void eachByColumns(const Shape& shape, const auto& action, long long place = 0, long long stride = 1) {
    // The indices are all fixed now. An array without dimensions comes here at once and gets one
    // call.
    if (shape.ndims == 0) {
        action(place);
        return;
    }
    const int last = shape.ndims - 1, n = shape.dims[last];
    // The last index has the smallest stride, but its loop is the outermost. For 2 by 3 the places
    // are 0, 3, 1, 4, 2, 5; a size of 0 gives no call.
    for (int i = 0; i < n; i++) eachByColumns({last, shape.dims}, action, place + i * stride, stride * n);
}
// Reverses the order of all dimensions. The result has its sizes already.
template <class T> void transposeAllInto(const ArrayOf<T>& result, const ArrayOf<T>& a) {
    // Reading a by columns and writing without gaps gives the reversed order. result needs storage
    // of its own, since writing over a would destroy elements not yet read.
    T* to = result.data;
    eachByColumns(a, [&](long long place) { *to++ = a.data[place]; });
}
template <class T> ArrayOf<T> transposeAll(const ArrayOf<T>& a) {
    // There is nothing to reverse, so a itself is returned and no new elements are allocated.
    if (a.ndims <= 1) return a;
    const ArrayOf<T> result = allocateLike(a);
    std::reverse(result.dims, result.dims + a.ndims);
    transposeAllInto(result, a);
    return result;
}

}    // namespace arrays
