#pragma once
#include "tables/table_matrix.h"
#include <array>

// A polynomial of third degree, from the constant on.
using Polynomial = std::array<double, 4>;

// The surface over one cell of a grid. With the distances w and v from the cell's lower corner, in the
// directions of u1 and u2, element k is the factor of w^k, as a polynomial in v.
using BicubicCell = std::array<Polynomial, 4>;

// A smooth surface through all values of the table, by Akima's method. The cells of one u1 interval lie side
// by side. There must be two abscissas or more in each direction.
std::vector<BicubicCell> table2DAkimaSpline(const TableFileMatrix& table);

// Where an input lies, from the lower end of its interval. The part beyond the table is counted apart: there
// the surface goes on in straight lines.
struct Distance {
    double inside, beyond = 0;
};
struct Partials {
    double u1 = 0, u2 = 0, u11 = 0, u12 = 0, u22 = 0;
};
double surfaceValue(const BicubicCell& cell, Distance w, Distance v);
Partials surfacePartials(const BicubicCell& cell, Distance w, Distance v);
