#pragma once
#include "visit_fields.h"
#include <vector>

// The model linearized where it is now: xd = A x + B u, y = C x + D u, column by column.
struct InstanceJacobian {
    int nx = 0, nu = 0, ny = 0;
    std::vector<double> A, B, C, D;
    bool outdated = true;
};

// Where the outputs were before. They are computed when somebody asks how they change. The vectors keep their
// sizes: hosts may keep room for images of snapshots.
struct PreviousOutputs {
    std::vector<double> point;    // time, states, inputs
    std::vector<double> DP, Y;
    bool parametersChanged = false, known = false;    // DP and Y hold something
};

// What the services for a host keep between its calls.
struct ServicesState {
    bool stringsOpen = false;    // the host may read and replace the texts of the string parameters
    InstanceJacobian jacobian;
    PreviousOutputs previousOutputs;
};

void visitFields(InstanceJacobian& j, auto&& visitor) {
    visitEach(j, visitor, j.nx, j.nu, j.ny, j.A, j.B, j.C, j.D, j.outdated);
}
void visitFields(PreviousOutputs& o, auto&& visitor) {
    visitEach(o, visitor, o.point, o.DP, o.Y, o.parametersChanged, o.known);
}
void visitFields(ServicesState& s, auto&& visitor) {
    visitEach(s, visitor, s.stringsOpen, s.jacobian, s.previousOutputs);
}
