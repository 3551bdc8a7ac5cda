#include "dsmodel/relations.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "models/models.h"
#include "models/record_flags.h"

static std::span<const ModelVariableRecord> variables() {
    static const ModelVariableRecord records[] = {
        {Flags::state, "x", "How long the gate was open [s]", 0, 0, 0, 0, 0},
        {Flags::derivative, "der(x)", "der(How long the gate was open) [1]", 0, 0, 0, 0, 0},
        {Flags::input, "u", "Above 0.5 the gate is open", 0, 0, 0, 0, 0},
    };
    return records;
}

static void equations(ModelCallArguments& call) {
    sections(call, [&] {
        if (openLevel(call, 2))
            call.F[0] = relation(call, 1, call.U[0], Is::greater, 0.5, "u > 0.5", "(u)-(0.5)");
        modelPreUpdate(call, SectionEnd::simulation);
    });
}

const ModelDescription gateModel{
    .variables = variables, .equations = equations, .relations = 1, .experiment = {.StopTime = 1}};
