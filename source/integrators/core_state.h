/*
 * Holds a separate record for each family of methods, so that the values of one do not overwrite
 * those of another.
 */
#pragma once
#include "integrators/bdf/bdf_state.h"
#include "integrators/deabm/deabm_state.h"
#include "integrators/dopri/dopri_state.h"
#include "integrators/extrapolation/mexx_state.h"
#include "integrators/fixed_step_state.h"
#include "integrators/grk4t_state.h"
#include "integrators/nordsieck/nordsieck_state.h"
#include "visit_fields.h"

// What the integration methods keep between calls.
struct CoreState {
    DeabmState deabm;
    integNordsieckState nordsieck;
    DopriState dopri;
    Grk4tState grk4t;
    BdfState bdf;
    MexxState mexx;
    FixedStepState fixedStep;
};

// A new member must be added here as well, or visitors that copy or store a call will miss it.
void visitFields(CoreState& s, auto&& visitor) {
    visitEach(s, visitor, s.deabm, s.nordsieck, s.dopri, s.grk4t, s.bdf, s.mexx, s.fixedStep);
}
