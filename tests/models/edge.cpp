/*
 * Moves a state along with time, from 0 with slope 1, and raises a model error once it exceeds p.
 * With p = 0.55 and a stop time of 1 a run meets the error about halfway.
 */
#include "dsmodel/model_error.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "models/models.h"
#include "models/record_flags.h"

static std::span<const ModelVariableRecord> variables() {
    static const ModelVariableRecord records[] = {
        {Flags::parameter, "p", "The model fails beyond it", 0.55, 0, 0, 0, 0},
        {Flags::state, "x", "The time since the start", 0, 0, 0, 0, 0},
        {Flags::derivative, "der(x)", "der(The time since the start)", 0, 0, 0, 0, 0},
    };
    return records;
}

static void equations(ModelCallArguments& call) {
    sections(call, [&] {
        if (openLevel(call, 2)) {
            // Equality still passes. A point that the integrator merely tries counts as much as an
            // accepted step.
            if (call.X[0] > call.DP[0]) modelError("x is beyond p");
            call.F[0] = 1;
        }
        modelPreUpdate(call, SectionEnd::simulation);
    });
}

const ModelDescription edgeModel{
    .variables = variables, .equations = equations, .experiment = {.StopTime = 1}};
