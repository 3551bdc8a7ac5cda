/*
 * Holds the operations on real arrays that are no plain instances of the templates: conversion,
 * copying out and printing.
 */
#include "matrixop/real_arrays.h"
#include "matrixop/print.h"

RealArray RealFromInteger(const IntegerArray& a) {
    const long long n = arrays::nrElements(a);
    // The result shares the sizes of a, only the elements are new.
    const RealArray result{a.ndims, a.dims, RealbufferAlloc(n)};
    std::copy_n(a.data, n, result.data);
    return result;
}

// The caller provides room for every element.
void RealArrayCopy(double* to, const RealArray& a) { std::copy_n(a.data, arrays::nrElements(a), to); }

int RealPrint(const RealArray& a) {
    return arrays::print(a, [&](int i) { modelPrintMatrixElement("", i, 1, a.data[i]); });
}
