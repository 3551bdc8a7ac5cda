/*
 * Copies the sizes and the elements of an array out into standard vectors, so that tests can
 * compare them with EXPECT_EQ.
 */
#pragma once
#include "array_records.h"
#include <numeric>
#include <vector>

template <class T> std::vector<int> sizesOf(const ArrayOf<T>& a) { return {a.dims, a.dims + a.ndims}; }
template <class T> std::vector<T> valuesOf(const ArrayOf<T>& a) {
    return {a.data, a.data + std::accumulate(a.dims, a.dims + a.ndims, 1, std::multiplies())};
}
using Reals = std::vector<double>;
using Integers = std::vector<int>;
