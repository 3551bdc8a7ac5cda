/*
 * Lets several instances share a model whose memory exists once, by exchanging what is in place
 * whenever another instance takes over. simPlaceModelState puts the state of the leaving instance
 * into its record and brings in that of the coming one, while inPlace remembers who has it.
 * simAskModel evaluates the model in between and puts back what the evaluation changed.
 */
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
    // Swapping element by element leaves both buffers where they are, which handOver relies on.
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
    // First the values change buffers, then the buffers change owners. If leaving has {1, 2} in
    // the buffer the model knows and coming has {7, 8} in another, coming ends with {7, 8} in the
    // known buffer and leaving with {1, 2} in the other.
    for (const auto vector : {&BlockVectors::DP, &BlockVectors::F, &BlockVectors::Y, &BlockVectors::W}) {
        exchangeValues(leaving.*vector, coming.*vector);
        std::swap(leaving.*vector, coming.*vector);
    }
}

static void findParameters(SimInstance& instance) {
    // The pointer has to follow the vector, whose buffer has just changed; null stays null.
    if (instance.signals.values.DP) instance.signals.values.DP = instance.block.vectors.DP.data();
}

static void exchangeState(ModelState& state) {
    std::swap(state.model, modelInstance());
    std::swap(state.externalObjects, modelExternalObjects());
    std::swap(state.tables, qarTables());
}

static void storeMemory(const SimInstance& instance, std::vector<std::byte>& memory) {
    memory.clear();
    modelVisitMemory(instance.block.model.description, [&](std::span<std::byte> part) {
        memory.insert(memory.end(), part.begin(), part.end());
    });
}
static void restoreMemory(const SimInstance& instance, const std::vector<std::byte>& memory) {
    // An instance that was never put away has nothing to bring back, so the memory of the model
    // stays as it is.
    if (memory.empty()) return;
    const std::byte* next = memory.data();
    modelVisitMemory(instance.block.model.description, [&](std::span<std::byte> part) {
        std::copy_n(next, part.size(), part.data());
        next += part.size();
    });
}

static void putAway(SimInstance& instance) {
    exchangeState(instance.modelState);
    storeMemory(instance, instance.modelState.memory);
}
static void putInPlace(SimInstance& instance) {
    exchangeState(instance.modelState);
    restoreMemory(instance, instance.modelState.memory);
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
        // The external objects still in place belong to an instance that is gone, so nobody else
        // would destroy them.
        modelDestroyExternalObjects();
    }
    putInPlace(coming);
    inPlace = &coming;
}

namespace {

struct Restored {
    SimInstance& instance;
    const BlockVectors vectors = instance.block.vectors;
    const ModelInstance model = modelInstance();
    const CallInfo info = instance.run.integCallInfo;
    std::vector<std::byte> memory = {};

    explicit Restored(SimInstance& instance) : instance(instance) { storeMemory(instance, memory); }
    ~Restored() {
        instance.block.vectors = vectors;    // of the same size, so they stay where the model knows them
        modelInstance() = model;
        instance.run.integCallInfo = info;
        restoreMemory(instance, memory);
    }
};

}    // namespace

int simAskModel(const std::function<int()>& evaluate) {
    const Restored restored(simInstance());
    // IUSER is part of the vectors that Restored has copied, so this mark is gone again after the
    // evaluation, also when it throws.
    simIUSER().valuesSet = 1;
    return evaluate();
}

void simFreeModelState(SimInstance& instance) {
    // The instance must have the model first, or the objects of another one would be destroyed.
    simPlaceModelState(instance);
    modelDestroyExternalObjects();
    simPlaceModelState(simInstanceOfProgram());
}
