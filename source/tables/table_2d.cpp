/*
 * Interpolates in a table with two inputs, for values and partial derivatives. Creation picks the
 * form: a curve if one direction has a single abscissa, ready-made bicubic cells for Akima
 * splines, otherwise just the matrix. A query on a surface first finds where both inputs lie, with
 * extrapolation settled at that point, and then evaluates by the kind of smoothness. The intervals
 * found are kept as the start of the next search, so even a query changes the table.
 */
#include "tables/table_2d.h"
#include "dsmodel/model_error.h"
#include <algorithm>
#include <cmath>

// The texts for an input outside the table: the second name is given when it is too small, the
// third when it is too large.
static constexpr InputName input1{"The value u1", "u_min[1]", "u_max[1]"},
    input2{"The value u2", "u_min[2]", "u_max[2]"};

static bool isMonotone(Smoothness s) {
    return s == Smoothness::FritschButlandSpline || s == Smoothness::SteffenSpline;
}

// Creation

static void prepareTable(CombiTable2D& table) {
    const TableFileMatrix& matrix = *table.source.matrix;
    // Both lines start at 1 to leave out the corner.
    table.u1 = tableColumn(matrix, 0, 1);
    table.u2 = tableRow(matrix, 0, 1);
    // Columns are numbered from the abscissas as 1. So 2 is the neighbour on the right, and in a
    // matrix of 4 columns number 5 is the element just below.
    if (table.u1.count == 1 || table.u2.count == 1) {
        // In a single row the values lie a whole row behind their abscissas.
        table.line =
            table.u1.count == 1
                ? TableCurves{table.u2, {int(matrix.nCol) + 1}, table.smoothness, table.extrapolation, input2}
                : TableCurves{table.u1, {2}, table.smoothness, table.extrapolation, input1};
        prepareCurves(*table.line);
    } else if (table.smoothness == Smoothness::AkimaSpline) {
        // Two by two points have one secant in each direction and one twist, so the spline would
        // equal the bilinear surface. The kind must change along with leaving out the cells, as a
        // spline would look for them.
        if (table.u1.count == 2 && table.u2.count == 2)
            table.smoothness = Smoothness::LinearSegments;
        else
            table.cells = table2DAkimaSpline(matrix);
    }
}

CombiTable2D makeTable2D(TableSource source, Smoothness smoothness, Extrapolation extrapolation) {
    checkSizes(source, 2, "2D-interpolation");
    // From row 1 on, since the corner need not fit the order of the abscissas.
    checkFirstColumn(source, 1, Increasing::strictly);
    checkFirstRow(source);
    // The source moves in first; the lines and curves made next refer to the matrix it holds.
    CombiTable2D table{std::move(source), smoothness, extrapolation};
    prepareTable(table);
    return table;
}

CombiTable2D* table2DInit(const std::string& fileName, const std::string& tableName, RealArray table,
                          int smoothness, int extrapolation, int verbose) {
    return std::make_unique<CombiTable2D>(makeTable2D(openTable(fileName, tableName, table, 2, verbose),
                                                      Smoothness(smoothness), Extrapolation(extrapolation)))
        .release();
}
CombiTable2D* table2DCreate(const std::string& tableName, const std::string& fileName, RealArray table,
                            int smoothness) {
    // The table's name comes first here, the file's name first in table2DInit.
    return table2DInit(fileName, tableName, table, smoothness, int(Extrapolation::LastTwoPoints), 1);
}
void table2DClose(CombiTable2D* table) { std::unique_ptr<CombiTable2D>{table}; }

double table2DRead(CombiTable2D* table, bool forceRead, int verbose) {
    // Everything is replaced, also the intervals found last: they could lie outside a new matrix
    // that is smaller.
    if (table && table->source.kind == TableSourceKind::file && forceRead)
        *table = makeTable2D(readAgain(table->source, verbose), table->smoothness, table->extrapolation);
    return 1;
}

// Evaluation

namespace {

// Where an input lies. One that is held does not move the output.
struct Position {
    // With abscissas 0, 1 and 3 the input 4 lies in interval 1 of length 2, with 2 inside and 1
    // beyond. Below the table inside is 0 and beyond is negative.
    size_t interval;
    double length;
    Distance distance;
    bool held;

