#pragma once
#include "dsmodel/model_error.h"
#include "matrixfile/matrix.h"

// A model error whose text stays in amatMessageBuffer() too.
[[noreturn]] inline void builtinTableError(const std::string& text) {
    amatMessageBuffer() = text;
    modelError(text);
}
