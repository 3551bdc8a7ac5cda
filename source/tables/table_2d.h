#pragma once
#include "tables/surface.h"
#include "tables/table_curves.h"
#include "tables/table_source.h"
#include <optional>

// A table with two inputs. The first column holds the abscissas of u1, the first row those of u2; the element
// in their corner means nothing.
struct CombiTable2D {
    TableSource source;
    Smoothness smoothness{};
    Extrapolation extrapolation{};
    TableLine u1 = {}, u2 = {};
    std::vector<BicubicCell> cells = {};     // of a spline
    std::optional<TableCurves> line = {};    // in place of a surface: one of the inputs has one abscissa only
    size_t last1 = 0, last2 = 0;             // the intervals found last
};

// The smoothness and extrapolation kinds are those of table_curves.h. Who creates a table closes it.
CombiTable2D* table2DInit(const std::string& fileName, const std::string& tableName, RealArray table,
                          int smoothness, int extrapolation, int verbose);
CombiTable2D makeTable2D(TableSource source, Smoothness smoothness, Extrapolation extrapolation);
CombiTable2D* table2DCreate(const std::string& tableName, const std::string& fileName, RealArray table,
                            int smoothness);    // goes on straight outside
void table2DClose(CombiTable2D* table);
double table2DRead(CombiTable2D* table, bool forceRead, int verbose);    // its file, once more; returns 1

// A table that does not exist answers 0.
double table2DValue(CombiTable2D* table, double u1, double u2);
double table2DDerValue(CombiTable2D* table, double u1, double u2, double der_u1, double der_u2);
Partials table2DPartials(CombiTable2D& table, double u1, double u2);
void table2DMinAbscissa(const CombiTable2D* table, double* abscissas);    // of u1 and u2
void table2DMaxAbscissa(const CombiTable2D* table, double* abscissas);
