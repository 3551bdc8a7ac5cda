/*
 * Turns a snapshot into one block of bytes and back, through a tpl map whose variables are the
 * fields of the snapshot itself. Writing takes a checksum of the parts, packs them and dumps
 * either the size or the bytes. Reading asks the image for its counts, reserves memory, loads the
 * image and compares it with the snapshot in the slot; only then are the values unpacked. An empty
 * slot is first filled from the instance, so that there is something to compare with. All this
 * runs inside operate, which turns exceptions into a message and the result 1.
 */
#include "instance/snapshot_image.h"
#include "instance/sim_instance.h"
#include "instance/tpl_image.h"
#include <algorithm>
#include <optional>
#include <string_view>
#include <utility>

// An image holds a checksum and then the parts of a snapshot, as they lie in memory: numbers of the model and
// its start, sizes, integers, reals and bytes.
using Parts = std::array<std::string_view, 6>;

// The views own nothing: they hold only until a vector of the snapshot gets other memory.
static Parts partsOf(const FmuStateRecord& snapshot) {
    const auto bytes = [](const auto& values) {
        return std::string_view(reinterpret_cast<const char*>(values.data()), std::span(values).size_bytes());
    };
    const StoredState& state = snapshot.state;
    return {bytes(std::span(&snapshot.model, 1)),
            bytes(std::span(&snapshot.start, 1)),
            bytes(snapshot.sizes),
            bytes(state.integers),
            bytes(state.reals),
            bytes(state.bytes)};
}

// The number of each part goes into that of the next, so the order of the parts counts. The format
// and the lengths are not covered.
static uint64_t checksumOf(const Parts& parts) {
    uint64_t sum = 0;
    for (const std::string_view part : parts) sum = mixBytes(sum, part.data(), part.size());
    return sum;
}

namespace {
// Numbers of elements, not of bytes. They are filled by position, in the order in which their
// lengths stand in the image, which differs from the order of the vectors in StoredState.
struct ValueCounts {
    size_t integers, reals, bytes;
};
}    // namespace

// The map works with addresses, so the checksum and the snapshot must outlive it, and the vectors
// must not move before packing or unpacking is done. The counts come separately because readImage
// calls this when the vectors have the room but not yet the size.
static std::unique_ptr<TplMap> createTplMap(uint64_t& checksum, FmuStateRecord& snapshot,
                                            const ValueCounts& counts) {
    StoredState& state = snapshot.state;
    std::string format = "UUUi#i#f#";
    std::vector<TplArgument> arguments{&checksum,
                                       &snapshot.model,
                                       &snapshot.start,
                                       snapshot.sizes.data(),
                                       snapshot.sizes.size(),
                                       state.integers.data(),
                                       counts.integers,
                                       state.reals.data(),
                                       counts.reals};
    // Without bytes the format ends with f#, and the image has three lengths instead of four.
    if (counts.bytes > 0) {
        format += "c#";
        arguments.insert(arguments.end(), {state.bytes.data(), counts.bytes});
    }
    return tpl_map_va(format, arguments);
}

static int warn(const char* name, const std::string& text) {
    simMessage(1, std::string(name) + ": " + text + "\n");
    return 1;
}

static void installHooks() {
    static bool installed = false;
    // The hooks belong to the whole program, and only the first call sets this one. Fatal errors
    // come here too as long as the fatal hook is the one that hands its text to log.
    if (!std::exchange(installed, true)) tplHooks.log = [](const std::string& text) { simMessage(1, text); };
}

static int operate(const char* name, SimInstance* instance, auto&& operation) {
    try {
        if (!instance) return warn(name, "called with instance == NULL");
        // Lasts until the operation has returned or thrown.
        const InstanceInUse inUse(*instance);
        installHooks();
        return operation();
    } catch (const std::exception& error) {    // no memory, or a hook of the host
        return warn(name, error.what());
    }
}

// ---- Writing ----

static int writeImage(const char* name, FmuStateRecord& snapshot, int mode, const TplPlace& place) {
    const StoredState& state = snapshot.state;
    // Has to be ready before tpl_pack, which copies it through its address in the map.
    uint64_t checksum = checksumOf(partsOf(snapshot));
    const auto map =
        createTplMap(checksum, snapshot, {state.integers.size(), state.reals.size(), state.bytes.size()});
    if (!map) return warn(name, "createTplMap failed");
    if (tpl_pack(*map, 0) != 0) return warn(name, "tpl_pack failed");
    if (tpl_dump(*map, mode, place) != 0) return warn(name, "tpl_dump failed");
    return 0;
}

int SerializedFMUstateSize(SimInstance* instance, FmuStateRecord* snapshot, size_t* size) {
    const char* const name = "SerializedFMUstateSize";
    return operate(name, instance, [&] {
        if (!snapshot) return warn(name, "called with fmuState == NULL");
        if (!size) return warn(name, "called with size == NULL");
        return writeImage(name, *snapshot, TPL_SIZE, size);
    });
}

