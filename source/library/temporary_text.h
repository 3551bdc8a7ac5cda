#pragma once
#include "matrixop/external_utilities.h"
#include <cstring>
#include <string>

// Copies among the temporary texts of the model. When there is no room, the first form is a model error and
// the second returns null.
inline const char* temporaryText(const std::string& text) {
    return std::strcpy(ModelicaAllocateString(text.size()), text.c_str());
}
inline const char* temporaryTextOrNull(const std::string& text) {
    char* const copy = ModelicaAllocateStringWithErrorReturn(text.size());
    return copy ? std::strcpy(copy, text.c_str()) : nullptr;
}
