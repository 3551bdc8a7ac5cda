#pragma once
#include "instance/tpl_map.h"
#include <optional>
#include <variant>

// Images of data: one block of bytes that says itself what it holds. tpl_pack takes the values of the
// variables of a map, tpl_dump makes an image of them; tpl_load accepts an image of the same format,
// tpl_unpack gives its values to the variables. Failures are reported through the hooks and give -1 unless
// said.

// Where an image goes or comes from, and what has to be given for it.
enum TplMode {
    TPL_FILE = 1,          // its path
    TPL_DESCRIPTOR = 2,    // its number
    TPL_MEMORY = 4,        // a TplImage*, when dumping a new one; or a TplBuffer with an image
    TPL_BUFFER = 8,        // dump: a TplBuffer with room
    TPL_SIZE = 16,         // dump: a size_t* for the size alone
    TPL_EXCESS = 32,       // load, added: more bytes may follow the image
    TPL_KEEP = 64,         // load, added to TPL_MEMORY: the map takes over the TplImage
    TPL_NO_WAIT = 128      // gather, added to TPL_DESCRIPTOR: only what is there already
};
using TplPlace = std::variant<std::string, int, TplBuffer, TplImage*, size_t*>;

// Index 0 stands for everything but the elements of arrays, n for one element of the n-th array. An element
// takes along what was packed for the arrays in it.
int tpl_pack(TplMap& map, int index);
int tpl_dump(TplMap& map, int mode, const TplPlace& place);

// An image in memory of the program must stay there while the map is in use.
int tpl_load(TplMap& map, int mode, const TplPlace& place);
// For an element the number left with it, 0 when there is none; else 1. Texts and buffers are new ones that
// the program releases with the hook; those that the variables held before are its own to release too.
int tpl_unpack(TplMap& map, int index);
int tpl_array_length(const TplMap& map, int index);

// What an image tells without a map: its format, and one of these.
struct TplPeek {
    std::vector<uint32_t>* lengths = nullptr;    // TPL_FXLENS: for each #
    std::string format;                          // TPL_DATAPEEK: the first values, plain ones and texts,
    std::vector<TplArgument> variables;          // for these variables
};
std::optional<std::string> tpl_peek(int mode, const TplPlace& place, const TplPeek& wanted = {});

// An image of these values at once.
int tpl_jot_va(int mode, const TplPlace& place, const std::string& format,
               const std::vector<TplArgument>& arguments);
int tpl_jot(int mode, const TplPlace& place, const std::string& format, auto&&... arguments) {
    return tpl_jot_va(mode, place, format, {TplArgument(arguments)...});
}
