#pragma once
#include "dsmodel/instance.h"
#include "tables/builtin_tables.h"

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

// At the end of an instance. The program's own one has the model again.
void simFreeModelState(SimInstance& instance);
