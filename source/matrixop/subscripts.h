#pragma once
#include "matrixop/array_operations.h"

// What a[...] selects in one dimension: an index from 1, a range, a vector of indices or all of it.
struct Subscript {
    enum class Kind { index, range, vector, all } kind;
    int start = 1, step = 1, stop = 1;
    IntegerArray v = {};

    Subscript(int index) : kind(Kind::index), start(index) {}
    Subscript(const IntegerArray& v) : kind(Kind::vector), v(v) {}
    static Subscript range(int start, int stop) { return range(start, 1, stop); }
    static Subscript range(int start, int step, int stop) { return {Kind::range, start, step, stop}; }
    static const Subscript all;

private:
    Subscript(Kind kind, int start, int step, int stop) : kind(kind), start(start), step(step), stop(stop) {}
};
inline const Subscript Subscript::all{Kind::all, 1, 1, 1};
using Subscripts = std::initializer_list<Subscript>;

namespace arrays {

// The elements that a subscript selects in a dimension, counted from 0.
struct Selected {
    int size, count, first, step;
    const int* indices;
    bool keepsDimension;
    int at(int i) const { return indices ? indices[i] - 1 : first + i * step; }
};
struct Selection {
    int subscripts = 0, ndims = 0;    // of the array that is selected
    long long block = 1;              // elements below the last subscript, which are taken together
    Selected list[95];
};
Selection select(const Shape& a, Subscripts);
Selection selectForAssignment(const Shape& target, const Shape& source, Subscripts);
void selectedSizes(const Selection&, const Shape& a, int* sizes);

// Calls action(number of the block) for each selected block, in the order of the selected array.
void eachBlock(const Selection& selection, const auto& action, int subscript = 0, long long place = 0) {
    if (subscript == selection.subscripts) {
        action(place);
        return;
    }
    const Selected& s = selection.list[subscript];
    for (int i = 0; i < s.count; i++) eachBlock(selection, action, subscript + 1, place * s.size + s.at(i));
}

template <class T> ArrayOf<T> subscript(const ArrayOf<T>& a, Subscripts subscripts) {
    const Selection selection = select(a, subscripts);
    ArrayOf<T> result{selection.ndims, SizebufferAlloc(selection.ndims), nullptr};
    selectedSizes(selection, a, result.dims);
    allocateElements(result);
    T* to = result.data;
    eachBlock(selection, [&](long long place) {
        to = std::copy_n(a.data + place * selection.block, selection.block, to);
    });
    return result;
}

// a[...] := b. Both may share their elements.
template <class T> void assignSubscript(const ArrayOf<T>& b, const ArrayOf<T>& a, Subscripts subscripts) {
    const Selection selection = selectForAssignment(a, b, subscripts);
    const PoolMark saved = SaveMark();
    const T* from = copy(b).data;
    eachBlock(selection, [&](long long place) {
        std::copy_n(from, selection.block, a.data + place * selection.block);
        from += selection.block;
    });
    RestoreMark(saved);
}

}    // namespace arrays
