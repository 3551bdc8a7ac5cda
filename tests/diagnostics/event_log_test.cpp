/*
 * Checks the rows that eventLogWrite() puts into eventlog.txt. The fixture makes its SimInstance
 * the current one, traces events and reads back with rows() what was added since the last call.
 * Items are written first and a row of kind event closes them with a summary. Notes taken in
 * between, such as a failed iteration or the marks of crossings, go into the next summary and are
 * then used up, so the order of the calls matters.
 */
#include "diagnostics/event_log.h"
#include "instance/sim_instance.h"
#include "model_call.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

namespace {

const std::string header =
    "Event iteration details;;;;Event summary;;;Triggering expression;;Bifurcation warning\n"
    "Iteration;Event type;Expression;Result;Time;Type(s) logged in dslog;Iteration failed;"
    "Expression;Crossing;Expression;Crossing;Residual\n\n";

struct EventLogFile : testing::Test {
    SimInstance instance;
    EventLog& log = instance.eventLog;

    EventLogFile() {
        simSetInstance(instance);
        trace(Trace::events);
    }
    ~EventLogFile() { simClearInstance(); }

    void trace(int bits) { simIUSER() = {.trace = bits}; }
    // What was written since the last call, without the header.
    std::string rows() {
        if (log.file) std::fflush(log.file.get());
        std::ifstream file("eventlog.txt");
        std::stringstream text;
        text << file.rdbuf();
        // The count starts behind the header. std::min keeps substr() from throwing when the file
        // is missing or shorter than what was read.
        const std::string all = text.str(), news = all.substr(std::min(all.size(), read));
        read = all.size();
        return news;
    }

private:
    size_t read = header.size();
};

TEST_F(EventLogFile, ExistsOnlyWhenEventsAreTraced) {
    trace(Trace::initialization);
    eventLogWrite(EventRow::event, 1, EventKind::time);
    EXPECT_FALSE(std::filesystem::exists("eventlog.txt"));
    trace(Trace::events);
    // A bare iteration number is enough to create the file, but writes no row.
    eventLogWrite(1);
    std::fflush(log.file.get());
    std::ifstream file("eventlog.txt");
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}), header);
}

TEST_F(EventLogFile, HasARowForEachItem) {
    eventLogWrite(3);
    // An expression given for a time event goes before its time; without one the number picks the
    // text: 0 gives >=, -1 gives <, 7 no time at all. A line break in an expression shrinks to one
    // space, and the unknown kind 16 writes nothing.
    const struct {
        int kinds;
        const char* expression;
        int kind;
        double value;
        const char* row;
    } items[] = {
        {EventKind::time, "sample(0,1)", 1, 0, "3;1;sample(0,1);\n"},
        {EventKind::time, "", 0, 0.1, "3;1;time >= 0.1;\n"},
        {EventKind::time, "", -1, 0.1, "3;1;time < 0.1;\n"},
        {EventKind::time, "", 7, 0, "3;1;Time event;\n"},
        {EventKind::inputTime, "", 0, 0, "3;2;Input time event;\n"},
        {EventKind::state, "h <\n 0", EventResult::becameFalse, 0, "3;4;h < 0;false\n"},
        {EventKind::state, "h < 0", EventResult::becameTrue, 0, "3;4;h < 0;true\n"},
        {EventKind::state, "floor(x)", EventResult::value, 1.0 / 3, "3;4;floor(x);0.3333333333333333\n"},
        {EventKind::state, "x", EventResult::zero, 0, "3;4;x; == 0\n"},
        {EventKind::state, "x", EventResult::positive, 0, "3;4;x; > 0\n"},
        {EventKind::state, "x", EventResult::negative, 0, "3;4;x; < 0\n"},
        {EventKind::step, "set 1", 0, 0, ";8;State select;set 1\n"},
        {16, "unknown", 0, 0, ""}};
    for (const auto& i : items) {
        eventLogWrite(EventRow::item, 0, i.kinds, i.expression, i.kind, i.value);
        EXPECT_EQ(rows(), i.row);
    }
}

