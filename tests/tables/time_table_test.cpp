/*
 * Checks the values, slopes and event times of time tables, the errors for data that cannot be
 * used, and reading a file again. The function run goes through a table as a simulation does: it
 * asks for the next event, reads the value before it, asks for the event after that and reads the
 * value behind it. timeTableValue gets the coming event and the one before, and at a jump the pair
 * decides the side: equal times give the value before, different ones the value after.
 */
#include "matrixfile/fixtures.h"
#include "tables/table_values.h"
#include "tables/time_table.h"
#include <cmath>

namespace {

enum { linear = 1, akima, constant, fritschButland, steffen };
enum { hold = 1, lastTwoPoints, periodic, none };
enum { always = 1, atJumps, noEvents };

struct Kind {
    int smoothness, extrapolation, timeEvents;
    double startTime = 0, shiftTime = 0;
};
auto timeTable(RealArray data, const Kind& kind) {
    return owned(timeTableInit("NoName", "NoName", data, kind.startTime, IntegerVectorConstruct({2}),
                               kind.smoothness, kind.extrapolation, kind.shiftTime, kind.timeEvents, 0),
                 timeTableClose);
}
RealArray jump() { return matrix(2, {0, 0, 1, 1, 1, 5, 2, 6}); }

// The events that a run meets, each with the values before and after it.
struct Event {
    double time, before, after;
    bool operator==(const Event&) const = default;
};
std::ostream& operator<<(std::ostream& s, const Event& e) {
    return s << e.time << ": " << e.before << " " << e.after;
}
std::vector<Event> run(TimeTableObject* table, double start, double end) {
    std::vector<Event> events;
    double next = timeTableNextEvent(table, start);
    while (next <= end) {
        const double time = next, before = timeTableValue(table, 1, time, next, next);
        next = timeTableNextEvent(table, time);
        events.push_back({time, before, timeTableValue(table, 1, time, next, time)});
        EXPECT_EQ(timeTableValue(table, 1, time, next, next), events.back().after);
        EXPECT_GT(next, time);
    }
    return events;
}

TEST(TimeTable, EventsAndValuesBesideThem) {
    // A doubled time is a jump: here 3 becomes 7 at 2. With always, 1 is an event too, though both
    // sides are 2 for linear interpolation; atJumps leaves it out even for constant, where 1
    // becomes 2; and noEvents still reports the end at 3.
    const RealArray steps = matrix(2, {0, 1, 1, 2, 2, 3, 2, 7, 3, 8});
    const RealArray smooth = matrix(2, {0, 0, 1, 1, 2, 8, 3, 27});
    // Before startTime the output is 0, while shiftTime moves the table itself. In the case "late
    // start" the table runs from 0, so at 0.5 the output goes from 0 to 0.5. A periodic table
    // repeats after its last minus its first time: steps has the period 3, so 6, 7 and 8 are its
    // 0, 1 and 2.
    const struct {
        const char* what;
        RealArray data;
        Kind kind;
        double start, end;
        std::vector<Event> events;
    } cases[] = {
        {"jump", jump(), {linear, hold, atJumps}, 0, 9, {{1, 1, 5}, {2, 6, 6}}},
        {"all points", steps, {linear, hold, always}, 0, 9, {{1, 2, 2}, {2, 3, 7}, {3, 8, 8}}},
        {"none", steps, {linear, hold, noEvents}, 0, 9, {{3, 8, 8}}},
        {"shifted",
         jump(),
         {linear, hold, atJumps, 0.25, 0.25},
         0,
         9,
         {{0.25, 0, 0}, {1.25, 1, 5}, {2.25, 6, 6}}},
        {"late start", jump(), {linear, hold, always, 0.5}, 0, 9, {{0.5, 0, 0.5}, {1, 1, 5}, {2, 6, 6}}},
        {"early run", jump(), {linear, hold, always, -2}, -1, 9, {{0, 0, 0}, {1, 1, 5}, {2, 6, 6}}},
        {"constant", steps, {constant, hold, atJumps}, 0, 9, {{2, 2, 7}, {3, 7, 8}}},
        {"constant, all points", steps, {constant, hold, always}, 0, 9, {{1, 1, 2}, {2, 2, 7}, {3, 7, 8}}},
        {"periodic",
         jump(),
         {linear, periodic, atJumps, 0, 0.5},
         0,
         3,
         {{0.5, 6, 0}, {1.5, 1, 5}, {2.5, 6, 0}}},
        {"periodic steps", steps, {constant, periodic, always}, 5.5, 8, {{6, 7, 1}, {7, 1, 2}, {8, 2, 7}}},
        {"smooth", smooth, {akima, hold, always}, 0, 9, {{3, 27, 27}}},
        {"jumps at the ends",
         matrix(2, {0, 1, 0, 2, 1, 3, 1, 4}),
         {linear, hold, always},
         -1,
         9,
         {{0, 0, 2}, {1, 3, 4}}},
        {"one row", matrix(2, {3, 7}), {linear, periodic, always, 1}, 0, 9, {{1, 0, 7}}},
    };
    for (const auto& c : cases) {
        const auto table = timeTable(c.data, c.kind);
        EXPECT_EQ(run(table.get(), c.start, c.end), c.events) << c.what;
        // A second run goes back in time on the same object, so nothing remembered from the first
        // may change the result.
        EXPECT_EQ(run(table.get(), c.start, c.end), c.events) << c.what << ", again";
    }
}

// Times that no double holds exactly: the output must not fall back to an old step, nor leave the table.
TEST(TimeTable, RoundedTimes) {
    for (int extrapolation : {periodic, none}) {
        // Start and shift are decimals that doubles round, and the period is 0.6. The 3 at 0.3
        // does not appear in the output: the 2 holds up to the jump and the 4 follows.
        const auto table = timeTable(matrix(2, {0.1, 1, 0.2, 2, 0.3, 3, 0.3, 4, 0.7, 5}),
                                     {constant, extrapolation, atJumps, 0.1 + 0.7, 0.7});
        const double period = 0.7 - 0.1;
        double time = 0.1 + 0.7, next = timeTableNextEvent(table.get(), time);
        for (int i = 0; i < (extrapolation == periodic ? 1000 : 1); i++) {
            // The expected time is itself rounded, and rounding adds up over 1000 periods, hence
            // the tolerance.
            EXPECT_NEAR(next, 0.3 + 0.7 + i * period, 1e-10);
            EXPECT_EQ(timeTableValue(table.get(), 1, time, next, time), 1);
            EXPECT_EQ(timeTableValue(table.get(), 1, std::nextafter(next, 0), next, next), 2);
            EXPECT_EQ(timeTableValue(table.get(), 1, next, next, next), 2);
            time = next;
            next = timeTableNextEvent(table.get(), time);
            EXPECT_EQ(timeTableValue(table.get(), 1, time, next, time), 4);
            // A time slightly past the end must give the last step, neither the 1 of the next
            // period nor an error.
            EXPECT_EQ(timeTableValue(table.get(), 1, next + 1e-14, next, next), 4);
            time = next;
            next = timeTableNextEvent(table.get(), time);
        }
    }
}

TEST(TimeTable, Queries) {
    const auto table = timeTable(jump(), {linear, periodic, always});
    EXPECT_EQ(timeTableNextEvent(table.get(), 0), 1);
    EXPECT_EQ(timeTableNextEvent(table.get(), 0), 1);
    EXPECT_EQ(timeTableNextEvent(table.get(), 0.5), 1);
    EXPECT_EQ(timeTableNextEvent(table.get(), 1), 2);
    EXPECT_EQ(timeTableNextEvent(table.get(), 0.2), 1);
    // Far out, the phase still counts: 1e12 is a multiple of the period 2, so the jump follows 1
    // later. At 1e300 a double cannot hold such a step, and DBL_MAX tells that no event follows.
    EXPECT_EQ(timeTableNextEvent(table.get(), 1e12), 1e12 + 1);
    EXPECT_EQ(timeTableNextEvent(table.get(), 1e300), DBL_MAX);
    EXPECT_EQ(timeTableNextEvent(table.get(), INFINITY), DBL_MAX);
    EXPECT_EQ(errorOf([] { timeTableNextEvent(nullptr, 0); }),
              "No table data available for detection of time events\n");

    // Without events
    EXPECT_EQ(timeTableValue(table.get(), 1, 7.5, DBL_MAX, DBL_MAX), 5.5);
    EXPECT_TRUE(std::isnan(timeTableValue(table.get(), 1, INFINITY, DBL_MAX, DBL_MAX)));
    EXPECT_EQ(timeTableValue(nullptr, 1, 1, 2, 2), 0);
    EXPECT_EQ(timeTableMinAbscissa(table.get()), 0);
    EXPECT_EQ(timeTableMaxAbscissa(table.get()), 2);
    EXPECT_EQ(errorOf([&] { timeTableValue(table.get(), 2, 1, 2, 2); }),
              "The column index 2 is out of range for table matrix \"NoName(4,2)\".\n");
}

TEST(TimeTable, SlopesAndExtrapolation) {
    const RealArray data = matrix(2, {0, 0, 1, 1, 1, 5, 3, 9}), smooth = matrix(2, {0, 0, 1, 1, 2, 4, 3, 9});
    const double none_ = DBL_MAX;
    // Beyond the data lastTwoPoints continues the straight line through them, also for constant
    // and curved tables: 9 + 1 * 2 = 11 and 9 + 1 * 5 = 14. Two last rows at the same time have no
    // slope, so the 5 is held.
    const struct {
        RealArray data;
        Kind kind;
        double t, next, preNext, value, slope;
    } cases[] = {
        {data, {linear, lastTwoPoints, atJumps}, 0.5, 1, 1, 0.5, 1},
        {data, {linear, lastTwoPoints, atJumps}, 1, 1, 1, 1, 1},
        {data, {linear, lastTwoPoints, atJumps}, 4, none_, none_, 11, 2},
        {data, {linear, lastTwoPoints, atJumps, -9}, -1, 0, 0, -1, 1},
        {data, {linear, hold, atJumps, -9}, -1, 0, 0, 0, 0},
        {data, {linear, hold, atJumps, 2}, 1, 2, 2, 0, 0},
        {data, {constant, lastTwoPoints, atJumps}, 4, none_, none_, 11, 2},
        {data, {constant, lastTwoPoints, atJumps}, 0.5, 1, 1, 0, 0},
        {matrix(2, {0, 0, 1, 1, 1, 5}), {linear, lastTwoPoints, atJumps}, 3, none_, none_, 5, 0},
        {smooth, {steffen, lastTwoPoints, atJumps}, 4, none_, none_, 14, 5},
    };
    for (const auto& c : cases) {
        const auto table = timeTable(c.data, c.kind);
        timeTableNextEvent(table.get(), std::min(c.t, 0.));
        EXPECT_NEAR(timeTableValue(table.get(), 1, c.t, c.next, c.preNext), c.value, 1e-12) << c.t;
        // The last argument is the rate of the time input, which multiplies the slope.
        EXPECT_NEAR(timeTableDerValue(table.get(), 1, c.t, c.next, c.preNext, 2), 2 * c.slope, 1e-12) << c.t;
    }
    const auto limited = timeTable(data, {linear, none, always, 0, 1});
    // The message gives the time within the table, 5 less the shift of 1. At 4 the last point is
    // just reached, which is allowed.
    EXPECT_EQ(errorOf([&] { timeTableValue(limited.get(), 1, 5, none_, none_); }),
              "Extrapolation error: Time (=4.000000) must be less or equal\n"
              "than the maximum abscissa value t_max (=3.000000) defined in the table.\n");
    EXPECT_EQ(timeTableValue(limited.get(), 1, 4, none_, none_), 9);
}

TEST(TimeTable, TablesThatCannotBeUsed) {
    // Linear tables may repeat a time but not go back; akima needs rising times, so jump is
    // refused there. Equal first and last times give a period of zero.
    const struct {
        RealArray data;
        Kind kind;
        const char* error;
    } cases[] = {
        {matrix(1, {0}),
         {linear, hold, always},
         "Table matrix \"NoName(1,1)\" does not have appropriate dimensions for time interpolation.\n"},
        {matrix(2, {1, 0, 1, 0}),
         {linear, periodic, always},
         "Table matrix \"NoName\" does not have a positive period/cycle time for time interpolation with "
         "periodic extrapolation.\n"},
        {jump(),
         {akima, hold, always},
         "The values of the first column of table \"NoName(4,2)\" are not strictly increasing because "
         "NoName(2,1) (=1.000000) >= NoName(3,1) (=1.000000).\n"},
        {matrix(2, {1, 0, 0, 0}),
         {linear, hold, always},
         "The values of the first column of table \"NoName(2,2)\" are not monotonically increasing because "
         "NoName(1,1) (=1.000000) > NoName(2,1) (=0.000000).\n"},
    };
    for (const auto& c : cases) EXPECT_EQ(errorOf([&] { timeTable(c.data, c.kind); }), c.error);
}

TEST(TimeTable, ReadsItsFileAgain) {
    store("f", "#1\ndouble t(3,2)\n0 0 1 1 5 5");
    const auto table =
        owned(timeTableCreate("t", "f", {}, 2, IntegerVectorConstruct({2}), linear, hold), timeTableClose);
    EXPECT_EQ(timeTableNextEvent(table.get(), 2), 3);
    store("f", "#1\ndouble t(2,2)\n0 0 4 8");
    EXPECT_EQ(timeTableRead(table.get(), true, 0), 1);
    // The same time was asked before with the answer 3, so the new rows must replace it: 4 + 2 =
    // 6. The value at 3 lies 1 into the table, 8 / 4 = 2.
    EXPECT_EQ(timeTableNextEvent(table.get(), 2), 6);
    EXPECT_EQ(timeTableValue(table.get(), 1, 3, 6, 6), 2);
}

}    // namespace
