#pragma once
#include <cstdio>
#include <memory>
#include <string>

struct CloseFile {
    std::unique_ptr<char[]> buffer = {};    // in place of the system's small one
    std::string temporary = {};             // the name of a file that goes with its stream
    void operator()(std::FILE* stream) const {
        if (!temporary.empty()) std::remove(temporary.c_str());
        std::fclose(stream);
    }
};
// A stream that closes itself. Who has written to it closes it with std::fclose(file.release()) and looks at
// the result.
using File = std::unique_ptr<std::FILE, CloseFile>;

// For large files, before anything is read.
void readLargeBlocks(File& file);

// Reads up to the end of a line, which belongs to it. False: there is none left.
bool readLine(std::FILE* stream, std::string& line);
