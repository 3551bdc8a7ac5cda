/*
 * Ties a table's data to the curves drawn through its columns and answers queries for single
 * outputs. Creation checks the data, takes the first column as abscissas and prepares the curves;
 * a query turns the number of an output into an index and leaves the rest to the curves. These
 * look into the matrix held by the source, so the two stay together and are replaced together.
 */
#include "tables/table_1d.h"
#include <algorithm>

static CombiTable1D tableFrom(TableSource source, const std::vector<int>& columns, Smoothness smoothness,
                              Extrapolation extrapolation) {
    checkSizes(source, 1, "1D-interpolation");
    checkColumns(source, columns);
    // Strictly increasing abscissas keep every interval longer than zero, and the secants divide
    // by these lengths.
    checkFirstColumn(source, 0, Increasing::strictly);
    TableCurves curves{tableColumn(*source.matrix, 0), columns, smoothness, extrapolation};
    prepareCurves(curves);
    return {std::move(source), std::move(curves)};
}

CombiTable1D* table1DInit(const std::string& fileName, const std::string& tableName, RealArray table,
                          IntegerArray columns, int smoothness, int extrapolation, int verbose) {
    return std::make_unique<CombiTable1D>(tableFrom(openTable(fileName, tableName, table, 1, verbose),
                                                    columnNumbers(columns), Smoothness(smoothness),
                                                    Extrapolation(extrapolation)))
        .release();
}
CombiTable1D* table1DCreate(const std::string& tableName, const std::string& fileName, RealArray table,
                            IntegerArray columns, int smoothness) {
    // Mind the order of the names: here the table comes first, in table1DInit the file.
    return table1DInit(fileName, tableName, table, columns, smoothness, int(Extrapolation::LastTwoPoints), 1);
}
// The temporary pointer takes the table over and deletes it at the end of the statement; null is
// allowed.
void table1DClose(CombiTable1D* table) { std::unique_ptr<CombiTable1D>{table}; }

double table1DRead(CombiTable1D* table, bool forceRead, int verbose) {
    // The new table is complete before it is assigned, so the old columns and kinds can still be
    // read while it is built.
    if (table && table->source.kind == TableSourceKind::file && forceRead) {
        const TableCurves& curves = table->curves;
        *table = tableFrom(readAgain(table->source, verbose), curves.cols, curves.smoothness,
                           curves.extrapolation);
    }
    return 1;
}

static size_t outputOf(const CombiTable1D& table, int icol) {
    return outputOf(table.source, table.curves.cols.size(), icol);
}
static bool answers(const CombiTable1D* table) { return table && !table->curves.cols.empty(); }

double table1DValue(CombiTable1D* table, int icol, double u) {
    return answers(table) ? curveValue(table->curves, outputOf(*table, icol), u) : 0;
}
double table1DDerValue(CombiTable1D* table, int icol, double u, double der_u) {
    // By the chain rule: der_u is the rate at which the input changes, the result that of the
    // output.
    return answers(table) ? curveSlope(table->curves, outputOf(*table, icol), u) * der_u : 0;
}

double table1DMinAbscissa(const CombiTable1D* table) { return table ? table->curves.x.front() : 0; }
double table1DMaxAbscissa(const CombiTable1D* table) { return table ? table->curves.x.back() : 0; }
