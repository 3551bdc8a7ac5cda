/*
 * Decides the truth of relations from the difference of their sides, with a small offset against
 * switching back and forth at zero. Both entry points read relation.value, compare, renew the
 * offset where needed and store the truth in relation.state. The scaled one reports each change
 * outside an initialization call; the other lets events decide only where the difference is or was
 * large, and computes crossing functions too. Much depends on relation.evaluated, which is false
 * in the first evaluation: eventRelationIndicator sets it at its end, the scaled one only reads
 * it.
 */
#include "dsmodel/relation_indicators.h"
#include "diagnostics/event_log.h"
#include "dsmodel/model_error.h"
#include "messages/log.h"
#include "messages/text_format.h"
#include "model_call.h"
#include <algorithm>
#include <cmath>

namespace {

// What the difference of the sides says.
struct Comparison {
    bool above;    // it lies above zero
    bool truth;
    Comparison(double difference, const RelationTest& test) {
        // Zero fulfils neither < nor >, and negate makes >= and <= of them. So zero counts as
        // above for less tests and as below for the others.
        const bool holds = test.less ? difference < 0 : difference > 0;
        above = holds != test.less;
        truth = holds != test.negate;
    }
};

bool isTraced(const RelationTest& test) { return test.trace & Trace::events; }
// The offset moves the border away from the present side. Above zero with size 0.01 it is -0.01,
// so value + 0.01 is compared and the truth stays until the value has fallen to about -0.01.
double signedOffset(const Comparison& now, double size) { return now.above ? -size : size; }

}    // namespace

static void registerTexts(const RelationTest& test) {
    if (isTraced(test)) eventRegisterExpression(test.number, test.relation, test.difference);
}

// An initialization meets every relation. Only a trace of its own shows those that are news.
static void logChange(const Relation& relation, const RelationTest& test, bool truth) {
    const bool news = !relation.evaluated || truth != (relation.state & 1);
    if (!isTraced(test) || (test.initCall && !(test.trace & Trace::initialization && news))) return;
    const std::string text = test.relation, difference = test.difference;
    modelMessage(clocSprintf("Expression %.400s became %s ( %.400s = %g )", text.c_str(),
                             truth ? "true" : "false", difference.c_str(), relation.value));
    eventLogWrite(EventRow::item, 0, EventKind::state, text, truth);
}

// The first evaluation in a call confirms the truth.
static void offsetOfConfirmed(Relation& relation, const RelationTest& test, const Comparison& now) {
    // Near zero the offset is the full epsilon, far away a millionth of it, and in between the old
    // one stays. With epsilon 1e-4 and largestEpsilon 1e-3, a size of 0.005 keeps it and 0.02 sets
    // 1e-10.
    const double size = std::abs(relation.value), epsilon = test.eventEpsilon;
    if (size < epsilon)
        relation.offset = signedOffset(now, epsilon);
    else if (size > test.largestEpsilon && size > 100 * epsilon)
        relation.offset = signedOffset(now, epsilon * 1e-6);
}

static void offsetOfChanged(Relation& relation, const RelationTest& test, const Comparison& now) {
    const double size = std::abs(relation.value), epsilon = test.eventEpsilon;
    // Further changes in a call keep at least this size. When late, it grows tenfold up to
    // largestEpsilon: from 1e-4 with a limit of 1e-2 it goes to 1e-3, then 1e-2, and stays there.
    double offset = std::max(std::abs(relation.offset), epsilon);
    if (!relation.evaluated) {
        offset = size >= 100 * epsilon ? epsilon * 1e-6 : epsilon;
    } else if (test.late && size < test.largestEpsilon) {
        // It switches again and again, and the event cannot end.
        offset = std::max(epsilon, std::min(10 * std::abs(relation.offset), test.largestEpsilon));
        if (offset > epsilon && isTraced(test))
            modelMessage(clocSprintf("Warning: Event epsilon of %.400s increased to %g.\n",
                                     std::string(test.relation).c_str(), offset));
    }
    relation.offset = signedOffset(now, offset);
}

bool eventRelationIndicatorScaled(Relation& relation, const RelationTest& test) {
    registerTexts(test);
    const Comparison now(relation.evaluated ? relation.value - relation.offset : relation.value, test);
    const bool changed = now.truth != (relation.state & 1);
    if (changed || test.initCall) {
        offsetOfChanged(relation, test, now);
        logChange(relation, test, now.truth);
    } else if (!relation.evaluated) {
        offsetOfConfirmed(relation, test, now);
    }
    relation.state = now.truth;
    return changed && !test.initCall;
}

