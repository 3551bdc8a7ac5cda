#pragma once
#include "dsmodel/instance.h"
#include "dsmodel/model_error.h"
#include <utility>

// The object that a slot of the model holds, or null.
template <class Object> Object* objectIn(int slot) {
    const auto& slots = modelExternalObjects();
    return slot >= 0 && size_t(slot) < slots.size() ? static_cast<Object*>(slots[slot].object) : nullptr;
}

// Puts an object into a slot and returns the slot's number. With recreate it replaces the one that is there,
// otherwise that one stays.
int constructObject(int slot, bool recreate, void (*destructor)(void*), const auto& create) {
    auto& slots = modelExternalObjects();
    if (size_t(slot) >= slots.size()) slots.resize(slot + 1);
    ExternalObjectSlot& s = slots[slot];
    if (!s.destructor)
        s.object = nullptr;
    else if (s.object && recreate)
        s.destructor(std::exchange(s.object, nullptr));
    s.destructor = destructor;
    if (!s.object) s.object = create();
    return slot;
}
