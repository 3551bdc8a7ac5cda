/*
 * Looks up values in tables whose size is fixed by template arguments, while base classes without
 * a size deal with the library. take() passes a table on through resolvedTable into tableData, the
 * block from which the library object is made. read(), registered to run behind the parameters,
 * makes that object if it is wanted anew and fetches the limits. Only then can lookUp() give
 * values, which it scales by yK.
 */
#pragma once
#include "controllers/table_record.h"

// What all lookups have. The table library keeps their data in an object, which stands in a slot of the
// model. Only a start makes it anew: snapshots do without it.
struct Lookup : Component, Settled {
    Lookup(const Name& name, int slot, const Given& gain)
        : Component(name), slot(slot), yK("yK", "Gain of the values [1]", gain) {}
    const OwnTable slot;

    Real yK;
    Real readData1{"readData1", "Marks that the table exists [1]", parameter(1)};
    Boolean tableOnFile{"table.tableOnFile", "=true if the table is read from a file", constant(false)};
    Integer tableID{"tableID.id", "Identification of the table"};
};

struct Lookup1D : Lookup {
    using Lookup::Lookup;
    // The table's extrapolation is compared with these and goes to the library as the same number,
    // 1 to 4, so their order must stay.
    enum Extrapolation { holdLastPoint = 1, lastTwoPoints, periodic, noExtrapolation };
    Moving moving;
    Real uS{"uS", "Input, brought into the period of a periodic table"};
    Settled settled;
    Real xMin{"xMin", "Lower end of the table"};
    Real xMax{"xMax", "Upper end of the table"};

protected:
    void readLimits();
    void createObject(double* data, int rows, int width, double* columns, int smoothness, int extrapolation);
    double limitedInput(double u, int extrapolation);
    double value(int column, double u, int smoothness) const;
    double rate(int column, double u, double der_u, int smoothness) const;    // it rests beyond the ends
    void checkPeriod(int column, int smoothness, int* warned) const;
};

// A table with what is looked up in it, one value for each column.
template <int rows, int width> struct LookupTable : Lookup1D {
    LookupTable(const Name& name, int slot, const TableGiven& given = {})
        : Lookup1D(name, slot, parameter(1)), table("table", given) {
        // The callback holds this, so the table must stay where it was built.
        readBehindParameters([this](bool anew) { read(anew); });
        resolvedTable.columns = table.columns;
    }

    TableRecord<rows, width> table;
    TableRecord<rows, width> resolvedTable{"resolvedTable.table"};
    Reals<rows, width> tableData{"resolvedTable.tableData", "Data of the table"};
    Moving moving;
    Reals<width - 1> yS{"yS", "Values in the table"};
    Reals<width - 1> y{"y", "Values"};

    void take(const TableRecord<rows, width>& source) {
        table = source;
        resolve();
    }
    // Has to follow a direct change of table, else tableData keeps the former values and a new
    // object is made from those.
    void resolve() {
        resolvedTable = table;
        tableData = resolvedTable.data;
    }
    // Without anew, tableID must still stand for an existing object, whose limits are read again.
    void read(bool anew) {
        if (anew)
            createObject(tableData.data(), rows, width, table.columns.data(), table.smoothness,
                         table.extrapolation);
        readLimits();
    }
    void lookUp(double u) {
        const double x = limitedInput(u, table.extrapolation);
        for (int i = 0; i < width - 1; i++) {
            // Value columns count from 1, the arrays from 0. A width of 2 gives a single pass with
            // i = 0 and column 1.
            yS[i] = value(i + 1, x, table.smoothness);
            y[i] = yK * yS[i];
        }
    }
    // How a value changes in a table that ends.
    double rate(int i, double u, double der_u) const {
        return Lookup1D::rate(i + 1, u, der_u, table.smoothness);
    }
    // Warns of each column whose ends do not fit together, once.
    void checkPeriod() {
        if (table.extrapolation != periodic) return;
        for (int i = 0; i < width - 1; i++) Lookup1D::checkPeriod(i + 1, table.smoothness, warned[i]);
    }

private:
    // For each column one mark for the values at the ends and one for the slopes there.
    int warned[width - 1][2] = {};
};

struct Lookup2D : Lookup {
    // The first input is called u1s where it is scaled for the table, else u1.
    Lookup2D(const Name& name, int slot, const Given& gain, const char* firstInput)
        : Lookup(name, slot, gain), u1s(firstInput, "First input, in the units of the table") {}
    Moving moving;
    Real u1s;
    Real u2s{"u2s", "Second input, in the units of the table"};
    Settled settled;
    Real u1Min{"u1Min", "Lower end of the first input"};
    Real u1Max{"u1Max", "Upper end of the first input"};
    Real u2Min{"u2Min", "Lower end of the second input"};
    Real u2Max{"u2Max", "Upper end of the second input"};
    Moving movingToo;
    Real yS{"yS", "Value in the table"};

protected:
    void readLimits();
    void createObject(double* data, int rows, int width, int smoothness, int extrapolation);
    double value(int smoothness) const;
};

template <int rows, int width> struct LookupTable2D : Lookup2D {
    LookupTable2D(const Name& name, int slot, const Given& gain = parameter(1), const char* firstInput = "u1")
        : Lookup2D(name, slot, gain, firstInput) {
        readBehindParameters([this](bool anew) { read(anew); });
    }

    Settled settled;
    TableRecord2D<rows, width> table{"table"};
    TableRecord2D<rows, width> resolvedTable{"resolvedTable.table"};
    Reals<rows, width> tableData{"resolvedTable.tableData", "Data of the table"};

    void take(TableRecord2D<rows, width>& source) {
        // createObject() takes one extrapolation for both inputs, so the second is made equal to
        // the first. This changes the source itself, which is why it is not const.
        source.extrapolation2 = source.extrapolation1;
        table = source;
        resolvedTable = table;
        tableData = resolvedTable.data;
    }
    void read(bool anew) {
        if (anew) createObject(tableData.data(), rows, width, table.smoothness, table.extrapolation1);
        readLimits();
    }
    double lookUp() {
        // Takes u1s and u2s as the caller left them. yS keeps the value before its gain; the
        // scaled one is only returned.
        yS = value(table.smoothness);
        return yK * yS;
    }
};
