/*
 * Interpolates in registered tables, with one input, two inputs or time. An interpolation first
 * fetches its entry through tableOf, which refuses an unknown ID or a wrong number of inputs. For
 * curves, outputOf then turns the column number into an output, and a Piece, a cubic with a place
 * on it, gives value and derivatives; two inputs are passed on to the CombiTable2D. Tables over
 * time keep curves.last, eventState and periodShift between calls. These move only at
 * initialization and at events, so the calls in between stay on one curve.
 */
#include "tables/builtin_interpolation.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/time_events.h"
#include "tables/builtin_error.h"
#include "tables/builtin_tables.h"
#include <algorithm>
#include <cmath>

// Tables and columns

static bool isRegistered(int ID) { return ID >= 0 && size_t(ID) < qarTables().size(); }
static std::string notRegistered(int ID) {
    const int highest = std::max(int(qarTables().size()) - 1, 0);
    return "ID (= " + std::to_string(ID) + ") of a table is not in the range 0 .. " +
           std::to_string(highest) + "\n";
}

// The reference points into the vector of qarTables(), which may move its entries when another
// table is registered, so it must not be kept beyond that.
static qarTableEntry& tableOf(int ID, qarTableEntry::Dimension nipo) {
    const char* const purposes[] = {"time", "1D", "2D"};
    if (!isRegistered(ID)) builtinTableError(notRegistered(ID));
    qarTableEntry& table = qarTables()[ID];
    if (table.nipo != nipo)
        builtinTableError("Table " + withSizes(table.source) + " is not defined for " + purposes[nipo] +
                          "-interpolation\n(table defined for " + std::to_string(table.nipo) +
                          "D-interpolation).\n");
    return table;
}
static size_t outputOf(const qarTableEntry& table, int icol, const char* purpose, const char* prefix = "") {
    // Column 2 is output 0, so icol 4 gives 2. The test against 2 comes before the cast, which
    // would turn a negative number into a huge one.
    if (icol < 2 || size_t(icol) > table.source.matrix->nCol)
        builtinTableError(prefix + ("Table " + withSizes(table.source)) + " is used for " + purpose +
                          "-interpolation\nin column " + std::to_string(icol) + ", which is out of range.\n");
    return icol - 2;
}

// One input

namespace {

// A piece of a curve and a place on it.
struct Piece {
    Cubic cubic;
    // start is the value at the left end of the piece, distance the way from there to the place.
    // The distance may be negative or longer than the piece; the cubic then simply goes on.
    double start, distance;

