#pragma once
#include "visit_fields.h"
#include <vector>

// What GRK4T keeps between calls.
struct Grk4tState {
    enum Known { nothing, slopes, jacobian, timeDerivative };    // at T, each with those before

    bool started = false;
    double direction = 1, H = 0;    // the next step; 0 until one was accepted
    Known known = nothing;
    bool rejected = false;    // the last attempt: the next step does not grow
    bool goesBack = false;    // the next call goes on from before T
    double TBACK = 0;
    std::vector<double> YBACK;
    int cutSteps = 0;            // by outputs, to less than 0.8
    bool denseOutput = false;    // that was said

    std::vector<double> f, ft, J, matrix, k, argument, weights, error;
    std::vector<int> pivots;
};

void visitFields(Grk4tState& s, auto&& visitor) {
    visitEach(s, visitor, s.started, s.direction, s.H, s.known, s.rejected, s.goesBack, s.TBACK, s.YBACK,
              s.cutSteps, s.denseOutput, s.f, s.ft, s.J, s.matrix, s.k, s.argument, s.weights, s.error,
              s.pivots);
}
