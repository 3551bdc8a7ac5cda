#pragma once
#include "instance/tpl_map.h"
#include <string_view>

// An image, byte by byte:
//   "tpl", flags, length of the image
//   format with its closing zero, the number for each #
//   values: plain ones as in memory, texts and buffers behind their length, arrays behind the number of
//   elements

constexpr uint8_t tplBigEndian = 1;
constexpr uint8_t tplTextPlusOne = 2;    // the length of a text is one more than its characters, 0 for none

// Thrown when the image ends too early or is none at all.
struct TplBadImage {
    const char* text = "not a valid tpl file\n";
};

const char* tplTake(TplReader& reader, size_t size);
uint32_t tplTakeWord(TplReader& reader);

struct TplHead {
    uint32_t length = 0;
    std::string_view format;
    TplReader rest;    // from the lengths on
};
TplHead tplReadHead(const char* image, size_t size);
TplImage tplReadFile(const std::string& path, const std::string& caller);

// Takes the values of a node to the variable, or passes over them when that is null. An array is only found:
// its elements are unpacked one by one.
void tplReadNode(TplReader& reader, TplNode& node, char* variable);
