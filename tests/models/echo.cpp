/*
 * Lets a state change against the value it had 0.3 s before: der(x) = -x(t - 0.3). Evaluating it
 * hands the present time and x to delay 0 of the instance, for which the description asks with
 * delays = 1.
 */
#include "dsblock5/delay.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "models/models.h"
#include "models/record_flags.h"

static std::span<const ModelVariableRecord> variables() {
    static const ModelVariableRecord records[] = {
        {Flags::state, "x", "State", 1, 0, 0, 0, 0},
        {Flags::derivative, "der(x)", "der(State) [1/s]", 0, 0, 0, 0, 0},
    };
    return records;
}

static void equations(ModelCallArguments& call) {
    sections(call, [&] {
        if (openLevel(call, 2))
            call.F[0] = -delayContinuous(call.instance.delays, 0, 0.3, 0.3, call.time, call.X[0], "x");
        modelPreUpdate(call, SectionEnd::simulation);
    });
}

const ModelDescription echoModel{
    .variables = variables, .equations = equations, .delays = 1, .experiment = {.StopTime = 1}};
