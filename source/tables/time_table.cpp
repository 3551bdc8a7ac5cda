/*
 * Interpolates table columns over time and tells the caller when the next time event comes.
 * Creation checks the table, prepares its curves and cuts the rows into intervals between events.
 * timeTableNextEvent keeps the current interval and period offset in the object, and values and
 * derivatives read them, so that at an event the output comes from the proper side in spite of
 * rounding. Without such a query, or with DBL_MAX as the next event, the place is found from the
 * time alone. Reading values also changes the object, as it remembers the row found last.
 */
#include "tables/time_table.h"
#include "dsmodel/model_error.h"
#include <algorithm>
#include <cmath>

static bool tableNearlyEqual(double x, double y) {
    // The tolerance is relative to the larger number: 1 and 1 + 5e-11 are equal. The lower bound
    // of 1e-10 leaves a tolerance of 1e-20 around zero, so two zeros are equal as well.
    return std::fabs(x - y) < 1e-10 * std::max({std::fabs(x), std::fabs(y), 1e-10});
}
static bool isPeriodic(const TimeTableObject& table) {
    return table.curves.extrapolation == Extrapolation::Periodic;
}
static double duration(const TimeTableObject& table) {
    return table.curves.x.back() - table.curves.x.front();
}

// Creation

static void checkTable(const TableSource& source, const std::vector<int>& columns, Smoothness smoothness,
                       Extrapolation extrapolation) {
    checkSizes(source, 1, "time interpolation");
    checkColumns(source, columns);
    const TableLine t = tableColumn(*source.matrix, 0);
    // The period is a divisor in locate and goToNextInterval. Written as !(... > 0), the test also
    // rejects NaN.
    if (extrapolation == Extrapolation::Periodic && t.count > 1 && !(t.back() - t.front() > 0))
        modelError("Table matrix \"" + nameOf(source) +
                   "\" does not have a positive period/cycle time for time interpolation with periodic "
                   "extrapolation.\n");
    // Splines need distinct times. The other kinds may have a time twice, which isJump treats as a
    // jump.
    checkFirstColumn(source, 0, isSpline(smoothness) ? Increasing::strictly : Increasing::notDecreasing);
}

// Each interval is a pair of rows with last > first. Times 0, 1, 1, 2 give {0,1} and {2,3}: the
// step from row 1 to row 2 is the jump and belongs to no interval. Times 0, 1, 2 give {0,1} and
// {1,2} if every point is an event, but {0,2} if only jumps are.
static std::vector<EventInterval> intervalsBetweenEvents(const TableLine& t, TimeEvents events) {
    std::vector<EventInterval> intervals;
    size_t first = 0;
    for (size_t row = 1; row < t.count; row++) {
        const bool jump = tableNearlyEqual(t[row - 1], t[row]);
        const bool atEnd = row + 1 == t.count;
        // A jump closes the interval at the row before it, and the next one begins at the row
        // behind it.
        const size_t last = jump ? row - 1 : row;
        if (last > first && (jump || atEnd || events == TimeEvents::always))
            intervals.push_back({first, last});
        if (jump || events == TimeEvents::always) first = row;
    }
    // With neither kind of event the intervals are merged into one, from the first row to the last
    // one found.
    if (events != TimeEvents::always && events != TimeEvents::atJumps && !intervals.empty())
        intervals = {{intervals.front().first, intervals.back().last}};
    return intervals;
}

static TimeTableObject tableFrom(TableSource source, const std::vector<int>& columns, Smoothness smoothness,
                                 Extrapolation extrapolation, double startTime, double shiftTime,
                                 TimeEvents events) {
    checkTable(source, columns, smoothness, extrapolation);
    TableCurves curves{
        tableColumn(*source.matrix, 0), columns, smoothness, extrapolation, {"Time", "t_min", "t_max"}};
    prepareCurves(curves);
    // Has to be done before curves is moved from in the next statement.
    auto intervals = intervalsBetweenEvents(curves.x, events);
    return {std::move(source), std::move(curves), startTime, shiftTime, events, std::move(intervals)};
}

