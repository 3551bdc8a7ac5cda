#pragma once
#include "array_records.h"
#include "tables/table_matrix.h"
#include <memory>
#include <string>

// Where the values of a table come from: from the model, from a file or from the tables of the program. The
// text "NoName" and blanks stand for no name.
enum class TableSourceKind { model = 1, file, usertab };
bool tableNameIsValid(const std::string& name);
TableSourceKind tableSourceKind(const std::string& fileName, const std::string& tableName);

struct TableSource {
    std::string fileName, tableName;
    TableSourceKind kind = TableSourceKind::model;
    std::shared_ptr<const TableFileMatrix> matrix = {};
};
// The dimension is the number of inputs that the table must have, 0 for time.
TableSource openTable(const std::string& fileName, const std::string& tableName, const RealArray& table,
                      int dimension, int verbose);
TableSource readAgain(const TableSource& source, int verbose);    // from its file, which only it may use

std::vector<int> columnNumbers(const IntegerArray& columns);

// Model errors for tables that can't be used

std::string nameOf(const TableSource& source);
std::string withSizes(const TableSource& source);    // "name(rows,columns)"

void checkSizes(const TableSource& source, size_t minRows, const char* purpose);
void checkColumns(const TableSource& source, const std::vector<int>& columns);
size_t outputOf(const TableSource& source, size_t outputs, int icol);    // the number from 0

enum class Increasing { strictly, notDecreasing };
void checkFirstColumn(const TableSource& source, size_t firstRow, Increasing demand);
void checkFirstRow(const TableSource& source);
