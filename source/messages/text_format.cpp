/*
 * Formats and reads numbers with the C library. Where a decimal point may occur, a CLocale at the
 * top of the function holds the C locale for the calling thread until the function returns.
 */
#include "messages/text_format.h"
#include "platform/c_locale.h"
#include <algorithm>
#include <cstdarg>
#include <cstdlib>
#include <limits>

std::string clocSprintf(const char* format, ...) {
    const CLocale point;
    std::va_list values, again;
    va_start(values, format);
    // The first vsnprintf uses up values, so a second pass needs its own copy.
    va_copy(again, values);

    // Nearly every text fits at the first try.
    char first[256];
    const int length = std::vsnprintf(first, sizeof first, format, values);
    std::string text(first, std::clamp<int>(length, 0, sizeof first - 1));
    // 255 characters fit beside the closing zero, 256 do not. A failed format has a negative
    // length and leaves an empty text.
    if (length >= int(sizeof first)) {
        text.resize(length);
        std::vsnprintf(text.data(), text.size() + 1, format, again);
    }
    va_end(again);
    va_end(values);
    return text;
}

int clocFprintf(std::FILE* stream, const char* format, ...) {
    const CLocale point;
    std::va_list values;
    va_start(values, format);
    const int length = std::vfprintf(stream, format, values);
    va_end(values);
    return length;
}

int clocSscanf(const std::string& text, const char* format, ...) {
    const CLocale point;
    std::va_list values;
    va_start(values, format);
    const int read = std::vsscanf(text.c_str(), format, values);
    va_end(values);
    return read;
}

int clocScanDouble(std::FILE* stream, double& value) {
    const CLocale point;
    return std::fscanf(stream, " %lg", &value);
}

int clocAtoi(const std::string& text) {
    using Int = std::numeric_limits<int>;
    // strtol keeps to the range of long and clamp to that of int, so 3000000000 gives 2147483647.
    return int(std::clamp<long>(std::strtol(text.c_str(), nullptr, 10), Int::min(), Int::max()));
}
