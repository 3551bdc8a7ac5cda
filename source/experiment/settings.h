/*
 * Holds three records of plain numbers with their defaults: the time span and accuracy of a run,
 * the tuning of the method, and the switches for output. Each compares field by field through its
 * defaulted ==. The visitFields overloads hand the fields of the first two, in the order of
 * declaration, to visitEach together with the caller's visitor.
 */
#pragma once
#include "visit_fields.h"

// The settings of a run, with the defaults of an experiment file. A host copies each record whole.

struct ExperimentValues {
    double StartTime = 0, StopTime = 0, Increment = 0;
    int nInterval = 100;
    double Tolerance = 1e-4, MaxFixedStep = 0;
    int Algorithm = 8;
    bool operator==(const ExperimentValues&) const = default;
};
// Counts 24 + 8 + 16 + 8 bytes, both ints being padded to 8, so a field that changes the size
// stops the build.
static_assert(sizeof(ExperimentValues) == 56);

struct MethodValues {
    int grid = 1, nt = 1, dense = 3, evgrid = 1, evu = 1, evuord = 0, error = 0, jac = 0;
    int xd0c = 0, f3 = 0, f4 = 0, f5 = 0, debug = 0, pdebug = 100, fmax = 0, ordmax = 0;
    double hmax = 0, hmin = 0, h0 = 0, teps = 2e-14, eveps = 1e-10;
    int eviter = 20;
    double delaym = 1e-6;
    int fexcep = 1;
    double tscale = 1;
    int shared = 1, memkey = 2473;
    bool operator==(const MethodValues&) const = default;
};
static_assert(sizeof(MethodValues) == 144);

struct OutputSettings {
    int lprec = 0, lx = 1, lxd = 0, lu = 0, ly = 1, lz = 0, lw = 1, la = 1, lperf = 0, levent = 0;
    int lres = 1, lshare = 0, lform = 1;
    bool operator==(const OutputSettings&) const = default;
};
static_assert(sizeof(OutputSettings) == 52);

void visitFields(ExperimentValues& e, auto&& visitor) {
    visitEach(e, visitor, e.StartTime, e.StopTime, e.Increment, e.nInterval, e.Tolerance, e.MaxFixedStep,
              e.Algorithm);
}
// A field left out of this list is not handed to the visitor.
void visitFields(MethodValues& m, auto&& visitor) {
    visitEach(m, visitor, m.grid, m.nt, m.dense, m.evgrid, m.evu, m.evuord, m.error, m.jac, m.xd0c, m.f3,
              m.f4, m.f5, m.debug, m.pdebug, m.fmax, m.ordmax, m.hmax, m.hmin, m.h0, m.teps, m.eveps,
              m.eviter, m.delaym, m.fexcep, m.tscale, m.shared, m.memkey);
}
