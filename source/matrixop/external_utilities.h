#pragma once

// What external functions call. Formatted texts end after 3999 characters.
[[noreturn]] void ModelicaError(const char* text);
[[noreturn, gnu::format(printf, 1, 2)]] void ModelicaFormatError(const char* format, ...);
void ModelicaMessage(const char* text);
[[gnu::format(printf, 1, 2)]] void ModelicaFormatMessage(const char* format, ...);

// Room for a text of the given length, until the temporary texts are released. When there is none, the first
// form is a model error and the second returns null.
char* ModelicaAllocateString(long long length);
char* ModelicaAllocateStringWithErrorReturn(long long length);
