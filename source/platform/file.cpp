/*
 * Gives a stream a larger buffer and reads lines through getline, whose own buffer is shared by
 * all calls, so two threads must not read lines at once.
 */
#include "platform/file.h"
#include <cstdlib>
#include <new>

namespace {

struct Buffer {
    char* text = nullptr;
    size_t size = 0;
    ~Buffer() { std::free(text); }
};

}    // namespace

void readLargeBlocks(File& file) {
    const size_t size = 65'536;
    // The buffer lives in the deleter, because the stream uses it until it is closed.
    file.get_deleter().buffer = std::make_unique_for_overwrite<char[]>(size);
    std::setvbuf(file.get(), file.get_deleter().buffer.get(), _IOFBF, size);
}

bool readLine(std::FILE* stream, std::string& line) {
    static Buffer buffer;    // getline makes it as large as the longest line
    const ssize_t length = getline(&buffer.text, &buffer.size, stream);
    // A failure with neither end nor error flagged means that getline found no memory.
    if (length < 0 && !std::feof(stream) && !std::ferror(stream)) throw std::bad_alloc();
    line.assign(buffer.text, length > 0 ? length : 0);
    return length > 0;
}
