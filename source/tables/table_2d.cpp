#include "tables/table_2d.h"
#include "dsmodel/model_error.h"
#include <algorithm>
#include <cmath>

static constexpr InputName input1{"The value u1", "u_min[1]", "u_max[1]"},
    input2{"The value u2", "u_min[2]", "u_max[2]"};

static bool isMonotone(Smoothness s) {
    return s == Smoothness::FritschButlandSpline || s == Smoothness::SteffenSpline;
}

// Creation

static void prepareTable(CombiTable2D& table) {
    const TableFileMatrix& matrix = *table.source.matrix;
    table.u1 = tableColumn(matrix, 0, 1);
    table.u2 = tableRow(matrix, 0, 1);
    if (table.u1.count == 1 || table.u2.count == 1) {
        // In a single row the values lie a whole row behind their abscissas.
        table.line =
            table.u1.count == 1
                ? TableCurves{table.u2, {int(matrix.nCol) + 1}, table.smoothness, table.extrapolation, input2}
                : TableCurves{table.u1, {2}, table.smoothness, table.extrapolation, input1};
        prepareCurves(*table.line);
    } else if (table.smoothness == Smoothness::AkimaSpline) {
        if (table.u1.count == 2 && table.u2.count == 2)
            table.smoothness = Smoothness::LinearSegments;
        else
            table.cells = table2DAkimaSpline(matrix);
    }
}

CombiTable2D makeTable2D(TableSource source, Smoothness smoothness, Extrapolation extrapolation) {
    checkSizes(source, 2, "2D-interpolation");
    checkFirstColumn(source, 1, Increasing::strictly);
    checkFirstRow(source);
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
    return table2DInit(fileName, tableName, table, smoothness, int(Extrapolation::LastTwoPoints), 1);
}
void table2DClose(CombiTable2D* table) { std::unique_ptr<CombiTable2D>{table}; }

double table2DRead(CombiTable2D* table, bool forceRead, int verbose) {
    if (table && table->source.kind == TableSourceKind::file && forceRead)
        *table = makeTable2D(readAgain(table->source, verbose), table->smoothness, table->extrapolation);
    return 1;
}

// Evaluation

namespace {

// Where an input lies. One that is held does not move the output.
struct Position {
    size_t interval;
    Distance distance;
    double length;
    bool held;
};

[[noreturn]] void smoothnessError(const CombiTable2D& table) {
    modelError(isMonotone(table.smoothness) ? "Bivariate monotone C1 interpolation is not implemented\n"
                                            : "Unknown smoothness kind\n");
}

bool isOutside(const TableLine& x, double u) { return u < x.front() || u > x.back(); }

void checkExtrapolation(const CombiTable2D& table, double u1, double u2) {
    const bool outside1 = isOutside(table.u1, u1), outside2 = isOutside(table.u2, u2);
    if (!outside1 && !outside2) return;
    if (table.extrapolation == Extrapolation::NoExtrapolation)
        modelError((outside1 ? extrapolationError(input1, u1, table.u1) : "") +
                   (outside2 ? extrapolationError(input2, u2, table.u2) : ""));
    if (table.extrapolation < Extrapolation::HoldLastPoint ||
        table.extrapolation > Extrapolation::NoExtrapolation)
        modelError("Unknown extrapolation kind\n");
}

Position locate(const TableLine& x, size_t& last, double u, Extrapolation extrapolation) {
    if (extrapolation == Extrapolation::Periodic) u = intoPeriod(x, u);
    const double inside = std::clamp(u, x.front(), x.back());
    const bool held = extrapolation == Extrapolation::HoldLastPoint && inside != u;
    last = tableFindInterval(x, last, inside);
    return {last, {inside - x[last], held ? 0 : u - inside}, x[last + 1] - x[last], held};
}

// The plane through the four values around a place, twisted where they do not lie in one.
struct Bilinear {
    double z00, z01, z10, z11;
    const Position &at1, &at2;

