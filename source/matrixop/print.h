#pragma once
#include "dsmodel/model_messages.h"
#include "matrixop/array_operations.h"

namespace arrays {

// The sizes in the log, then every element. Returns the number of elements.
int print(const Shape& a, const auto& printElement) {
    modelPrintInteger("Dims: ", a.ndims);
    for (int i = 0; i < a.ndims; i++) modelPrintInteger(" ", a.dims[i]);
    const int n = int(nrElements(a));
    for (int i = 0; i < n; i++) printElement(i);
    return n;
}

}    // namespace arrays
