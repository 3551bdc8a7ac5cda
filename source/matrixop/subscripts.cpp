/*
 * Turns the subscripts of model code, which count from 1, into a Selection that counts from 0.
 * select serves reading and selectForAssignment writing. Both pass each subscript to selectOne,
 * with their own error texts, and collect the results with add. Dimensions after the last
 * subscript are taken whole and form the block. The bounds are tested here, as eachBlock and its
 * callers use the places without a further test.
 */
#include "matrixop/subscripts.h"

namespace arrays {

// Rows lie one after another. For sizes 2, 3, 4 the indices 2, 1, 3 give 1, then 1 * 3 + 0 = 3,
// then 3 * 4 + 2 = 14.
int linearIndex(int ndims, const int* dims, Sizes indices) {
    const auto check = [](bool inside) { modelAssert(inside, "(j>=1)&&(j<=dim)", "Index out of bounds"); };
    // Comes first, as the loop reads one size for each index.
    check(int(indices.size()) == ndims);
    int place = 0;
    for (int j : indices) {
        check(j >= 1 && j <= *dims);
        place = place * *dims++ + j - 1;
    }
    return place;
}

namespace {

struct Check {
    const char *condition, *message;
};
// What is said about a subscript that does not fit.
struct BoundTexts {
    // vector is about the dimensions of an index vector, element about its entries and index about
    // a single number.
    Check start, stop, vector, element, index;
};
const BoundTexts reading = {
    {"(start>=1)&&(start<=a.dims[a_dim])", "Range subscripting: start out of range"},
    {"(stop >=1)&&(stop <=a.dims[a_dim])", "Range subscripting: end out of range"},
    {"v.ndims==1", "Array subscripting: only vectors (and scalars) allowed as indicies"},
    {"(v.data[i]>=1)&&(v.data[i]<=a.dims[a_dim])", "Array subscripting: vector index out of range"},
    {"(i>=1)&&(i<=a.dims[a_dim])", "Array subscripting: scalar index out of range"},
};
const BoundTexts writing = {
    {"(start>=1)&&(start<=out.dims[out_dim])", "Assignment array subscripting: start of range out of bounds"},
    {"(stop>=1)&&(stop<=out.dims[out_dim])", "Assignment array subscripting: end of range out of bounds"},
    {"v.ndims==1", "Assignment array subscripting: array index must be a vector"},
    {"(v.data[i]>=1)&&(v.data[i]<=out.dims[out_dim])",
     "Assignment array subscripting: vector index out of bounds"},
    {"(i>=1)&&(i<=out.dims[out_dim])", "Assignment array subscripting: scalar index out of bounds"},
};

// Tests one subscript against a dimension of the given size. The result holds the pointer of an
// index vector, not its entries, so the vector must outlive the Selection.
Selected selectOne(int size, const Subscript& s, const BoundTexts& texts) {
    const auto check = [&](int index, const Check& c) {
        modelAssert(index >= 1 && index <= size, c.condition, c.message);
    };
    switch (s.kind) {
    case Subscript::Kind::all: return {size, size, 0, 1, nullptr, true};
    case Subscript::Kind::index:
        check(s.start, texts.index);
        // One element, and the dimension drops out of the result.
        return {size, 1, s.start - 1, 0, nullptr, false};
    case Subscript::Kind::range: {
        modelAssert(s.step != 0, "stride!=0", "range requires non-zero stride");
        // From 2 to 7 by 2 this is 7 / 2 = 3, for 2, 4 and 6. From 5 to 1 by -2 it is -6 / -2 = 3.
        // 1LL keeps the sum from overflowing.
        const long long count = (1LL * s.stop - s.start + s.step) / s.step;
        // An empty range is accepted before its bounds are tested, so 1 to 0 works for a dimension
        // of size 0 too.
        if (count <= 0) return {size, 0, 0, 0, nullptr, true};
        check(s.start, texts.start);
        // stop must lie inside even if the steps miss it: 1 to 6 by 2 fails for size 5, though it
        // selects 1, 3 and 5.
        check(s.stop, texts.stop);
        return {size, int(count), s.start - 1, s.step, nullptr, true};
    }
    case Subscript::Kind::vector:
        modelAssert(s.v.ndims == 1, texts.vector.condition, texts.vector.message);
        // An index may occur twice. The entries keep counting from 1, and Selected::at subtracts
        // the 1.
        for (int i = 0; i < s.v.dims[0]; i++) check(s.v.data[i], texts.element);
        return {size, s.v.dims[0], 0, 0, s.v.data, true};
    }
    return {};
}

// The list has a fixed length, so its end is tested before each entry.
void add(Selection& selection, const Selected& s) {
    modelAssert(selection.subscripts < int(std::size(selection.list)),
                "i+4<sizeof(VA_handler)/sizeof(*VA_handler)", "Out of memory for va_list");
    selection.list[selection.subscripts++] = s;
}

// What an assignment says when the dimensions of both sides do not pair up.
struct PairTexts {
    // For a subscript without a dimension left in the target, or in the source.
    const char *noTarget, *noSource;
    Check sizes;
};
// In the order of Subscript::Kind, which is the index here. A single index uses up no dimension of
// the source, so its other texts are empty.
const PairTexts pairTexts[] = {
    {"Internal error in scalar subscripting", {}, {}},
    {"Internal error in subscripting: range",
     "Internal error in subscripting: range ",
     {"a.dims[a_dim]==num", "Assignment array subscripting: A[a:b]=B must have identical sizes"}},
    {"Internal error in vector subscripting",
     "Internal error in vector subscripting",
     {"a.dims[a_dim]==v.dims[0]", "Assignment array subscripting: A[vect]=B must have identical sizes"}},
    {"Internal error in subscripting (:)",
     "Internal error in subscripting (:)",
     {"out.dims[out_dim]==a.dims[a_dim]", "Assignment array subscripting: A[:]=B must have identical sizes"}},
};

}    // namespace

// Fewer subscripts than dimensions are allowed. One subscript on a 4 by 5 matrix selects rows, in
// blocks of 5.
Selection select(const Shape& a, Subscripts subscripts) {
    modelAssert(int(subscripts.size()) <= a.ndims, "nargs<=a.ndims", "Too many subscripts for array");
    Selection selection;
    selection.ndims = a.ndims;
    for (const Subscript& s : subscripts) {
        // selection.subscripts is the number of entries so far and so also the dimension of this
        // subscript. add moves it on.
        add(selection, selectOne(a.dims[selection.subscripts], s, reading));
        if (s.kind == Subscript::Kind::index) selection.ndims--;
    }
    selection.block = nrElements({a.ndims - selection.subscripts, a.dims + selection.subscripts});
    return selection;
}

// sizes needs room for selection.ndims numbers. For an array of 4 by 5 by 6 with the subscripts 2
// and 1 to 3 it receives 3 and 6.
void selectedSizes(const Selection& selection, const Shape& a, int* sizes) {
    for (int i = 0; i < selection.subscripts; i++)
        if (selection.list[i].keepsDimension) *sizes++ = selection.list[i].count;
    std::copy(a.dims + selection.subscripts, a.dims + a.ndims, sizes);
}

// Walks through both shapes at once: out_dim moves with each subscript, a_dim only where a
// dimension is kept. Into a target of 4 by 5 by 6 with the subscripts 2 and 1 to 3 fits a source
// of 3 by 6.
Selection selectForAssignment(const Shape& target, const Shape& source, Subscripts subscripts) {
    Selection selection;
    int a_dim = 0;
    for (const Subscript& s : subscripts) {
        const int out_dim = selection.subscripts;
        const PairTexts& texts = pairTexts[int(s.kind)];
        // Must precede selectOne, which is given the size of this dimension.
        modelAssert(out_dim < target.ndims, "out_dim<out.ndims", texts.noTarget);
        const Selected selected = selectOne(target.dims[out_dim], s, writing);
        add(selection, selected);
        if (!selected.keepsDimension) continue;
        modelAssert(a_dim < source.ndims, "a_dim<a.ndims", texts.noSource);
        // The sizes must be equal. A source of size 1 is not repeated.
        modelAssert(source.dims[a_dim] == selected.count, texts.sizes.condition, texts.sizes.message);
        a_dim++;
    }
    const Shape rest(target.ndims - selection.subscripts, target.dims + selection.subscripts);
    // Must precede the comparison below, which reads rest.ndims sizes of the source.
    modelAssert(source.ndims - a_dim == rest.ndims, "a.ndims-a_dim==out.ndims-out_dim",
                "Assignment array subscripting: unequal number of dimensions");
    modelAssert(std::equal(rest.dims, rest.dims + rest.ndims, source.dims + a_dim),
                "a.dims[i]==out.dims[(i-a_dim)+out_dim]", "Internal error in subscripting");
    // selection.ndims stays 0 here, as assignSubscript takes the shape from the target.
    selection.block = nrElements(rest);
    return selection;
}

}    // namespace arrays