    double value() const { return start + cubic.rise(distance); }
    double slope() const { return cubic.slope(distance); }
    double second() const { return 2 * cubic.b + 6 * cubic.a * distance; }
    double third() const { return 6 * cubic.a; }
};

Piece pieceIn(const TableCurves& curves, size_t output, size_t interval, double u) {
    const TableLine y = curves.y(output);
    // Straight lines have no stored cubics, so their secant becomes the linear coefficient. u is
    // not held to the interval: tables over time rely on the piece going on beyond its end until
    // the next event.
    const Cubic cubic = curves.smoothness == Smoothness::LinearSegments
                            ? Cubic{0, 0, secant(curves.x, y, interval)}
                            : curves.cubic(output, interval);
    return {cubic, y[interval], u - curves.x[interval]};
}

// Outside a spline goes on over one more interval, as long as the last but one of the table, and its secants
// change as they did there.
Piece pieceOutside(const TableCurves& curves, size_t output, double u, bool left) {
    const TableLine x = curves.x, y = curves.y(output);
    // count is the number of intervals, not of points. A single interval has no neighbour, so
    // inner is end itself, both secants agree and the curve leaves the table with an unchanged
    // secant.
    const size_t count = x.count - 1, end = left ? 0 : count - 1;
    const size_t inner = count == 1 ? end : left ? 1 : end - 1;
    const double last = secant(x, y, end), before = secant(x, y, inner);
    const double length = x[end + 1] - x[end], added = count == 1 ? 1 : x[inner + 1] - x[inner];
    // The secants keep changing by the same difference. If they are 1 and then 2 towards the edge,
    // next is 3 and afterNext 4; with equal lengths the last term of farSlope vanishes and it
    // becomes 3.5.
    const double next = 2 * last - before, afterNext = 2 * next - last, sum = length + added;
    const double farSlope =
        0.5 * (next + afterNext + (added - length) * added * (last - before) / (sum * sum));
    const Cubic& cubic = curves.cubic(output, end);
    // A piece is measured from its left end, which on this side is the added far point. So the far
    // slope comes first, and at u = x.front() the distance equals added, where the curve meets the
    // table again.
    if (left)
        return {hermiteCubic(added, next, farSlope, cubic.c), y.front() - added * next,
                u - (x.front() - added)};
    return {hermiteCubic(added, next, cubic.slope(length), farSlope), y.back(), u - x.back()};
}

Piece pieceAt(double ID, double icol, double u, const char* prefix = "") {
    qarTableEntry& table = tableOf(nearestInteger(ID), qarTableEntry::oneInput);
    const size_t output = outputOf(table, nearestInteger(icol), "1D", prefix);
    TableCurves& curves = table.curves;
    // A single row is a constant: the empty cubic makes all derivatives 0, and no secant has to be
    // formed.
    if (curves.x.count == 1) return {{}, curves.y(output).front(), 0};
    const bool left = u <= curves.x.front(), outside = left || u > curves.x.back();
    if (outside && curves.smoothness != Smoothness::LinearSegments)
        return pieceOutside(curves, output, u, left);
    // Straight lines come here for outside places too, and go on from the interval found. The
    // interval is kept as the start of the next search.
    curves.last = tableFindInterval(curves.x, curves.last, u);
    return pieceIn(curves, output, curves.last, u);
}

}    // namespace

double qarTable1DValue(double ID, double icol, double u) { return pieceAt(ID, icol, u).value(); }
double qarTable1DDer(double ID, double icol, double u, double du) {
    return pieceAt(ID, icol, u).slope() * du;
}
double qarTable1DDer2(double ID, double icol, double u, double du, double d2u) {
    const Piece piece = pieceAt(ID, icol, u, "DerDer: ");
    // Chain rule: for a curve u * u at u = 3, with du = 2 and d2u = 1, this is 2 * 4 + 6 * 1 = 14.
    return piece.second() * du * du + piece.slope() * d2u;
}
double qarTable1DDer3(double ID, double icol, double u, double du, double d2u, double d3u) {
    const Piece piece = pieceAt(ID, icol, u, "DerDerDer: ");
    return piece.third() * du * du * du + 3 * piece.second() * du * d2u + piece.slope() * d3u;
}

// Two inputs

static CombiTable2D& surfaceOf(double ID) {
    // makeBuiltinTable fills surface exactly for tables with two inputs, which tableOf has just
    // checked, so the optional can be read.
    CombiTable2D& table = *tableOf(nearestInteger(ID), qarTableEntry::twoInputs).surface;
    const bool isSpline = table.smoothness == Smoothness::AkimaSpline;
    // A spline needs several values in both directions or a single one in both; one row or one
    // column alone is refused.
    if (isSpline && table.u1.count == 1 && table.u2.count > 1) builtinTableError("Number of x values <= 1");
    if (isSpline && table.u2.count == 1 && table.u1.count > 1) builtinTableError("Number of y values <= 1");
    return table;
}
double qarTable2DValue(double ID, double u1, double u2) { return table2DValue(&surfaceOf(ID), u1, u2); }
double qarTable2DDer(double ID, double u1, double u2, double du1, double du2) {
    return table2DDerValue(&surfaceOf(ID), u1, u2, du1, du2);
}
double qarTable2DDer2(double ID, double u1, double u2, double du1, double du2, double d2u1, double d2u2) {
    CombiTable2D& table = surfaceOf(ID);
    // The first derivative is linear in the movements, so passing d2u1 and d2u2 in their place
    // gives the part of the result that belongs to the slopes.
    const double slope = table2DDerValue(&table, u1, u2, d2u1, d2u2);
    if (table.line) return slope;
    const Partials p = table2DPartials(table, u1, u2);
    // The mixed term counts twice: u11 = 2, u12 = 1, u22 = 0 with du1 = 1 and du2 = 3 give 2 + 6 +
    // 0 before the slope is added.
    return p.u11 * du1 * du1 + 2 * p.u12 * du1 * du2 + p.u22 * du2 * du2 + slope;
}