    double value() const {
        const double part1 = total(at1) / at1.length, part2 = total(at2) / at2.length;
        const double z0 = z00 + (z10 - z00) * part1, z1 = z01 + (z11 - z01) * part1;
        return z0 + (z1 - z0) * part2;
    }
    Partials partials() const {
        const double slope1 = (z10 - z00) / at1.length, slope2 = (z01 - z00) / at2.length;
        const double twist = ((z11 - z01) / at1.length - slope1) / at2.length;
        return {slope1 + twist * total(at2), slope2 + twist * total(at1), 0, twist, 0};
    }
    static double total(const Position& at) { return at.distance.inside + at.distance.beyond; }
};

Bilinear cornersOf(const CombiTable2D& table, const Position& at1, const Position& at2) {
    const TableLine lower = tableRow(*table.source.matrix, at1.interval + 1, 1 + at2.interval);
    const TableLine upper = tableRow(*table.source.matrix, at1.interval + 2, 1 + at2.interval);
    return {lower[0], lower[1], upper[0], upper[1], at1, at2};
}

bool isBeyond(const Position& at1, const Position& at2) {
    return at1.distance.beyond != 0 || at2.distance.beyond != 0;
}
const BicubicCell& cellAt(const CombiTable2D& table, const Position& at1, const Position& at2) {
    return table.cells[at1.interval * (table.u2.count - 1) + at2.interval];
}

double valueAt(const CombiTable2D& table, const Position& at1, const Position& at2) {
    const Bilinear corners = cornersOf(table, at1, at2);
    switch (table.smoothness) {
    case Smoothness::LinearSegments: return corners.value();
    case Smoothness::ConstantSegments: {
        if (isBeyond(at1, at2)) return corners.value();
        const bool upper1 = at1.distance.inside >= at1.length, upper2 = at2.distance.inside >= at2.length;
        return upper1 ? (upper2 ? corners.z11 : corners.z10) : (upper2 ? corners.z01 : corners.z00);
    }
    case Smoothness::AkimaSpline: return surfaceValue(cellAt(table, at1, at2), at1.distance, at2.distance);
    default: smoothnessError(table);
    }
}
Partials partialsAt(const CombiTable2D& table, const Position& at1, const Position& at2) {
    switch (table.smoothness) {
    case Smoothness::LinearSegments: return cornersOf(table, at1, at2).partials();
    case Smoothness::ConstantSegments:
        return isBeyond(at1, at2) ? cornersOf(table, at1, at2).partials() : Partials{};
    case Smoothness::AkimaSpline: return surfacePartials(cellAt(table, at1, at2), at1.distance, at2.distance);
    default: smoothnessError(table);
    }
}

}    // namespace

Partials table2DPartials(CombiTable2D& table, double u1, double u2) {
    checkExtrapolation(table, u1, u2);
    const Position at1 = locate(table.u1, table.last1, u1, table.extrapolation);
    const Position at2 = locate(table.u2, table.last2, u2, table.extrapolation);
    Partials partials = partialsAt(table, at1, at2);
    if (at1.held) partials.u1 = partials.u11 = partials.u12 = 0;
    if (at2.held) partials.u2 = partials.u22 = partials.u12 = 0;
    return partials;
}

// A table with one abscissa in one direction is a curve over the other input.
static bool isCurveOverU1(const CombiTable2D& table) { return table.u2.count == 1; }
static TableCurves& curveOf(CombiTable2D& table) {
    if (table.line->x.count > 1 && isMonotone(table.smoothness)) smoothnessError(table);
    return *table.line;
}

double table2DValue(CombiTable2D* object, double u1, double u2) {
    if (!object) return 0;
    CombiTable2D& table = *object;
    if (table.line) return curveValue(curveOf(table), 0, isCurveOverU1(table) ? u1 : u2);
    checkExtrapolation(table, u1, u2);
    const Position at1 = locate(table.u1, table.last1, u1, table.extrapolation);
    const Position at2 = locate(table.u2, table.last2, u2, table.extrapolation);
    return std::isnan(u1 + u2) ? NAN : valueAt(table, at1, at2);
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
    abscissas[0] = table ? table->u1.front() : 0;
    abscissas[1] = table ? table->u2.front() : 0;
}
void table2DMaxAbscissa(const CombiTable2D* table, double* abscissas) {
    abscissas[0] = table ? table->u1.back() : 0;
    abscissas[1] = table ? table->u2.back() : 0;
}
