#include "instance/model_state.h"
#include "instance/sim_instance.h"
#include <algorithm>
#include <optional>

// null: the one that had it is gone. None: nobody has taken it from the program's instance, which may still
// be in the making.
static std::optional<SimInstance*> inPlace;

ModelState::~ModelState() {
    if (inPlace.value_or(nullptr) && &(*inPlace)->modelState == this) inPlace = nullptr;
}

// Exchanges the values of two vectors, but not their places.
template <class T> static void exchangeValues(std::vector<T>& a, std::vector<T>& b) {
    if (a.size() == b.size()) {
        std::swap_ranges(a.begin(), a.end(), b.begin());
        return;
    }
    const std::vector<T> ofA = a;
    a = b;
    b = ofA;
}

// The place goes along with the model, the values stay with their instance.
static void handOver(BlockVectors& leaving, BlockVectors& coming) {
    for (const auto vector : {&BlockVectors::DP, &BlockVectors::F, &BlockVectors::Y, &BlockVectors::W}) {
        exchangeValues(leaving.*vector, coming.*vector);
        std::swap(leaving.*vector, coming.*vector);
    }
}

static void findParameters(SimInstance& instance) {
    if (instance.signals.values.DP) instance.signals.values.DP = instance.block.vectors.DP.data();
}

static void exchangeState(ModelState& state) {
    std::swap(state.model, modelInstance());
    std::swap(state.externalObjects, modelExternalObjects());
    std::swap(state.tables, qarTables());
}

static void putAway(SimInstance& instance) {
    ModelState& state = instance.modelState;
    exchangeState(state);
    state.memory.clear();
    modelVisitMemory(instance.block.model.description, [&](std::span<std::byte> part) {
        state.memory.insert(state.memory.end(), part.begin(), part.end());
    });
}

static void putInPlace(SimInstance& instance) {
    ModelState& state = instance.modelState;
    exchangeState(state);
    if (state.memory.empty()) return;
    const std::byte* next = state.memory.data();
    modelVisitMemory(instance.block.model.description, [&](std::span<std::byte> part) {
        std::copy_n(next, part.size(), part.data());
        next += part.size();
    });
}

void simPlaceModelState(SimInstance& coming) {
    SimInstance* const leaving = inPlace ? *inPlace : &simInstanceOfProgram();
    if (leaving == &coming) return;
    if (leaving) {
        handOver(leaving->block.vectors, coming.block.vectors);
        findParameters(*leaving);
        findParameters(coming);
        putAway(*leaving);
    } else {
        modelDestroyExternalObjects();
    }
    putInPlace(coming);
    inPlace = &coming;
}

void simFreeModelState(SimInstance& instance) {
    simPlaceModelState(instance);
    modelDestroyExternalObjects();
    simPlaceModelState(simInstanceOfProgram());
}
