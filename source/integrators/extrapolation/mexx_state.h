#pragma once

// What MEXX keeps between calls.
struct MexxState {};

template <class Visitor> void visitFields(MexxState&, Visitor&&) {}
