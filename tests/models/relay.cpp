/*
 * Gives a state the slope x - 1.5 up to 1 and x - 3 above it. The root of the lower branch, 1.5,
 * lies where the upper one applies, so a search for the equilibrium from x = 0 has to cross the
 * switch to reach x = 3.
 */
#include "dsmodel/relations.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "models/models.h"
#include "models/record_flags.h"

static std::span<const ModelVariableRecord> variables() {
    static const ModelVariableRecord records[] = {
        {Flags::state, "x", "State", 0, 0, 0, 0, 0},
        {Flags::derivative, "der(x)", "der(State) [1/s]", 0, 0, 0, 0, 0},
    };
    return records;
}

static void equations(ModelCallArguments& call) {
    sections(call, [&] {
        const double x = call.X[0];
        if (openLevel(call, 2))
            call.F[0] = x - (relation(call, 1, x, Is::greater, 1, "x > 1", "(x)-(1)") ? 3 : 1.5);
        modelPreUpdate(call, SectionEnd::simulation);
    });
}

const ModelDescription relayModel{
    .variables = variables, .equations = equations, .relations = 1, .experiment = {.StopTime = 1}};
