#pragma once
#include "visit_fields.h"
#include <vector>

// An impulse makes two values equal, or a value zero, or belongs to a condition that has changed.
struct Impulse {
    enum Kind { none, symmetric, positive, leaving, entering };
    int kind = none, previousKind = none;    // the previous one tells the side of the condition
    double v1 = 0, v2 = 0;
};
void visitFields(Impulse& i, auto&& visitor) { visitEach(i, visitor, i.kind, i.previousKind, i.v1, i.v2); }

struct ImpulseState {
    std::vector<Impulse> impulses;
    int trace = 0;
    bool handling = false;     // the model reports its impulses
    bool keepKinds = false;    // conditions count as they were when the handling began
    int handled = -1;          // the impulse that acts, to see what it does
    bool edgesAct = false;
    double fraction = 0;    // of the edges that is over already
};
void visitFields(ImpulseState& s, auto&& visitor) {
    visitEach(s, visitor, s.impulses, s.fraction,
              leftOut(s.trace, s.handling, s.keepKinds, s.handled, s.edgesAct));
}
