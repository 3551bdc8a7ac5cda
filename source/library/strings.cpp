/*
 * Cuts, compares, hashes and scans texts for model code. The scanners share scan(): it passes over
 * white space, hands the token to a lambda that recognises one kind and stores the value, and
 * turns the returned end into the next index. A null from the lambda means that nothing was found;
 * the index then stays at startIndex and the value at its default. The Result functions wrap the
 * same scanners and return both outputs.
 */
#include "library/strings.h"
#include "library/temporary_text.h"
#include "messages/text_format.h"
#include <algorithm>
#include <charconv>
#include <uthash.h>

// Compared by range and not with <cctype>, so the locale has no influence and negative char values
// can be passed.
static bool isDigit(char c) { return c >= '0' && c <= '9'; }
static char lowerCase(char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; }
static bool isLetter(char c) { return lowerCase(c) >= 'a' && lowerCase(c) <= 'z'; }
static const char* skipDigits(const char* c) { return c + std::strspn(c, "0123456789"); }

// Whole texts

const char* ModelicaStrings_substring(const char* string, int startIndex, int endIndex) {
    const int length = ModelicaStrings_length(string);
    if (startIndex < 1)
        ModelicaFormatError("Wrong call of Utilities.Strings.substring:\n"
                            "  startIndex = %d (has to be > 0).\n"
                            "  string     = \"%s\"\n",
                            startIndex, string);
    // The value -999 selects the one character at startIndex.
    if (endIndex == -999) endIndex = startIndex;
    if (endIndex < startIndex)
        ModelicaFormatError("Wrong call of  Utilities.Strings.substring:\n"
                            "  startIndex = %d\n"
                            "  endIndex   = %d (>= startIndex required)\n"
                            "  string     = \"%s\"\n",
                            startIndex, endIndex, string);
    if (endIndex > length)
        ModelicaFormatError("Wrong call of Utilities.Strings.substring:\n"
                            "  endIndex = %d (<= %d required (=length(string)).\n"
                            "  string   = \"%s\"\n",
                            endIndex, length, string);
    // The checks leave 1 <= startIndex <= endIndex <= length, so both pointers lie inside the
    // text: for "model" with 2 and 4 they enclose "ode". An empty text fails them whatever the
    // indices are.
    return temporaryText({string + startIndex - 1, string + endIndex});
}

int ModelicaStrings_length(const char* string) { return int(std::strlen(string)); }

int ModelicaStrings_compare(const char* string1, const char* string2, int caseSensitive) {
    // Null counts as equal to anything.
    if (!string1 || !string2) return 2;
    const auto rank = [=](char c) { return int((unsigned char)(caseSensitive ? c : lowerCase(c))); };
    // The end of string2 needs no test of its own, as its NUL differs from a character of string1.
    // So "ab" against "abc" stops with 0 - 'c' and gives 1. Ranks are unsigned, which puts bytes
    // above 127 behind ASCII.
    for (; *string1 && rank(*string1) == rank(*string2); string1++) string2++;
    const int difference = rank(*string1) - rank(*string2);
    return difference < 0 ? 1 : difference == 0 ? 2 : 3;
}

int ModelicaStrings_hashString(const char* string) {
    unsigned hash;
    HASH_JEN(string, std::strlen(string), hash);
    // Hashes above INT_MAX come out negative.
    return int(hash);
}

// Scanning

// The text from an index on, or an empty one if the index lies outside.
static const char* textFrom(const char* string, int i) {
    if (i < 1) return "";
    const size_t before = i - 1;
    // strnlen reads no further than the characters before the index. In "abc" index 4 gives the
    // empty text at the end, index 5 the literal.
    return strnlen(string, before) == before ? string + before : "";
}
static const char* skipWhiteSpace(const char* c) { return c + std::strspn(c, " \t\n\v\f\r"); }

int stringDigitRun(const char* string, int i) {
    const char* const digits = textFrom(string, i);
    return int(skipDigits(digits) - digits);
}
int ModelicaStrings_skipWhiteSpace(const char* string, int i) {
    // In "ab" an index of 0 becomes 1 and one of 9 becomes 3, the place of the closing NUL.
    const int inside = std::clamp(i, 1, ModelicaStrings_length(string) + 1);
    return int(skipWhiteSpace(string + inside - 1) - string) + 1;
}

