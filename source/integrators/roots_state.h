#pragma once
#include "visit_fields.h"
#include <vector>

// What a search for state events leaves for the next one.
struct RootSearch {
    double T0 = 0;                        // all before is searched; after a root: the root
    double TLAST = 0;                     // T at the last return
    bool IRFND = false;                   // which was at a root
    std::vector<double> G0, G1, GX;       // crossing functions at T0, at the right end and between them
    std::vector<double> atSearchStart;    // G0 as it was, for those who watch
};

void visitFields(RootSearch& s, auto&& visitor) {
    visitEach(s, visitor, s.T0, s.TLAST, s.IRFND, s.G0, s.G1, s.GX, s.atSearchStart);
}