    double total() const { return distance.inside + distance.beyond; }
};
struct Positions {
    Position u1, u2;
    bool beyond() const { return u1.distance.beyond != 0 || u2.distance.beyond != 0; }
};

void checkExtrapolation(const CombiTable2D& table, double u1, double u2) {
    const auto problem = [](const InputName& input, double u, const TableLine& x) {
        return u < x.front() || u > x.back() ? extrapolationError(input, u, x) : "";
    };
    // If both inputs are outside, one error names them both.
    if (table.extrapolation == Extrapolation::NoExtrapolation)
        modelError(problem(input1, u1, table.u1) + problem(input2, u2, table.u2));
    // Kinds come in as plain integers, and an unknown one shows up here, at the first input
    // outside the table. The test needs HoldLastPoint to be the first kind and Periodic the last.
    if (table.extrapolation < Extrapolation::HoldLastPoint || table.extrapolation > Extrapolation::Periodic)
        modelError("Unknown extrapolation kind\n");
}

Position locate(const TableLine& x, size_t& last, double u, Extrapolation extrapolation) {
    // This has to come before the clamp: the shifted input lies in the table, so nothing is left
    // beyond.
    if (extrapolation == Extrapolation::Periodic) u = intoPeriod(x, u);
    const double inside = std::clamp(u, x.front(), x.back());
    const bool held = extrapolation == Extrapolation::HoldLastPoint && inside != u;
    last = tableFindInterval(x, last, inside);
    // A held input has nothing beyond, and so gets the value at the edge. Its mark is still
    // needed, because the slope at the edge is seldom zero.
    return {last, x[last + 1] - x[last], {inside - x[last], held ? 0 : u - inside}, held};
}
Positions locate(CombiTable2D& table, double u1, double u2) {
    const TableLine &x1 = table.u1, &x2 = table.u2;
    if (u1 < x1.front() || u1 > x1.back() || u2 < x2.front() || u2 > x2.back())
        checkExtrapolation(table, u1, u2);
    return {locate(x1, table.last1, u1, table.extrapolation),
            locate(x2, table.last2, u2, table.extrapolation)};
}

// The plane through the four values around a place, twisted where they do not lie in one.
struct Bilinear {
    // The first digit stands for the end along u1, the second for the one along u2.
    double z00, z01, z10, z11;

    Bilinear(const CombiTable2D& table, const Positions& at) {
        const TableFileMatrix& matrix = *table.source.matrix;
        // The added ones skip the abscissas. With 4 columns, interval 0 of u1 and 1 of u2 lead to
        // element 6, which is row 1, column 2.
        const double* lower = &matrix.values[(at.u1.interval + 1) * matrix.nCol + at.u2.interval + 1];
        const double* upper = lower + matrix.nCol;
        z00 = lower[0], z01 = lower[1], z10 = upper[0], z11 = upper[1];
    }
    double value(const Positions& at) const {
        // Outside the table the parts fall below 0 or rise above 1, which carries the same surface
        // on.
        const double part1 = at.u1.total() / at.u1.length, part2 = at.u2.total() / at.u2.length;
        const double z0 = z00 + (z10 - z00) * part1, z1 = z01 + (z11 - z01) * part1;
        return z0 + (z1 - z0) * part2;
    }
    double nearest(const Positions& at) const {    // the lower one, except at the upper end of the table
        const bool upper1 = at.u1.distance.inside >= at.u1.length;
        const bool upper2 = at.u2.distance.inside >= at.u2.length;
        return upper1 ? (upper2 ? z11 : z10) : (upper2 ? z01 : z00);
    }
    Partials partials(const Positions& at) const {
        const double slope1 = (z10 - z00) / at.u1.length, slope2 = (z01 - z00) / at.u2.length;
        // The change of the slope along u1 for each unit of u2. Corners 0, 0, 0 and z11 = 6 with
        // lengths 2 and 3 give 6 / 2 / 3 = 1.
        const double twist = ((z11 - z01) / at.u1.length - slope1) / at.u2.length;
        return {slope1 + twist * at.u2.total(), slope2 + twist * at.u1.total(), 0, twist, 0};
    }
};

const BicubicCell& cellAt(const CombiTable2D& table, const Positions& at) {
    // Counts as table2DAkimaSpline stores them: with 4 abscissas of u2 there are 3 cells to a row,
    // so intervals 2 and 1 give cell 7.
    return table.cells[at.u1.interval * (table.u2.count - 1) + at.u2.interval];
}

[[noreturn]] void smoothnessError(const CombiTable2D& table) {
    modelError(isMonotone(table.smoothness) ? "Bivariate monotone C1 interpolation is not implemented\n"
                                            : "Unknown smoothness kind\n");
}

double valueAt(const CombiTable2D& table, const Positions& at) {
    switch (table.smoothness) {
    case Smoothness::LinearSegments: return Bilinear(table, at).value(at);
    case Smoothness::ConstantSegments:
        // Steps end with the table. Once one input is beyond it, both are interpolated linearly; a
        // held input does not count as beyond.
        return at.beyond() ? Bilinear(table, at).value(at) : Bilinear(table, at).nearest(at);
    case Smoothness::AkimaSpline: return surfaceValue(cellAt(table, at), at.u1.distance, at.u2.distance);
    default: smoothnessError(table);
    }
}
Partials partialsAt(const CombiTable2D& table, const Positions& at) {
    switch (table.smoothness) {
    case Smoothness::LinearSegments: return Bilinear(table, at).partials(at);
    case Smoothness::ConstantSegments: return at.beyond() ? Bilinear(table, at).partials(at) : Partials{};
    case Smoothness::AkimaSpline: return surfacePartials(cellAt(table, at), at.u1.distance, at.u2.distance);
    default: smoothnessError(table);
    }
}

}    // namespace

