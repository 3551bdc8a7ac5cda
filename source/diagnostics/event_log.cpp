/*
 * Writes the table of events, with semicolons between the cells, as the simulation goes through
 * them. Callers report through eventLogWrite: a positive type sets the iteration, an item becomes
 * a row at once, and an event, initialization or termination closes the group with a summary row
 * and the rows of its triggers and near misses. What arrives in between, such as a failed
 * iteration, waits in the instance's EventLog until that closing row and is then reset. Marks and
 * distances come from the crossing diagnostics, and the relations' texts must have been registered
 * before for the rows to name them.
 */
#include "diagnostics/event_log.h"
#include "diagnostics/step_diagnostics.h"
#include "instance/sim_instance.h"
#include "messages/log.h"
#include "messages/text_format.h"
#include "model_call.h"
#include <algorithm>

static const char fileName[] = "eventlog.txt";
// Twelve columns: four for an item, three for the event, two for a trigger, three for a near miss.
// The runs of semicolons in the rows below rely on these counts.
static const char header[] =
    "Event iteration details;;;;Event summary;;;Triggering expression;;Bifurcation warning\n"
    "Iteration;Event type;Expression;Result;Time;Type(s) logged in dslog;Iteration failed;Expression;Crossing;"
    "Expression;Crossing;Residual\n\n";

// A line feed inside a cell would end the row early.
static std::string oneLine(std::string text) {
    std::erase(text, '\n');
    return text;
}
static std::string cell(const std::string& text) { return oneLine(text).substr(0, 400); }
static std::string cell(double value) { return clocSprintf("%.16g", value); }

void eventLogOpen() {
    EventLog& log = simInstance().eventLog;
    if (log.opened || !simTraces(Trace::events | Trace::initialization)) return;
    // Set before the attempt, so that a file that cannot be opened is tried and reported once and
    // not again at each row.
    log.opened = true;
    log.iterationFailed = false;
    log.file = openForWriting(fileName, true);
    if (log.file) std::fputs(header, log.file.get());
}

bool eventLogClose() { return simCloseText(simInstance().eventLog.file, fileName); }

void eventRegisterExpression(int number, const LateText& expr, const LateText& crossText) {
    if (number < 1 || !simTraces(Trace::events)) return;
    auto& texts = simInstance().eventLog.texts;
    // Relations count from 1 and entry 0 stays unused, so number 3 needs four entries.
    if (size_t(number) >= texts.size()) texts.resize(number + 1);
    // The first text stays. Later calls for the same relation don't even convert theirs, which
    // keeps repeated registration cheap.
    if (texts[number].relation.empty()) texts[number] = {oneLine(expr), oneLine(crossText)};
}

// Items

static std::string stateResult(int kind, double value) {
    switch (kind) {
    case EventResult::becameFalse: return "false";
    case EventResult::value: return cell(value);
    case EventResult::zero: return " == 0";
    case EventResult::positive: return " > 0";
    case EventResult::negative: return " < 0";
    default: return "true";
    }
}
// Of a time event the kind tells what is known: 1 the expression, 0 and -1 that the time reached it or not
// yet.
static std::string timeEventText(const std::string& expr, int kind, double value) {
    // Fills the cells for expression and result, the latter left empty: kind 0 with value 2.5
    // gives "time >= 2.5;".
    switch (kind) {
    case 1: return cell(expr) + ';';
    case 0: return "time >= " + cell(value) + ';';
    case -1: return "time < " + cell(value) + ';';
    default: return "Time event;";
    }
}
static std::string itemRow(int iteration, int kinds, const std::string& expr, int kind, double value) {
    const std::string start = std::to_string(iteration) + ';' + std::to_string(kinds) + ';';
    // Expects exactly one kind, not a sum of them; a combination gives no row. State kind in
    // iteration 2 gives for example "2;4;x > 1;true".
    switch (kinds) {
    case EventKind::time: return start + timeEventText(expr, kind, value) + '\n';
    case EventKind::inputTime: return start + "Input time event;\n";
    case EventKind::state: return start + cell(expr) + ';' + stateResult(kind, value) + '\n';
    case EventKind::step: return ";8;State select;" + cell(expr) + '\n';
    default: return "";
    }
}

// The event as a whole

static std::string eventRow(const EventLog& log, int type, double time, int kinds, int initializationTraced) {
    // Skips the four item columns. A time and state event at 1.5 whose iteration succeeded reads
    // ";;;;1.5;5;0", as the kinds are added: 1 + 4.
    const std::string start = ";;;;" + cell(time) + ';';
    const std::string end = ';' + std::to_string(log.iterationFailed) + '\n';
    if (type == EventRow::event) return start + std::to_string(kinds) + end;
    if (type == EventRow::termination) return start + "Termination" + end;
    return start + (initializationTraced ? "Initialization" : "Initialization (off)") + end;
}

// Marks of the two crossing functions of a relation.
static bool hasMark(const EventLog& log, size_t relation, int mark) {
    // Relation r, counted from 1, owns the functions 2r - 2 and 2r - 1, so relation 3 looks at
    // marks 4 and 5. Callers keep 2r within the size of marks.
    return log.marks[2 * relation - 2] == mark || log.marks[2 * relation - 1] == mark;
}
static std::string textsOf(const EventLog& log, size_t relation) {
    if (relation >= log.texts.size() || log.texts[relation].relation.empty())
        return "Not available;Not available";
    return cell(log.texts[relation].relation) + ';' + cell(log.texts[relation].crossing);
}
// Needs at least one of the two functions marked 1, or the count it divides by is zero;
// bifurcations tests that first. Values 0.02 and 0.04 give 0.03.
static double meanNearValue(const EventLog& log, size_t relation) {
    double sum = 0;
    int count = 0;
    for (size_t i : {2 * relation - 2, 2 * relation - 1}) {
        if (log.marks[i] != 1) continue;
        sum += log.nearValues[i];
        count++;
    }
    return sum / count;
}

