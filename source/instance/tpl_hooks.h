#pragma once
#include <cstdint>
#include <cstdlib>
#include <functional>
#include <memory>
#include <new>
#include <stdexcept>
#include <string>

// What the program lends to all images of data.
struct TplHooks {
    // Errors after which the program can go on.
    std::function<void(const std::string& text)> log;
    // Memory that goes from here to the program or back: texts, buffers and images.
    void* (*allocate)(size_t size) = std::malloc;
    void* (*reallocate)(void* memory, size_t size) = std::realloc;
    void (*release)(void* memory) = std::free;
    // Lack of memory and wrong use. The call returns its failure value afterwards.
    std::function<void(const std::string& text)> fatal;
    uint32_t maxLength = 0;    // of gathered images; 0: any
};
extern TplHooks tplHooks;

struct TplRelease {
    void operator()(char* memory) const { tplHooks.release(memory); }
};
using TplMemory = std::unique_ptr<char[], TplRelease>;
TplMemory tplAllocate(size_t size);
void tplReallocate(TplMemory& memory, size_t size);

struct TplImage {
    TplMemory bytes;
    size_t size = 0;
};

// How the steps of a tpl function give up.
struct TplRefusal {
    std::string text;
    int result = -1;
};
TplRefusal tplSystemError(const std::string& text);    // with the reason in errno
struct TplFatal {
    std::string text;
};

// Runs the steps of a tpl function: reports why they gave up, and returns the value that stands for failure.
template <class Result> Result tplGuarded(Result failure, auto&& steps) {
    try {
        return steps();
    } catch (const TplRefusal& refusal) {
        tplHooks.log(refusal.text);
        if constexpr (std::is_same_v<Result, int>) return refusal.result;
    } catch (const TplFatal& error) {
        tplHooks.fatal(error.text);
    } catch (const std::bad_alloc&) {
        tplHooks.fatal("out of memory\n");
    } catch (const std::length_error&) {
        tplHooks.fatal("out of memory\n");
    }
    return failure;
}
