/*
 * Holds the shared hooks, which log to stderr until they are replaced, and the memory functions
 * that turn a null result into bad_alloc.
 */
#include "instance/tpl_hooks.h"
#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>

static void logToErrorStream(const std::string& text) { std::fputs(text.c_str(), stderr); }
static void logShortened(const std::string& text) { tplHooks.log(text.substr(0, 100)); }

TplHooks tplHooks{.log = logToErrorStream, .fatal = logShortened};

TplMemory tplAllocate(size_t size) {
    void* memory = tplHooks.allocate(std::max<size_t>(size, 1));
    if (!memory) throw std::bad_alloc();
    return TplMemory(static_cast<char*>(memory));
}

void tplReallocate(TplMemory& memory, size_t size) {
    // If this fails, the old memory still has its owner. Afterwards the old address is no longer
    // valid, so it is given up without being freed.
    void* moved = tplHooks.reallocate(memory.get(), size);
    if (!moved) throw std::bad_alloc();
    (void)memory.release();
    memory.reset(static_cast<char*>(moved));
}

TplRefusal tplSystemError(const std::string& text) { return {text + ": " + std::strerror(errno) + "\n"}; }
