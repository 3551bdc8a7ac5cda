#pragma once
#include "tables/table_curves.h"
#include "tables/table_source.h"

// A table with one input: each output is a column, as a function of the first one.
struct CombiTable1D {
    TableSource source;
    TableCurves curves;
};

// The smoothness and extrapolation kinds are those of table_curves.h. Who creates a table closes it.
CombiTable1D* table1DInit(const std::string& fileName, const std::string& tableName, RealArray table,
                          IntegerArray columns, int smoothness, int extrapolation, int verbose);
CombiTable1D* table1DCreate(const std::string& tableName, const std::string& fileName, RealArray table,
                            IntegerArray columns, int smoothness);    // goes on straight outside
void table1DClose(CombiTable1D* table);
double table1DRead(CombiTable1D* table, bool forceRead, int verbose);    // its file, once more; returns 1

// An output is addressed by its number, from 1. A table that does not exist answers 0.
double table1DValue(CombiTable1D* table, int icol, double u);
double table1DDerValue(CombiTable1D* table, int icol, double u, double der_u);
double table1DMinAbscissa(const CombiTable1D* table);
double table1DMaxAbscissa(const CombiTable1D* table);
