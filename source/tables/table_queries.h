#pragma once
#include "tables/table_1d.h"
#include "tables/table_2d.h"

double table1DAbscissaAt(const CombiTable1D* table, int row);    // rows count from 1
void table1DSizes(const CombiTable1D* table, int* sizes);        // rows and columns
void table2DSizes(const CombiTable2D* table, int* sizes);

double table1DSlope(CombiTable1D* table, int icol, double u);
double table2DSlopeU1(CombiTable2D* table, double u1, double u2);
double table2DSlopeU2(CombiTable2D* table, double u1, double u2);

// Right of the table they keep the value at its end, left of it they are 0.
double table1DSecondDerivative(CombiTable1D* table, int icol, double u);
double table1DThirdDerivative(CombiTable1D* table, int icol, double u);
