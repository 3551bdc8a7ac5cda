#pragma once
#include "model_call.h"
#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

// What a change of a discrete variable does to the event in which it happens.
enum class Change : uint8_t {
    none,         // the variable isn't watched
    signal,       // the integrator starts anew behind the event
    state,        // the same, and the event takes another pass, which sees the new value as the last one
    startFlag,    // it takes another pass only
    crossing,     // only the crossing functions are new behind the event
    unread        // nothing, since the model doesn't read the value from before the event
};

// What the runtime keeps of a variable from call to call.
struct Remembered {
    Change change = Change::none;    // of a discrete variable: its value before an event
    uint8_t solvedAt = 0;            // of an unknown that this level solves: its last solutions
    bool atStart = false;            // of an unknown of the initialization: where a homotopy has led it
};

// A variable as the runtime declares it. The texts live as long as the model.
struct ModelVariableRecord {
    int32_t flags;
    std::string_view name, description;
    double start, min, max, nominal;
    int32_t index;
    Remembered remembered = {};
    bool isComputed = false;    // at the start at the latest, whatever value somebody gives
};
struct DefaultExperiment {
    double StopTime = 0, Increment = 0, Tolerance = 1e-4;
    int nInterval = 100;
};

// All that the runtime knows of a model.
struct ModelDescription {
    std::span<const ModelVariableRecord> (*variables)() = {};    // a constant table, or collected at first
    void (*equations)(ModelCallArguments&) = {};                 // one pass over the model
    int relations = 0, whenClauses = 0, samples = 0, delays = 0, nonlinearSystems = 0;
    int modelType = 0;
    bool stepEvents = false, analyticJacobian = false;
    std::span<const std::vector<int>> stateEffects = {};           // the rates that each changes; none: all
    DefaultExperiment experiment = {};                             // of a run without a file
    std::span<std::byte> memory = {};                              // what the model keeps from call to call
    std::span<const std::span<std::byte>> (*keptValues)() = {};    // and more of it, which outlasts a reset
};
void useModel(const ModelDescription&);
void useModel(const ModelDescription& (*describe)());    // asked when the model is set up