// Only for tables with a surface: a direction with a single abscissa has no interval to lie in.
Partials table2DPartials(CombiTable2D& table, double u1, double u2) {
    const Positions at = locate(table, u1, u2);
    Partials partials = partialsAt(table, at);
    // The mixed derivative goes with either input, but the slope along the other one remains.
    if (at.u1.held) partials.u1 = partials.u11 = partials.u12 = 0;
    if (at.u2.held) partials.u2 = partials.u22 = partials.u12 = 0;
    return partials;
}

// A table with one abscissa in one direction is a curve over the other input.
static bool isCurveOverU1(const CombiTable2D& table) { return table.u2.count == 1; }
static TableCurves& curveOf(CombiTable2D& table) {
    // Asks for the table's kind, not the line's: prepareCurves makes a line of two points linear,
    // and the monotone kind would go unnoticed. A single point needs no kind.
    if (table.line->x.count > 1 && isMonotone(table.smoothness)) smoothnessError(table);
    return *table.line;
}

double table2DValue(CombiTable2D* object, double u1, double u2) {
    if (!object) return 0;
    CombiTable2D& table = *object;
    // If both directions have one abscissa, either input will do, as a curve of one point ignores
    // it.
    if (table.line) return curveValue(curveOf(table), 0, isCurveOverU1(table) ? u1 : u2);
    // Comparisons with NaN are false, so it would pass the range check and get into the search for
    // an interval.
    return std::isnan(u1) || std::isnan(u2) ? NAN : valueAt(table, locate(table, u1, u2));
}
double table2DDerValue(CombiTable2D* object, double u1, double u2, double der_u1, double der_u2) {
    if (!object) return 0;
    CombiTable2D& table = *object;
    if (table.line)
        return isCurveOverU1(table) ? curveSlope(curveOf(table), 0, u1) * der_u1
                                    : curveSlope(curveOf(table), 0, u2) * der_u2;
    const Partials partials = table2DPartials(table, u1, u2);
    return partials.u1 * der_u1 + partials.u2 * der_u2;
}

// Limits

void table2DMinAbscissa(const CombiTable2D* table, double* abscissas) {
    // The caller provides room for two numbers.
    abscissas[0] = table ? table->u1.front() : 0;
    abscissas[1] = table ? table->u2.front() : 0;
}
void table2DMaxAbscissa(const CombiTable2D* table, double* abscissas) {
    abscissas[0] = table ? table->u1.back() : 0;
    abscissas[1] = table ? table->u2.back() : 0;
}
