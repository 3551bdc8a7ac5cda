#pragma once

// What LSODE and LSODAR keep between calls.
struct integNordsieckState {};

template <class Visitor> void visitFields(integNordsieckState&, Visitor&&) {}
