#pragma once
#include <cstddef>
#include <cstdio>

// Access to a file beside its stream, which keeps its own position. Results: false with the reason in errno.

bool writeAt(std::FILE* stream, long position, const void* data, size_t size);
bool cutFileAt(std::FILE* stream, long position);
