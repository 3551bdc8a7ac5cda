#pragma once

// Texts of model code. Indices count from 1, results are temporary texts, and only ASCII letters are letters.

const char* ModelicaStrings_substring(const char* string, int startIndex, int endIndex);
int ModelicaStrings_length(const char* string);
int ModelicaStrings_compare(const char* string1, const char* string2, int caseSensitive);    // 1 <, 2 =, 3 >
int ModelicaStrings_hashString(const char* string);
int stringDigitRun(const char* string, int i);    // how many digits stand from i on

// The next index without white space. The end of the text counts as one.
int ModelicaStrings_skipWhiteSpace(const char* string, int i);

// Each scan skips white space and tells the index behind what it found, or startIndex if that is something
// else.
void ModelicaStrings_scanIdentifier(const char* string, int startIndex, int* nextIndex,
                                    const char** identifier);
void ModelicaStrings_scanInteger(const char* string, int startIndex, int unsignedNumber, int* nextIndex,
                                 int* integer);
void ModelicaStrings_scanReal(const char* string, int startIndex, int unsignedNumber, int* nextIndex,
                              double* real);
void ModelicaStrings_scanString(const char* string, int startIndex, int* nextIndex, const char** quoted);

template <class T> struct Scanned {
    int nextIndex;
    T value;
};
Scanned<const char*> ModelicaStrings_scanIdentifierResult(const char* string, int startIndex);
Scanned<int> ModelicaStrings_scanIntegerResult(const char* string, int startIndex, int unsignedNumber);
Scanned<double> ModelicaStrings_scanRealResult(const char* string, int startIndex, int unsignedNumber);
Scanned<const char*> ModelicaStrings_scanStringResult(const char* string, int startIndex);
