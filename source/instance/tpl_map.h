#pragma once
#include "instance/tpl_hooks.h"
#include <concepts>
#include <vector>

// A map joins variables of the program to the format of an image. The characters of a format:
//   i u   32 bits, signed and unsigned        f   double
//   I U   64 bits                             s   text: char*, may be null
//   j v   16 bits                             B   TplBuffer
//   c     one byte
//   A(..) array that grows with each packing of its elements
//   S(..) structure, and $(..) a structure in it
//   #     so many of the plain type, text or structure before it

struct TplBuffer {
    void* address = nullptr;
    uint32_t size = 0;
};

// The character that a variable of this type has in a format.
template <class T> constexpr char tplCharacter() {
    static_assert(!std::is_const_v<T>, "unpacking writes to the variable");
    if constexpr (std::is_same_v<T, TplBuffer>) return 'B';
    if constexpr (std::is_same_v<T, char*> || std::is_same_v<T, const char*>) return 's';
    if constexpr (std::is_same_v<T, double>) return 'f';
    if constexpr (std::is_class_v<T>) return 'S';
    if constexpr (!std::is_integral_v<T>) return '?';
    constexpr bool isSigned = std::is_signed_v<T>;
    switch (sizeof(T)) {
    case 1: return 'c';
    case 2: return isSigned ? 'j' : 'v';
    case 4: return isSigned ? 'i' : 'u';
    default: return isSigned ? 'I' : 'U';
    }
}

// An argument of a map: the address of a variable with its type, or the number for a #.
struct TplArgument {
    char kind = '#';
    char* address = nullptr;
    size_t size = 0;
    int64_t number = 0;

    template <class T> TplArgument(T* variable)
        : kind(tplCharacter<T>()), address(reinterpret_cast<char*>(variable)), size(sizeof(T)) {}
    template <std::integral T> TplArgument(T count) : number(count) {}
};

struct TplNode {
    char kind = 0;              // as in the format, S for both kinds of structure
    char* address = nullptr;    // of the variable
    size_t offset = 0;          // of a member in its structure
    size_t size = 0;            // of one element in memory
    size_t count = 1;
    std::vector<TplNode> children;    // of an array or a structure
    std::vector<char> packed;         // values as they stand in an image
    uint32_t elements = 0;            // of an array, packed or loaded
    uint32_t left = 0;                // of them to unpack
    const char* next = nullptr;       // of them in the image; null until the parent is unpacked
};

// Reads on from a place in an image, and never past its end.
struct TplReader {
    const char* next = nullptr;
    const char* end = nullptr;
    uint8_t flags = 0;
};

struct TplMap {
    enum class State { empty, packed, loaded };

    std::string format;
    std::vector<uint32_t> lengths;    // for each #
    std::vector<TplNode> nodes;
    std::vector<TplNode*> arrays;    // in the order of the format
    State state = State::empty;
    TplReader values;    // of the loaded image
    TplImage image;      // unless the program keeps it
};

// Null for a format with errors, or one that the arguments don't fit.
std::unique_ptr<TplMap> tpl_map_va(const std::string& format, const std::vector<TplArgument>& arguments);
std::unique_ptr<TplMap> tpl_map(const std::string& format, auto&&... arguments) {
    return tpl_map_va(format, {TplArgument(arguments)...});
}
void tplEmpty(TplMap& map);    // forgets what was packed or loaded
inline void tpl_free(std::unique_ptr<TplMap>& map) { map.reset(); }
