#pragma once
#include "dsmodel/model_with_vectors.h"
#include "models/record_flags.h"
#include <functional>

// A model whose equations stand in the test. It has a parameter p = 3, a state x = 1, an output y = 2 and the
// auxiliary variables a = 0 and b = 0; "minus a" is another name of -a.
struct ScriptedModel : ModelWithVectors {
    using Equations = std::function<void(ModelCallArguments&)>;

    ScriptedModel(Equations equations, ModelDescription description = {})
        : ModelWithVectors(complete(std::move(equations), description)) {}

    double &p = DP[0], &x = X[0], &y = Y[0], &a = W[0], &b = W[1];

private:
    static inline Equations script;
    static ModelDescription complete(Equations equations, ModelDescription description) {
        static const ModelVariableRecord records[] = {
            {Flags::parameter, "p", "", 3, 0, 0, 0, 0},
            {Flags::state, "x", "", 1, 0, 0, 0, 0},
            {Flags::derivative, "der(x)", "", 0, 0, 0, 0, 0},
            {Flags::output, "y", "", 2, 0, 0, 0, 0},
            {Flags::auxiliary, "a", "", 0, 0, 0, 0, 0},
            {Flags::auxiliary, "b", "", 0, 0, 0, 0, 1},
            {Flags::aliasOfAuxiliary, "minus a", "", -1, 0, 0, 0, 0},
        };
        script = std::move(equations);
        description.variables = [] { return std::span<const ModelVariableRecord>(records); };
        description.equations = [](ModelCallArguments& call) { script(call); };
        return description;
    }
};
