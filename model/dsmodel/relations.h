#pragma once
#include "late_text.h"
#include "model_call.h"
#include "variables/variables.h"

enum class Is { greater, less, greaterOrEqual, lessOrEqual };

// What the model keeps for a relation. A number beyond those of its description is refused.
Relation& numberedRelation(ModelInstance& m, int number);

// The truth of a numbered relation. It changes at events only; the crossing functions tell the integrator
// when the next one is due. The texts are for the event log: "h < 0" and "(h)-(0)".
bool relation(ModelCallArguments& call, int number, double left, Is is, double right, LateText text,
              LateText difference);

// The same with crossing functions that rest until the sides were once farther than 0.1 apart. Between events
// it may answer anew as long as they rest, so it is not for discrete variables.
bool modelRelationCrossing(ModelCallArguments& call, int number, double left, Is is, double right,
                           LateText text, LateText difference);

// Something that happens once when a condition becomes true, at an event.
bool whenFires(ModelCallArguments& call, int clause, bool condition);

// One side of a relation in a component: a variable, a number, or a value with its text.
class Side {
public:
    Side(double number) : value(number) {}
    Side(const Real& variable) : Side(double(variable), variable, [](const void* s) { return name(s); }) {}
    template <class Text> Side(double value, const Text& text)
        : Side(value, text, [](const void* s) -> std::string { return *static_cast<const Text*>(s); }) {}
    operator std::string() const;

    const double value;

private:
    using Read = std::string (*)(const void*);
    template <class Source> Side(double value, const Source& source, Read read)
        : value(value), source(&source), read(read) {}
    static std::string name(const void* variable) { return nameOf(*static_cast<const Real*>(variable)); }
    const void* source = nullptr;
    Read read = nullptr;
};

// For components, in the call that runs just now. Outside of calls it is a plain comparison.
bool relation(RelationNumber number, const Side& left, Is is, const Side& right);
bool whenFires(const OwnClause& clause, bool condition);    // never outside of calls
bool modelRelationCrossing(RelationNumber number, const Side& left, Is is, const Side& right);
inline bool greater(RelationNumber number, const Side& left, const Side& right) {
    return relation(number, left, Is::greater, right);
}