// find gets the text at the token and returns the token's end, or null. It stores the value.
static int scan(const char* string, int startIndex, auto find) {
    const char* const text = textFrom(string, startIndex);
    const char* const end = find(skipWhiteSpace(text));
    // The distance includes the white space: in "  12 x" from index 1 the token ends 4 characters
    // on and the result is 5. So find must return a pointer into the text it was given.
    return end ? startIndex + int(end - text) : startIndex;
}

void ModelicaStrings_scanIdentifier(const char* string, int startIndex, int* nextIndex,
                                    const char** identifier) {
    *identifier = "";
    *nextIndex = scan(string, startIndex, [&](const char* token) -> const char* {
        if (!isLetter(*token)) return nullptr;
        const char* end = token;
        while (isLetter(*end) || isDigit(*end) || *end == '_') end++;
        *identifier = temporaryText({token, end});
        return end;
    });
}

static constexpr int mostCharacters = 99;    // of a number
static const char* skipSign(const char* c) { return c + (*c == '+' || *c == '-'); }

void ModelicaStrings_scanInteger(const char* string, int startIndex, int unsignedNumber, int* nextIndex,
                                 int* integer) {
    *integer = 0;
    *nextIndex = scan(string, startIndex, [&](const char* token) -> const char* {
        const char *const digits = skipSign(token), *const end = skipDigits(digits);
        if (digits > token && unsignedNumber) return nullptr;
        // Texts such as "12.5" or "1e3" are refused whole instead of giving 12 or 1. *end is
        // tested first, as strchr would find the closing NUL too.
        if (end - token > mostCharacters || (*end && std::strchr(".eE", *end))) return nullptr;
        // from_chars knows no plus sign, so it starts behind one. Without digits or outside the
        // range of int it fails and integer stays 0.
        const auto converted = std::from_chars(*token == '+' ? digits : token, end, *integer);
        return converted.ec == std::errc() ? end : nullptr;
    });
}

void ModelicaStrings_scanReal(const char* string, int startIndex, int unsignedNumber, int* nextIndex,
                              double* real) {
    *real = 0;
    *nextIndex = scan(string, startIndex, [&](const char* token) -> const char* {
        const char* const digits = skipSign(token);
        if (digits > token && unsignedNumber) return nullptr;
        const char* end = skipDigits(digits);
        if (*end == '.') end = skipDigits(end + 1);
        if (lowerCase(*end) == 'e') {
            const char* const exponent = skipSign(end + 1);
            end = skipDigits(exponent);
            // An e without digits spoils the whole number: "2e" is not read as 2.
            if (end == exponent) return nullptr;
        }
        if (end - token > mostCharacters) return nullptr;
        // Just the token is converted, so "0x10" gives 0 and stops at the x. A lone "." fails
        // here.
        return clocSscanf({token, end}, "%lg", real) == 1 ? end : nullptr;
    });
}

void ModelicaStrings_scanString(const char* string, int startIndex, int* nextIndex, const char** quoted) {
    *quoted = "";
    *nextIndex = scan(string, startIndex, [&](const char* token) -> const char* {
        if (*token != '"') return nullptr;
        // A quote behind a backslash does not end the text, and the backslash stays in the result.
        // end[-1] is at worst the opening quote.
        const char *const first = token + 1, *end = std::strchr(first, '"');
        while (end && end[-1] == '\\') end = std::strchr(end + 1, '"');
        if (!end || end == first) return nullptr;
        *quoted = temporaryText({first, end});
        return end + 1;
    });
}

// Both results at once

Scanned<const char*> ModelicaStrings_scanIdentifierResult(const char* string, int startIndex) {
    Scanned<const char*> result;
    ModelicaStrings_scanIdentifier(string, startIndex, &result.nextIndex, &result.value);
    return result;
}
Scanned<int> ModelicaStrings_scanIntegerResult(const char* string, int startIndex, int unsignedNumber) {
    Scanned<int> result;
    ModelicaStrings_scanInteger(string, startIndex, unsignedNumber, &result.nextIndex, &result.value);
    return result;
}
Scanned<double> ModelicaStrings_scanRealResult(const char* string, int startIndex, int unsignedNumber) {
    Scanned<double> result;
    ModelicaStrings_scanReal(string, startIndex, unsignedNumber, &result.nextIndex, &result.value);
    return result;
}
Scanned<const char*> ModelicaStrings_scanStringResult(const char* string, int startIndex) {
    Scanned<const char*> result;
    ModelicaStrings_scanString(string, startIndex, &result.nextIndex, &result.value);
    return result;
}
