/*
 * Checks reading by line number, printing to a file or as a message, and the texts of errors. The
 * reader keeps a file open at the place it has reached, so the tests ask for lines in mixed order
 * and change files between calls to see whether the old stream is still used. Closing the file,
 * printing to it, another file of that name and another working directory all have to end that
 * use.
 */
#include "library/files.h"
#include "library/streams.h"
#include "matrixfile/fixtures.h"
#include "solvers/captured_messages.h"
#include "tables/table_values.h"

namespace {

// Folds the end of the file into the text, so that a test can compare a single string.
std::string lineOf(const char* file, int number) {
    const LineOfFile read = ModelicaInternal_readLineResult(file, number);
    return read.endOfFile ? "end" : read.line;
}

TEST(Streams, LinesAreReadInAnyOrder) {
    const std::string longLine(300, 'x');
    // Mixes both kinds of line ends with an empty line, a long one and a last line without an end,
    // which still counts as the sixth.
    store("f", "1\n2\r\n\n" + longLine + "\r\n5\n6");
    const char* const lines[] = {"1", "2", "", longLine.c_str(), "5", "6", "end"};
    // Goes forward, stays and goes back, so that the kept place lies before, at and behind the
    // wanted line. Numbers above 6 share the last entry: 9 becomes min(9, 7) - 1 = 6, which is
    // "end".
    for (int number : {5, 6, 3, 4, 1, 1, 2, 7, 7, 6, 9, 5})
        EXPECT_EQ(lineOf("f", number), lines[std::min(number, 7) - 1]);
    EXPECT_EQ(ModelicaInternal_countLines("f"), 6);
    const StringArray all = ModelicaInternal_readFileLines("f");
    ASSERT_EQ(all.dims[0], 6);
    for (int i = 0; i < 6; i++) EXPECT_STREQ(all.data[i], lines[i]);

    store("empty", "");
    EXPECT_EQ(ModelicaInternal_countLines("empty"), 0);
    EXPECT_EQ(lineOf("empty", 1), "end");
    store("ended", "1\n\n");
    EXPECT_EQ(ModelicaInternal_countLines("ended"), 2);
    EXPECT_EQ(lineOf("ended", 2) + lineOf("ended", 3), "end");
}

// What has changed in the file meanwhile shows whether a stream was still open.
TEST(Streams, StayOpenFromLineToLine) {
    const auto readFiveThenChange = [] {
        store("f", "1\n2\n3\n4\n5\n6\n");
        EXPECT_EQ(lineOf("f", 5), "5");
        store("f", "1\n2\n3\n4\n5\nnew\n");
    };
    readFiveThenChange();
    EXPECT_EQ(lineOf("f", 6), "6");
    ModelicaInternal_closeFile("f");

    readFiveThenChange();
    ModelicaInternal_closeFile("f");
    EXPECT_EQ(lineOf("f", 6), "new");
    ModelicaInternal_closeFile("f");

    readFiveThenChange();
    ModelicaInternal_print("7", "f");
    EXPECT_EQ(lineOf("f", 6), "new");
    EXPECT_EQ(lineOf("f", 7), "7");

    // Another file of the same name
    store("g", "g1\ng2\n");
    // The reader may still hold the removed file open, but the name now belongs to another one.
    ModelicaInternal_removeFile("f");
    ModelicaInternal_rename("g", "f");
    EXPECT_EQ(lineOf("f", 1), "g1");
    ModelicaInternal_mkdir("d");
    ModelicaInternal_chdir("d");
    store("f", "d1\nd2\n");
    // The same relative name now means d/f, so the name alone can't tell which file is open.
    EXPECT_EQ(lineOf("f", 2), "d2");
}

TEST(Streams, Print) {
    CapturedMessages messages;
    // The percent sign must come out as it is and not start a format. An empty file name sends the
    // text to the messages.
    ModelicaInternal_print("100 % hot", "");
    EXPECT_EQ(messages.text, "100 % hot\n");
    ModelicaInternal_print("100 % hot", "f");
    ModelicaInternal_print("", "f");
    // The second print appends, and an empty text still adds its line end.
    EXPECT_EQ(content("f"), "100 % hot\n\n");
}

TEST(Streams, Errors) {
    ModelicaInternal_mkdir("d");
    store("long", "1\n" + std::string(200'000, 'x'));
    // /dev/full can be opened but refuses what is written, which leads to the error behind a
    // successful opening. In the same way a directory fails at its first line and not when it is
    // opened.
    const struct {
        void (*action)();
        const char* error;
    } cases[] = {
        {[] { ModelicaInternal_print("a", "x/y"); },
         "Not possible to open file \"x/y\" for writing:\nNo such file or directory\n"},
        {[] { ModelicaInternal_print("a", "/dev/full"); },
         "Error when writing string to file \"/dev/full\":\nNo space left on device\n"},
        {[] { streamOpenForWriting(""); }, "fileName is an empty string.\nOpening of file is aborted\n"},
        {[] { ModelicaInternal_countLines("x"); },
         "Not possible to open file \"x\" for reading:\nNo such file or directory\n"},
        {[] { ModelicaInternal_countLines("d"); },
         "Error when reading line 1 from file\n\"d\":\nIs a directory\n"},
        {[] { lineOf("d", 1); }, "Error when reading line 1 from file\n\"d\":\nIs a directory"},
        {[] { lineOf("long", 0); }, "Error when reading line 0 from file\n\"long\":\nInvalid argument"},
        {[] { lineOf("long", 2); },
         "Error when reading line 2 from file\n\"long\":\nNot enough memory to allocate string for reading line."},
        {[] { ModelicaInternal_readFileLines("long"); },
         "Not enough memory to allocate string for reading line 2 from file\n\"long\".\n(this file contains 2 lines)\n"},
    };
    for (const auto& c : cases) EXPECT_EQ(errorOf(c.action), c.error);
}

}    // namespace
