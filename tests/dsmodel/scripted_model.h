#pragma once
#include "dsmodel/model_with_vectors.h"
#include "models/record_flags.h"
#include <functional>

// What the runtime remembers of its variables.
struct ScriptedMemory {
    Remembered y = {}, a = {}, b = {};
};

// A model whose equations stand in the test. It has a parameter p = 3, a state x = 1, an output y = 2 and the
// auxiliary variables a = 0 and b = 0; "minus a" is another name of -a.
struct ScriptedModel : ModelWithVectors {
    using Equations = std::function<void(ModelCallArguments&)>;

    ScriptedModel(Equations equations, const ScriptedMemory& memory = {})
        : ModelWithVectors(description(std::move(equations), memory)) {}

    double &p = DP[0], &x = X[0], &y = Y[0], &a = W[0], &b = W[1];

private:
    static inline Equations script;
    static ModelDescription description(Equations equations, const ScriptedMemory& memory) {
        static ModelVariableRecord records[] = {
            {Flags::parameter, "p", "", 3, 0, 0, 0, 0},
            {Flags::state, "x", "", 1, 0, 0, 0, 0},
            {Flags::derivative, "der(x)", "", 0, 0, 0, 0, 0},
            {Flags::output, "y", "", 2, 0, 0, 0, 0},
            {Flags::auxiliary, "a", "", 0, 0, 0, 0, 0},
            {Flags::auxiliary, "b", "", 0, 0, 0, 0, 1},
            {Flags::aliasOfAuxiliary, "minus a", "", -1, 0, 0, 0, 0},
        };
        records[3].remembered = memory.y;
        records[4].remembered = memory.a;
        records[5].remembered = memory.b;
        script = std::move(equations);
        return {.variables = [] { return std::span<const ModelVariableRecord>(records); },
                .equations = [](ModelCallArguments& call) { script(call); }};
    }
};
