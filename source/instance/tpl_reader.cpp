/*
 * Reads images piece by piece: the head with its format first, then the values of one node after
 * the other. The functions here move a TplReader on through tplTake, which throws TplBadImage
 * rather than pass the end, so the callers need no checks of their own. The flags from the head
 * travel in the reader and decide byte order and text lengths. With a null variable the same code
 * only moves on, which lets a load check an image with the walk that later unpacks it.
 */
#include "instance/tpl_reader.h"
#include "platform/file.h"
#include <algorithm>
#include <bit>
#include <cstring>
#include <filesystem>
#include <utility>

static_assert(std::endian::native == std::endian::little, "values are written as they stand in memory");

const char* tplTake(TplReader& reader, size_t size) {
    // The size is compared with what remains, since adding it to next first could overflow.
    if (size > size_t(reader.end - reader.next)) throw TplBadImage();
    return std::exchange(reader.next, reader.next + size);
}

static void copyValues(char* to, const char* from, size_t count, size_t size, bool swapped) {
    if (!swapped) {
        std::memcpy(to, from, count * size);
        return;
    }
    // Each value is reversed by itself, so their order stays: the bytes 0 0 0 5 become 5 0 0 0,
    // which is 5 in memory.
    for (size_t i = 0; i < count; i++)
        std::reverse_copy(from + i * size, from + (i + 1) * size, to + i * size);
}

uint32_t tplTakeWord(TplReader& reader) {
    uint32_t word;
    copyValues(reinterpret_cast<char*>(&word), tplTake(reader, sizeof word), 1, sizeof word,
               reader.flags & tplBigEndian);
    return word;
}

TplHead tplReadHead(const char* image, size_t size) {
    // The shortest head has 3 letters, 1 byte of flags, 4 of length and the closing zero of an
    // empty format, 9 in all.
    if (size < 9 || std::memcmp(image, "tpl", 3) != 0) throw TplBadImage();
    TplHead head{0, {}, {image + 4, image + size, uint8_t(image[3])}};
    // The two known flags together make 3; a higher value has a bit that this reader doesn't know.
    // The test comes before the length, whose byte order depends on them.
    if (head.rest.flags > (tplBigEndian | tplTextPlusOne)) throw TplBadImage();
    head.length = tplTakeWord(head.rest);

    const char* format = head.rest.next;
    const size_t length = std::find(format, head.rest.end, '\0') - format;
    // Without a closing zero, find stops at the end, and taking one byte more than remains throws.
    tplTake(head.rest, length + 1);
    head.format = {format, length};
    if (head.format.find_first_not_of("AS($)BiucsfIUjv#") != head.format.npos) throw TplBadImage();
    return head;
}

static TplImage readFile(const std::string& path) {
    const File file(std::fopen(path.c_str(), "rb"));
    if (!file) throw tplSystemError("Couldn't open file " + path);
    std::error_code error;
    const size_t size = std::filesystem::file_size(path, error);
    if (error) throw TplRefusal{"Couldn't stat file " + path + ": " + error.message() + "\n"};
    TplImage image{tplAllocate(size), 0};
    // The size is what was really read, so a file that became shorter meanwhile gives a shorter
    // image.
    image.size = std::fread(image.bytes.get(), 1, size, file.get());
    if (std::ferror(file.get())) throw tplSystemError("Failed to mmap " + path);
    return image;
}

TplImage tplReadFile(const std::string& path, const std::string& caller) {
    try {
        return readFile(path);
    } catch (const TplRefusal& reason) {
        // The exact reason goes to the log, and the caller's own message is thrown on.
        tplHooks.log(reason.text);
        throw TplRefusal{caller + " failed for file " + path + "\n"};
    }
}

static void readText(TplReader& reader, char* variable) {
    const uint32_t stored = tplTakeWord(reader);
    // With the flag a stored 6 means 5 characters, 1 an empty text and 0 a null pointer. Without
    // it the number is the length itself, and 0 still gives null.
    const uint32_t length = stored > 0 && reader.flags & tplTextPlusOne ? stored - 1 : stored;
    const char* text = tplTake(reader, length);
    if (!variable) return;
    TplMemory copy;
    if (stored > 0) {
        copy = tplAllocate(size_t(length) + 1);
        std::memcpy(copy.get(), text, length);
        copy[length] = '\0';
    }
    const char* address = copy.release();
    std::memcpy(variable, &address, sizeof address);
}

static void readBuffer(TplReader& reader, char* variable) {
    const uint32_t size = tplTakeWord(reader);
    const char* bytes = tplTake(reader, size);
    if (!variable) return;
    TplMemory copy = tplAllocate(size);
    std::memcpy(copy.get(), bytes, size);
    *reinterpret_cast<TplBuffer*>(variable) = {copy.release(), size};
}

// Arrays in an array are out of reach until an element of it is unpacked.
static void forgetArrays(TplNode& parent) {
    for (TplNode& child : parent.children) {
        child.next = nullptr;
        forgetArrays(child);
    }
}

static void findArray(TplReader& reader, TplNode& array) {
    array.elements = array.left = tplTakeWord(reader);
    // The place of the first element is kept before the walk, which takes the reader behind the
    // array to what follows it.
    array.next = reader.next;
    for (uint32_t i = 0; i < array.elements; i++)
        for (TplNode& child : array.children) tplReadNode(reader, child, nullptr);
    // The walk has left the inner arrays at places in the last element, so these are cleared.
    forgetArrays(array);
}

void tplReadNode(TplReader& reader, TplNode& node, char* variable) {
    switch (node.kind) {
    case 'A': findArray(reader, node); break;
    case 'B': readBuffer(reader, variable); break;
    case 's':
        for (size_t i = 0; i < node.count; i++)
            readText(reader, variable ? variable + i * sizeof(char*) : nullptr);
        break;
    case 'S':
        // Members stand in the image without padding, so they are read one by one: "S(cf)" takes 9
        // bytes there but 16 in memory.
        for (size_t i = 0; i < node.count; i++)
            for (TplNode& member : node.children)
                tplReadNode(reader, member, variable ? variable + i * node.size + member.offset : nullptr);
        break;
    default:
        const char* values = tplTake(reader, node.count * node.size);
        if (variable) copyValues(variable, values, node.count, node.size, reader.flags & tplBigEndian);
    }
}
