#pragma once
#include "late_text.h"
#include "platform/file.h"
#include <array>
#include <ctime>
#include <string>
#include <vector>

// The file "eventlog.txt": what happened in each iteration of an event, then the event as a whole with the
// relations that triggered it and those that came close to zero.
struct EventLog {
    File file;
    bool opened = false;    // once in a run, also when it failed
    int iteration = 0;
    bool iterationFailed = false;
    std::time_t lastFlush = 0;
    std::array<int, 3> maxima{};

    // Shared with the diagnostics of crossing functions.
    struct RelationTexts {
        std::string relation, crossing;
    };
    std::vector<RelationTexts> texts;    // by number of the relation
    int itemCount = 0;                   // since the last event
    bool onlyWithItems = false;          // the next event is written only if it has items
    bool nearFound = false;
    std::vector<int> marks;            // of each crossing function: -1 changed its sign, 1 near zero
    std::vector<double> nearValues;    // the values of the latter
    double timeEventDistance = -1, inputEventDistance = -1;    // -1: none near
};

// Numbers above 0 begin an iteration of the event.
namespace EventRow {
enum {
    item = -1,
    event = -2,
    initialization = -3,
    termination = -4,
    iterationFailed = -5,
    nothingChanged = -6
};
}
namespace EventKind {
enum { time = 1, inputTime = 2, state = 4, step = 8 };
}
// What an item of a state event says.
namespace EventResult {
enum { becameFalse, becameTrue, value, zero, positive, negative };
}

// Both work only while events are traced.
void eventLogWrite(int type, double time = 0, int kinds = 0, const std::string& expr = "", int kind = 0,
                   double value = 0);
void eventRegisterExpression(int number, const LateText& expr, const LateText& crossText);

void eventLogOpen();
bool eventLogClose();    // false: it lacks a part, which has had its message
void eventLogSummaryMaxima(double time, int a, int b, int c);
