/*
 * Builds a bicubic surface over a grid and evaluates it. First each grid point gets its value, its
 * slopes and its mixed derivative by Akima's weights; then the four corners of a cell determine
 * its sixteen coefficients. Neighbouring cells use the same corner data, so the surface and its
 * slopes go over smoothly from one to the next. Evaluation works off u2 first, which leaves a
 * polynomial in the distance along u1.
 */
#include "tables/surface.h"
#include "tables/splines.h"

namespace {

// Row after row in one piece. Other code here relies on that: it steps through a column by the
// row's width and takes the next element as the neighbour along u2.
template <class T> struct Grid {
    size_t columns;
    std::vector<T> values;
    Grid(size_t rows, size_t columns) : columns(columns), values(rows * columns) {}
    T& operator()(size_t i, size_t j) { return values[i * columns + j]; }
    const T& operator()(size_t i, size_t j) const { return values[i * columns + j]; }
};

// Value and slopes of the surface at a point of the grid.
struct GridPoint {
    // z1 and z2 are the slopes along u1 and u2, z12 is the change of either in the other
    // direction.
    double z, z1, z2, z12;
};

// How the secants in the direction of u2 change with u1, in the cells of the grid and one more on each side.
Grid<double> twists(const TableLine& u1, const TableLine& u2, const TableFileMatrix& table) {
    const size_t n1 = u1.count, n2 = u2.count;
    Grid<double> secants(n1, n2 - 1), twist(n1 + 1, n2 + 1);
    for (size_t i = 0; i < n1; i++) {
        // Row 0 and column 0 of the table hold the abscissas, hence the shift by one.
        const TableLine z = tableRow(table, i + 1, 1);
        for (size_t j = 0; j + 1 < n2; j++) secants(i, j) = (z[j + 1] - z[j]) / (u2[j + 1] - u2[j]);
    }
    for (size_t j = 0; j + 1 < n2; j++) {
        const std::vector<double> line = extendedSecants(u1, {&secants(0, j), n1, n2 - 1});
        // Row i of twist belongs to the interval i - 1 of u1. Of the two places added at each end
        // only the inner one is needed.
        for (size_t i = 0; i <= n1; i++) twist(i, j + 1) = line[i + 1];
    }
    // This must follow the loop over the columns: it goes through the added rows too, and so fills
    // the corners.
    std::vector<double> line(n2 + 3);
    for (size_t i = 0; i <= n1; i++) {
        for (size_t j = 1; j < n2; j++) line[j + 1] = twist(i, j);
        extendLine(line);
        twist(i, 0) = line[1];
        twist(i, n2) = line[n2 + 1];
    }
    return twist;
}

Grid<GridPoint> gridPoints(const TableLine& u1, const TableLine& u2, const TableFileMatrix& table) {
    const Grid<double> twist = twists(u1, u2, table);
    Grid<GridPoint> points(u1.count, u2.count);
    std::vector<std::vector<double>> secants1;
    for (size_t j = 0; j < u2.count; j++)
        secants1.push_back(extendedSecants(u1, tableColumn(table, j + 1, 1)));
    for (size_t i = 0; i < u1.count; i++) {
        const TableLine z = tableRow(table, i + 1, 1);
        const std::vector<double> secants2 = extendedSecants(u2, z);
        for (size_t j = 0; j < u2.count; j++) {
            const double *m1 = &secants1[j][i], *m2 = &secants2[j];
            const AkimaWeights along1(m1), along2(m2);
            // The four twists are those of the cells that meet at this point, weighted in both
            // directions like the slopes.
            points(i, j) = {z[j], along1.mean(m1[1], m1[2]), along2.mean(m2[1], m2[2]),
                            along1.mean(along2.mean(twist(i, j), twist(i, j + 1)),
                                        along2.mean(twist(i + 1, j), twist(i + 1, j + 1)))};
        }
    }
    return points;
}

// Between two values, with the slopes there.
Polynomial hermite(double length, double left, double leftSlope, double right, double rightSlope) {
    const Cubic cubic = hermiteCubic(length, (right - left) / length, leftSlope, rightSlope);
    // The constant comes first here, while Cubic begins with the third power.
    return {left, cubic.c, cubic.b, cubic.a};
}

BicubicCell cellBetween(const GridPoint* lower, const GridPoint* upper, double length1, double length2) {
    const auto values = [&](const GridPoint* p) {
        return hermite(length2, p[0].z, p[0].z2, p[1].z, p[1].z2);
    };
    const auto slopes = [&](const GridPoint* p) {
        return hermite(length2, p[0].z1, p[0].z12, p[1].z1, p[1].z12);
    };
    const Polynomial z0 = values(lower), z1 = values(upper), s0 = slopes(lower), s1 = slopes(upper);
    BicubicCell cell;
    // Each coefficient of v^l is itself a curve over u1, known by value and slope at both ends.
    // For l = 0 that is the edge of the cell at v = 0.
    for (size_t l = 0; l < 4; l++) {
        const Polynomial along1 = hermite(length1, z0[l], s0[l], z1[l], s1[l]);
        for (size_t k = 0; k < 4; k++) cell[k][l] = along1[k];
    }
    return cell;
}

}    // namespace

std::vector<BicubicCell> table2DAkimaSpline(const TableFileMatrix& table) {
    const TableLine u1 = tableColumn(table, 0, 1), u2 = tableRow(table, 0, 1);
    const Grid<GridPoint> points = gridPoints(u1, u2, table);
    std::vector<BicubicCell> cells;
    cells.reserve((u1.count - 1) * (u2.count - 1));
    // The index of a cell is i * (u2.count - 1) + j, and whoever looks one up must count the same
    // way.
    for (size_t i = 0; i + 1 < u1.count; i++)
        for (size_t j = 0; j + 1 < u2.count; j++)
            cells.push_back(
                cellBetween(&points(i, j), &points(i + 1, j), u1[i + 1] - u1[i], u2[j + 1] - u2[j]));
    return cells;
}

// Evaluation

static double slope(const Polynomial& p, Distance x) {
    return (3 * p[3] * x.inside + 2 * p[2]) * x.inside + p[1];
}
static double value(const Polynomial& p, Distance x) {
    const double z = ((p[3] * x.inside + p[2]) * x.inside + p[1]) * x.inside + p[0];
    // Outside, inside stays at the edge, so the slope is the one there. For the square of x on an
    // interval of length 2, the input 3 has inside 2 and beyond 1 and gives 4 + 4 * 1 = 8.
    return x.beyond == 0 ? z : z + slope(p, x) * x.beyond;
}
static double curvature(const Polynomial& p, Distance x) {
    return x.beyond == 0 ? 6 * p[3] * x.inside + 2 * p[2] : 0;
}

// What is left in the direction of u1 when the one of u2 is done.
static Polynomial reduce(const BicubicCell& cell, Distance v, auto operation) {
    return {operation(cell[0], v), operation(cell[1], v), operation(cell[2], v), operation(cell[3], v)};
}

double surfaceValue(const BicubicCell& cell, Distance w, Distance v) {
    return value(reduce(cell, v, value), w);
}
Partials surfacePartials(const BicubicCell& cell, Distance w, Distance v) {
    const Polynomial z = reduce(cell, v, value), z2 = reduce(cell, v, slope);
    // In the order of Partials: u1, u2, u11, u12, u22.
    return {slope(z, w), value(z2, w), curvature(z, w), slope(z2, w), value(reduce(cell, v, curvature), w)};
}
