#include <cstdlib>
#include <new>

// Loaded before a program: its allocation with the number in FAILING_ALLOCATION finds no memory.
static long left = [] {
    const char* number = std::getenv("FAILING_ALLOCATION");
    return number ? std::atol(number) : 0;
}();

void* operator new(std::size_t size) {
    void* const memory = --left == 0 ? nullptr : std::malloc(size ? size : 1);
    if (!memory) throw std::bad_alloc();
    return memory;
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