TimeTableObject* timeTableInit(const std::string& fileName, const std::string& tableName, RealArray table,
                               double startTime, IntegerArray columns, int smoothness, int extrapolation,
                               double shiftTime, int timeEvents, int verbose) {
    return std::make_unique<TimeTableObject>(tableFrom(openTable(fileName, tableName, table, 0, verbose),
                                                       columnNumbers(columns), Smoothness(smoothness),
                                                       Extrapolation(extrapolation), startTime, shiftTime,
                                                       TimeEvents(timeEvents)))
        .release();
}
TimeTableObject* timeTableCreate(const std::string& tableName, const std::string& fileName, RealArray table,
                                 double startTime, IntegerArray columns, int smoothness, int extrapolation) {
    // startTime is passed as shiftTime too, so time 0 of the table falls on the start: with
    // startTime 2, the time 3 is read at 1.
    return timeTableInit(fileName, tableName, table, startTime, columns, smoothness, extrapolation, startTime,
                         int(TimeEvents::always), 1);
}
// The temporary owner deletes the table at the end of the statement; null is allowed.
void timeTableClose(TimeTableObject* table) { std::unique_ptr<TimeTableObject>{table}; }

double timeTableRead(TimeTableObject* table, bool forceRead, int verbose) {
    // The new object replaces the old one as a whole. This also resets the event state, so the
    // next query locates its interval afresh.
    if (table && table->source.kind == TableSourceKind::file && forceRead) {
        const TableCurves& curves = table->curves;
        *table = tableFrom(readAgain(table->source, verbose), curves.cols, curves.smoothness,
                           curves.extrapolation, table->startTime, table->shiftTime, table->timeEvents);
    }
    return 1;
}

double timeTableMinAbscissa(const TimeTableObject* table) { return table ? table->curves.x.front() : 0; }
double timeTableMaxAbscissa(const TimeTableObject* table) { return table ? table->curves.x.back() : 0; }

// Events

static double endOfInterval(const TimeTableObject& table) {
    // Gives the end in the caller's time, with offset and shift added. Interval 0 ends at the
    // first row, which makes the begin of the table an event.
    const TableLine& times = table.curves.x;
    if (table.eventInterval > table.intervals.size()) return DBL_MAX;
    const double end =
        table.eventInterval == 0 ? times.front() : times[table.intervals[table.eventInterval - 1].last];
    return end + table.tOffset + table.shiftTime;
}

static void goToNextInterval(TimeTableObject& table) {
    table.eventInterval++;
    if (!isPeriodic(table) || table.eventInterval <= table.intervals.size()) return;
    table.eventInterval = 1;
    // The offset is rebuilt from a whole number of periods, so rounding errors do not add up: with
    // period 2 and offset 4 it becomes (2 + 1) * 2 = 6.
    table.tOffset = (std::round(table.tOffset / duration(table)) + 1) * duration(table);
}

// Finds the interval of a time. What lies before an event by rounding counts as behind it.
static void locate(TimeTableObject& table, double t) {
    const TableLine& times = table.curves.x;
    const double period = duration(table);
    double time = t - table.shiftTime + 1e-10 * period;
    // Whole periods up to the time, negative before the table: for times from 0 to 2 and time 5
    // this is floor(2.5) * 2 = 4, which leaves 1.
    table.tOffset = isPeriodic(table) ? std::floor((time - times.front()) / period) * period : 0;
    time -= table.tOffset;
    const auto isOver = [&](const EventInterval& interval) { return times[interval.last] <= time; };
    const auto& intervals = table.intervals;
    // The intervals are in order of time, so those that are over come first. With {0,1} and {2,3}
    // over times 0, 1, 1, 2, the time 1.5 has one of them over and lies in interval 2; the time 2
    // has both over and gives 3, behind the table.
    const size_t over = std::partition_point(intervals.begin(), intervals.end(), isOver) - intervals.begin();
    table.eventInterval = time < times.front() ? 0 : over + 1;
    // A smooth curve that the run begins in has no event before its end.
    if (!isPeriodic(table) && isSpline(table.curves.smoothness) && table.eventInterval > 0)
        table.eventInterval = std::max(table.eventInterval, intervals.size());
    table.located = true;
}

