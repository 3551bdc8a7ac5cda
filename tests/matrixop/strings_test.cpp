/*
 * Tests the conversion of numbers to text, the temporary area in which strings are made, and the
 * functions through which external code gets memory and reports messages. Strings are taken from
 * that area one behind the other; a mark remembers a position, and going back to it releases what
 * came later. ResetMarks empties the area, so tests that depend on its fill level begin with it.
 */
#include "matrixop/external_utilities.h"
#include "matrixop/matrixop.h"
#include "matrixop/model_errors.h"
#include "matrixop/strings.h"
#include "solvers/captured_messages.h"

namespace {

TEST(Strings, Numbers) {
    ResetMarks();
    // The plain conversions take the value, a flag for left alignment and a minimum width, and
    // give six significant digits by default. Any nonzero value counts as true, as the 2 shows.
    // All texts lie in the temporary area together and must stay intact until they are compared.
    const std::pair<const char*, const char*> cases[] = {
        {RealToString(123456789, 0, 13), "  1.23457e+08"},
        {RealToString(1. / 3, 0, 0), "0.333333"},
        {RealToString(2.5, 1, 6), "2.5   "},
        {RealToStringFormatted(2. / 3, 0, 6, 2), "  0.67"},
        {RealToStringPrecision(2. / 3, 0, 10), "0.6666666667"},
        {RealToStringFormat(2.5, "8.3f"), "   2.500"},
        {RealToStringFormat(2.5, "-+9.1E"), "+2.5E+00 "},
        {IntegerToString(-7, 1, 4), "-7  "},
        {IntegerToString(7, 0, 39), "                                      7"},
        {IntegerToStringPrecision(7, 5, 3), "  007"},
        {BooleanToString(0, 0, 7), "  false"},
        {BooleanToString(2, 1, 0), "true"},
        {StringConcat("ge", "ar"), "gear"},
        {StringConcat("", ""), ""},
        {StringOrEmpty(nullptr), ""},
    };
    for (const auto& [text, expected] : cases) EXPECT_STREQ(text, expected);
}

TEST(Strings, WhatNoNumberCanLookLike) {
    ResetMarks();
    // One letter for a real number is required, with at most two digits of width or precision:
    // "100f" is refused, while "99f" below is accepted.
    for (const char* format : {"d", "s", "", "f ", "8.3f%s", "*f", "lf", "100f", ".123f"})
        EXPECT_THROW(RealToStringFormat(2.5, format), ModelError) << format;
    EXPECT_EQ(std::string(RealToStringFormat(2.5, "99f")).size(), 99);
    // Written with f, 1e300 needs 301 digits before the point, more than the buffer has.
    expectFailure("buf[99]=='\\0'", "", [] { RealToStringFormat(1e300, "f"); });
    // 39 is the largest width, as the test above uses it; 40 must fail in each of the conversions.
    expectFailure("minwidth<40", "", [] { IntegerToString(1, 0, 40); });
    expectFailure("minwidth<40", "", [] { BooleanToString(1, 0, 40); });
    expectFailure("precision<40 && minwidth<40", "", [] { RealToString(1, 0, 40); });
    expectFailure("precision<40 && minwidth<40", "", [] { IntegerToStringPrecision(1, 0, 40); });
}

TEST(Strings, ReleaseAllButOne) {
    ResetMarks();
    char* const mark = StringMarkGet();
    const char* const first = StringConcat("fir", "st");
    StringConcat("sec", "ond");
    const char* third = StringConcat("thi", "rd");
    // Moves the text down to the mark and releases the rest, so "first" and "second" are gone.
    third = StringReleaseKeep(third, mark);
    EXPECT_EQ(third, mark);
    EXPECT_STREQ(third, "third");
    // Five characters and the terminating zero.
    EXPECT_EQ(StringMarkGet(), mark + 6);

    // One below the mark stays where it is.
    char* const higher = StringMarkGet();
    // The characters behind first have been overwritten by now; its address is what counts here.
    StringConcat("an", "other");
    EXPECT_EQ(StringReleaseKeep(first, higher), first);
    EXPECT_EQ(StringMarkGet(), higher);
}

TEST(Strings, TheTemporaryAreaIsBounded) {
    ResetMarks();
    // With its terminating zero this takes 99,999 characters, after which even an empty string,
    // which needs one for its zero, finds no room.
    char* const start = SimpleStringAlloc(99'998);
    EXPECT_FALSE(StringFits(0));
    expectFailure("stringmark+len+1<Endsimplestring", "Room to allocate string",
                  [] { StringConcat("", ""); });
    ResetMarks();
    EXPECT_EQ(StringMarkGet(), start);
}

TEST(Strings, RoomForExternalFunctions) {
    ResetMarks();
    EXPECT_STREQ(ModelicaAllocateString(0), "");
    // The empty string took 1 character and this takes 99,001, so 99,002 are in use. With an end
    // at 100,000, a length must satisfy 99,002 + len + 1 < 100,000, which makes 996 the longest
    // that fits.
    SimpleStringAlloc(99'000);
    char* const top = StringMarkGet();
    EXPECT_EQ(ModelicaAllocateStringWithErrorReturn(998), nullptr);
    // A refused request must not move the mark.
    EXPECT_EQ(StringMarkGet(), top);
    expectFailure("stringmark+len+1<Endsimplestring", "Room to allocate string",
                  [] { ModelicaAllocateString(998); });
    EXPECT_STREQ(ModelicaAllocateStringWithErrorReturn(996), "");
}

TEST(Strings, MessagesOfExternalFunctions) {
    const std::string longText(5000, 'x');
    try {
        ModelicaFormatError("%s", longText.c_str());
    } catch (const ModelError& error) {
        // A formatted message is cut after 3999 characters.
        EXPECT_EQ(error.text, longText.substr(0, 3999));
    }
    EXPECT_THROW(ModelicaError("%s"), ModelError);

    CapturedMessages messages;
    // This function takes finished text, so the percent sign must come out unchanged; the next one
    // takes a format.
    ModelicaMessage("100%s\n");
    ModelicaFormatMessage("%d rows\n", 3);
    EXPECT_EQ(messages.text, "100%s\n3 rows\n");
}

TEST(Strings, ArraysInTheLog) {
    ResetMarks();
    CapturedMessages messages;
    // Printing returns the number of elements. The log gets the number of dimensions, then each
    // size, then the elements.
    EXPECT_EQ(StringPrint(StringVectorConstruct({"x", "y"})), 2);
    EXPECT_EQ(RealPrint(RealView(RealVectorConstruct({1, 2.5}).data, {1, 2})), 2);
    EXPECT_EQ(IntegerPrint(IntegerAllocate({0})), 0);
    EXPECT_EQ(messages.text, "Dims:  1\n  2\nx\ny\n"
                             "Dims:  2\n  1\n  2\n  [0, 1] = 1\n  [1, 1] = 2.5\n"
                             "Dims:  1\n  0\n");
}

}    // namespace
