#pragma once

// What DEABM keeps between calls.
struct DeabmState {};

template <class Visitor> void visitFields(DeabmState&, Visitor&&) {}
