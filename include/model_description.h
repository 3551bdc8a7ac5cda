#pragma once
#include "model_call.h"
#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

// A variable as the runtime declares it. The texts live as long as the model.
struct ModelVariableRecord {
    int32_t flags;
    std::string_view name, description;
    double start, min, max, nominal;
    int32_t index;
};

enum class Change { signal, state, startFlag, crossing };
struct DiscreteVariable {
    const char* name;
    Change change;
};
struct HistoryVariable {
    const char *name, *firstGuess;
    int level;
};
struct StateEffect {
    const char* state;
    std::span<const char* const> derivatives;
};
struct DefaultExperiment {
    double StopTime = 0, Increment = 0, Tolerance = 1e-4;
    int nInterval = 100;
};

// All that the runtime knows of a model.
struct ModelDescription {
    std::span<const ModelVariableRecord> (*variables)() = {};    // a constant table, or collected at first
    void (*equations)(ModelCallArguments&) = {};                 // one pass over the model
    int relations = 0, predictedRelations = 0, whenClauses = 0, samples = 0, delays = 0, nonlinearSystems = 0;
    int modelType = 0;
    bool stepEvents = false, analyticJacobian = false;
    std::span<const DiscreteVariable> discreteVariables = {};    // name, and what a change sets
    std::span<const HistoryVariable> solutionHistory = {};    // name, that of the first guess or null, level
    std::span<const char* const> homotopyVariables = {};
    std::span<const StateEffect> stateEffects = {};    // a state and what derivatives it changes; none: all
    DefaultExperiment experiment = {};                 // of a run without a file
    std::span<std::byte> memory = {};                  // what the model keeps from call to call
    std::span<const std::span<std::byte>> (*keptValues)() = {};    // and more of it, which outlasts a reset
};
void useModel(const ModelDescription&);
