/*
 * Brings the values of a table into one shared matrix, whichever of the three sources they come
 * from, and checks that they can be used. The names decide the source, openTable fills the matrix,
 * and the checks then read it, so they need a source whose matrix is set. Copies of a source share
 * its matrix. A check that fails ends in a model error that names the table and its sizes.
 */
#include "tables/table_source.h"
#include "dsmodel/model_error.h"
#include "messages/text_format.h"
#include "tables/table_cache.h"
#include "tables/user_tables.h"

// An empty name is not valid either, since the search for a character other than a blank finds
// nothing in it.
bool tableNameIsValid(const std::string& name) {
    return name != "NoName" && name.find_first_not_of(' ') != std::string::npos;
}

// A table name with a file name means a file, a table name alone a table of the program, and
// neither of them the model. A file name alone is an error.
TableSourceKind tableSourceKind(const std::string& fileName, const std::string& tableName) {
    const bool onFile = tableNameIsValid(fileName);
    if (tableNameIsValid(tableName)) return onFile ? TableSourceKind::file : TableSourceKind::usertab;
    if (onFile)
        modelError("The file name for a table (= \"" + fileName +
                   "\") is defined, but not the corresponding table name.\n");
    return TableSourceKind::model;
}

static TableFileMatrix copyOf(const RealArray& table) {
    // An array that is not a matrix becomes a table of 0 rows and 0 columns, which checkSizes
    // turns down later.
    if (table.ndims != 2) return {};
    const size_t rows = table.dims[0], columns = table.dims[1];
    return {rows, columns, {table.data, table.data + rows * columns}};
}

TableSource openTable(const std::string& fileName, const std::string& tableName, const RealArray& table,
                      int dimension, int verbose) {
    TableSource source{fileName, tableName, tableSourceKind(fileName, tableName), {}};
    switch (source.kind) {
    case TableSourceKind::model: source.matrix = std::make_shared<TableFileMatrix>(copyOf(table)); break;
    case TableSourceKind::file:
        source.matrix = tableFileCacheAcquire(fileName, tableName, verbose, false);
        break;
    case TableSourceKind::usertab:
        source.matrix = std::make_shared<TableFileMatrix>(usertabGetTable(tableName, dimension));
        break;
    }
    return source;
}

// Gives a new source and leaves the old one alone. Lines taken from the old matrix still point
// into that one, so they must be taken anew from the result.
TableSource readAgain(const TableSource& source, int verbose) {
    return {source.fileName, source.tableName, source.kind,
            tableFileCacheAcquire(source.fileName, source.tableName, verbose, true)};
}

std::vector<int> columnNumbers(const IntegerArray& columns) {
    // Anything but a vector gives an empty list.
    return {columns.data, columns.data + (columns.ndims == 1 ? columns.dims[0] : 0)};
}

// Checks

std::string nameOf(const TableSource& source) {
    return source.tableName.empty() ? "NoName" : source.tableName;
}
std::string withSizes(const TableSource& source) {
    return "\"" + nameOf(source) + "(" + std::to_string(source.matrix->nRow) + "," +
           std::to_string(source.matrix->nCol) + ")\"";
}

void checkSizes(const TableSource& source, size_t minRows, const char* purpose) {
    // Two columns are the least: one for the abscissas and one for values.
    if (source.matrix->nRow < minRows || source.matrix->nCol < 2)
        modelError("Table matrix " + withSizes(source) + " does not have appropriate dimensions for " +
                   purpose + ".\n");
}

[[noreturn]] static void columnError(const TableSource& source, int column) {
    modelError("The column index " + std::to_string(column) + " is out of range for table matrix " +
               withSizes(source) + ".\n");
}
// Columns count from 1, and column 1, the abscissas, is allowed as an output.
void checkColumns(const TableSource& source, const std::vector<int>& columns) {
    for (const int column : columns)
        if (column < 1 || size_t(column) > source.matrix->nCol) columnError(source, column);
}
// Here icol numbers the outputs, not the columns of the matrix: with 3 outputs, 1 to 3 are valid
// and give 0 to 2.
size_t outputOf(const TableSource& source, size_t outputs, int icol) {
    if (icol < 1 || size_t(icol) > outputs) columnError(source, icol);
    return icol - 1;
}

// place(i) writes where the value i of the line stands, as "(3,1)".
static void checkLine(const TableSource& source, const TableLine& line, const std::string& lineName,
                      Increasing demand, auto place) {
    const bool strictly = demand == Increasing::strictly;
    for (size_t i = 0; i + 1 < line.count; i++) {
        const double a = line[i], b = line[i + 1];
        // For 1, 2, 2 the second pair fails if the values must increase strictly, and passes
        // otherwise. The comparisons are negated, so a pair with a value that is not a number
        // passes.
        if (strictly ? !(b <= a) : !(b < a)) continue;
        const auto element = [&](size_t k) {
            return nameOf(source) + place(k) + clocSprintf(" (=%f)", line[k]);
        };
        modelError("The values of the first " + lineName + " of table " + withSizes(source) + " are not " +
                   (strictly ? "strictly" : "monotonically") + " increasing because " + element(i) +
                   (strictly ? " >= " : " > ") + element(i + 1) + ".\n");
    }
}
void checkFirstColumn(const TableSource& source, size_t firstRow, Increasing demand) {
    checkLine(source, tableColumn(*source.matrix, 0, firstRow), "column", demand,
              [&](size_t i) { return "(" + std::to_string(firstRow + i + 1) + ",1)"; });
}
void checkFirstRow(const TableSource& source) {
    // The line starts at the second column, as the corner of the matrix is no abscissa; its first
    // value therefore stands at "(1,2)".
    checkLine(source, tableRow(*source.matrix, 0, 1), "row", Increasing::strictly,
              [](size_t i) { return "(1," + std::to_string(i + 2) + ")"; });
}
