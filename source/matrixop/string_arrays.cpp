/*
 * Prints string arrays and moves their texts out of the temporary area.
 */
#include "matrixop/string_arrays.h"
#include "matrixop/print.h"
#include "matrixop/strings.h"
#include "messages/log.h"

StringArray StringArrayMakePersistent(StringArray& result, const StringArray& a) {
    result = a;
    // Writes the new pointers into a itself, so a changes too.
    std::transform(a.data, a.data + arrays::nrElements(a), a.data, StringMakePersistent);
    return result;
}

int StringPrint(const StringArray& a) {
    return arrays::print(a, [&](int i) { modelMessage(a.data[i]); });
}
