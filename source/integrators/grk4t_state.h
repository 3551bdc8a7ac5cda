#pragma once

// What GRK4T keeps between calls.
struct Grk4tState {};

template <class Visitor> void visitFields(Grk4tState&, Visitor&&) {}
