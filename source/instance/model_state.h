#pragma once
#include "dsmodel/instance.h"
#include "tables/builtin_tables.h"
#include <functional>

struct SimInstance;

// What the model keeps from call to call exists once. Of all instances one has it in place; the others hold
// theirs here.
struct ModelState {
    ModelState() = default;
    ModelState(ModelState&&) = default;
    ModelState& operator=(ModelState&&) = default;
    ~ModelState();

    ModelInstance model;
    ExternalObjects externalObjects{};
    std::vector<qarTableEntry> tables;
    std::vector<std::byte> memory;    // empty until it was put away
};

// Gives the model to an instance that is set up or goes on. The vectors of the block stay where the model's
// components know them.
void simPlaceModelState(SimInstance& instance);

// Evaluates the model of the current instance for somebody who asks. Its run goes on as if nobody had.
int simAskModel(const std::function<int()>& evaluate);

// At the end of an instance. The program's own one has the model again.
void simFreeModelState(SimInstance& instance);