// Relations that compute their crossing functions here

namespace {

// Bits of their state.
enum {
    truthBit = 0x1,
    wasLarge = 0x2,        // the difference was once farther than 0.1 from zero: events decide from then on
    contradicted = 0x4,    // before that, an evaluation gave the other truth
    savedShift = 4,        // the first two bits as they were before the event
    savedMark = 0x40,
    savedBits = 0x70
};

bool isLarge(const Relation& relation) { return std::abs(relation.value) > 0.1; }

}    // namespace

static int stateBeforeEvent(Relation& relation, const RelationTest& test) {
    if (!test.firstIteration || !test.eventMode || test.initCall) return 0;
    int& state = relation.state;
    // State 0x3 becomes 0x73: the low bits stay and are copied to 0x30, and the mark tells a saved
    // 0 from nothing saved.
    if (!relation.evaluated)
        state = (state & ~savedBits) | (state & (truthBit | wasLarge)) << savedShift | savedMark;
    return state & savedBits;
}

static void learnSize(Relation& relation, const RelationTest& test, const Comparison& now) {
    // One evaluation with the other truth ends the learning until an event or an initialization
    // clears the bit.
    if (relation.state & (wasLarge | contradicted)) return;
    if (now.truth != (relation.state & truthBit)) {
        relation.state |= contradicted;
    } else if (isLarge(relation)) {
        relation.state = now.truth | wasLarge;
        relation.offset = signedOffset(now, test.eventEpsilon);
    }
}

static void change(Relation& relation, const RelationTest& test, const Comparison& now) {
    offsetOfChanged(relation, test, now);
    logChange(relation, test, now.truth);
    const int large = isLarge(relation) || (relation.evaluated && relation.state & wasLarge);
    relation.state = now.truth | (large ? wasLarge : 0);
}

// No change in this evaluation. True: but since before the event.
static bool follow(Relation& relation, const RelationTest& test, const Comparison& now, int before) {
    const bool truthBefore = before >> savedShift & truthBit, largeBefore = before >> savedShift & wasLarge;
    // Small differences change the truth without a report. If > became true at 0.05 in the first
    // evaluation and a later one in this iteration gives 0.5, the state already agrees, but the
    // saved truth does not, so the change is reported now. Setting before to 0 drops the saved
    // bits and prevents a second report.
    const bool changed = before & savedMark && (largeBefore || isLarge(relation)) && now.truth != truthBefore;
    if (changed) {
        logChange(relation, test, now.truth);
        before = 0;
    }
    if (test.eventMode && !relation.evaluated) {
        if (!isLarge(relation)) relation.state &= ~wasLarge;
        offsetOfConfirmed(relation, test, now);
    }
    if (!(relation.state & wasLarge))
        relation.state = now.truth | (test.eventMode ? 0 : relation.state & contradicted);
    relation.state = (relation.state & ~savedBits) | before;
    return changed;
}

bool eventRelationIndicator(Relation& relation, const RelationTest& test, double* crossingFunctions) {
    registerTexts(test);
    const bool withOffset =
        relation.evaluated && (test.eventMode || test.initCall) && relation.state & wasLarge;
    const Comparison now(withOffset ? relation.value - relation.offset : relation.value, test);
    // This has to come before learnSize, which may overwrite the saved bits and set wasLarge.
    const int before = stateBeforeEvent(relation, test);
    if (test.allDemanded) learnSize(relation, test, now);

    // Between events a relation with wasLarge keeps its truth, and only its crossing function
    // shows that the difference went over the border.
    const bool switches = test.eventMode && (relation.state & wasLarge || isLarge(relation)) &&
                          now.truth != (relation.state & truthBit);
    bool changed = switches && !test.initCall;
    if (switches || test.initCall)
        change(relation, test, now);
    else
        changed = follow(relation, test, now, before);
    relation.evaluated = 1;

    // Positive as long as the truth stays.
    double distance = 0.1;
    // Without wasLarge the constant 0.1 never crosses zero. With it, a true < at -0.3 and an
    // offset of size 1e-4 gives 0.3001, and zero is reached when the value is 1e-4, just past the
    // border.
    if (relation.state & wasLarge) {
        const bool aboveKeeps = bool(relation.state & truthBit) == (test.less == test.negate);
        distance = std::abs(relation.offset) + (aboveKeeps ? relation.value : -relation.value);
    }
    crossingFunctions[0] = crossingFunctions[1] = distance;
    return changed;
}