int SerializeFMUstate(SimInstance* instance, FmuStateRecord* snapshot, char* buffer, size_t size) {
    const char* const name = "SerializeFMUstate";
    return operate(name, instance, [&] {
        if (!snapshot) return warn(name, "called with fmuState == NULL");
        if (!buffer) return warn(name, "called with serializedState == NULL");
        // A TplBuffer counts in 32 bits. Without the limit a buffer of 4294967296 bytes would seem
        // to have none, and an image never needs more than UINT32_MAX.
        const uint32_t room = std::min<size_t>(size, UINT32_MAX);
        return writeImage(name, *snapshot, TPL_BUFFER, TplBuffer{buffer, room});
    });
}

// ---- Reading ----

static constexpr const char* invalid = "not a valid tpl file\n";

// The numbers of values that an image claims to have; none if it cannot hold so many.
static std::optional<ValueCounts> countsOf(const TplBuffer& image) {
    std::vector<uint32_t> lengths;
    TplPeek wanted;
    wanted.lengths = &lengths;
    if (!tpl_peek(TPL_MEMORY, image, wanted)) return {};
    if (lengths.size() < 3) lengths = {1, 1, 1};    // an image of another format, which loading will refuse
    // The first length belongs to the sizes array, the others to integers, reals and bytes.
    // Lengths of 19, 2 and 1 become 19, 2, 1 and 0, that is 2 integers, 1 real and no bytes.
    lengths.resize(4);
    const ValueCounts counts{lengths[1], lengths[2], lengths[3]};
    // These would need 2 * 4 + 1 * 8 + 0 = 16 bytes. A claim beyond the size of the image ends
    // here, before memory is reserved for it.
    const size_t size = counts.integers * sizeof(int32_t) + counts.reals * sizeof(double) + counts.bytes;
    if (size <= image.size) return counts;
    tplHooks.log(invalid);
    return {};
}

// Why an image that has the right format cannot be used; empty if it can.
static std::string objection(const char* values, const ValueCounts& counts, const FmuStateRecord& target) {
    // Copied, since the values in an image need not be aligned.
    uint64_t checksum;
    std::memcpy(&checksum, values, sizeof checksum);
    values += sizeof checksum;
    Parts parts;
    const size_t sizes[] = {sizeof target.model,           sizeof target.start,
                            sizeof target.sizes,           counts.integers * sizeof(int32_t),
                            counts.reals * sizeof(double), counts.bytes};
    // The values follow each other without gaps. With 2 integers, 1 real and 3 bytes the model
    // starts at 8, the start at 16, the sizes at 24, the integers at 100, the reals at 108 and the
    // bytes at 116.
    for (size_t i = 0; i < parts.size(); i++) parts[i] = {std::exchange(values, values + sizes[i]), sizes[i]};

    const Parts expected = partsOf(target);
    // Comes first, so that a damaged image is not taken for one of another model. The start number
    // is part of the checksum but is not compared with that of the target.
    if (checksum != checksumOf(parts)) return invalid;
    std::string reasons = parts[2] == expected[2] ? "" : invalid;
    if (parts[0] != expected[0])
        reasons += "the image belongs to another model or another version of the program\n";
    return reasons;
}

// The snapshot stays as it is until the image has proved to be good.
static bool readImage(const TplBuffer& image, FmuStateRecord& snapshot) {
    const std::optional<ValueCounts> counts = countsOf(image);
    if (!counts) return false;
    StoredState& state = snapshot.state;
    // Gives the map its final addresses without changing a value: if the image is refused later,
    // only the capacity has grown.
    state.integers.reserve(counts->integers);
    state.reals.reserve(counts->reals);
    state.bytes.reserve(counts->bytes);
    uint64_t checksum;
    const auto map = createTplMap(checksum, snapshot, *counts);
    if (!map || tpl_load(*map, TPL_MEMORY, image) != 0) return false;

    // Without texts in the format tpl doesn't mind the flag that belongs to them.
    const bool flagged = static_cast<const char*>(image.address)[3] != 0;
    const std::string reasons = flagged ? invalid : objection(map->values.next, *counts, snapshot);
    if (!reasons.empty()) {
        tplHooks.log(reasons);
        return false;
    }
    // Stays within the reserved memory, so the addresses in the map still hold. It has to precede
    // tpl_unpack, because it sets new elements to zero.
    state.integers.resize(counts->integers);
    state.reals.resize(counts->reals);
    state.bytes.resize(counts->bytes);
    return tpl_unpack(*map, 0) == 1;
}

int DeSerializeFMUstate(SimInstance* instance, const char* image, size_t size, FmuStateSlot* slot) {
    const char* const name = "fmi2SerializeFMUstate";
    return operate(name, instance, [&] {
        if (!image) return warn(name, "called with serializedState == NULL");
        if (!slot) return warn(name, "called with FMUstate == NULL");
        // A slot with values is itself the standard for the model and the sizes. An empty one gets
        // the present state of the instance for that purpose, and gives it up again if the image
        // is refused.
        const bool isEmpty = !*slot || (*slot)->state.size() == 0;
        if (isEmpty) {
            if (const int code = getFMUState(instance, *slot))
                return warn(name, "error when allocating FMUState getFMUState returned with error code " +
                                      std::to_string(code));
        }
        const TplBuffer bytes{const_cast<char*>(image), uint32_t(size)};
        // The size is tested before the bytes are used, as the conversion above cuts it to 32
        // bits.
        if (size <= UINT32_MAX && readImage(bytes, **slot)) return 0;
        if (isEmpty) freeFMUstate(instance, *slot);
        return warn(name, "tpl_load failed");
    });
}
