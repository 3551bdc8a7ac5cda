/*
 * Decides which values may change only at events, so that the equations see constants in between.
 * The caller keeps the old value; an indicator compares it with the new one, overwrites it on a
 * change and writes a traced change to the event log. The sign and relation indicators switch with
 * hysteresis, so that noise around zero cannot cause one event after another. modelCheckRounding
 * builds on them: it keeps its value in a numbered relation and hands the solver two crossing
 * functions that show when the value expires.
 */
#include "dsmodel/event_values.h"
#include "diagnostics/event_log.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/model_error.h"
#include "dsmodel/relations.h"
#include "messages/log.h"
#include "messages/text_format.h"
#include <cmath>

static bool traced(const RelationTest& test) {
    return test.trace & Trace::events && (!test.initCall || test.trace & Trace::initialization);
}
static void log(const std::string& message, const std::string& text, int kind, double value = 0) {
    modelMessage(message);
    eventLogWrite(EventRow::item, 0, EventKind::state, text, kind, value);
}

// The new value is stored during the initialization too, but the result is then false, so the
// caller starts no event iteration for it.
bool eventRoundedChange(double& rounded, double x, Rounding rounding, const RelationTest& test) {
    eventRegisterExpression(test.number, test.relation, "");
    const double r = rounding(x);
    if (r == rounded) return false;
    rounded = r;
    if (traced(test)) {
        const std::string text = test.relation;
        log(clocSprintf("Expression %.400s became %g ( unrounded = %.12g )", text.c_str(), r, x), text,
            EventResult::value, r);
    }
    return !test.initCall;
}

bool eventSignIndicator(int& sign, double value, const RelationTest& test) {
    // It takes less to keep a sign than to get one.
    const auto isBeyond = [&](int side) {
        // With an epsilon of 1e-3, a sign of 0 becomes 1 when the value exceeds 9e-4 and then
        // stays 1 until the value falls to 1e-8 or below. A change from 1 straight to -1 needs a
        // value below -9e-4; anything between gives 0.
        return side * value > test.eventEpsilon * (sign == side ? 1e-5 : 0.9);
    };
    const int now = isBeyond(1) - isBeyond(-1);
    if (now == sign) return false;
    sign = now;
    if (traced(test)) {
        const std::string text = test.relation;
        const char* const signs[] = {"<", "==", ">"};
        const int kinds[] = {EventResult::negative, EventResult::zero, EventResult::positive};
        log("Expression " + text + clocSprintf(" became %g ( %s 0).", value, signs[now + 1]), text,
            kinds[now + 1]);
    }
    return !test.initCall;
}

bool eventSignIndicatorAdaptive(int& sign, double value, double& epsilon, const RelationTest& test) {
    // The test is shared and constant, so the caller's own epsilon goes into a copy.
    RelationTest withEpsilon = test;
    withEpsilon.eventEpsilon = epsilon;
    const bool changed = eventSignIndicator(sign, value, withEpsilon);
    // A change this close to zero suggests chattering, and a wider epsilon makes the next change
    // harder. Changes during the initialization are not reported by the indicator and leave
    // epsilon alone.
    if (changed && std::abs(value) < epsilon) {
        epsilon *= 10;
        modelMessage("Warning: Event epsilon of " + std::string(test.relation) +
                     clocSprintf(" increased to %g", epsilon));
    }
    return changed;
}

bool eventRelationSimple(Relation& relation, const RelationTest& test, double lastValue) {
    const double difference = relation.value - relation.offset;
    const bool truth = (test.less ? difference < 0 : difference > 0) != test.negate;
    const bool isFar = std::abs(relation.value) > 100 * test.eventEpsilon;
    // Far from zero the switching point moves almost onto lastValue, as there is no chattering to
    // fear there. With an epsilon of 1e-3, this begins where the value exceeds 0.1 in size, and
    // the distance becomes 1e-9.
    const double distance = test.eventEpsilon * (isFar ? 1e-6 : 1);
    const bool isAbove = truth == (test.less == test.negate);
    // The offset always goes to the other side of lastValue, for the next call to compare with.
    // For "x < 0" and an epsilon of 1e-3, it is -1e-3 while the relation is false and 1e-3 while
    // it is true. It has to be set before the return below, because the distance can change while
    // the truth does not.
    relation.offset = lastValue + (isAbove ? -distance : distance);
    if (truth == bool(relation.state)) return false;

    relation.state = truth;
    if (traced(test)) {
        const std::string text = test.relation, crossing = test.difference;
        log(clocSprintf("Expression %.400s became %s ( %.400s = %g )", text.c_str(), truth ? "true" : "false",
                        crossing.c_str(), relation.value),
            text, truth);
    }
    return !test.initCall;
}

bool eventBooleanChange(bool& last, bool value, const RelationTest& test) {
    if (value == last) return false;
    last = value;
    if (test.trace & Trace::events) {
        const std::string name = test.relation;
        log("Variable " + name + " changed to " + (value ? "true." : "false."), name, value);
    }
    return true;
}

double modelCheckRounding(ModelCallArguments& call, int number, double x, Rounding rounding, LateText text) {
    ModelInstance& m = call.instance;
    Relation& kept = numberedRelation(m, number);
    // Outside of event mode the kept value is returned even if x has left its interval. The
    // crossing functions then have the other sign, which is how the event gets noticed.
    if (m.eventModeWord) {
        const RelationTest test{.relation = text,
                                .difference = "",
                                .number = number,
                                .trace = call.IUSER->trace,
                                .initCall = m.initCallWord != 0};
        if (eventRoundedChange(kept.value, x, rounding, test)) m.iterateAgainWord = m.discreteChanged = 1;
        kept.offset = m.eventEpsilon;
    }
    kept.evaluated = 1;

    // The value lasts for an interval of length 1, which begins at it for floor and ends there for ceil.
    const double begin = kept.value - rounding(0.5);
    // Numbers count from 1 and own two elements of Z each. For floor, x = 2.3 and a kept 2, begin
    // is 2 and, apart from the offset, the two are -0.3 and 0.7. The first stays negative and the
    // second positive while x is inside; the offset widens the interval on both sides.
    call.Z[2 * number - 2] = begin - kept.offset - x;
    call.Z[2 * number - 1] = begin + 1 + kept.offset - x;
    return kept.value;
}

double modelCheckRounding(RelationNumber number, double x, Rounding rounding, LateText text) {
    ModelCallArguments* const call = runningCall();
    return call ? modelCheckRounding(*call, number, x, rounding, text) : rounding(x);
}

double modelCheckContinuity(bool enabled, LateText text, ContinuousValue& last, double value) {
    const ModelInstance& m = runningInstance();
    // Iterations of one event share exactly the same time. Values at the start time are exempt,
    // and the initial time of -1e33 keeps the first value from being compared.
    const bool sameEvent = last.time == m.modelTime && m.modelTime != m.startTime;
    // Relative for large values and absolute for small ones: from 4 to 5 the limit is 0.01, around
    // zero it is about 0.001.
    const double allowed = (std::abs(value) + 1 + std::abs(last.value)) * 0.001;
    if (enabled && sameEvent && std::abs(last.value - value) > allowed)
        modelError(clocSprintf("\nModel error - differentiated if-then-else was not continuous:\n %.400s\n"
                               " Value jumped from %g to %g.\n",
                               std::string(text).c_str(), last.value, value));
    last = {value, m.modelTime};
    return value;
}
