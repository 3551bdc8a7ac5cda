/*
 * Packs the variables of a map into bytes and dumps them as an image. tpl_pack copies values
 * through the addresses in the nodes and collects them in each node; tpl_dump adds up the size,
 * then writes the preamble, format, lengths and collected bytes to a file, descriptor, new memory
 * or given buffer. Dumping leaves the packed values in place, so the size can be asked for first
 * and the image written afterwards. tpl_jot_va does mapping, packing and dumping in one call.
 */
#include "instance/tpl_image.h"
#include "instance/tpl_reader.h"
#include "platform/descriptor.h"
#include "platform/file.h"
#include <cstring>

// Packing

static void append(std::vector<char>& packed, const void* values, size_t size) {
    const char* bytes = static_cast<const char*>(values);
    packed.insert(packed.end(), bytes, bytes + size);
}

static void appendWord(std::vector<char>& packed, uint32_t word) { append(packed, &word, sizeof word); }

// The length is stored plus one, so that no text (0) differs from an empty one (1). "ab" becomes 3
// and two characters, without the final zero. The pointer is copied because the variable is only
// known as bytes.
static void appendText(std::vector<char>& packed, const char* variable) {
    const char* text;
    std::memcpy(&text, variable, sizeof text);
    const size_t length = text ? std::strlen(text) : 0;
    appendWord(packed, text ? length + 1 : 0);
    append(packed, text, length);
}

static void appendNode(std::vector<char>& packed, TplNode& node, const char* variable) {
    switch (node.kind) {
    case 'A':
        // An array inside an element of another one: what it has collected moves into the outer
        // element, and it starts empty for the next.
        appendWord(packed, node.elements);
        append(packed, node.packed.data(), node.packed.size());
        node.packed.clear();
        node.elements = 0;
        break;
    case 'B': {
        const TplBuffer& buffer = *reinterpret_cast<const TplBuffer*>(variable);
        appendWord(packed, buffer.size);
        append(packed, buffer.address, buffer.size);
        break;
    }
    case 's':
        for (size_t i = 0; i < node.count; i++) appendText(packed, variable + i * sizeof(char*));
        break;
    // Each member is found by its offset in each structure. With a size of 16, the member at
    // offset 8 of the second structure lies at 1 * 16 + 8 = 24.
    case 'S':
        for (size_t i = 0; i < node.count; i++)
            for (TplNode& member : node.children)
                appendNode(packed, member, variable + i * node.size + member.offset);
        break;
    default: append(packed, variable, node.count * node.size);
    }
}

static void packRoot(TplMap& map) {
    for (TplNode& node : map.nodes) {
        // The elements of arrays were collected by calls with their own index and must not be lost
        // here. Other nodes are cleared, so packing the root again replaces the old values.
        if (node.kind == 'A') continue;
        node.packed.clear();
        appendNode(node.packed, node, node.address);
    }
}

// Adds one element to those before it. The children are read from the addresses they were mapped
// with, so the caller changes the variables between calls.
static void packElement(TplNode& array) {
    for (TplNode& child : array.children) appendNode(array.packed, child, child.address);
    array.elements++;
}

int tpl_pack(TplMap& map, int index) {
    return tplGuarded(-1, [&] {
        // Index 0 is the root and index n is arrays[n - 1], so the number of arrays is itself a
        // valid index.
        if (index < 0 || size_t(index) > map.arrays.size())
            throw TplRefusal{"invalid index " + std::to_string(index) + " to tpl_pack\n"};
        // A map that was loaded for reading has to be emptied before it can collect new values.
        if (map.state == TplMap::State::loaded) tplEmpty(map);
        try {
            if (index == 0)
                packRoot(map);
            else
                packElement(*map.arrays[index - 1]);
        } catch (...) {
            tplEmpty(map);    // rather than keep half an element
            throw;
        }
        map.state = TplMap::State::packed;
        return 0;
    });
}

// Dumping

// The bytes of a variable that was never packed: zeros, or no text.
static size_t emptySize(const TplNode& node) {
    // A buffer or a text is just a length of 0 here. Three structures of a 4-byte integer and a
    // text take 3 * (4 + 4) = 24 bytes.
    if (node.kind == 'B') return 4;
    if (node.kind == 's') return 4 * node.count;
    if (node.kind != 'S') return node.size * node.count;
    size_t size = 0;
    for (const TplNode& member : node.children) size += emptySize(member);
    return size * node.count;
}

