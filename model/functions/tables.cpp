/*
 * Creates interpolation tables in the model's external object slots and reads values, slopes and
 * limits from them. A constructor returns the number of its slot, and later calls pass that
 * number, which table1D or table2D turns back into a pointer, so construction has to come first.
 * The interpolate functions choose by smoothness, with a derivative of 0 for constant segments.
 * searchForOffset runs the other way and uses them to find the u that belongs to a given y.
 */
#include "functions/tables.h"
#include "dsmodel/guards.h"
#include "functions/external_objects.h"
#include "tables/table_1d.h"
#include "tables/table_2d.h"
#include "tables/table_queries.h"

static constexpr int constantSegments = int(Smoothness::ConstantSegments);

// objectIn casts without checking the kind, so the number must come from ExternalCombiTable1D; one
// from a 2D table would be read as the wrong type.
static CombiTable1D* table1D(int slot) { return objectIn<CombiTable1D>(slot); }
static CombiTable2D* table2D(int slot) { return objectIn<CombiTable2D>(slot); }

// Objects

int ExternalCombiTable1D(const std::string& tableName, const std::string& fileName, RealArray data,
                         IntegerArray columns, int smoothness, int extrapolation, bool verboseRead, int slot,
                         bool recreate) {
    const Running function("Modelica.Blocks.Types.ExternalCombiTable1D");
    // Captures nothing, so that it converts to the plain function pointer that the slot keeps
    // after this call has returned.
    const auto destroy = [](void* table) {
        const Running function("Modelica.Blocks.Types.ExternalCombiTable1D.destructor");
        table1DClose(static_cast<CombiTable1D*>(table));
    };
    // The captured references are enough, since constructObject calls this before it returns, and
    // only if the slot has no object. Without recreate an existing table stays and the new
    // arguments have no effect.
    return constructObject(slot, recreate, destroy, [&] {
        return table1DInit(fileName, tableName, data, columns, smoothness, extrapolation, verboseRead);
    });
}
int ExternalCombiTable2D(const std::string& tableName, const std::string& fileName, RealArray data,
                         int smoothness, int extrapolation, bool verboseRead, int slot, bool recreate) {
    const Running function("Modelica.Blocks.Types.ExternalCombiTable2D");
    const auto destroy = [](void* table) {
        const Running function("Modelica.Blocks.Types.ExternalCombiTable2D.destructor");
        table2DClose(static_cast<CombiTable2D*>(table));
    };
    return constructObject(slot, recreate, destroy, [&] {
        return table2DInit(fileName, tableName, data, smoothness, extrapolation, verboseRead);
    });
}

// Values

double getTable1DValue(int table, int icol, double u) {
    const Running function("Modelica.Blocks.Tables.Internal.getTable1DValue");
    return table1DValue(table1D(table), icol, u);
}
double getTable1DValueNoDer(int table, int icol, double u) {
    const Running function("Modelica.Blocks.Tables.Internal.getTable1DValueNoDer");
    return table1DValue(table1D(table), icol, u);
}
double getDerTable1DValue(int table, int icol, double u, double der_u) {
    const Running function("Modelica.Blocks.Tables.Internal.getDerTable1DValue");
    return table1DDerValue(table1D(table), icol, u, der_u);
}
double getDerUTableValue1D(int table, int icol, double u) {
    const Running function("Brakmor.Blocks.Tables.Functions.Internal.getDerUTableValue1D");
    return table1DSlope(table1D(table), icol, u);
}
double getTable2DValue(int table, double u1, double u2) {
    const Running function("Modelica.Blocks.Tables.Internal.getTable2DValue");
    return table2DValue(table2D(table), u1, u2);
}
double getTable2DValueNoDer(int table, double u1, double u2) {
    const Running function("Modelica.Blocks.Tables.Internal.getTable2DValueNoDer");
    return table2DValue(table2D(table), u1, u2);
}

