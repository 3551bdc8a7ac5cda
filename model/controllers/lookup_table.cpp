/*
 * Calls the table library for tables of one and two inputs. createObject() stores the number of a
 * new table object in tableID, readLimits() asks that object for its ends, and the lookups use
 * both. This order is needed, as each step reads what the one before has stored. Around the
 * library calls stands a text of the call, with which a report can name the table and the
 * arguments.
 */
#include "controllers/lookup_table.h"
#include "dsmodel/guards.h"
#include "functions/conversions.h"
#include "functions/tables.h"
#include "matrixop/integer_arrays.h"
#include "matrixop/real_arrays.h"

namespace {

// The call of a table function, as it stands in reports.
struct TableCall final : FunctionNameFrame {
    // Keeps a reference to the table and the bare pointers to the texts, so it must not outlive
    // them. As a local variable or temporary beside the call it does not.
    TableCall(const Lookup& table, const char* function, const char* arguments, int number = 0)
        : table(table), function(function), arguments(arguments), number(number) {}
    std::string name() const override {
        std::string call = std::string(function) + '(' + arguments;
        // Only the first # gives way to the number: with 2, "%1.tableID, #)" becomes "%1.tableID,
        // 2)". Without a # find() yields npos, which is not below the size, and the text stays as
        // it is.
        if (const size_t at = call.find('#'); at < call.size()) call.replace(at, 1, std::to_string(number));
        return fillIn(call.c_str(), {nameOf(table)});
    }
    const Lookup& table;
    const char *function, *arguments;
    const int number;
};

}    // namespace

// One input

void Lookup1D::createObject(double* data, int rows, int width, double* columns, int smoothness,
                            int extrapolation) {
    const TableCall call(*this, "Modelica.Blocks.Types.ExternalCombiTable1D",
                         "%1.resolvedTable.tableNameToUse, %1.resolvedTable.fileNameToUse, "
                         "%1.resolvedTable.tableData, %1.table.columns, %1.table.smoothness, "
                         "%1.table.extrapolation, %1.table.tableOnFile, #, 1)",
                         slot);
    // The first column holds the inputs, so a table of width 2 has just one column of values to
    // select. The column numbers are stored as reals and converted here.
    tableID = ExternalCombiTable1D("NoName", "NoName", RealView(data, {rows, width}),
                                   IntegerFromReal(columns, {width - 1}), smoothness, extrapolation,
                                   tableOnFile, slot, true);
}

void Lookup1D::readLimits() {
    const TableCall call(*this, "Brakmor.Blocks.Tables.Functions.getTableLimits1D",
                         "\n%1.tableID, \n%1.readData1)");
    const TableLimits1D limits = getTableLimits1D(tableID, readData1);
    xMin = limits.min;
    xMax = limits.max;
}

double Lookup1D::limitedInput(double u, int extrapolation) {
    // The shift by xMin before and after lets the period begin at the lower end of the table
    // instead of at zero.
    uS = extrapolation == periodic ? getLocalSignal(u - xMin, xMax - xMin) + xMin : u;
    // A table from 233.15 to 393.15 with holdLastPoint turns 400 into 393.15. With lastTwoPoints
    // it stays 400 and goes to the library like that.
    const bool limited = extrapolation == holdLastPoint || extrapolation == noExtrapolation;
    return limited ? modelMin(xMax, modelMax(xMin, uS)) : uS;
}

// Expects u as limitedInput() returned it and does not limit it again. Columns count from 1.
double Lookup1D::value(int column, double u, int smoothness) const {
    const TableCall call(*this, "Brakmor.Blocks.Tables.Functions.interpolateTable1D",
                         "\n%1.tableID, \n#, \nmin(%1.xMax, max(%1.xMin, %1.uS)), \n%1.table.smoothness, "
                         "\n%1.readData1)",
                         column);
    return interpolateTable1D(tableID, column, u, smoothness, readData1);
}