static size_t imageSize(TplMap& map) {
    // The 9 bytes are "tpl", the flags, the size and the zero after the format. A format i# with 3
    // integers gives 9 + 2 + 4 + 12 = 27.
    size_t size = 9 + map.format.size() + 4 * map.lengths.size();
    for (TplNode& node : map.nodes) {
        if (node.kind == 'A')
            size += 4;
        else if (node.packed.empty())
            node.packed.resize(emptySize(node));
        size += node.packed.size();
    }
    // The size field in the image has only 32 bits.
    if (size > UINT32_MAX) throw TplRefusal{"tpl exceeds max length " + std::to_string(UINT32_MAX) + "\n"};
    return size;
}

// Writes without testing the room: there must be as many bytes at the address as imageSize has
// counted.
static void writeImage(const TplMap& map, char* to, uint32_t size) {
    const auto put = [&to](const void* from, size_t count) {
        if (count > 0) std::memcpy(to, from, count);
        to += count;
    };
    const bool hasTexts = map.format.find('s') != map.format.npos;
    // Tells a reader that the lengths of texts are stored plus one, as appendText does.
    const uint8_t flags = hasTexts ? tplTextPlusOne : 0;
    put("tpl", 3);
    put(&flags, 1);
    put(&size, 4);
    put(map.format.c_str(), map.format.size() + 1);
    put(map.lengths.data(), 4 * map.lengths.size());
    for (const TplNode& node : map.nodes) {
        if (node.kind == 'A') put(&node.elements, 4);
        put(node.packed.data(), node.packed.size());
    }
}

static TplImage newImage(const TplMap& map, size_t size) {
    TplImage image{tplAllocate(size), size};
    writeImage(map, image.bytes.get(), size);
    return image;
}

static void sendImage(const TplImage& image, int fd) {
    // Taken before the first byte is written, so that a regular file can go back to this place
    // after a failure.
    const DescriptorMark mark = markDescriptor(fd);
    if (writeDescriptor(fd, image.bytes.get(), image.size)) return;
    // Made before rewinding, which could change errno. A failure to rewind is only logged; the
    // caller gets the error of writing.
    const TplRefusal error = tplSystemError("error writing to fd " + std::to_string(fd));
    if (mark.regularFile && !rewindDescriptor(fd, mark)) tplHooks.log(tplSystemError("can't rewind").text);
    throw error;
}

static void storeImage(const TplImage& image, const std::string& path) {
    File file(std::fopen(path.c_str(), "w+b"));
    if (!file) throw tplSystemError("Couldn't open file " + path);
    const int fd = fileno(file.get());
    sendImage(image, fd);
    // Closed by hand, as some errors of writing only show up here and the File would not report
    // them.
    if (std::fclose(file.release()) != 0) throw tplSystemError("error writing to fd " + std::to_string(fd));
}

static void fillBuffer(const TplMap& map, size_t size, const TplBuffer& buffer) {
    // Tested before writing, so a buffer that is too small stays unchanged.
    if (buffer.size < size)
        throw TplRefusal{"tpl_dump: buffer too small, need " + std::to_string(size) + " bytes\n"};
    writeImage(map, static_cast<char*>(buffer.address), size);
}

int tpl_dump(TplMap& map, int mode, const TplPlace& place) {
    return tplGuarded(-1, [&] {
        if (map.state == TplMap::State::loaded) throw TplRefusal{"error: tpl_dump called for a loaded tpl\n"};
        const size_t size = imageSize(map);
        const auto* path = std::get_if<std::string>(&place);
        const auto* fd = std::get_if<int>(&place);
        const auto* image = std::get_if<TplImage*>(&place);
        const auto* buffer = std::get_if<TplBuffer>(&place);
        const auto* sizeOnly = std::get_if<size_t*>(&place);

        // The mode and the kind of place must fit together; a known mode with the wrong place is
        // refused like an unknown one.
        if (mode == TPL_FILE && path)
            storeImage(newImage(map, size), *path);
        else if (mode == TPL_DESCRIPTOR && fd)
            sendImage(newImage(map, size), *fd);
        else if (mode == TPL_MEMORY && image)
            **image = newImage(map, size);
        else if (mode == TPL_BUFFER && buffer)
            fillBuffer(map, size, *buffer);
        else if (mode == TPL_SIZE && sizeOnly)
            **sizeOnly = size;
        else
            throw TplRefusal{"unsupported tpl_dump mode " + std::to_string(mode) + "\n"};
        return 0;
    });
}

int tpl_jot_va(int mode, const TplPlace& place, const std::string& format,
               const std::vector<TplArgument>& arguments) {
    if (mode != TPL_FILE && mode != TPL_DESCRIPTOR && mode != TPL_MEMORY) {
        tplHooks.log("invalid tpl_jot mode\n");
        return -1;
    }
    // Only the root is packed, so an array with its own index would have no elements in the image.
    const auto map = tpl_map_va(format, arguments);
    return map && tpl_pack(*map, 0) == 0 ? tpl_dump(*map, mode, place) : -1;
}
