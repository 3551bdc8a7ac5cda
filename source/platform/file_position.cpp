/*
 * Writes or cuts through the descriptor beneath a stream; pwrite leaves the file position alone.
 * What the stream still buffers is not written out first, so flush it where the order matters.
 */
#include "platform/file_position.h"
#include <cerrno>
#include <unistd.h>

bool writeAt(std::FILE* stream, long position, const void* data, size_t size) {
    const char* next = static_cast<const char*>(data);
    while (size > 0) {
        const ssize_t written = pwrite(fileno(stream), next, size, position);
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) return false;
        // pwrite may take only a part, so the rest follows at the advanced position.
        next += written;
        position += written;
        size -= written;
    }
    return true;
}

bool cutFileAt(std::FILE* stream, long position) { return ftruncate(fileno(stream), position) == 0; }
