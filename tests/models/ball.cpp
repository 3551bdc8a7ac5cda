/*
 * Simulates a ball dropped from 1 m: height and velocity are the states, and when the height falls
 * below 0 the velocity is reversed and reduced. The last number of each record is the variable's
 * place in its vector, such as DP[2] for bounces, so records and equations must change together.
 */
#include "dsmodel/relations.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "dsmodel/termination.h"
#include "models/models.h"
#include "models/record_flags.h"

static std::span<const ModelVariableRecord> variables() {
    static const ModelVariableRecord records[] = {
        {Flags::parameter, "g", "Gravity [m/s2]", 9.81, 0, 0, 0, 0},
        {Flags::parameter, "e", "Part of the speed that a bounce leaves [1]", 0.8, 0, 1, 0, 1},
        {Flags::parameter | Flags::integer, "bounces", "The run ends with this one; 0: never", 0, 0, 0, 0, 2},
        {Flags::state, "h", "Height [m]", 1, 0, 0, 0, 0},
        {Flags::derivative, "der(h)", "der(Height) [m/s]", 0, 0, 0, 0, 0},
        {Flags::state, "v", "Velocity [m/s]", 0, 0, 0, 0, 1},
        {Flags::derivative, "der(v)", "der(Velocity) [m/s2]", 0, 0, 0, 0, 1},
        {Flags::auxiliary, "energy", "Energy [J]", 0, 0, 0, 0, 0},
        {Flags::auxiliary | Flags::constant, "mass", "Mass [kg]", 0.25, 0, 0, 0, 1},
        {Flags::auxiliary | Flags::integer, "count", "Bounces so far", 0, 0, 0, 0, 2},
        {Flags::output, "height", "Height [m]", 0, 0, 0, 0, 0},
    };
    return records;
}

static void equations(ModelCallArguments& call) {
    sections(call, [&] {
        double &h = call.X[0], &v = call.X[1], &energy = call.W[0], &mass = call.W[1], &count = call.W[2];
        const double g = call.DP[0], e = call.DP[1], bounces = call.DP[2];
        if (openInitialEquations(call)) count = 0;
        if (openLevel(call, 1)) call.Y[0] = h;
        if (openLevel(call, 2)) {
            call.F[0] = v;
            call.F[1] = -g;
        }
        if (openLevel(call, 3)) energy = mass * (v * v / 2 + g * h);
        if (openLevel(call, 4) && whenFires(call, 0, relation(call, 1, h, Is::less, 0, "h < 0", "(h)-(0)"))) {
            // With e = 0.8 a ball that arrives at -4.43 m/s leaves at 3.54 m/s.
            v = -e * v;
            count += 1;
            // Reports that a state has jumped, so that the integrator doesn't carry on with its
            // past from before the bounce.
            call.instance.whenFired = 1;
            // count is at least 1 here, so bounces = 0 never matches.
            if (count == bounces) modelTerminate("last bounce");
        }
        modelPreUpdate(call, SectionEnd::simulation);
    });
}

// The counts have to cover the numbers used in the equations: relation 1 and when clause 0, one of
// each.
const ModelDescription ballModel{.variables = variables,
                                 .equations = equations,
                                 .relations = 1,
                                 .whenClauses = 1,
                                 .experiment = {.StopTime = 2, .nInterval = 100}};
