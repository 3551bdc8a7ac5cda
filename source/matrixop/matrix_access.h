#pragma once
#include "array_records.h"
#include <string>
#include <variant>

struct AmatPutFile;

// Matrices in files without a class, for model code. All failures are model errors.

RealArray readRealMatrix(const std::string& fileName, const std::string& matrixName, int rows, int columns);
IntegerArray readIntegerMatrix(const std::string& fileName, const std::string& matrixName);

// Arrays of ndims dimensions. The sizes of more than two lie in the matrix NAME.size.
RealArray readRealArray(const std::string& fileName, const std::string& matrixName, int ndims);
IntegerArray readIntegerArray(const std::string& fileName, const std::string& matrixName, int ndims);
StringArray readStringArray(const std::string& fileName, const std::string& matrixName, int ndims);
StringArray readStringVector(const std::string& fileName, const std::string& matrixName);

double readRealScalar(const std::string& fileName, const std::string& matrixName);
int readIntegerScalar(const std::string& fileName, const std::string& matrixName);
const char* readStringScalar(const std::string& fileName, const std::string& matrixName);

// Writes the matrix NAME.size.
void writeArraySize(const std::string& matrixName, AmatPutFile& file, int ndims, const int* dims);

struct NamedArray {
    std::string name;
    std::variant<RealArray, IntegerArray, StringArray> array;
};
// With append, the other matrices of the file stay. A file NAME.txt is written as text, others are binary.
void writeMatrices(const std::string& fileName, int append, std::initializer_list<NamedArray> matrices);
