#pragma once
#include <cstddef>
#include <vector>

// The values of a table, row by row.
struct TableFileMatrix {
    size_t nRow = 0, nCol = 0;
    std::vector<double> values;
};

// Values of one row or one column, where they lie.
struct TableLine {
    const double* first = nullptr;
    size_t count = 0, stride = 1;

    double operator[](size_t i) const { return first[i * stride]; }
    double front() const { return *first; }
    double back() const { return (*this)[count - 1]; }
};
inline TableLine tableColumn(const TableFileMatrix& table, size_t column, size_t firstRow = 0) {
    return {table.values.data() + firstRow * table.nCol + column, table.nRow - firstRow, table.nCol};
}
inline TableLine tableRow(const TableFileMatrix& table, size_t row, size_t firstColumn = 0) {
    return {table.values.data() + row * table.nCol + firstColumn, table.nCol - firstColumn, 1};
}

// Slope of the straight line between two neighbours.
inline double secant(const TableLine& x, const TableLine& y, size_t i) {
    return (y[i + 1] - y[i]) / (x[i + 1] - x[i]);
}

// The interval between two neighbours that u lies in; outside it is the first or the last one. The search
// starts at an interval that was found before. There must be two abscissas or more.
inline size_t tableFindInterval(const TableLine& abscissas, size_t last, double u) {
    size_t low = 0, high = abscissas.count - 1;
    if (u < abscissas[last])
        high = last;
    else if (u < abscissas[last + 1])
        return last;
    else
        low = last;
    while (low + 1 < high) {
        const size_t middle = (low + high) / 2;
        if (u < abscissas[middle])
            high = middle;
        else
            low = middle;
    }
    return low;
}

// Turns a matrix that lies column by column into one that lies row by row. With the sizes exchanged it does
// the opposite.
void transposeInPlace(size_t rows, size_t columns, double* data);
