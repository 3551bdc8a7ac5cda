/*
 * Solves a nonlinear start equation by Newton's method with homotopy, takes the start value of x
 * from it, and then integrates der(x) = -y, where y solves y + y^3 = x. With a = 3 the start gives
 * s = 3 and x = 2, hence y = 1 and a first slope of -1.
 */
#include "dsmodel/homotopy.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "models/models.h"
#include "models/record_flags.h"
#include <cmath>

static std::span<const ModelVariableRecord> variables() {
    static const ModelVariableRecord records[] = {
        {Flags::parameter, "a", "Where the actual start equation is solved", 3, 0, 0, 0, 0},
        {Flags::parameter | Flags::integer, "steps", "Evaluations that a solution may take", 20, 0, 0, 0, 1},
        {Flags::state, "x", "State", 0, 0, 0, 0, 0},
        {Flags::derivative, "der(x)", "der(State) [1/s]", 0, 0, 0, 0, 0},
        {Flags::auxiliary, "s", "Unknown of the start equation", 0, 0, 0, 0, 0, {.atStart = true}},
        {Flags::auxiliary, "y", "Unknown of y + y^3 = x", 0, 0, 0, 0, 1},
    };
    return records;
}

// Newton's method for 0 = homotopy(atan(s - a), s - 1). Without homotopy it diverges from s = 0.
static bool solveStart(ModelInstance& m, double& s, double a, double steps) {
    // Counts evaluations, not updates: with steps = 1 only the given s is tested.
    for (int i = 0; i < steps && i < 1000; i++) {
        const double residual = modelHomotopy(std::atan(s - a), s - 1, m);
        if (std::fabs(residual) < 1e-12) return true;
        // The derivative is blended in the same way as the residual: 1 / (1 + (s - a)^2) belongs
        // to atan(s - a), and 1 to s - 1.
        s -= residual / modelHomotopy(1 / (1 + (s - a) * (s - a)), 1, m);
    }
    return false;
}

static void equations(ModelCallArguments& call) {
    sections(call, [&] {
        double &x = call.X[0], &s = call.W[0], &y = call.W[1];
        const double a = call.DP[0], steps = call.DP[1];
        if (openStartValues(call)) s = 0;
        if (openInitialEquations(call)) {
            if (!solveStart(call.instance, s, a, steps)) {
                call.instance.errorCode = Status::modelError;
                return;
            }
            x = s - 1;
            if (!endOfInitialization(call)) return;
        }
        if (openLevel(call, 2)) {
            // Closed form of the only real root, so no iteration is needed: x = 2 gives
            // asinh(5.196) / 3 = 0.783, its sinh is 0.866, and y = 1.
            y = 2 / std::sqrt(3) * std::sinh(std::asinh(1.5 * std::sqrt(3) * x) / 3);
            call.F[0] = -y;
        }
        modelPreUpdate(call, SectionEnd::simulation);
    });
}

const ModelDescription homotopyModel{
    .variables = variables, .equations = equations, .experiment = {.StopTime = 2}};
