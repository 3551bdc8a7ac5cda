#pragma once
#include "instance/stored_state.h"
#include <array>
#include <memory>

struct SimInstance;

// The state of an instance at one time. It can be restored as often as wanted. The state of a run needs an
// instance of the same model that has started too, with the same parameters if the model makes objects of
// them.
struct FmuStateRecord {
    uint64_t model = 0;                 // stands for the names of its variables
    uint64_t start = 0;                 // the startNumber of a run, 0 before
    std::array<int32_t, 19> sizes{};    // that it gives
    StoredState state;
};
using FmuStateSlot = std::unique_ptr<FmuStateRecord>;

// A number for these bytes after others, which have one already. The change of any byte changes it.
uint64_t mixBytes(uint64_t number, const void* bytes, size_t size);

// Results: 0, or after a message 1 without memory, 2 for an instance that it does not fit, which stays as it
// is, 99 without an instance. A slot that is used again keeps its memory until it is freed.
int getFMUState(SimInstance* instance, FmuStateSlot& slot);
int setFMUState(SimInstance* instance, const FmuStateRecord* snapshot);    // null: nothing to do
int freeFMUstate(SimInstance* instance, FmuStateSlot& slot);
