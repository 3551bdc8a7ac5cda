#pragma once

// What DASSL, IDASSL and ODASSL keep between calls.
struct BdfState {};

template <class Visitor> void visitFields(BdfState&, Visitor&&) {}
