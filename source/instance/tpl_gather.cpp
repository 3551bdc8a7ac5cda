/*
 * Cuts a stream of bytes into whole images. A Source hides whether the bytes come from a
 * descriptor or from memory; receiveImage asks it for what is missing until the length in the
 * preamble is reached. gatherOne waits for a single image, while gatherAll hands each one to the
 * receiver and keeps an unfinished one in the TplGather for the next call. Failures are thrown and
 * become results in tpl_gather.
 */
#include "instance/tpl_gather.h"
#include "instance/tpl_reader.h"
#include "platform/descriptor.h"
#include <algorithm>
#include <cerrno>
#include <cstring>
#include <utility>

namespace {
enum class Arrival { whole, later, end };

// How many bytes came: 0 at the end of the input, nothing when there are none yet.
using Source = std::function<std::optional<size_t>(char* to, size_t size)>;
}    // namespace

// The preamble is "tpl", a byte of flags and the length of the whole image in four bytes.
constexpr size_t preamble = 8, firstRoom = 65'536;

// How many bytes the image needs to be whole, as far as can be told.
static size_t missingBytes(const TplImage& image, const TplRefusal& noImage) {
    // The length is not known before the preamble is complete. With 3 bytes there, 5 are missing;
    // with all 8 and a length of 200, it is 192.
    if (image.size < preamble) return preamble - image.size;
    TplReader reader{image.bytes.get() + 4, image.bytes.get() + preamble, uint8_t(image.bytes[3])};
    const uint32_t length = tplTakeWord(reader);
    if (std::memcmp(image.bytes.get(), "tpl", 3) != 0 || length <= preamble) throw noImage;
    if (tplHooks.maxLength > 0 && length > tplHooks.maxLength)
        throw TplRefusal{"tpl exceeds max length " + std::to_string(tplHooks.maxLength) + "\n", -2};
    // Cannot fall below zero, since receiveImage never takes more than is missing. The bytes of a
    // following image thus stay in the source.
    return length - image.size;
}

// Memory grows with what arrives: the length that an image claims may be wrong.
static void makeRoom(TplGather& gather, size_t missing) {
    const size_t size = gather.image.size;
    if (size < gather.room) return;
    // For an image of 1000000 bytes the room is 8, then 65544, then 131088: after the first step
    // it at most doubles, and it never exceeds the length.
    const size_t room = size + std::min(missing, std::max(size, firstRoom));
    tplReallocate(gather.image.bytes, room);
    gather.room = room;
}

static Arrival receiveImage(TplGather& gather, const Source& source, const TplRefusal& noImage) {
    TplImage& image = gather.image;
    while (const size_t missing = missingBytes(image, noImage)) {
        makeRoom(gather, missing);
        // At least one byte is asked for, so a result of 0 can only mean the end of the input.
        const auto got = source(image.bytes.get() + image.size, std::min(missing, gather.room - image.size));
        if (!got) return Arrival::later;
        // An end is only allowed between two images.
        if (*got == 0 && image.size > 0) throw TplRefusal{"tpl_gather: partial tpl image precedes EOF\n"};
        if (*got == 0) return Arrival::end;
        image.size += *got;
    }
    return Arrival::whole;
}

static Source fromDescriptor(int fd, bool waits, const std::string& failure) {
    return [=](char* to, size_t size) -> std::optional<size_t> {
        const ptrdiff_t got = readDescriptor(fd, to, size, waits);
        if (got >= 0) return got;
        if (!waits && (errno == EAGAIN || errno == EWOULDBLOCK)) return {};
        throw tplSystemError(failure);
    };
}

static Source fromMemory(TplBuffer& rest) {
    return [&rest](char* to, size_t size) -> std::optional<size_t> {
        // Used-up memory means later, not end, so gathering from memory gives 1 and the rest may
        // come with another call.
        if (rest.size == 0) return {};
        const uint32_t taken = std::min<size_t>(size, rest.size);
        std::memcpy(to, rest.address, taken);
        rest = {static_cast<char*>(rest.address) + taken, rest.size - taken};
        return taken;
    };
}

static int gatherOne(int fd, TplGather& gather) {
    // The caller's record is filled only by a whole image. Arrival::later cannot occur here,
    // because a source that waits throws instead.
    TplGather arriving;
    const Source source = fromDescriptor(fd, true, "tpl_gather_fd_blocking failed");
    if (receiveImage(arriving, source, {"tpl_gather_fd_blocking: non-tpl input\n"}) == Arrival::end) return 0;
    gather = std::move(arriving);
    return 1;
}

static int gatherAll(const Source& source, TplGather& gather, const TplReceiver& receiver,
                     const std::string& name) {
    // After a failure nothing is left of an image that can't be completed.
    TplGather arriving = std::exchange(gather, {});
    for (;;) {
        const Arrival arrival = receiveImage(arriving, source, {"tpl prefix invalid\n", -3});
        if (arrival == Arrival::end) return 0;
        if (arrival == Arrival::later) {
            gather = std::move(arriving);
            return 1;
        }
        if (receiver(arriving.image) < 0) throw TplRefusal{name + " aborted by app callback\n"};
        // The receiver may have moved the memory away, so the next image starts with no bytes and
        // no room.
        arriving = {};
    }
}

int tpl_gather(int mode, const TplPlace& source, TplGather& gather, const TplReceiver& receiver) {
    return tplGuarded(-1, [&] {
        const int* fd = std::get_if<int>(&source);
        const TplBuffer* memory = std::get_if<TplBuffer>(&source);
        if (mode == TPL_DESCRIPTOR && fd) {
            gather = {};
            return gatherOne(*fd, gather);
        }
        if (mode == (TPL_DESCRIPTOR | TPL_NO_WAIT) && fd && receiver)
            return gatherAll(fromDescriptor(*fd, false, "tpl_gather failed"), gather, receiver,
                             "tpl_fd_gather");
        if (mode == TPL_MEMORY && memory && receiver) {
            // A copy, because the source moves its address and size on while it reads.
            TplBuffer rest = *memory;
            return gatherAll(fromMemory(rest), gather, receiver, "tpl_mem_gather");
        }
        throw TplFatal{"unsupported tpl_gather mode " + std::to_string(mode) + "\n"};
    });
}
