/*
 * Checks the string functions: parts of strings, comparison, scanning of numbers, words and white
 * space, and hashing. Positions count from 1. A scan gives its value together with the index
 * behind it; where nothing fits, it gives back the start index with a zero or an empty text.
 * Tables hold the calls with their expected results or errors.
 */
#include "comma_locale.h"
#include "library/strings.h"
#include "tables/table_values.h"
#include <cmath>

namespace {

TEST(Strings, Substring) {
    EXPECT_STREQ(ModelicaStrings_substring("abc", 2, 3), "bc");
    // An end of -999 stands for the start index, which gives one character. For the same reason a
    // start of 5 is reported below as an endIndex beyond the length 3.
    EXPECT_STREQ(ModelicaStrings_substring("abc", 2, -999), "b");
    const struct {
        int start, end;
        const char* error;
    } cases[] = {
        {0, 1,
         "Wrong call of Utilities.Strings.substring:\n  startIndex = 0 (has to be > 0).\n"
         "  string     = \"abc\"\n"},
        {3, 2,
         "Wrong call of  Utilities.Strings.substring:\n  startIndex = 3\n"
         "  endIndex   = 2 (>= startIndex required)\n  string     = \"abc\"\n"},
        {5, -999,
         "Wrong call of Utilities.Strings.substring:\n  endIndex = 5 (<= 3 required (=length(string)).\n"
         "  string   = \"abc\"\n"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(errorOf([&] { ModelicaStrings_substring("abc", c.start, c.end); }), c.error);
}

TEST(Strings, Compare) {
    const struct {
        const char *a, *b;
        // The order is 1 for less, 2 for equal and 3 for greater, and a null pointer counts as
        // equal. Bytes compare as unsigned: \xE4 comes after z, while as a negative char it would
        // come before.
        int caseSensitive, order;
    } cases[] = {
        {"abc", "ABD", 0, 1}, {"abc", "ABC", 0, 2}, {"b", "a", 1, 3},     {"abc", "ABC", 1, 3},
        {"ab", "abc", 1, 1},  {"\xE4", "z", 1, 3},  {nullptr, "a", 1, 2}, {"abc", "ab", 0, 3},
    };
    for (const auto& c : cases) EXPECT_EQ(ModelicaStrings_compare(c.a, c.b, c.caseSensitive), c.order) << c.b;
}

TEST(Strings, ScanNumbers) {
    // Held for the whole test, so that the scans run under this locale and must still read a point
    // as the decimal sign.
    const CommaLocale comma;
    // A number may have 99 characters, and one more makes it no number at all.
    const std::string longest(99, '0'), tooLong(100, '0');
    // Marks the rows in which no real number is found; the value expected there is 0.
    const double no = NAN;
    // An integer is not cut out of a real number: "12.5" gives index 1 and value 0 as an integer
    // but index 5 as a real. One above the largest int, 2147483648 is found as a real alone. With
    // unsignedNumber set, a sign is refused.
    const struct {
        std::string text;
        int start, unsignedNumber, afterInteger;
        int integer;
        int afterReal;
        double real;
    } cases[] = {
        {"  -12 x", 1, 0, 6, -12, 6, -12},
        {"-12", 1, 1, 1, 0, 1, no},
        {"+7", 1, 0, 3, 7, 3, 7},
        {"7 8", 2, 1, 4, 8, 4, 8},
        {"12.5", 1, 0, 1, 0, 5, 12.5},
        {"1e3", 1, 0, 1, 0, 4, 1000},
        {" 1.5e+3", 1, 0, 1, 0, 8, 1500},
        {"1e", 1, 0, 1, 0, 1, no},
        {"1.", 1, 0, 1, 0, 3, 1},
        {".5", 1, 0, 1, 0, 3, 0.5},
        {"-2e-3", 1, 0, 1, 0, 6, -2e-3},
        {".", 1, 0, 1, 0, 1, no},
        {"+-1", 1, 0, 1, 0, 1, no},
        {"2147483648", 1, 0, 1, 0, 11, 2147483648.},
        {"-2147483648", 1, 0, 12, -2147483647 - 1, 12, -2147483648.},
        {longest, 1, 0, 100, 0, 100, 0},
        {tooLong, 1, 0, 1, 0, 1, no},
        {"12", 3, 0, 3, 0, 3, no},
        {"12", 4, 0, 4, 0, 4, no},
        {"12", 0, 0, 0, 0, 0, no},
    };
    for (const auto& c : cases) {
        const char* const text = c.text.c_str();
        const auto integer = ModelicaStrings_scanIntegerResult(text, c.start, c.unsignedNumber);
        EXPECT_EQ(integer.nextIndex, c.afterInteger) << text;
        EXPECT_EQ(integer.value, c.integer) << text;
        const auto real = ModelicaStrings_scanRealResult(text, c.start, c.unsignedNumber);
        EXPECT_EQ(real.nextIndex, c.afterReal) << text;
        EXPECT_EQ(real.value, std::isnan(c.real) ? 0 : c.real) << text;
    }
}

TEST(Strings, ScanWords) {
    // A failed scan gives index 1 even if it has passed a space, as in " _x". A quoted text keeps
    // its backslashes, and empty quotes count as not found.
    const struct {
        const char* text;
        int next;
        const char* word;
        Scanned<const char*> (*scan)(const char*, int);
    } cases[] = {
        {" x_1+", 5, "x_1", ModelicaStrings_scanIdentifierResult},
        {" _x", 1, "", ModelicaStrings_scanIdentifierResult},
        {"\t\"a\\\"b\" c", 8, "a\\\"b", ModelicaStrings_scanStringResult},
        {"\"\"", 1, "", ModelicaStrings_scanStringResult},
        {"\"open", 1, "", ModelicaStrings_scanStringResult},
        {"word", 1, "", ModelicaStrings_scanStringResult},
    };
    for (const auto& c : cases) {
        const auto found = c.scan(c.text, 1);
        EXPECT_EQ(found.nextIndex, c.next) << c.text;
        EXPECT_STREQ(found.value, c.word);
    }
    EXPECT_EQ(ModelicaStrings_skipWhiteSpace("a \n\v\f\r\tb", 2), 8);
    EXPECT_EQ(ModelicaStrings_skipWhiteSpace("a  ", 2), 4);
    // A start far behind the end is brought back to the index just behind the text, 3 + 1 = 4.
    EXPECT_EQ(ModelicaStrings_skipWhiteSpace("a  ", 9), 4);
    // The result is the number of digits and not the index behind them, which would be 5.
    EXPECT_EQ(stringDigitRun("a123b", 2), 3);
}

TEST(Strings, Hash) {
    // Fixed values, so that a change of the hash is noticed. The result is signed and may be
    // negative.
    EXPECT_EQ(ModelicaStrings_hashString("abc"), -1106035018);
    EXPECT_EQ(ModelicaStrings_hashString(""), 249677994);
}

}    // namespace
