#pragma once
#include "array_records.h"
#include <string>

// Tables of the model. Their objects stand in slots, whose numbers serve as table in all functions.

// The table comes from the file if there is one, else from the data; "NoName" stands for no file. Columns are
// those that getTable1DValue reads, numbered from 1 in their order here.
int ExternalCombiTable1D(const std::string& tableName, const std::string& fileName, RealArray data,
                         IntegerArray columns, int smoothness, int extrapolation, bool verboseRead, int slot,
                         bool recreate);
int ExternalCombiTable2D(const std::string& tableName, const std::string& fileName, RealArray data,
                         int smoothness, int extrapolation, bool verboseRead, int slot, bool recreate);

double getTable1DValue(int table, int icol, double u);
double getTable1DValueNoDer(int table, int icol, double u);
double getDerTable1DValue(int table, int icol, double u, double der_u);
double getDerUTableValue1D(int table, int icol, double u);
double getTable1DAbscissaUmin(int table);
double getTable1DAbscissaUmax(int table);

struct TablePoint {
    double u1 = 0, u2 = 0;
};
double getTable2DValue(int table, double u1, double u2);
double getTable2DValueNoDer(int table, double u1, double u2);
TablePoint getTable2DAbscissaUmin(int table);
TablePoint getTable2DAbscissaUmax(int table);

// With the smoothness of the table: constant segments have the derivative 0. Nothing reads the last argument
// of the plain values and of the limits.
double interpolateTable1D(int table, int icol, double u, int smoothness, double = 1);
double interpolateTable2D(int table, double u1, double u2, int smoothness, double = 1);
double interpolateTable1D_der(int table, int icol, double u, int smoothness, double, double der_u);
namespace PartialDerivatives {
double interpolateTable1D(int table, int icol, double u, int smoothness, double = 1);
}

struct TableLimits1D {
    double min, max;
};
struct TableLimits2D {
    double u1Min, u1Max, u2Min, u2Max;
};
double getXMin1D(int table);
double getXMax1D(int table);
TableLimits1D getTableLimits1D(int table, double = 1);
TableLimits2D getTableLimits2D(int table, double = 1);

// Where the table's first column takes the value y. Outside of uMin to uMax the curve goes on in a straight
// line; a flat one gives 0.
double searchForOffset(int table, double y, double uMin, double uMax, int smoothness);
