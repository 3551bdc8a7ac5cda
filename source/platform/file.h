#pragma once
#include <cstdio>
#include <memory>

struct CloseFile {
    void operator()(std::FILE* stream) const { std::fclose(stream); }
};
// A stream that closes itself. Who has written to it closes it with std::fclose(file.release()) and looks at
// the result.
using File = std::unique_ptr<std::FILE, CloseFile>;
