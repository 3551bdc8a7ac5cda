#pragma once
#include "array_records.h"
#include "dsmodel/model_error.h"

// A number that becomes a value of an enumeration, which are counted from 1.
int modelEnumCheck(int toConvert, int maxEnumValue, const auto& message) {
    modelAssert(toConvert >= 1 && toConvert <= maxEnumValue, "toConvert >= 1 && toConvert <= maxEnumValue",
                message);
    return toConvert;
}

// The name of a value, as a temporary text of at least this length.
const char* modelEnumerationString(int value, int leftJustified, int minLength, const StringArray& names);
