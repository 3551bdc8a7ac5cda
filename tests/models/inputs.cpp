/*
 * Moves one state by the input u1 and by a constant that a time event switches on at tOn, while
 * the input u2 goes straight to the output. On request the equations also deliver the Jacobian,
 * whose matrices repeat the factors of the equations and must change with them.
 */
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "dsmodel/time_events.h"
#include "models/models.h"
#include "models/record_flags.h"

static std::span<const ModelVariableRecord> variables() {
    static const ModelVariableRecord records[] = {
        {Flags::parameter, "tOn", "When the constant input is switched on [s]", 1.5, 0, 0, 0, 0},
        {Flags::state, "x", "State", 0, 0, 0, 0, 0},
        {Flags::derivative, "der(x)", "der(State) [1/s]", 0, 0, 0, 0, 0},
        {Flags::input, "u1", "Input that moves the state", 0, 0, 0, 0, 0},
        {Flags::input, "u2", "Input that the output shows at once", 0, 0, 0, 0, 1},
        {Flags::output, "y", "x + 4 u2", 0, 0, 0, 0, 0},
        {Flags::auxiliary | Flags::boolean, "on", "time >= tOn", 0, 0, 0, 0, 0},
    };
    return records;
}

// Holds what the time event has to remember between calls; the description hands out its bytes as
// the memory of the model.
static struct { int on; } kept;

static void putElements(double* matrix, std::initializer_list<double> elements) {
    // A matrix may be null, and is then skipped, so the caller can ask for some of the four alone.
    if (matrix) std::copy(elements.begin(), elements.end(), matrix);
}

static void equations(ModelCallArguments& call) {
    sections(call, [&] {
        const double x = call.X[0], u1 = call.U[0], u2 = call.U[1], tOn = call.DP[0];
        if (openLevel(call, 1) && !call.unseen) call.Y[0] = x + 4 * u2;
        if (openLevel(call, 2)) {
            double& on = call.W[0];
            on = modelTimeEvent(call, tOn, kept.on);
            call.F[0] = -2 * x + 3 * u1 + 2 * on;
            if (call.jacobian) {
                // The switched constant has no part in the matrices. The zeros in B and D say that
                // u2 doesn't act on the state, nor u1 directly on the output.
                putElements(call.jacobian->A, {-2});
                putElements(call.jacobian->B, {3, 0});
                putElements(call.jacobian->C, {1});
                putElements(call.jacobian->D, {0, 4});
            }
        }
        modelPreUpdate(call, SectionEnd::simulation);
    });
}

const ModelDescription inputsModel{.variables = variables,
                                   .equations = equations,
                                   .analyticJacobian = true,
                                   .experiment = {.StopTime = 2},
                                   .memory = std::as_writable_bytes(std::span(&kept, 1))};
