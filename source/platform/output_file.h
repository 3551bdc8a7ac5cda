#pragma once
#include "platform/file.h"

// Files that are written anew. What one run is writing others leave alone, if the file system has locks;
// these end with the program. Links, devices and pipes stay what they are.

// For a file that grows, in place of fopen(path, "w"). Fails with EBUSY if another run is writing it.
File openAlone(const std::string& path);
bool isWrittenElsewhere(const std::string& path);
std::string busyText(const std::string& path);    // says so

void removeOutput(const std::string& path);    // unless another run is writing it

// The next text of a file, which keeps its old one until this is whole.
struct FileBeside {
    std::string path, target;
    ~FileBeside();    // without takePlace it is gone
};
// Where no file can be made beside it, the file itself is opened and beside stays empty.
File openBeside(const std::string& path, std::unique_ptr<FileBeside>& beside);
bool takePlace(const FileBeside&, std::FILE*);    // false with the reason in errno