double Lookup1D::rate(int column, double u, double der_u, int smoothness) const {
    const double limited = modelMin(xMax, modelMax(xMin, u));
    // Beyond an end the value is taken as constant, so the input's rate counts as 0: with xMax =
    // 10, u = 12 and der_u = 3 the library gets 10 and 0. Exactly at an end der_u still counts.
    const bool rests = modelMax(xMin, u) > xMax || xMin > u;
    const TableCall call(*this, "Brakmor.Blocks.Tables.Functions.Derivatives.interpolateTable1D_der",
                         "\n%1.tableID, \n#, \nmin(%1.xMax, max(%1.xMin, %1.uS)), \n%1.table.smoothness, "
                         "\n%1.readData1)",
                         column);
    return interpolateTable1D_der(tableID, column, limited, smoothness, readData1, rests ? 0 : der_u);
}

void Lookup1D::checkPeriod(int column, int smoothness, int* warned) const {
    const auto check = [&](auto function, const char* name, const char* message, int& warned) {
        // Made from a temporary first, so that only the call for the lower end stands around both
        // evaluations.
        const std::string callAtEnd =
            TableCall(*this, name, "\n%1.tableID, \n#, \n%1.xMax, \n%1.table.smoothness, \n%1.readData1)",
                      column)
                .name();
        const TableCall call(*this, name,
                             "\n%1.tableID, \n#, \n%1.xMin, \n%1.table.smoothness, \n%1.readData1)", column);
        const double atEnd = function(tableID, column, xMax, smoothness, readData1);
        const double atStart = function(tableID, column, xMin, smoothness, readData1);
        // The tolerance is so small that the ends must practically be equal: a difference of 1e-12
        // is already a misfit.
        const bool fits = std::abs(atEnd - atStart) < 1e-60;
        // Clearing the mark lets a later misfit be reported again.
        if (fits) warned = 0;
        modelAssertLevel(fits, fillIn("abs(%1-%2) < 1E-60", {callAtEnd, call.name()}), message, 1, &warned);
    };
    check(interpolateTable1D, "Brakmor.Blocks.Tables.Functions.interpolateTable1D",
          "Table data is not periodic so cannot use periodic extrapolation", warned[0]);
    check(PartialDerivatives::interpolateTable1D,
          "Brakmor.Blocks.Tables.Functions.PartialDerivatives.interpolateTable1D",
          "Table derivative is not periodic so cannot use periodic extrapolation", warned[1]);
}

// Two inputs

void Lookup2D::createObject(double* data, int rows, int width, int smoothness, int extrapolation) {
    const TableCall call(*this, "Modelica.Blocks.Types.ExternalCombiTable2D",
                         "%1.resolvedTable.tableNameToUse, %1.resolvedTable.fileNameToUse, "
                         "%1.resolvedTable.tableData, %1.table.smoothness, %1.table.extrapolation1, "
                         "%1.table.tableOnFile, #, 1)",
                         slot);
    // The one extrapolation serves both inputs; LookupTable2D::take() makes the two settings of
    // the table equal.
    tableID = ExternalCombiTable2D("NoName", "NoName", RealView(data, {rows, width}), smoothness,
                                   extrapolation, tableOnFile, slot, true);
}

void Lookup2D::readLimits() {
    const TableCall call(*this, "Brakmor.Blocks.Tables.Functions.getTableLimits2D",
                         "\n%1.tableID, \n%1.readData1)");
    const TableLimits2D limits = getTableLimits2D(tableID, readData1);
    u1Min = limits.u1Min;
    u1Max = limits.u1Max;
    u2Min = limits.u2Min;
    u2Max = limits.u2Max;
}

double Lookup2D::value(int smoothness) const {
    // The first input is filled in as %2 because its name is chosen in the constructor.
    const Running call("Brakmor.Blocks.Tables.Functions.interpolateTable2D(\n%1.tableID, "
                       "\nmin(%1.u1Max, max(%1.u1Min, %2)), \nmin(%1.u2Max, max(%1.u2Min, %1.u2s)), "
                       "\n%1.table.smoothness, \n%1.readData1)",
                       static_cast<const Component&>(*this), u1s);
    // Both inputs are held at the ends, whatever extrapolation the table names. The caller sets
    // u1s and u2s before.
    const double u1 = modelMin(u1Max, modelMax(u1Min, u1s));
    const double u2 = modelMin(u2Max, modelMax(u2Min, u2s));
    return interpolateTable2D(tableID, u1, u2, smoothness, readData1);
}