// Time

// Times count as reached a little earlier.
static constexpr double tolerance = 1e-6;
// The margin is relative: 1000 becomes 999.999 and -1000 becomes -1000.001, earlier in both cases
// thanks to fabs. Time 0 has no margin.
static double almost(double time) { return time - std::fabs(time) * tolerance; }

// The interval of a time, found from the one before. A point is passed when reached(its time) says so.
static size_t intervalFrom(const TableLine& times, size_t interval, auto reached) {
    // When time has gone back, the search begins anew. The result is at most count - 2, so an end
    // point exists if there are two rows. For times 0, 1, 1, 2 at time 1 it passes both equal
    // points and returns 2, the curve behind the jump.
    if (interval > 0 && !reached(times[interval])) interval = 0;
    while (interval + 2 < times.count && reached(times[interval + 1])) interval++;
    return interval;
}
// False in the last interval, whose curve goes on without an event, and for a single row, where
// endOfInterval would read past the end.
static bool endsWithEvent(const TableCurves& curves) { return curves.last + 2 < curves.x.count; }
static double endOfInterval(const TableCurves& curves) { return curves.x[curves.last + 1]; }

static double timeValue(const TableCurves& curves, size_t output, double time) {
    return pieceIn(curves, output, curves.last, time).value();
}

double qarTableTimeInit(double t, double nipoType, const std::string& tableName, const std::string& fileName,
                        const double* table, int rows, int columns, double colWise) {
    qarTableEntry entry = makeBuiltinTable(qarTableEntry::overTime, nipoType, tableName, fileName, table,
                                           rows, columns, colWise);
    TableCurves& curves = entry.curves;
    // The comparison is exact at the start; a point just ahead is left to its own event.
    curves.last = intervalFrom(curves.x, 0, [&](double time) { return t >= time; });
    if (endsWithEvent(curves)) modelNextTimeEventDefault(endOfInterval(curves));
    return registerBuiltinTable(std::move(entry));
}

double qarTableTimeValue(double ID, double icol, double t, int atEvent) {
    qarTableEntry& table = tableOf(nearestInteger(ID), qarTableEntry::overTime);
    const size_t output = outputOf(table, nearestInteger(icol), "time");
    TableCurves& curves = table.curves;
    if (curves.x.count == 1) return curves.y(output).front();
    if (atEvent) {
        // Only an event may change the interval. Otherwise the output could jump to another curve
        // in the middle of an integration step.
        curves.last = intervalFrom(curves.x, curves.last, [&](double time) { return t >= almost(time); });
        if (endsWithEvent(curves)) modelNextTimeEventDefault(endOfInterval(curves));
    }
    // Times such as 0, 1, 1 leave the search in an interval of length 0, which has no secant.
    // notIncreasing does not return.
    if (endOfInterval(curves) <= curves.x[curves.last]) notIncreasing(table.source, false, curves.last, true);
    return timeValue(curves, output, t);
}

// Time with a start and an end

namespace {
// These are the numbers that callers pass as extrapolation; the range check needs hold to be the
// lowest and repeat the highest.
enum { hold, goOn, repeat };
}

