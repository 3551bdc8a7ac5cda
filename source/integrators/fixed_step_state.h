#pragma once
#include "visit_fields.h"
#include <vector>

// What the fixed-step methods keep between calls.
struct FixedStepState {
    std::vector<double> GOLD, GNEW;                // crossing functions at the start of a call and at T
    std::vector<double> stages, argument, next;    // work space of a step
};

void visitFields(FixedStepState& s, auto&& visitor) {
    visitEach(s, visitor, s.GOLD, s.GNEW, s.stages, s.argument, s.next);
}
