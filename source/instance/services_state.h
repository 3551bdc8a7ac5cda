#pragma once
#include "visit_fields.h"
#include <vector>

// The model linearized where it is now: xd = A x + B u, y = C x + D u, column by column.
struct InstanceJacobian {
    int nx = 0, nu = 0, ny = 0;
    std::vector<double> A, B, C, D;
    bool outdated = true;
};

// Where the outputs were before. They are computed when somebody asks how they change.
struct PreviousOutputs {
    std::vector<double> point;    // time, states, inputs
    std::vector<double> DP;
    std::vector<double> Y;    // if somebody has asked
};

// What the services for a host keep between its calls.
struct ServicesState {
    bool stringsOpen = false;    // the host may read and replace the texts of the string parameters
    InstanceJacobian jacobian;
    PreviousOutputs previousOutputs;
};

// What can be computed again is left out: snapshots have the same size whatever the host has asked for.
void visitFields(PreviousOutputs& o, auto&& visitor) { visitEach(o, visitor, o.point, o.DP, leftOut(o.Y)); }
void visitFields(ServicesState& s, auto&& visitor) {
    visitEach(s, visitor, s.stringsOpen, s.previousOutputs, leftOut(s.jacobian));
}
