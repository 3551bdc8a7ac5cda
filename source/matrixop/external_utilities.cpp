/*
 * Passes messages and errors of external functions on to the model's own reporting, and takes room
 * for their texts from the temporary string storage.
 */
#include "matrixop/external_utilities.h"
#include "dsmodel/model_error.h"
#include "dsmodel/model_messages.h"
#include "matrixop/strings.h"

void ModelicaError(const char* text) { modelError(text); }
void ModelicaFormatError(const char* format, ...) {
    std::va_list arguments;
    va_start(arguments, format);
    ModelicaVFormatError(format, arguments);
}
void ModelicaMessage(const char* text) { modelExternalMessage(text); }
void ModelicaFormatMessage(const char* format, ...) {
    std::va_list arguments;
    va_start(arguments, format);
    ModelicaVFormatMessage(format, arguments);
    va_end(arguments);
}

char* ModelicaAllocateString(long long length) {
    char* const text = SimpleStringAlloc(length);
    *text = '\0';
    return text;
}
char* ModelicaAllocateStringWithErrorReturn(long long length) {
    // The question comes first because ModelicaAllocateString itself would end in a model error
    // when there is no room.
    return StringFits(length) ? ModelicaAllocateString(length) : nullptr;
}