// Goes to the period and the interval of a time, and asks for the event at its end.
static void followTime(qarTableEntry& table, double t) {
    TableCurves& curves = table.curves;
    const TableLine& times = curves.x;
    const double first = times.front(), last = times.back(), period = last - first;
    // Without a positive period the division below would be by zero.
    const bool repeats = table.extrapolation == repeat && period > 0;
    const double early = repeats ? period * tolerance : 0;
    table.periodShift = table.startTime;
    // With times 0 to 10, startTime 5 and t = 27, two whole periods have passed: the shift is 25
    // and the table is read at 2. early lets a time just before the end of a period count as the
    // next one.
    if (repeats) table.periodShift += std::floor((t - table.startTime - first + early) / period) * period;

    const double time = t - table.periodShift;
    // early is taken off here too, so that the points agree with the choice of the period. After a
    // change of period the old interval is not reached, and the search restarts at 0.
    curves.last =
        intervalFrom(times, curves.last, [&](double point) { return time >= almost(point) - early; });
    const bool holds = table.extrapolation == hold;
    const bool isBehind = !repeats && time >= almost(last), isBefore = holds && time < almost(first);
    // A curve that goes on stays inside even behind its last point, since it is still evaluated
    // there.
    table.eventState = isBefore            ? qarTableEntry::beforeTable
                       : isBehind && holds ? qarTableEntry::behindTable
                                           : qarTableEntry::inside;
    // Behind the table nothing changes any more, so no event is asked for. Adding periodShift
    // turns a table time into a time of the model.
    if (!isBehind) modelNextTimeEventDefault(table.periodShift + (isBefore ? first : endOfInterval(curves)));
}

// At the start of the model and at its events.
static void handleEvent(qarTableEntry& table, double t) {
    if (t < almost(table.startTime)) {
        table.eventState = qarTableEntry::beforeStart;
        modelNextTimeEventDefault(table.startTime);
    } else if (table.curves.x.count > 1) {
        // followTime reads the end of an interval and so needs two rows.
        followTime(table, t);
    } else {
        table.eventState = qarTableEntry::inside;
    }
}

int qarTableTimeInitExtrap(double, double startTime, int nipoType, int extrapolation,
                           const std::string& tableName, const std::string& fileName, const double* table,
                           int rows, int columns, int colWise) {
    qarTableEntry entry = makeBuiltinTable(qarTableEntry::overTime, nipoType, tableName, fileName, table,
                                           rows, columns, colWise);
    if (extrapolation < hold || extrapolation > repeat)
        builtinTableError("Extrapolation argument for table " + withSizes(entry.source) + "\nis " +
                          std::to_string(extrapolation) + ", which is wrong (should be 0, 1 or 2).\n");
    // handleEvent reads both fields, so they are set before it runs.
    entry.startTime = startTime;
    entry.extrapolation = extrapolation;
    handleEvent(entry, runningInstance().startTime);
    return registerBuiltinTable(std::move(entry));
}

double qarTableTimeValueExtrap(int ID, int icol, double t) {
    qarTableEntry& table = tableOf(ID, qarTableEntry::overTime);
    const size_t output = outputOf(table, icol, "time");
    // Between events the state stays as the last event left it, even if t has passed a point.
    if (runningInstance().eventModeWord) handleEvent(table, t);

    const TableCurves& curves = table.curves;
    const TableLine x = curves.x, y = curves.y(output);
    // The order matters: the output is 0 before the start even for a single row, and that row must
    // be returned before next is used.
    if (table.eventState == qarTableEntry::beforeStart) return 0;
    if (table.eventState == qarTableEntry::beforeTable || x.count == 1) return y.front();
    if (table.eventState == qarTableEntry::behindTable) return y.back();
    const size_t next = curves.last + 1;
    // A last interval without length, as in times 0, 1, 1, gives its end value instead of a
    // division by zero.
    return x[curves.last] >= almost(x[next]) ? y[next] : timeValue(curves, output, t - table.periodShift);
}

// Limits

static double timeAt(int ID, double (TableLine::*end)() const) {
    // An unknown ID does not stop the model here: the text goes to the message buffer only.
    if (isRegistered(ID)) return (tableColumn(*qarTables()[ID].source.matrix, 0).*end)();
    amatMessageBuffer() = notRegistered(ID);
    return 0;
}
double qarTableTimeMin(int ID) { return timeAt(ID, &TableLine::front); }
double qarTableTimeMax(int ID) { return timeAt(ID, &TableLine::back); }
