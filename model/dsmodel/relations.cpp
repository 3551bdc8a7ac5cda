/*
 * Gives numbered relations and when-clauses a truth that is kept in the model instance instead of
 * computed afresh at each use. A component enters through the overloads without call arguments,
 * which find the running call, wrap the sides as texts and hand on to the overloads with them.
 * There compare stores value and scale, an indicator function decides the state, and its lowest
 * bit is the answer. A change sets iterateAgainWord to ask for another pass. When-clauses build on
 * such conditions with armed and armedNext; modelPreUpdate copies the second into the first when
 * an event pass ends.
 */
#include "dsmodel/relations.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/relation_indicators.h"
#include "messages/text_format.h"

static bool isLess(Is is) { return is == Is::less || is == Is::greaterOrEqual; }
static bool isNegated(Is is) { return is == Is::greaterOrEqual || is == Is::lessOrEqual; }

// What the model keeps for one of its relations or when-clauses.
static auto& numbered(auto& list, int place, const char* what, int number) {
    // The sign is tested before the cast: relation number 0 gives place -1, which would be huge as
    // size_t. Relations count from 1, when-clauses from 0.
    if (place >= 0 && size_t(place) < list.size()) return list[place];
    throw std::out_of_range(
        clocSprintf("%s %d is beyond the %d of the model's description", what, number, int(list.size())));
}

Relation& numberedRelation(ModelInstance& m, int number) {
    return numbered(m.relations, number - 1, "Relation", number);
}

static Relation& compare(ModelCallArguments& call, int number, double left, double right) {
    Relation& relation = numberedRelation(call.instance, number);
    // The larger of 1 and the size of left: -250 gives 250, 0.3 gives 1. modelRelation multiplies
    // its distances by it, so they grow with large values and do not shrink for small ones.
    relation.scale = left > 1 ? left : -left > 1 ? -left : 1;
    relation.value = left - right;
    return relation;
}

static void modelRelation(ModelCallArguments& call, int number, Is is, const LateText& text,
                          const LateText& difference) {
    ModelInstance& m = call.instance;
    // Needs no range check, since compare has put the same number through numberedRelation before.
    Relation& relation = m.relations[number - 1];
    const RelationTest test{.relation = text,
                            .difference = difference,
                            .number = number,
                            .less = isLess(is),
                            .negate = isNegated(is),
                            .eventEpsilon = m.eventEpsilon * relation.scale,
                            .largestEpsilon = 1e-4 * relation.scale,
                            .trace = call.IUSER->trace,
                            .initCall = m.initCallWord != 0,
                            .late = m.eventIteration > 5};
    if (eventRelationIndicatorScaled(relation, test)) m.iterateAgainWord = m.discreteChanged = 1;
}

bool relation(ModelCallArguments& call, int number, double left, Is is, double right, LateText text,
              LateText difference) {
    Relation& relation = compare(call, number, left, right);
    if (call.instance.eventModeWord) modelRelation(call, number, is, text, difference);
    // Relation 3 owns Z[4] and Z[5], and both get the same function here. This follows the test,
    // so the offset is the one that holds after it.
    call.Z[2 * number - 2] = call.Z[2 * number - 1] = relation.value - relation.offset;
    relation.evaluated = 1;
    return relation.state & 1;
}

bool modelRelationCrossing(ModelCallArguments& call, int number, double left, Is is, double right,
                           LateText text, LateText difference) {
    ModelInstance& m = call.instance;
    Relation& relation = compare(call, number, left, right);
    // Unlike in modelRelation the distance is not scaled, and the test runs between events too, so
    // it has to be told eventMode.
    const RelationTest test{.relation = text,
                            .difference = difference,
                            .number = number,
                            .less = isLess(is),
                            .negate = isNegated(is),
                            .eventEpsilon = m.eventEpsilon,
                            .trace = call.IUSER->trace,
                            .initCall = m.initCallWord != 0,
                            .eventMode = m.eventModeWord != 0,
                            .allDemanded = call.demandLevel == Demand::crossings,
                            .firstIteration = m.eventIteration == 1,
                            .late = m.eventIteration > 5};
    // Sets crossingSeen where the plain relation sets discreteChanged.
    if (eventRelationIndicator(relation, test, call.Z + 2 * number - 2))
        m.iterateAgainWord = m.crossingSeen = 1;
    return relation.state & 1;
}

bool whenFires(ModelCallArguments& call, int clause, bool condition) {
    ModelInstance& m = call.instance;
    WhenClause& w = numbered(m.whenClauses, clause, "When-clause", clause);
    // A condition that holds at the start leaves the clause unarmed: it must become false before
    // the clause can fire.
    if (m.initCallWord) w.armed = w.armedNext = !condition;
    if (!condition) {
        // Notes the arming for later. The clause is not armed in the midst of a pass, but when
        // modelPreUpdate ends one at an event.
        if (!w.armed) w.armedNext = 1;
        return false;
    }
    if (!w.armed || !m.eventModeWord) return false;
    m.iterateAgainWord = 1;
    // armed itself stays set, so a second question in the same pass gets the same answer. The next
    // pass finds it cleared and does not fire again.
    w.armedNext = 0;
    return true;
}

// Components

Side::operator std::string() const { return read ? read(source) : clocSprintf("%G", value); }

namespace {

// Joins the texts only when a string is wanted. It holds references, so both sides must outlive
// it, as the parameters of the functions below do.
struct Sides {
    const Side &left, &right;
    const char *before, *between, *after;
    operator std::string() const {
        const std::string text = before + std::string(left) + between + std::string(right) + after;
        // A longer text is cut to 400 characters, the last three being dots.
        return text.size() > 400 ? text.substr(0, 397) + "..." : text;
    }
};

bool plain(double left, Is is, double right) {
    switch (is) {
    case Is::greater: return left > right;
    case Is::less: return left < right;
    case Is::greaterOrEqual: return left >= right;
    default: return left <= right;
    }
}

const char* symbol(Is is) {
    // Indexed by the enumerator, so the order must be that of Is.
    static const char* const symbols[] = {" > ", " < ", " >= ", " <= "};
    return symbols[int(is)];
}

}    // namespace

bool relation(RelationNumber number, const Side& left, Is is, const Side& right) {
    ModelCallArguments* const call = runningCall();
    // Without a call there is no stored state: the sides are compared directly and the number
    // plays no part.
    if (!call) return plain(left.value, is, right.value);
    const Sides text{left, right, "", symbol(is), ""}, difference{left, right, "(", ")-(", ")"};
    return relation(*call, number, left.value, is, right.value, text, difference);
}

bool modelRelationCrossing(RelationNumber number, const Side& left, Is is, const Side& right) {
    ModelCallArguments* const call = runningCall();
    if (!call) return plain(left.value, is, right.value);
    const Sides text{left, right, "", symbol(is), ""}, difference{left, right, "(", ") - (", ")"};
    return modelRelationCrossing(*call, number, left.value, is, right.value, text, difference);
}

bool whenFires(const OwnClause& clause, bool condition) {
    ModelCallArguments* const call = runningCall();
    if (!call) return false;
    const bool fires = whenFires(*call, clause, condition);
    const ModelInstance& m = call->instance;
    // The truth of relation() turns at events only, so an armed clause whose condition holds
    // between events depends on something else. Calls with valuesSet are exempt.
    if (condition && !m.eventModeWord && !call->IUSER->valuesSet && m.whenClauses[clause].armed)
        throw std::logic_error(numberedName(Numbered::whenClause, clause) +
                               " fires between events: its condition is no relation");
    return fires;
}
