#pragma once
#include "tables/table_curves.h"
#include "tables/table_source.h"
#include <cfloat>

// Which points of a time table are events: each one, or only those where a time stands twice and the output
// jumps. With any other number the table has none between its ends.
enum class TimeEvents { always = 1, atJumps };

struct EventInterval {
    size_t first, last;    // rows
};

// A table over time. It is read at time - shiftTime; before startTime all outputs are 0. A periodic one
// begins anew at its end.
struct TimeTableObject {
    TableSource source;
    TableCurves curves;
    double startTime = 0, shiftTime = 0;
    TimeEvents timeEvents{};
    std::vector<EventInterval> intervals = {};    // between events

    // As the last query for events has left it
    double preNextTimeEvent = -DBL_MAX, preNextTimeEventCalled = -DBL_MAX;
    bool located = false;
    size_t eventInterval = 0;    // from 1; 0 is before the table, one more than there are behind it
    double tOffset = 0;          // of the period
};

// The smoothness and extrapolation kinds are those of table_curves.h. Who creates a table closes it.
TimeTableObject* timeTableInit(const std::string& fileName, const std::string& tableName, RealArray table,
                               double startTime, IntegerArray columns, int smoothness, int extrapolation,
                               double shiftTime, int timeEvents, int verbose);
TimeTableObject* timeTableCreate(const std::string& tableName, const std::string& fileName, RealArray table,
                                 double startTime, IntegerArray columns, int smoothness, int extrapolation);
void timeTableClose(TimeTableObject* table);
double timeTableRead(TimeTableObject* table, bool forceRead,
                     int verbose);    // its file, once more; returns 1

// The first event after t; DBL_MAX if there is none.
double timeTableNextEvent(TimeTableObject* table, double t);

// The event times are the current one and the one before the event that is handled just now. While they are
// equal the output belongs to the time before that event. A caller without events passes DBL_MAX.
double timeTableValue(TimeTableObject* table, int icol, double t, double nextTimeEvent,
                      double preNextTimeEvent);
double timeTableDerValue(TimeTableObject* table, int icol, double t, double nextTimeEvent,
                         double preNextTimeEvent, double der_t);
double timeTableMinAbscissa(const TimeTableObject* table);    // times without shift
double timeTableMaxAbscissa(const TimeTableObject* table);
