/*
 * Looks up the name of an enumeration value and copies it, padded with spaces, to temporary
 * storage.
 */
#include "dsmodel/enumerations.h"
#include "matrixop/strings.h"
#include <cstring>

const char* modelEnumerationString(int value, int leftJustified, int minLength, const StringArray& names) {
    modelAssert(minLength < 40, "minwidth<40", "");
    modelAssert(names.ndims == 1 && value >= 1 && value <= names.dims[0],
                "names.ndims==1 && x>=1 && x<=names.dims[0]", "");
    std::string name = names.data[value - 1];
    // "on" with a minLength of 5 gets three spaces, behind it if leftJustified.
    if (name.size() < size_t(std::max(minLength, 0)))
        name.insert(leftJustified ? name.size() : 0, minLength - name.size(), ' ');
    return std::strcpy(SimpleStringAlloc(name.size()), name.c_str());
}