double timeTableNextEvent(TimeTableObject* object, double t) {
    if (!object) modelError("No table data available for detection of time events\n");
    TimeTableObject& table = *object;
    // A repeated query gets the same answer without moving the interval.
    if (t == table.preNextTimeEventCalled) return table.preNextTimeEvent;
    // goToNextInterval goes forward only, so a step back in time needs a new search.
    if (t < table.preNextTimeEventCalled) table.located = false;
    table.preNextTimeEventCalled = t;
    if (t < table.startTime) return table.preNextTimeEvent = table.startTime;
    const double period = duration(table);
    // Also catches NaN and infinity. If a period is lost in the rounding of t, stepping on by
    // periods would not get past t.
    const bool tooLate = !(t < DBL_MAX) || (isPeriodic(table) && t + period == t);
    if (table.curves.x.count == 1 || tooLate) return table.preNextTimeEvent = DBL_MAX;
    // Long steps search anew instead of walking through many periods. The loop below does the rest
    // and ends at an interval whose end lies strictly after t.
    if (!table.located || t > table.preNextTimeEvent + period) locate(table, t);
    while (endOfInterval(table) <= t) goToNextInterval(table);
    return table.preNextTimeEvent = endOfInterval(table);
}

// Values

namespace {

// A time in the table and the row that it follows. Outside of the table that is the nearest one.
struct Place {
    enum { before, within, behind } where;
    // Within the table, the row where the interval begins; outside, the end row itself.
    size_t row;
    double time;
};

// At the end itself a table answers that does not go beyond it.
Place placeOutside(const TimeTableObject& table, bool left, double time) {
    const TableLine& times = table.curves.x;
    const size_t end = left ? 0 : times.count - 1;
    // The place counts as within the table and takes the last interval: with 4 rows the right end
    // becomes row 2 at the time of row 3. This needs two rows, which the callers see to.
    if (table.curves.extrapolation == Extrapolation::NoExtrapolation && tableNearlyEqual(time, times[end]))
        return {Place::within, left ? 0 : end - 1, times[end]};
    return {left ? Place::before : Place::behind, end, time};
}

Place placeWithoutEvents(TimeTableObject& table, double time) {
    const TableLine& times = table.curves.x;
    if (isPeriodic(table))
        time = intoPeriod(times, time);
    else if (time < times.front())
        return placeOutside(table, true, time);
    else if (time >= times.back() || tableNearlyEqual(time, times.back()))
        return placeOutside(table, false, time);
    // The row found last goes into the search and is replaced by the new one.
    table.curves.last = tableFindInterval(times, table.curves.last, time);
    return {Place::within, table.curves.last, time};
}

// Between two events the output comes from the rows between them, whatever rounding does to the time.
Place placeBetweenEvents(TimeTableObject& table, const EventInterval& rows, double time) {
    TableCurves& curves = table.curves;
    time = std::clamp(time, curves.x[rows.first], curves.x[rows.last]);
    curves.last = tableFindInterval(curves.x, curves.last, time);
    // At a jump the search may find a row on its other side. last - 1 is the final row that still
    // begins an interval: for rows {0,1} the answer is 0 whatever was found.
    const size_t row = std::clamp(curves.last, rows.first, rows.last - 1);
    // A constant segment is read at its begin, so its value holds up to the event at its end.
    return {Place::within, row, curves.smoothness == Smoothness::ConstantSegments ? curves.x[row] : time};
}

Place placeOf(TimeTableObject& table, double t, double nextTimeEvent, double preNextTimeEvent) {
    const double time = t - table.shiftTime;
    if (!table.located || nextTimeEvent == DBL_MAX) return placeWithoutEvents(table, time);
    // Equal event times mean that the event is not handled yet, so the output still belongs to the
    // time before it.
    const bool atEvent = nextTimeEvent == preNextTimeEvent && t >= nextTimeEvent;
    const TableLine& times = table.curves.x;
    if (table.eventInterval == 0 && atEvent) return placeOutside(table, true, times.front());
    if (table.eventInterval == 0 || table.eventInterval > table.intervals.size())
        return placeWithoutEvents(table, time);

    const EventInterval& rows = table.intervals[table.eventInterval - 1];
    // Uses the offset of the last event query. The end of a period thus stays at the last rows
    // until that query moves on.
    const double inPeriod = time - table.tOffset, rounding = 1e-10 * duration(table);
    const bool isBetween =
        inPeriod >= times[rows.first] - rounding && (inPeriod <= times[rows.last] + rounding || atEvent);
    return isBetween ? placeBetweenEvents(table, rows, inPeriod) : placeWithoutEvents(table, time);
}

}    // namespace

