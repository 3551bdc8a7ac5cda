#pragma once
#include <cstddef>

// Bytes through the descriptor of a file, pipe or socket. Failures leave the reason in errno.

// How many bytes came: 0 at the end of the input, -1 on failure. With nothing there yet it waits, or fails
// with EAGAIN.
ptrdiff_t readDescriptor(int fd, void* to, size_t size, bool waits);
bool writeDescriptor(int fd, const void* data, size_t size);    // all of them, however long it takes

// Where a regular file ended and stood, to take back what was written since.
struct DescriptorMark {
    bool regularFile = false;
    long length = 0, position = 0;
};
DescriptorMark markDescriptor(int fd);
bool rewindDescriptor(int fd, const DescriptorMark& mark);
