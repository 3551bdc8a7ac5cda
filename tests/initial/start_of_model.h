#pragma once
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "initial/initial_values.h"
#include "models/models.h"
#include "models/record_flags.h"
#include "simulation/run_input.h"
#include "simulation/run_of_model.h"

// A model whose equations a test writes: x' = F, y, and c, which nothing computes.
inline std::function<void(ModelCallArguments&)> written;
inline const ModelVariableRecord writtenVariables[] = {
    {Flags::parameter, "p", "", 2, 0, 0, 0, 0},       {Flags::state, "x", "", 1, 0, 0, 4, 0},
    {Flags::derivative, "der(x)", "", 0, 0, 0, 0, 0}, {Flags::output, "y", "", 0, 0, 0, 0, 0},
    {Flags::auxiliary, "c", "", 0.25, 0, 0, 0, 0},
};
inline const ModelDescription writtenModel{
    .variables = [] { return std::span<const ModelVariableRecord>(writtenVariables); },
    .equations =
        [](ModelCallArguments& call) {
            sections(call, [&] {
                if (openLevel(call, 2)) written(call);
                modelPreUpdate(call, SectionEnd::simulation);
            });
        },
    .relations = 1,
    .whenClauses = 1};

// The start values of a small model.
struct Start : RunOfModel {
    explicit Start(const ModelDescription& model) : RunOfModel(model), input(simInputFromInstance()) {}
    void set(const char* name, int kind, double value, double weight = 0) {
        InitialVariable& v = find(input, name);
        v.kind = int8_t(kind);
        v.value = value;
        v.weight = weight;
    }
    int compute(bool defaultKinds = false) {
        simInputApply(input);
        return ivpCompute(input, defaultKinds);
    }
    double value(const char* name) { return find(input, name).value; }

    SimInput input;
};

inline const int fixed = InitialKind::fixed, wanted = InitialKind::desired, unknown = InitialKind::free,
                 continuing = InitialKind::continuing;
