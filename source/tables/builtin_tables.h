#pragma once
#include "tables/table_2d.h"
#include <string>

// Tables that a model registers once and then calls by their number, the ID. They come from its data, from a
// matrix file or from the tables of the program.

struct qarTableEntry {
    enum Dimension { overTime, oneInput, twoInputs };
    enum EventState { inside, beforeStart, beforeTable, behindTable };

    TableSource source;
    Dimension nipo{};
    TableCurves curves = {};                     // the columns behind the first one
    std::optional<CombiTable2D> surface = {};    // with two inputs

    // Tables over time. The table is read at time - periodShift; curves.last changes at events only.
    double startTime = 0, periodShift = 0;
    int extrapolation = 1;
    EventState eventState = inside;
};
std::vector<qarTableEntry>& qarTables();    // the ID is the place

// Numbers come as doubles; the nearest whole ones count. nipo is the number of inputs, 0 for time; nipoType
// is 0 for straight lines, 1 for splines. With colWise the data lie column by column.
double qarTableInit(double nipo, double nipoType, const std::string& tableName, const std::string& fileName,
                    const double* table, int rows, int columns, double colWise);
int nearestInteger(double x);

void qarTableResetCount();    // all IDs are free; files that were read are kept
void qarTableFreeFiles();     // forgets the files too
void qarTableList();

// For tables that need more before they are registered
qarTableEntry makeBuiltinTable(double nipo, double nipoType, const std::string& tableName,
                               const std::string& fileName, const double* table, int rows, int columns,
                               double colWise);
int registerBuiltinTable(qarTableEntry entry);
[[noreturn]] void notIncreasing(const TableSource& source, bool inRow, size_t place, bool strictly);
