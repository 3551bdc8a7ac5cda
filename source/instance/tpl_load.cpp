/*
 * Gives the variables of a map the values of an image, or looks into an image without the caller's
 * map. A load empties the map, checks format, lengths and values, and leaves the map pointing into
 * the image's bytes; an unpack then copies values out, index 0 from their start and an array
 * element by element from its own place. Both share map.values and the next and left of the array
 * nodes. A packed map is dumped and loaded on its first unpack. What is thrown on the way ends at
 * tplGuarded, which is given the value to return for a failure.
 */
#include "instance/tpl_gather.h"
#include "instance/tpl_image.h"
#include "instance/tpl_reader.h"
#include <algorithm>
#include <climits>

static TplRefusal wrongMode(const std::string& text, int mode) {
    return {text + " mode " + std::to_string(mode) + "\n"};
}

// Loading

namespace {
struct Bytes {
    const char* address;
    size_t size;
};
}    // namespace

// Compares an image with the map and finds its arrays.
static void compareImage(TplMap& map, Bytes image, bool excess, const TplBadImage& otherLengths) {
    const TplHead head = tplReadHead(image.address, image.size);
    // With excess the stated length may differ from the bytes given; the reads below are then
    // bounded by the bytes alone.
    if (head.length != image.size && !excess) throw TplBadImage();
    if (head.format != map.format) throw TplBadImage{"format signature mismatch\n"};
    TplReader reader = head.rest;
    // Equal formats have equally many #, so the map tells how many words to take, and the format
    // has to be compared first.
    std::vector<uint32_t> lengths(map.lengths.size());
    for (uint32_t& length : lengths) length = tplTakeWord(reader);
    if (lengths != map.lengths) throw otherLengths;

    map.values = reader;
    // Passing over the values with null variables shows that they all fit before any variable is
    // touched. It also sets next, elements and left of the outer arrays, so these can be unpacked
    // without unpacking index 0 first.
    for (TplNode& node : map.nodes) tplReadNode(reader, node, nullptr);
    if (reader.next != reader.end && !excess) throw TplBadImage();
}

static void loadFile(TplMap& map, const std::string& path, bool excess) {
    TplImage image = tplReadFile(path, "tpl_load");
    try {
        compareImage(map, {image.bytes.get(), image.size}, excess, {"array lengths mismatch\n"});
    } catch (const TplBadImage& bad) {
        throw TplRefusal{path + ": " + bad.text};
    }
    // map.values and the arrays already point into this block, so the map has to own it when the
    // local image goes.
    map.image = std::move(image);
}

static void loadMemory(TplMap& map, Bytes image, bool excess) {
    try {
        compareImage(map, image, excess, {});
    } catch (const TplBadImage& bad) {
        throw TplRefusal{bad.text};
    }
}

static void loadImage(TplMap& map, TplImage& image, bool excess, bool keep) {
    loadMemory(map, {image.bytes.get(), image.size}, excess);
    // Only an image that passed is taken; after a failure the caller's TplImage still has its
    // bytes.
    if (keep) map.image = std::move(image);
}

static void loadDescriptor(TplMap& map, int fd, bool excess) {
    TplGather gather;
    if (tpl_gather(TPL_DESCRIPTOR, fd, gather) != 1) throw TplRefusal{TplBadImage().text};
    loadImage(map, gather.image, excess, true);
}

static void loadPlace(TplMap& map, int mode, const TplPlace& place) {
    const bool excess = mode & TPL_EXCESS, keep = mode & TPL_KEEP;
    // With the added bits off, exactly one source must remain: 100 is 4 + 32 + 64, so source is 4,
    // TPL_MEMORY, with excess and keep.
    const int source = mode & ~(TPL_EXCESS | TPL_KEEP);
    if (source != TPL_FILE && source != TPL_DESCRIPTOR && source != TPL_MEMORY)
        throw wrongMode("unsupported tpl_load", mode);

    // get_if gives null for what place doesn't hold, so a mode that doesn't go with its place
    // falls through to a refusal.
    const auto* path = std::get_if<std::string>(&place);
    const auto* fd = std::get_if<int>(&place);
    const auto* image = std::get_if<TplImage*>(&place);
    const auto* buffer = std::get_if<TplBuffer>(&place);
    if (source == TPL_MEMORY && image)
        loadImage(map, **image, excess, keep);
    else if (keep)
        throw wrongMode("invalid tpl_load", mode);
    else if (source == TPL_MEMORY && buffer)
        loadMemory(map, {static_cast<const char*>(buffer->address), buffer->size}, excess);
    else if (source == TPL_FILE && path)
        loadFile(map, *path, excess);
    else if (source == TPL_DESCRIPTOR && fd)
        loadDescriptor(map, *fd, excess);
    else
        throw wrongMode("invalid tpl_load", mode);
}

int tpl_load(TplMap& map, int mode, const TplPlace& place) {
    return tplGuarded(-1, [&] {
        tplEmpty(map);
        try {
            loadPlace(map, mode, place);
        } catch (...) {
            // compareImage may have set places in an image that is gone by now, so they must not
            // stay in the map.
            tplEmpty(map);
            throw;
        }
        map.state = TplMap::State::loaded;
        return 0;
    });
}

// Unpacking

static int unpackRoot(TplMap& map) {
    // Reading with a copy leaves map.values at the start, so index 0 can be unpacked again; that
    // also puts the outer arrays back to their first element.
    TplReader reader = map.values;
    for (TplNode& node : map.nodes) tplReadNode(reader, node, node.address);
    return 1;
}

