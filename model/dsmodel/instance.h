#pragma once
#include "array_records.h"
#include "dsmodel/model_in_use.h"
#include <vector>

// The state of the model that runs. There is one; who has several models exchanges it.
ModelInstance& modelInstance();

// The state before the first call, with room for all that the model has. Its external objects are gone.
void modelReset(const ModelInUse& model);

// Hands over each place where the model's own code keeps values from call to call.
void modelVisitMemory(const ModelDescription& model, auto&& visitor) {
    if (!model.memory.empty()) visitor(model.memory);
    if (!model.keptValues) return;
    for (const std::span<std::byte>& part : model.keptValues()) visitor(part);
}

// Texts of the model's variables, by number. They end after 499 characters.
void modelSetString(const std::string& text, int slot);
void modelSetStringArray(const StringArray& texts, int firstSlot);
const char* modelGetString(int slot);

// Objects of libraries that the model uses, such as tables. Those with a destructor belong to the model.
struct ExternalObjectSlot {
    void* object = nullptr;
    void (*destructor)(void* object) = nullptr;
};
using ExternalObjects = std::vector<ExternalObjectSlot>;    // it grows with the numbers in use
ExternalObjects& modelExternalObjects();
void modelDestroyExternalObjects();

// Where the model finds the files that belong to it, with a separator at the end: beside the program, unless
// somebody has set another folder.
std::string modelResourcesDirectory();
void modelSetResourcesDirectory(const std::string& folder);
