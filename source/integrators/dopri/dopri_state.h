#pragma once

// What DOPRI5 and DOPRI8 keep between calls.
struct DopriState {};

template <class Visitor> void visitFields(DopriState&, Visitor&&) {}