double interpolateTable1D(int table, int icol, double u, int smoothness, double) {
    const Running function("Brakmor.Blocks.Tables.Functions.interpolateTable1D");
    // Both ways end in table1DValue with the same arguments; only the name of the running function
    // differs.
    return smoothness == constantSegments ? getTable1DValueNoDer(table, icol, u)
                                          : getTable1DValue(table, icol, u);
}
double interpolateTable2D(int table, double u1, double u2, int smoothness, double) {
    const Running function("Brakmor.Blocks.Tables.Functions.interpolateTable2D");
    return smoothness == constantSegments ? getTable2DValueNoDer(table, u1, u2)
                                          : getTable2DValue(table, u1, u2);
}
double interpolateTable1D_der(int table, int icol, double u, int smoothness, double, double der_u) {
    const Running function("Brakmor.Blocks.Tables.Functions.Derivatives.interpolateTable1D_der");
    // Constant segments are flat between their jumps, so the table is not asked. Otherwise der_u
    // goes along, and passing 1 for it yields the plain slope.
    return smoothness == constantSegments ? 0 : getDerTable1DValue(table, icol, u, der_u);
}
double PartialDerivatives::interpolateTable1D(int table, int icol, double u, int smoothness, double) {
    const Running function("Brakmor.Blocks.Tables.Functions.PartialDerivatives.interpolateTable1D");
    // The slope by u alone, without the factor der_u.
    return smoothness == constantSegments ? 0 : getDerUTableValue1D(table, icol, u);
}

// Limits

double getTable1DAbscissaUmin(int table) { return table1DMinAbscissa(table1D(table)); }
double getTable1DAbscissaUmax(int table) { return table1DMaxAbscissa(table1D(table)); }
double getXMin1D(int table) { return getTable1DAbscissaUmin(table); }
double getXMax1D(int table) { return getTable1DAbscissaUmax(table); }
TableLimits1D getTableLimits1D(int table, double) { return {getXMin1D(table), getXMax1D(table)}; }

TablePoint getTable2DAbscissaUmin(int table) {
    double u[2];
    table2DMinAbscissa(table2D(table), u);
    return {u[0], u[1]};
}
TablePoint getTable2DAbscissaUmax(int table) {
    double u[2];
    table2DMaxAbscissa(table2D(table), u);
    return {u[0], u[1]};
}
TableLimits2D getTableLimits2D(int table, double) {
    const TablePoint min = getTable2DAbscissaUmin(table), max = getTable2DAbscissaUmax(table);
    // Regroups two corners into a range per axis: u1 from lowest to highest, then u2.
    return {min.u1, max.u1, min.u2, max.u2};
}

// Search

static double refine(int table, double y, double u, int smoothness) {
    constexpr int limit = 100;
    int count = 0;
    double value;
    do {
        // Newton's method. For a table with y = 2u, a target of 10 and a start at 3, the value 6
        // and slope 2 lead to u = 5, and the next pass confirms it. A zero slope leaves u where it
        // is, and the limit ends the loop.
        value = interpolateTable1D(table, 1, u, smoothness);
        const double slope = interpolateTable1D_der(table, 1, u, smoothness, 1, 1);
        if (std::fabs(slope) > 0) u -= (value - y) / slope;
        count++;
    } while (std::fabs(y - value) > 1e-5 && count < limit);
    modelAssertLevel(
        count < limit, "count < 100",
        "Could not find the appropriate offset for the table after 100 iterations in searchForOffset", 1);
    return u;
}
double searchForOffset(int table, double y, double uMin, double uMax, int smoothness) {
    const Running function("Brakmor.Blocks.Tables.Functions.searchForOffset");
    // Beyond the ends the table is taken to go on in a straight line. With uMax = 10, yMax = 5, a
    // slope of 0.5 and y = 6 the result is 12; a flat end gives 0.
    const auto continued = [&](double u, double value) {
        const double slope = interpolateTable1D_der(table, 1, u, smoothness, 1, 1);
        return std::fabs(slope) > 0 ? u - (value - y) / slope : 0;
    };
    const double yMax = interpolateTable1D(table, 1, uMax, smoothness);
    if (y > yMax) return continued(uMax, yMax);
    const double yMin = interpolateTable1D(table, 1, uMin, smoothness);
    if (yMin > y) return continued(uMin, yMin);
    // Equal end values would make the divisor below zero. Written with !, the test catches NaN as
    // well.
    if (!(std::fabs(yMax - yMin) > 0)) return 0;
    // Starts from a straight line through the origin: y = 2 in a table from 0 to 10 with values
    // from 0 to 5 starts at 4.
    return refine(table, y, (uMax - uMin) * y / (yMax - yMin), smoothness);
}
