#pragma once
#include "matrixfile/matrix.h"
#include <cstdio>

// Matrices as text. The result of writing is false with the reason in errno.

bool writeTextMatrix(std::FILE* stream, const AmatMatrix& matrix, std::string_view comment,
                     const std::vector<std::string_view>& rowNames, int pad);

// Appends a row of a matrix that grows row by row.
void appendGrowingRow(std::string& text, const float* row, int ncol);
void appendGrowingRow(std::string& text, const double* row, int ncol);
