#pragma once
#include "visit_fields.h"
#include <vector>

// What DOPRI5 and DOPRI8 keep between calls.
struct DopriState {
    bool started = false;                             // the first step has been estimated
    double H = 0, HOLD = 0;                           // next step and last one, 0: none yet
    double ERROLD = 0;                                // error ratio of the last step
    double RTOL = 0, ATOL = 0;                        // of the last call
    int crowdedCalls = 0;                             // with TOUT nearer than half a step
    std::vector<double> stages;                       // the first one is the derivative at T
    std::vector<double> argument, solution, error;    // work space of a step
};

void visitFields(DopriState& s, auto&& visitor) {
    visitEach(s, visitor, s.started, s.H, s.HOLD, s.ERROLD, s.RTOL, s.ATOL, s.crowdedCalls, s.stages,
              s.argument, s.solution, s.error);
}
