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

// For a file that is written whole. The old one stays until then. Where there is no room for both, the new
// one waits in memory, and the old one stays until it has its room, or for good if it is precious. Failures
// leave the reason in errno.
File openWhole(const std::string& path, bool isPrecious = false);
bool closeWhole(const std::string& path, File&);

// Where the new one stands until then. It stays there when a run is killed or can't write over a mounted one.
// Empty: nothing can replace the old one.
std::string unfinishedFile(const std::string& path);
