#pragma once
#include "matrixop/array_operations.h"

// Arrays of records: ArrayOf<Gear> with a record type of the model.

template <class Record> int modelRecordSize(const ArrayOf<Record>& a, int dimension) {
    return arrays::size(a, dimension);
}
template <class Record> IntegerArray modelRecordSizeVector(const ArrayOf<Record>& a) {
    return arrays::sizeVector(a);
}
// The part number j, from 0, below the first k dimensions.
template <class Record> ArrayOf<Record> modelRecordSubArray(int k, int j, const ArrayOf<Record>& a) {
    return arrays::subArray(k, j, a);
}

// One field of every record: modelRecordSlice(gears, &Gear::ratio).
template <class Record, class Field>
ArrayOf<Field> modelRecordSlice(const ArrayOf<Record>& a, Field Record::*field) {
    const ArrayOf<Field> result = arrays::allocateDims<Field>(a.ndims, a.dims);
    for (long long i = 0; i < arrays::nrElements(a); i++) result.data[i] = a.data[i].*field;
    return result;
}
// The same for fields that are arrays. All of them need the same sizes, which follow those of the records.
template <class Record, class T>
ArrayOf<T> modelRecordSlice(const ArrayOf<Record>& a, ArrayOf<T> Record::*field) {
    const long long records = arrays::nrElements(a);
    modelAssert(records > 0, "RealNrElements(a)>0", "Can only make record slices of non-empty arrays");
    const ArrayOf<T> elem = a.data[0].*field;
    std::vector<int> sizes(a.dims, a.dims + a.ndims);
    sizes.insert(sizes.end(), elem.dims, elem.dims + elem.ndims);
    const ArrayOf<T> result = arrays::allocateDims<T>(int(sizes.size()), sizes.data());

    T* to = result.data;
    for (long long i = 0; i < records; i++) {
        const ArrayOf<T>& elemi = a.data[i].*field;
        modelAssert(arrays::matchingSizes(elemi, elem), arrays::Condition<T>{"%1MatchingSizes(elemi,elem)"},
                    "Can only slice homogenous record arrays");
        to = std::copy_n(elemi.data, arrays::nrElements(elemi), to);
    }
    return result;
}