static int unpackElement(const TplMap& map, TplNode& array) {
    if (!array.next) throw TplFatal{"must unpack parent of node before node itself\n"};
    if (array.left == 0) return 0;
    TplReader reader{array.next, map.values.end, map.values.flags};
    // An inner array among the children is found anew here, so its next and left belong to this
    // element.
    for (TplNode& child : array.children) tplReadNode(reader, child, child.address);
    array.next = reader.next;
    // The number is returned before it is counted down: an array of 3 gives 3, 2, 1 and then 0.
    return std::min<uint32_t>(array.left--, INT_MAX);
}

static void loadPacked(TplMap& map) {
    TplImage image;
    if (map.state != TplMap::State::packed) throw TplRefusal{"tpl_unpack: nothing was packed or loaded\n"};
    // The dump has to come first, because tpl_load empties the map and with it the packed values.
    // TPL_KEEP moves the local image into the map, which still needs it after the return.
    if (tpl_dump(map, TPL_MEMORY, &image) != 0 || tpl_load(map, TPL_MEMORY | TPL_KEEP, &image) != 0)
        throw TplRefusal{"tpl_unpack failed\n"};
}

int tpl_unpack(TplMap& map, int index) {
    return tplGuarded(-1, [&] {
        if (index < 0 || size_t(index) > map.arrays.size())
            throw TplRefusal{"invalid index " + std::to_string(index) + " to tpl_unpack\n"};
        if (map.state != TplMap::State::loaded) loadPacked(map);
        try {
            return index == 0 ? unpackRoot(map) : unpackElement(map, *map.arrays[index - 1]);
        } catch (const TplBadImage&) {
            // The image was whole when it was loaded: the program has changed it since.
            throw TplFatal{"internal error in unpack\n"};
        }
    });
}

int tpl_array_length(const TplMap& map, int index) {
    // This is the number of all elements, however many are left. An inner array has a next, and so
    // a length, only after an element of its parent was unpacked.
    const bool found = index > 0 && size_t(index) <= map.arrays.size() && map.arrays[index - 1]->next;
    return found ? std::min<uint32_t>(map.arrays[index - 1]->elements, INT_MAX) : -1;
}

// Looking into an image without a map

// Whether the image begins with these values, be it in a structure.
static bool beginsWith(std::string_view image, const std::string& format) {
    // With the image "S(iu)f" and "iuf" wanted, "S(" is skipped before i and ")" before f, so it
    // fits. A, $ and # are not skipped and end the comparison with false.
    for (char wanted : format) {
        image.remove_prefix(std::min(image.find_first_not_of("S()"), image.size()));
        if (image.empty() || image.front() != wanted) return false;
        image.remove_prefix(1);
    }
    return true;
}

static bool peekValues(TplReader reader, std::string_view format, const TplPeek& wanted) {
    if (wanted.format.find_first_not_of("iucsfIUjv") != wanted.format.npos)
        throw TplRefusal{"invalid TPL_DATAPEEK format: " + wanted.format + "\n"};
    if (!beginsWith(format, wanted.format)) throw TplRefusal{"TPL_DATAPEEK format mismatches tpl iamge\n"};
    const auto map = tpl_map_va(wanted.format, wanted.variables);
    // tpl_map_va reports its own errors, so tpl_peek returns nothing here without a second report.
    if (!map) return false;
    try {
        // The variables stay as they are when a later one is missing.
        map->values = reader;
        for (TplNode& node : map->nodes) tplReadNode(reader, node, nullptr);
        unpackRoot(*map);
    } catch (const TplBadImage&) {
        throw TplRefusal{"tpl_peek: tpl has insufficient length\n"};
    }
    return true;
}

static std::optional<std::string> peekImage(Bytes image, const TplPeek& wanted) {
    TplHead head = tplReadHead(image.address, image.size);
    std::vector<uint32_t> lengths(std::count(head.format.begin(), head.format.end(), '#'));
    // This also moves head.rest to the first value, where peekValues starts, so the words are
    // taken even when no lengths are wanted.
    for (uint32_t& length : lengths) length = tplTakeWord(head.rest);
    if (!wanted.format.empty() && !peekValues(head.rest, head.format, wanted)) return {};
    if (wanted.lengths) *wanted.lengths = lengths;
    // The format is a view into the image, which for a file goes when tpl_peek returns, so it is
    // copied.
    return std::string(head.format);
}

std::optional<std::string> tpl_peek(int mode, const TplPlace& place, const TplPeek& wanted) {
    return tplGuarded(std::optional<std::string>(), [&] {
        if (wanted.lengths && !wanted.format.empty())
            throw TplRefusal{"TPL_FXLENS and TPL_DATAPEEK mutually exclusive\n"};
        const auto* path = std::get_if<std::string>(&place);
        const auto* image = std::get_if<TplImage*>(&place);
        const auto* buffer = std::get_if<TplBuffer>(&place);
        try {
            if (mode == TPL_FILE && path) {
                const TplImage file = tplReadFile(*path, "tpl_peek");
                return peekImage({file.bytes.get(), file.size}, wanted);
            }
            if (mode == TPL_MEMORY && image)
                return peekImage({(*image)->bytes.get(), (*image)->size}, wanted);
            if (mode == TPL_MEMORY && buffer)
                return peekImage({static_cast<const char*>(buffer->address), buffer->size}, wanted);
        } catch (const TplBadImage& bad) {
            throw TplRefusal{path ? "tpl_peek failed for file " + *path + "\n" : bad.text};
        }
        throw wrongMode("unsupported tpl_peek", mode);
    });
}
