#pragma once
#include "platform/file.h"

// Files that are written anew. What one run is writing others leave alone, if the file system has locks;
// these end with the program. Links, devices and pipes stay what they are.

// For a file that grows, in place of fopen(path, "w"). Fails with EBUSY if another run is writing it.
File openAlone(const std::string& path);
bool isWrittenElsewhere(const std::string& path);
std::string busyText(const std::string& path);    // says so

// Names that programs hold at a file, open for reading and writing, for as long as they have it open.
bool holdName(const File&, const std::string& name, bool alone);    // alone: nobody else
bool holdAllNames(const File&);                                     // false: somebody holds one alone

void removeOutput(const std::string& path);    // unless another run is writing it

// Puts a text in place of the old one. That stays until the new one is whole, if there is room for both, else
// until the new one has its room. False with the reason in errno.
bool replaceFile(const std::string& path, std::string_view text);
bool mayReplaceFile(const std::string& path);    // as far as one can tell before
