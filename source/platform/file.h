#pragma once
#include <cstdio>
#include <memory>
#include <string>

struct StreamText {
    char* text = nullptr;
    size_t size = 0;
    ~StreamText();
};
struct CloseFile {
    std::unique_ptr<char[]> buffer = {};      // in place of the system's small one
    std::unique_ptr<StreamText> text = {};    // of a stream that has no file
    void operator()(std::FILE* stream) const { std::fclose(stream); }
};
// A stream that closes itself. Who has written to it closes it with std::fclose(file.release()) and looks at
// the result.
using File = std::unique_ptr<std::FILE, CloseFile>;

// For large files, before anything is read.
void readLargeBlocks(File& file);

// A stream into memory.
File openText();
std::string_view textOf(const File&);    // once it is flushed

// Reads up to the end of a line, which belongs to it. False: there is none left.
bool readLine(std::FILE* stream, std::string& line);
