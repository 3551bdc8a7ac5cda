/*
 * Checks that numbers keep their decimal point in strings and files while a locale with a decimal
 * comma is active, that formatted texts aren't cut, and how integers are read from texts with
 * other content. The first test asserts that plain snprintf writes "0,5", since otherwise its
 * later expectations would prove nothing.
 */
#include "comma_locale.h"
#include "messages/text_format.h"
#include "platform/file.h"

namespace {

TEST(TextFormat, DecimalPointInEveryLocale) {
    const CommaLocale comma;
    char usual[8];
    std::snprintf(usual, sizeof usual, "%g", 0.5);
    ASSERT_STREQ(usual, "0,5");

    EXPECT_EQ(clocSprintf("%g", 0.5), "0.5");
    double value = 0;
    EXPECT_EQ(clocSscanf("0.5", "%lg", &value), 1);
    EXPECT_EQ(value, 0.5);

    const File file(std::tmpfile());
    EXPECT_EQ(clocFprintf(file.get(), "%g x", 0.25), 6);
    std::rewind(file.get());
    EXPECT_EQ(clocScanDouble(file.get(), value), 1);
    EXPECT_EQ(value, 0.25);
    EXPECT_EQ(clocScanDouble(file.get(), value), 0);
    // The scan stopped at the x and left it unread; with it taken away only the end of the file
    // follows.
    std::fgetc(file.get());
    EXPECT_EQ(clocScanDouble(file.get(), value), EOF);
}

TEST(TextFormat, TextsOfAnyLength) {
    for (const int length : {0, 255, 256, 5000}) {
        const std::string text(length, 'x');
        EXPECT_EQ(clocSprintf("%s%d", text.c_str(), 7), text + '7');
    }
}

TEST(TextFormat, Integers) {
    const std::pair<const char*, int> cases[] = {
        {"12", 12}, {" -3 rows", -3}, {"rows", 0}, {"", 0}, {"99999999999", 2147483647}};
    for (const auto& [text, value] : cases) EXPECT_EQ(clocAtoi(text), value) << text;
}

}    // namespace