// Each entry fills two cells. State events have no entry of their own: the relations whose
// functions changed sign stand for them.
static std::vector<std::string> triggers(const EventLog& log, int kinds) {
    std::vector<std::string> cells;
    if (kinds & EventKind::step) cells.push_back("Step event;");
    if (kinds & EventKind::time) cells.push_back("Time event;");
    if (kinds & EventKind::inputTime) cells.push_back("Input time event;");
    for (size_t relation = 1; 2 * relation <= log.marks.size(); relation++)
        if (hasMark(log, relation, -1)) cells.push_back(textsOf(log, relation));
    return cells;
}
// What came close to being an event too.
static std::vector<std::string> bifurcations(const EventLog& log, int kinds) {
    if (kinds == EventKind::step) return {"Not supported;;"};
    // Nothing has been marked yet in this case, and the time distances are left out along with the
    // relations.
    if (log.nearValues.empty()) return {};
    std::vector<std::string> cells;
    // A time event that is part of this event is a trigger already and no near miss. The relations
    // below follow the same rule.
    if (log.timeEventDistance >= 0 && !(kinds & EventKind::time))
        cells.push_back("Time event;;" + cell(log.timeEventDistance));
    if (log.inputEventDistance >= 0 && !(kinds & EventKind::inputTime))
        cells.push_back("Input time event;;" + cell(log.inputEventDistance));
    for (size_t relation = 1; 2 * relation <= log.marks.size(); relation++)
        if (hasMark(log, relation, 1) && !hasMark(log, relation, -1))
            cells.push_back(textsOf(log, relation) + ';' + cell(meanNearValue(log, relation)));
    return cells;
}

static std::string detailRows(const EventLog& log, int kinds) {
    const auto left = triggers(log, kinds), right = bifurcations(log, kinds);
    std::string rows;
    // Puts the two lists side by side, the shorter one running out first. With one trigger and two
    // near misses the second row starts with nine semicolons, which leads to the tenth column.
    for (size_t i = 0; i < std::max(left.size(), right.size()); i++) {
        if (i < left.size()) rows += ";;;;;;;" + left[i];
        if (i < right.size()) rows += (i < left.size() ? ";" : ";;;;;;;;;") + right[i];
        rows += '\n';
    }
    return rows;
}

static void flushOncePerSecond(EventLog& log) {
    const std::time_t now = std::time(nullptr);
    if (now < log.lastFlush + 1) return;
    std::fflush(log.file.get());
    log.lastFlush = now;
}

static void endEvent(EventLog& log, int type, double time, int kinds, int initializationTraced) {
    // After nothingChanged an event without items is dropped. Its marks and distances then stay
    // until a later search or a written event replaces them, whereas the counters and flags below
    // are reset either way.
    if (log.file && (log.itemCount || !log.onlyWithItems)) {
        std::fputs(eventRow(log, type, time, kinds, initializationTraced).c_str(), log.file.get());
        std::fputs((detailRows(log, kinds) + '\n').c_str(), log.file.get());
        // Only after detailRows, which reads them.
        std::fill(log.marks.begin(), log.marks.end(), 0);
        log.timeEventDistance = log.inputEventDistance = -1;
    }
    log.iteration = log.itemCount = 0;
    log.iterationFailed = log.nearFound = log.onlyWithItems = false;
    if (log.file) flushOncePerSecond(log);
}

void eventLogWrite(int type, double time, int kinds, const std::string& expr, int kind, double value) {
    if (!simTraces(Trace::events)) return;
    eventLogOpen();
    EventLog& log = simInstance().eventLog;
    switch (type) {
    case EventRow::item:
        log.itemCount++;
        // Items count even without a file, so that endEvent decides alike in both cases.
        if (log.file) std::fputs(itemRow(log.iteration, kinds, expr, kind, value).c_str(), log.file.get());
        return;
    case EventRow::event:
    case EventRow::initialization:
    // For these rows `kind` is no result: it tells whether the initialization is traced.
    case EventRow::termination: endEvent(log, type, time, kinds, kind); return;
    case EventRow::iterationFailed: log.iterationFailed = true; return;
    case EventRow::nothingChanged: log.onlyWithItems = true; return;
    default:
        // Zero and unknown negative types change nothing.
        if (type > 0) log.iteration = type;
    }
}

void eventLogSummaryMaxima(double time, int a, int b, int c) {
    if (!simTraces(Trace::events)) return;
    const int counts[] = {a, b, c}, kindOf[] = {EventKind::time, EventKind::state, EventKind::step};
    int kinds = 0;
    for (int i = 0; i < 3; i++) {
        // The counts run on, and a kind took part if its count rose above the highest seen: maxima
        // 2, 0, 1 and counts 3, 0, 1 give kind 1, a time event. The row is written even if none
        // rose.
        int& maximum = simInstance().eventLog.maxima[i];
        if (counts[i] > maximum) kinds |= kindOf[i];
        maximum = std::max(maximum, counts[i]);
    }
    eventLogWrite(EventRow::event, time, kinds);
}
