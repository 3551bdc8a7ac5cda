#pragma once
#include "variables/variables.h"

// What the car's data say of a table. The equations compute the rest.
struct TableGiven {
    Given data = computed(), smoothness = computed(), extrapolation = computed();
    Given columns = computed();    // else the columns behind the first one, in their order
};
constexpr TableGiven givenTable{parameter(), parameter(1), constant(1), constant(2)};
// The same with a choice of what lies beyond the ends.
constexpr TableGiven tableWithEnds{parameter(), parameter(1), parameter(1), constant(2)};
// Computed, or parameters with the columns, as the holder of the table is.
inline TableGiven tableOfHolder() { return {given(), given(1), given(1), given(2)}; }

// Values over one input, whose points stand in the first column.
template <int rows, int width> struct TableValues : Component, Settled {
    explicit TableValues(const Name& name, const TableGiven& table = {})
        : Component(name),
          data("data", "Points in the first column, values in the others", table.data),
          smoothness("smoothness", "Smoothness of the table", table.smoothness),
          extrapolation("extrapolation", "Extrapolation of the table", table.extrapolation) {}

    Reals<rows, width> data;
    Integer smoothness, extrapolation;
};

// The same with a choice of columns.
template <int rows, int width> struct TableRecord : TableValues<rows, width> {
    explicit TableRecord(const Name& name, const TableGiven& table = {})
        : TableValues<rows, width>(name, table), columns("columns", "Columns that are read", table.columns) {
        if (table.columns.value == 0) return;
        for (int i = 0; i < width - 1; i++) columns[i] = i + 2;
    }

    Integers<width - 1> columns;

    // A copy keeps a column of 2.7 as it is; this makes it 2.
    void wholeColumns() {
        for (int i = 0; i < width - 1; i++) columns[i] = int(columns[i]);
    }
};

// Values over two inputs. The points of the first one stand in the first column, those of the second one in
// the first row.
template <int rows, int width> struct TableRecord2D : Component, Settled {
    explicit TableRecord2D(const Name& name, const TableGiven& table = {})
        : Component(name),
          data("data", "Points in the first column and row, values behind them", table.data),
          smoothness("smoothness", "Smoothness of the table", table.smoothness),
          extrapolation1("extrapolation1", "Extrapolation along the first input", table.extrapolation) {}

    Reals<rows, width> data;
    Integer smoothness, extrapolation1;
    Integer extrapolation2{"extrapolation2", "Extrapolation along the second input"};
};
