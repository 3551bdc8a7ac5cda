#pragma once
#include "visit_fields.h"
#include <vector>

// What MEXX keeps between calls. Columns of the extrapolation count from 1.
struct MexxState {
    static constexpr int maxColumns = 12;

    int NF1 = 0, NF4 = 0, NF5 = 0;    // states, constraints with their multipliers, invariants
    int KM = maxColumns, KC = 0,
        KK = 0;    // columns: at most, planned for the next step, and of the last one
    double H = 0, HMAX = 0;
    std::array<double, maxColumns + 1> HH = {}, W = {};    // by column: next step, work for a unit of time
    double ERR = 0, ERROLD = 0;                            // of the last column and the one before
    bool first = true;                                     // no step was tried since the start
    bool LASTREJ = false;                                  // the last step was rejected
    int NCONS = 0;                                         // rejections in a row

    std::vector<double> T;         // tableau, a row for each column: states, multipliers, derivatives
    std::vector<double> FL, CX;    // derivatives: f by multipliers, constraints and invariants by states
    std::vector<double> G, PD;     // factors of the matrices of the constraints and of the projection
    std::vector<int> pivotsG, pivotsPD;
    std::vector<double> SCAL;
    std::vector<double> xPrev, xCur, xNext, f, c, d, mu, candidate;    // work space
};

void visitFields(MexxState& s, auto&& visitor) {
    visitEach(s, visitor, s.NF1, s.NF4, s.NF5, s.KM, s.KC, s.KK, s.H, s.HMAX, s.HH, s.W, s.ERR, s.ERROLD,
              s.first, s.LASTREJ, s.NCONS, s.T, s.FL, s.CX, s.G, s.PD, s.pivotsG, s.pivotsPD, s.SCAL, s.xPrev,
              s.xCur, s.xNext, s.f, s.c, s.d, s.mu, s.candidate);
}