// Before the start, and at it as long as its event is not handled.
static bool hasStarted(const TimeTableObject& table, double t, double nextTimeEvent,
                       double preNextTimeEvent) {
    // Callers that pass DBL_MAX twice get the table from startTime on, as DBL_MAX is not up to it.
    const bool startIsNext = nextTimeEvent == preNextTimeEvent && nextTimeEvent <= table.startTime;
    return t >= table.startTime && !startIsNext;
}

static bool isJump(const TableCurves& curves, size_t row) {
    return !isSpline(curves.smoothness) && tableNearlyEqual(curves.x[row], curves.x[row + 1]);
}
static double slopeAt(const TableCurves& curves, size_t output, const Place& place) {
    // Behind the table the row is the last one, which begins no interval, so the one before it is
    // taken.
    const size_t interval = std::min(place.row, curves.x.count - 2);
    // Over a jump the times hardly differ, so a slope from these two rows would be meaningless or
    // divide by zero.
    const bool flat = isJump(curves, interval);
    if (place.where == Place::within) return flat ? 0 : slopeIn(curves, output, interval, place.time);
    if (curves.extrapolation == Extrapolation::LastTwoPoints && flat) return 0;
    return slopeOutside(curves, output, place.time, place.where == Place::before);
}

double timeTableValue(TimeTableObject* table, int icol, double t, double nextTimeEvent,
                      double preNextTimeEvent) {
    if (!table || table->curves.cols.empty()) return 0;
    const size_t output = outputOf(table->source, table->curves.cols.size(), icol);
    if (!hasStarted(*table, t, nextTimeEvent, preNextTimeEvent)) return 0;
    const TableCurves& curves = table->curves;
    const TableLine x = curves.x, y = curves.y(output);
    // Must come before placeOf, which needs at least two rows.
    if (x.count == 1) return y.front();

    const Place place = placeOf(*table, t, nextTimeEvent, preNextTimeEvent);
    if (std::isnan(place.time)) return place.time;
    if (place.where == Place::within)
        return isJump(curves, place.row) ? y[place.row + 1] : valueIn(curves, output, place.row, place.time);
    const double slope = slopeAt(curves, output, place);
    // With slope 0 the product is left out, as 0 times an infinite time would be NaN.
    return slope == 0 ? y[place.row] : y[place.row] + slope * (place.time - x[place.row]);
}
double timeTableDerValue(TimeTableObject* table, int icol, double t, double nextTimeEvent,
                         double preNextTimeEvent, double der_t) {
    if (!table || table->curves.cols.empty()) return 0;
    const size_t output = outputOf(table->source, table->curves.cols.size(), icol);
    if (!hasStarted(*table, t, nextTimeEvent, preNextTimeEvent) || table->curves.x.count == 1) return 0;
    // The slope is by table time; der_t turns it into the derivative of the caller by the chain
    // rule.
    return slopeAt(table->curves, output, placeOf(*table, t, nextTimeEvent, preNextTimeEvent)) * der_t;
}
