#pragma once

// Texts of model code. Temporary ones lie on a stack that is released with the marks of the work pools.
char* StringMarkGet();
void StringMarkSet(char* mark);                                 // null: no change
const char* StringReleaseKeep(const char* text, char* mark);    // releases all others above the mark
void ReleaseTexts();                                            // all temporary ones

char* SimpleStringAlloc(long long length);
bool StringFits(long long length);
const char* StringMakePersistent(const char* text);
const char* StringOrEmpty(const char* text);
const char* StringConcat(const char* a, const char* b);

const char* RealToString(double x, int leftJustified, int minimumLength);    // 6 significant digits
const char* RealToStringFormatted(double x, int leftJustified, int minimumLength, int precision);
const char* RealToStringPrecision(double x, int minimumLength, int precision);
const char* RealToStringFormat(double x, const char* format);    // "10.3f", "g"
const char* IntegerToString(int i, int leftJustified, int minimumLength);
const char* IntegerToStringPrecision(int i, int minimumLength, int precision);
const char* BooleanToString(int b, int leftJustified, int minimumLength);
