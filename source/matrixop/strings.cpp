/*
 * Keeps the texts of model code in two fixed areas. The temporary one is a stack: each new text
 * goes to stringmark, and setting an older mark releases what came after it. The persistent one
 * only grows, and StringMakePersistent moves texts there. Numbers are formatted in a small buffer
 * first, so that just the room they need is taken from the stack. Both areas are shared by the
 * whole program and have no lock.
 */
#include "matrixop/strings.h"
#include "dsmodel/model_error.h"
#include "platform/c_locale.h"
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <iterator>
#include <string>

static char persistent[4'700'000], temporary[100'000];
// Both point to the first free character of their area.
static char *startstringmarkNon = persistent, *stringmark = temporary;

char* StringMarkGet() { return stringmark; }
void StringMarkSet(char* mark) {
    if (mark) stringmark = mark;
}
void ReleaseTexts() { stringmark = temporary; }

// Moves text down to mark, so that it alone stays. With mark at 10 and "abc" at 14, it goes to 10
// and stringmark becomes 14. A text outside the released part stays where it is.
const char* StringReleaseKeep(const char* text, char* mark) {
    if (text < mark || text >= stringmark) {
        stringmark = mark;
        return text;
    }
    const size_t length = strnlen(text, stringmark - text);
    // No end of text before stringmark: nothing is moved or released.
    if (text + length == stringmark) return text;
    // The old and the new place may overlap, which memcpy does not allow.
    memmove(mark, text, length + 1);
    stringmark = mark + length + 1;
    return mark;
}

// The last character of an area stays free.
bool StringFits(long long length) { return length >= 0 && length + 1 < std::end(temporary) - stringmark; }

char* SimpleStringAlloc(long long length) {
    modelAssert(StringFits(length), "stringmark+len+1<Endsimplestring", "Room to allocate string");
    char* const text = stringmark;
    // One more for the closing zero, which the caller has to write.
    stringmark += length + 1;
    return text;
}

const char* StringMakePersistent(const char* text) {
    // Literals and texts that are persistent already need no copy.
    if (text < temporary || text >= std::end(temporary)) return text;
    const long long room = strlen(text) + 1;
    modelAssert(room < std::end(persistent) - startstringmarkNon, "startstringmarkNon+len+1<Endsimplestring",
                "Room to allocate string");
    char* const kept = startstringmarkNon;
    // Nothing moves this back, so each call with a temporary text uses up room for good.
    startstringmarkNon += room;
    return static_cast<char*>(memcpy(kept, text, room));
}

const char* StringOrEmpty(const char* text) { return text ? text : ""; }

const char* StringConcat(const char* a, const char* b) {
    const size_t lengthA = strlen(a), lengthB = strlen(b);
    char* const text = SimpleStringAlloc(lengthA + lengthB);
    memcpy(text, a, lengthA);
    // The + 1 takes the closing zero of b along.
    memcpy(text + lengthA, b, lengthB + 1);
    return text;
}

template <class... Values> static const char* print(const char* format, const Values&... values) {
    const CLocale point;
    char text[100];
    const int length = snprintf(text, sizeof text, format, values...);
    // snprintf returns the length it needed, even if it cut the text. So 99 characters pass and
    // 100 fail.
    modelAssert(length >= 0 && length < int(sizeof text), "buf[99]=='\\0'", "");
    return static_cast<char*>(memcpy(SimpleStringAlloc(length), text, length + 1));
}
// Widths and precisions up to 39 leave room enough in the buffer of print.
static void checkWidths(int precision, int minwidth) {
    modelAssert(precision < 40 && minwidth < 40, "precision<40 && minwidth<40", "");
}
static void checkWidth(int minwidth) { modelAssert(minwidth < 40, "minwidth<40", ""); }

const char* RealToString(double x, int leftJustified, int minimumLength) {
    return RealToStringFormatted(x, leftJustified, minimumLength, 6);
}
const char* RealToStringFormatted(double x, int leftJustified, int minimumLength, int precision) {
    checkWidths(precision, minimumLength);
    return print(leftJustified ? "%-*.*g" : "%*.*g", minimumLength, precision, x);
}
const char* RealToStringPrecision(double x, int minimumLength, int precision) {
    return RealToStringFormatted(x, 0, minimumLength, precision);
}

// Flags, width, precision and one letter. Numbers of more than two digits ask for more text than fits.
static bool isRealFormat(const char* format) {
    // Takes two digits at most. Of "123f" the 3 is left over, is no valid letter and fails the
    // test.
    const auto skipNumber = [&] { format += std::min<size_t>(strspn(format, "0123456789"), 2); };
    format += strspn(format, "-+ #0");
    skipNumber();
    if (*format == '.') {
        format++;
        skipNumber();
    }
    // The test of *format must come first: strchr also finds the closing zero, so an empty format
    // would pass.
    return *format && strchr("efgEFG", *format) && !format[1];
}
const char* RealToStringFormat(double x, const char* format) {
    // print passes one double, so the format must ask for exactly that. "10.3f" passes, while "s"
    // or "*f" would read arguments that are not there.
    modelAssert(isRealFormat(format), "format is flags, width, precision and one of e, f, g, E, F, G",
                "Format of a real number");
    // The joined string lives until print returns, and the result is a copy on the stack.
    return print(('%' + std::string(format)).c_str(), x);
}

const char* IntegerToString(int i, int leftJustified, int minimumLength) {
    checkWidth(minimumLength);
    return print(leftJustified ? "%-*d" : "%*d", minimumLength, i);
}
// precision is the least number of digits: 7 with width 5 and precision 3 gives two spaces and
// 007.
const char* IntegerToStringPrecision(int i, int minimumLength, int precision) {
    checkWidths(precision, minimumLength);
    return print("%*.*d", minimumLength, precision, i);
}
const char* BooleanToString(int b, int leftJustified, int minimumLength) {
    checkWidth(minimumLength);
    return print(leftJustified ? "%-*s" : "%*s", minimumLength, b ? "true" : "false");
}
