/*
 * Appends numbers to a string that the caller goes on filling, padded with blanks on the left; a
 * number longer than its width is written whole.
 */
#include "matrixfile/number_text.h"
#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <iterator>

static void appendPadded(std::string& text, const char* start, const char* end, int width) {
    const int length = int(end - start);
    if (length < width) text.append(width - length, ' ');
    text.append(start, end);
}

void appendInteger(std::string& text, long long value, int width, int blanksBehind) {
    // The sign takes a place as well: -42 with width 5 and two blanks behind gives two blanks,
    // "-42" and two blanks.
    const int digits = digitCount(std::abs(value)) + (value < 0);
    const size_t end = text.size() + std::max(width, digits);
    text.resize(end + blanksBehind, ' ');
    std::to_chars(&text[end - digits], &text[end], value);
}

void appendScientific(std::string& text, double value, int width, int precision) {
    // Sign, digit, point and an exponent like e+308 take eight characters, so this is enough for a
    // precision up to 32.
    char digits[40];
    char* end = std::to_chars(digits, std::end(digits), value, std::chars_format::scientific, precision).ptr;
    for (char* c = digits; c < end; c++)
        if (*c >= 'a') *c -= 'a' - 'A';    // "e", "inf" or "nan"
    appendPadded(text, digits, end, width);
}

int digitCount(unsigned long long value) {
    int count = 1;
    for (; value >= 10; value /= 10) count++;
    return count;
}
