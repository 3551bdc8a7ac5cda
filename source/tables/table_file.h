#pragma once
#include "array_records.h"
#include "tables/table_matrix.h"
#include <string>

// Tables in files: those with the extension .mat are MAT files of version 4 to 7, all others are text
// (table_text.h). A table in a MAT file may lie in structures, as in "engine.friction". What cannot be read
// is a model error. Verbose is 1 for a message before the file is read.

TableFileMatrix tableFileRead(const std::string& fileName, const std::string& tableName, int verbose);

// Whether there is such a table; why not is a message. The type is that of a table if it must be checked.
bool tableExists(const std::string& tableName, const std::string& fileName, bool checkType);

// From the file, or what the caller has if there is no such table.
void tableReadSizesOrDefault(const std::string& fileName, const std::string& tableName,
                             const int* defaultSizes, bool useDefaults, int* sizes);
void tableReadDataOrDefault(const std::string& fileName, const std::string& tableName, size_t nRow,
                            size_t nCol, const double* defaultData, bool mayBeMissing, double* data);

// Matrices of MAT files
void matReadMatrixSizes(const std::string& fileName, const std::string& matrixName, int* sizes);
void matReadRealMatrix(const std::string& fileName, const std::string& matrixName, const RealArray& matrix,
                       int verbose);
// The version is "4", "6" or "7". Returns 1.
int matWriteRealMatrix(const std::string& fileName, const std::string& matrixName, RealArray matrix,
                       bool append, const std::string& version);