TEST_F(EventLogFile, EndsEachEventWithItsSummary) {
    eventLogWrite(EventRow::iterationFailed);
    eventLogWrite(EventRow::event, 0.5, EventKind::step);
    EXPECT_EQ(rows(), ";;;;0.5;8;1\n;;;;;;;Step event;;Not supported;;\n\n");
    eventLogWrite(EventRow::initialization, 0, 0, "", 0);
    EXPECT_EQ(rows(), ";;;;0;Initialization (off);0\n\n");
    eventLogWrite(EventRow::initialization, 0, 0, "", Trace::initialization);
    EXPECT_EQ(rows(), ";;;;0;Initialization;0\n\n");
    eventLogWrite(EventRow::termination, 2);
    EXPECT_EQ(rows(), ";;;;2;Termination;0\n\n");

    // An event that changed nothing is left out, unless something is known of it.
    eventLogWrite(EventRow::nothingChanged);
    eventLogWrite(EventRow::event, 3, EventKind::state);
    EXPECT_EQ(rows(), "");
    eventLogWrite(EventRow::nothingChanged);
    // The item is what is known here, so its event gets a summary in spite of nothingChanged.
    eventLogWrite(EventRow::item, 0, EventKind::inputTime);
    eventLogWrite(EventRow::event, 3, EventKind::inputTime);
    EXPECT_EQ(rows(), "0;2;Input time event;\n;;;;3;2;0\n;;;;;;;Input time event;\n\n");
}

TEST_F(EventLogFile, NamesWhatTriggeredAnEventAndWhatNearlyDid) {
    eventRegisterExpression(1, "h < 0", "(h)-(0)");
    // The first registration of a number stays: the rows below show h < 0, not this one.
    eventRegisterExpression(1, "another", "text");
    eventRegisterExpression(3, "v > 1", "(v)-(1)");
    const auto mark = [&] {
        // Each relation has two marks in a row. The first relation has a -1 and is listed as a
        // trigger; so is the second, which has no registered text and reads "Not available". The
        // third has two near misses, and its residual is the mean of their values, (0.25 + 0.5) /
        // 2 = 0.375.
        log.marks = {-1, 1, 0, -1, 1, 1, 0, 0};    // of four relations
        log.nearValues = {0, 0.5, 0, 0, 0.25, 0.5, 0, 0};
        log.timeEventDistance = 0.125;
        log.inputEventDistance = 0;
    };
    mark();
    eventLogWrite(EventRow::event, 1, EventKind::state | EventKind::inputTime);
    EXPECT_EQ(rows(), ";;;;1;6;0\n"
                      ";;;;;;;Input time event;;Time event;;0.125\n"
                      ";;;;;;;h < 0;(h)-(0);v > 1;(v)-(1);0.375\n"
                      ";;;;;;;Not available;Not available\n\n");
    eventLogWrite(EventRow::event, 1, EventKind::state);
    EXPECT_EQ(rows(), ";;;;1;4;0\n\n") << "marks are gone";

    mark();
    // Without marks the distances remain. The input event, 0 away, is now listed as near, since
    // this event is not of its kind; above it was itself the trigger.
    log.marks.assign(8, 0);
    eventLogWrite(EventRow::event, 1, EventKind::state);
    EXPECT_EQ(rows(), ";;;;1;4;0\n"
                      ";;;;;;;;;Time event;;0.125\n"
                      ";;;;;;;;;Input time event;;0\n\n");
}

TEST_F(EventLogFile, CountsKindsByTheirMaxima) {
    eventLogSummaryMaxima(1, 1, 0, 0);
    EXPECT_EQ(rows(), ";;;;1;1;0\n;;;;;;;Time event;\n\n");
    // The first maximum is 1 as before and the second has risen from 0 to 2: the row says kind 4
    // alone.
    eventLogSummaryMaxima(2, 1, 2, 0);
    EXPECT_EQ(rows(), ";;;;2;4;0\n\n");
}

TEST_F(EventLogFile, ReportsOnceThatItCannotBeWritten) {
    // A directory of that name makes the opening fail. Three writes follow, and the message must
    // come once.
    std::filesystem::create_directory("eventlog.txt");
    std::string messages;
    instance.log.messageCallback = [&](int, const std::string& text) {
        messages += text;
        return 0;
    };
    for (int i = 1; i < 3; i++) eventLogWrite(i);
    eventLogWrite(EventRow::event, 1, EventKind::time);
    EXPECT_EQ(messages, "Could not write to file \"eventlog.txt\": Is a directory.\n");
}

}    // namespace
