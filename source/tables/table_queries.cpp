/*
 * Answers questions about tables that are already open: abscissas, sizes and derivatives. Tables
 * that are null give 0 in the queries whose code is here, while an index out of range is a model
 * error. The higher derivatives look up the interval of u, remember it in the curves for the next
 * search, and evaluate the cubic that belongs to it; this is why they need a table that can be
 * changed.
 */
#include "tables/table_queries.h"
#include "dsmodel/model_error.h"
#include <cmath>

// Sizes

double table1DAbscissaAt(const CombiTable1D* table, int row) {
    if (!table || table->curves.cols.empty()) return 0;
    const TableLine& x = table->curves.x;
    // The row is compared with 1 first, as a negative one would become a huge number when
    // converted to size_t.
    if (row < 1 || size_t(row) > x.count)
        modelError("The row index " + std::to_string(row) + " is out of range for table matrix " +
                   withSizes(table->source) + ".\n");
    return x[row - 1];
}

static void sizesOf(const TableSource* source, int* sizes) {
    sizes[0] = source ? int(source->matrix->nRow) : 0;
    sizes[1] = source ? int(source->matrix->nCol) : 0;
}
void table1DSizes(const CombiTable1D* table, int* sizes) { sizesOf(table ? &table->source : nullptr, sizes); }
void table2DSizes(const CombiTable2D* table, int* sizes) { sizesOf(table ? &table->source : nullptr, sizes); }

// Derivatives

double table1DSlope(CombiTable1D* table, int icol, double u) { return table1DDerValue(table, icol, u, 1); }
double table2DSlopeU1(CombiTable2D* table, double u1, double u2) {
    return table2DDerValue(table, u1, u2, 1, 0);
}
double table2DSlopeU2(CombiTable2D* table, double u1, double u2) {
    return table2DDerValue(table, u1, u2, 0, 1);
}

// derivative gets the curve in the interval that u lies in, and the distance from its left end.
static double splineDerivative(CombiTable1D* table, int icol, double u, auto derivative) {
    if (!table || table->curves.cols.empty()) return 0;
    TableCurves& curves = table->curves;
    const size_t output = outputOf(table->source, curves.cols.size(), icol);
    // The count is tested first: front() needs one abscissa and the search below needs two.
    if (curves.x.count < 2 || u < curves.x.front()) return 0;
    switch (curves.smoothness) {
    case Smoothness::LinearSegments:
    case Smoothness::ConstantSegments: return 0;
    case Smoothness::AkimaSpline:
    case Smoothness::FritschButlandSpline:
    case Smoothness::SteffenSpline: break;
    default: modelError("Unknown smoothness kind\n");
    }
    curves.last = tableFindInterval(curves.x, curves.last, u);
    // Beyond the last abscissa u is held there. With abscissas 0, 1 and 3 and u = 5, the interval
    // is number 1 and the distance is 3 - 1 = 2.
    return derivative(curves.cubic(output, curves.last),
                      std::fmin(u, curves.x.back()) - curves.x[curves.last]);
}
double table1DSecondDerivative(CombiTable1D* table, int icol, double u) {
    return splineDerivative(table, icol, u,
                            [](const Cubic& cubic, double v) { return 6 * cubic.a * v + 2 * cubic.b; });
}
double table1DThirdDerivative(CombiTable1D* table, int icol, double u) {
    return splineDerivative(table, icol, u, [](const Cubic& cubic, double) { return 6 * cubic.a; });
}
