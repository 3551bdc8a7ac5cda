/*
 * Stores the state of an instance in a record of the host and brings it back later. Each record
 * carries sizes, a number made from field types and variable names, and the number of the start,
 * and setFMUState compares them before it writes anything, so a refused snapshot leaves the
 * instance as it was. The operations run through fmuStateCore, which makes the instance current
 * and turns exceptions into codes.
 */
#include "instance/snapshot.h"
#include "instance/instance_services.h"
#include "instance/sim_instance.h"
#include "simulation/model_callbacks.h"
#include <bit>
#include <new>
#include <typeinfo>

// Takes eight bytes at a time. Each step can be undone, so no difference gets lost.
uint64_t mixBytes(uint64_t number, const void* bytes, size_t size) {
    constexpr uint64_t factor = 0x9e3779b97f4a7c15;
    const char* next = static_cast<const char*>(bytes);
    for (; size >= 8; size -= 8, next += 8) {
        uint64_t word;
        std::memcpy(&word, next, 8);
        number = std::rotl((number ^ word) * factor, 29);
    }
    // Starting from the count keeps leading zeros apart: the byte 0x41 alone gives 0x141, while
    // 0x00 0x41 gives 0x20041. At most 7 bytes are left here, so the count is not shifted out.
    uint64_t rest = size;
    for (; size > 0; size--) rest = rest << 8 | uint8_t(*next++);
    return std::rotl((number ^ rest) * factor, 29);
}

// A number for the types of all fields that a snapshot holds, in their order. Another program, whose records
// have other fields, stores other snapshots.
struct TypesOfFields {
    uint64_t number = 0;
    void operator()(auto&... fields) { (visit(fields), ...); }

private:
    void visit(const std::span<std::byte>&) {}    // its size is compared
    template <class Field> void visit(Field& field) {
        const std::string_view type = typeid(Field).name();
        number = mixBytes(number, type.data(), type.size());
        if constexpr (std::is_arithmetic_v<Field> || std::is_enum_v<Field>)
            return;
        else if constexpr (requires { field.resize(1); }) {
            // One element made for the purpose stands for the whole container, so the number
            // depends on the element type but not on how many there are.
            typename Field::value_type element{};
            visit(element);
        } else {
            visitParts(field, *this);
        }
    }
};
static uint64_t typesOfProgram() {
    TypesOfFields types;
    SimInstance instance;
    // A new instance has no trajectory that would lead to this type, so it is added by hand.
    AtrajEval inputs;    // instances without them have none
    visitFields(instance, types);
    types(inputs);
    return types.number;
}

// Made from the names of its variables.
static uint64_t modelNumber(const SimInstance& instance) {
    static const uint64_t types = typesOfProgram();
    uint64_t number = types;
    for (const SignalRecord& record : instance.signals.records)
        number = mixBytes(number, record.name.data(), record.name.size());
    return number;
}

static auto asIntegers(auto... sizes) { return std::array{int32_t(sizes)...}; }

static auto sizesOf(SimInstance& instance) {
    const BlockVectors& v = instance.block.vectors;
    const SignalRow& row = instance.run.row;
    const ModelInstance& m = modelInstance();
    const Atrajectory* const inputs = instance.inputs.trajectory.get();
    size_t memory = 0;
    modelVisitMemory(instance.block.model.description,
                     [&](std::span<std::byte> part) { memory += part.size(); });
    // Two snapshots fit each other only if all these agree, in this order; a new container of
    // variable length in the state belongs here too.
    return asIntegers(row.NX, row.NU, row.NY, row.NZ, row.NW, v.DP.size(), v.strings.size(),
                      instance.signals.initialValues.size(), m.relations.size(), m.whenClauses.size(),
                      m.delays.size(), m.samples.size(), m.preValues.size(), m.homotopyValues.size(),
                      m.history.solutions.size(), m.nonlinearMemory.size(), m.strings.size(), memory,
                      inputs ? inputs->eval->states.size() : 0);
}

static int report(const char* name, int code) {
    if (code == 0) return 0;
    const std::string reason = code == 1   ? ": allocation error, output of memory?\n"
                               : code == 2 ? ": Dimension missmatch beween fmuStates"
                                           : " Fatal error, should not happen";
    simMessage(2, name + reason);
    return code;
}

// Runs one of the operations below on its instance.
static int fmuStateCore(const char* name, SimInstance* instance, auto&& operation) {
    if (!instance) return report(name, 99);
    // The outer block also covers a lack of memory while the instance is made current. A
    // length_error is caught inside, so it is reported while the instance is still the current
    // one.
    try {
        const InstanceInUse inUse(*instance);
        try {
            return report(name, operation());
        } catch (const std::length_error&) {
            return report(name, 2);
        }
    } catch (const std::bad_alloc&) {
        return report(name, 1);
    }
}

int getFMUState(SimInstance* instance, FmuStateSlot& slot) {
    return fmuStateCore("getFMUState", instance, [&] {
        // A slot that has a record already is filled again, also after freeFMUstate has emptied
        // it.
        if (!slot) slot = std::make_unique<FmuStateRecord>();
        slot->sizes = sizesOf(*instance);
        slot->model = modelNumber(*instance);
        // 0 means that the instance was not initialized; setFMUState then skips the comparison of
        // starts.
        slot->start = instance->host.initialized ? instance->host.startNumber : 0;
        storeState(slot->state, *instance);
        // A host may replace texts by longer ones: the size stays the same.
        for (const std::string& text : instance->block.vectors.strings)
            slot->state.bytes.resize(slot->state.bytes.size() + longestText -
                                     std::min(text.size(), longestText));
        return 0;
    });
}

int setFMUState(SimInstance* instance, const FmuStateRecord* snapshot) {
    return fmuStateCore("setFMUState", instance, [&] {
        // Without a snapshot there is nothing to restore, and that counts as success.
        if (!snapshot) return 0;
        if (snapshot->sizes != sizesOf(*instance) || snapshot->model != modelNumber(*instance)) return 2;
        if (snapshot->start && snapshot->start != instance->host.startNumber) {
            simMessage(1, "The instance must have started with the parameters of the snapshot.\n");
            return 2;
        }
        restoreState(snapshot->state, *instance);
        // The Jacobian and the previous outputs are left out of snapshots, so what is here now
        // belongs to the state just replaced. Both are computed again when asked for.
        instance->services.jacobian.outdated = true;
        instance->services.previousOutputs.Y.clear();
        // The instance may have been set up anew since it ran.
        if (!instance->run.callbacks.F) integCallbacks(instance->run);
        return 0;
    });
}

int freeFMUstate(SimInstance* instance, FmuStateSlot& slot) {
    return fmuStateCore("freeFMUstate", instance, [&] {
        // Empties the record but leaves it in the slot.
        if (slot) *slot = {};
        return 0;
    });
}
