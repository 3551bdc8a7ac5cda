#pragma once
#include "dsmodel/instance.h"

struct SimInstance;

// What the model keeps from call to call exists once. Of all instances one has it in place; the others hold
// theirs here.
struct ModelState {
    ModelInstance model;
    std::array<ExternalObjectSlot, 64> externalObjects{};
    std::vector<std::byte> memory;    // empty until it was put away
};

// Call the first one before an instance sets the model up, and whenever it goes on after another one. The
// vectors of the block stay where the model's components know them. The second one destroys the external
// objects of an instance, which must follow before the instance ends; the model is the program's again.
void simPlaceModelState(SimInstance& instance);
void simFreeModelState(SimInstance& instance);
