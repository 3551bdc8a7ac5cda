#pragma once
#include "matrixfile/matrix.h"
#include <cstdint>
#include <cstdio>

// The head of a matrix in files of MATLAB version 4.
struct BinaryHeader {
    int32_t type = 0;    // 1000 machine + 10 precision + 1 for text
    int32_t mrows = 0, ncols = 0;
    int32_t imagf = 0;     // 1 for complex numbers
    int32_t namlen = 0;    // with the closing NUL
};
static_assert(sizeof(BinaryHeader) == 20);

// How the type of a matrix is coded in the header, and the bytes of an element.
int binaryType(MatrixType type);
int binaryElementSize(MatrixType type);

// Writing; false with the reason in errno. Transposed, the values of a row lie side by side.
bool writeBinaryHeader(std::FILE* stream, const std::string& name, MatrixType type, int mrows, int ncols);
bool writeBinaryMatrix(std::FILE* stream, const AmatMatrix& matrix, bool transposed, char padCharacter);
