#pragma once
#include "tables/table_matrix.h"
#include <string>

// The tables that belong to the program: a model names one of them without a file. The dimension is the
// number of its inputs.
const TableFileMatrix& usertabGetTable(const std::string& name, int dimension);
