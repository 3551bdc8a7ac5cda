/*
 * Integrates two coupled linear equations whose solutions combine a slow e^-t with a fast
 * e^-1000t, and hands over their constant Jacobian when asked.
 */
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "models/models.h"
#include "models/record_flags.h"
#include <algorithm>

static std::span<const ModelVariableRecord> variables() {
    static const ModelVariableRecord records[] = {
        {Flags::state, "x1", "e^-t + e^-1000t", 2, 0, 0, 0, 0},
        {Flags::derivative, "der(x1)", "", 0, 0, 0, 0, 0},
        {Flags::state, "x2", "e^-t - e^-1000t", 0, 0, 0, 0, 1},
        {Flags::derivative, "der(x2)", "", 0, 0, 0, 0, 1},
    };
    return records;
}

static void equations(ModelCallArguments& call) {
    static const double matrix[] = {-500.5, 499.5, 499.5, -500.5};
    sections(call, [&] {
        if (openLevel(call, 2)) {
            // The matrix is stored by columns. At the start, with X = {2, 0}, the slopes are -1001
            // and 999. The sum x1 + x2 decays with rate 1, the difference x1 - x2 with rate 1000.
            for (int i = 0; i < 2; i++) call.F[i] = matrix[i] * call.X[0] + matrix[2 + i] * call.X[1];
            if (call.jacobian && call.jacobian->A) std::ranges::copy(matrix, call.jacobian->A);
        }
        modelPreUpdate(call, SectionEnd::simulation);
    });
}

const ModelDescription stiffModel{
    .variables = variables, .equations = equations, .analyticJacobian = true, .experiment = {.StopTime = 1}};
