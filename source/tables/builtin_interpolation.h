#pragma once
#include <string>

// Values of the tables that qarTableInit has registered, and their derivatives with respect to time when the
// inputs move with du, d2u, d3u. IDs and columns are rounded to whole numbers; column 1 is the input. Outside
// of the table the curve goes on: straight lines and surfaces with their last slope, splines as splines.

double qarTable1DValue(double ID, double icol, double u);
double qarTable1DDer(double ID, double icol, double u, double du);
double qarTable1DDer2(double ID, double icol, double u, double du, double d2u);
double qarTable1DDer3(double ID, double icol, double u, double du, double d2u, double d3u);

double qarTable2DValue(double ID, double u1, double u2);
double qarTable2DDer(double ID, double u1, double u2, double du1, double du2);
double qarTable2DDer2(double ID, double u1, double u2, double du1, double du2, double d2u1, double d2u2);

// Tables over time ask the model for an event at their points. From one event to the next the output follows
// one and the same curve.
double qarTableTimeInit(double t, double nipoType, const std::string& tableName, const std::string& fileName,
                        const double* table, int rows, int columns, double colWise);
double qarTableTimeValue(double ID, double icol, double t, int atEvent);

// The same from a start time on, before which the output is 0. Outside of the table it holds its end values
// (extrapolation 0), follows the curve (1) or begins anew (2). The first argument is not read.
int qarTableTimeInitExtrap(double, double startTime, int nipoType, int extrapolation,
                           const std::string& tableName, const std::string& fileName, const double* table,
                           int rows, int columns, int colWise);
double qarTableTimeValueExtrap(int ID, int icol, double t);

double qarTableTimeMin(int ID);    // 0 if there is no such table
double qarTableTimeMax(int ID);
