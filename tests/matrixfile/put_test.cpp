/*
 * Checks what the writing functions put into a file, partly byte by byte and partly by reading it
 * back. A growing matrix follows a fixed order: amatPutRinit, one call per row, amatPutRclose,
 * after which ordinary matrices may follow until amatPutClose. openGrowing and putRow prepare that
 * sequence for the tests that read the file while it grows and that let a row fail. The remaining
 * tests cover streams opened elsewhere, padding of strings, full disks and refused requests.
 */
#include "comma_locale.h"
#include "fixtures.h"
#include "matrixfile/get.h"
#include "matrixfile/put.h"
#include <gtest/gtest.h>
#include <limits>

namespace {

TEST(PutMatrix, TextToTheCharacter) {
    const CommaLocale comma;
    const float infinity = std::numeric_limits<float>::infinity();
    const double infinite = std::numeric_limits<double>::infinity();
    // Integers share one width that covers the most digits, a sign if one is negative, and a
    // blank: 5 for {5, -12, 300}. After seven integers, three doubles or five floats a
    // continuation line begins, indented further. Columns of whole numbers stay short, but a
    // column with a fraction uses exponents and pads its whole numbers. 9999999 still counts as
    // whole, 1e7 does not. Infinity becomes the largest finite value of its type.
    const struct {
        AmatMatrix matrix;
        int pad;
        // With pad 4 the name "x" is written as "   # x", with the comment mark added. With pad 0
        // the text " # x\y" goes out unchanged.
        Texts rowNames;
        // A comment that does not end its last line gets a line end, or the declaration would
        // become part of the comment. In the expected text the char matrix is declared with 5
        // columns instead of the given 4, since "a\b", a line end and "c" make 5 characters. The
        // escapes lengthen the line but are not counted, and the missing third row becomes an
        // empty line.
        std::string comment, text;
    } cases[] = {
        {{"a", 1, 3, Ints{5, -12, 300}}, 0, {}, "", "int a(1,3)\n    5  -12  300\n\n"},
        {{"a", 1, 8, Ints{1, 2, 3, 4, 5, 6, 7, 8}}, 0, {}, "", "int a(1,8)\n 1 2 3 4 5 6 7\n     8\n\n"},
        {{"a", 2, 2, Doubles{1, 2, 1, 0.5}},
         0,
         {},
         "",
         "double a(2,2)\n  1       1                \n  2  5.0000000000000000E-01\n\n"},
        {{"a", 3, 2, Doubles{1, 2, 250000, 1, 0.5, -3}},
         0,
         {},
         "",
         "double a(3,2)\n       1       1                \n       2  5.0000000000000000E-01\n"
         "  250000      -3                \n\n"},
        {{"a", 1, 4, Doubles{1e-300, -infinite, 1e7, 9999999}},
         0,
         {},
         "",
         "double a(1,4)\n 1.0000000000000000E-300 -1.7976931348623157E+308  1.0000000000000000E+07\n"
         "  9999999\n\n"},
        {{"a", 1, 3, Floats{infinity, 12, 0.1f}},
         0,
         {},
         "",
         "float a(1,3)\n  3.4028235E+38      12         1.0000000E-01\n\n"},
        {{"a", 1, 6, Floats{1, 2, 3, 4, 5, 6}},
         0,
         {},
         "",
         "float a(1,6)\n       1              2              3              4              5       \n"
         "           6       \n\n"},
        {{"a", 3, 4, Texts{"a\\b\nc", " d "}}, 0, {}, "", "char a(3,5)\na\\\\b\\nc\n d \n\n\n"},
        {{"a", 1, 4, Ints{2, -2, 0, -1}},
         4,
         {"x"},
         "\n# what\n#",
         "\n# what\n#\nint a(1,4)\n  2 -2  0 -1   # x\n\n"},
        {{"a", 2, 1, Ints{2, 3}}, 0, {" # x\\y", ""}, "", "int a(2,1)\n 2 # x\\y\n 3\n\n"},
    };
    for (const auto& c : cases) {
        AmatPutFile file;
        ASSERT_EQ(amatPutOpen("a.txt", false, Layout::binNormal, "", "", "", file), 0);
        ASSERT_EQ(amatPutMatrixCommented(file, c.matrix, c.comment, c.rowNames, c.pad), 0);
        ASSERT_EQ(amatPutClose(file), 0);
        // The open itself writes the mark "#1", which is why the table leaves it out.
        EXPECT_EQ(content("a.txt"), "#1\n" + c.text);
    }
}

TEST(PutMatrix, ToAnOpenStream) {
    const File log(std::fopen("log.txt", "w"));
    std::fputs("values:\n", log.get());
    AmatPutFile file;
    ASSERT_EQ(amatPutAttach(log.get(), "????", file), 0);
    // An attached stream gets neither the "#1" mark nor a class matrix: the declaration directly
    // follows what the stream already holds.
    ASSERT_EQ(amatPutMatrix(file, {"x", 1, 1, Doubles{0.5}}), 0);
    // Growing matrices are refused on an attached stream, and the refusal leaves no trace in the
    // log.
    EXPECT_EQ(amatPutRinit(file, "x", 1, MatrixType::doubleMatrix), 1);
    // The stream remains usable by its owner, whose next text follows the matrix.
    std::fputs("end\n", log.get());
    std::fflush(log.get());
    EXPECT_EQ(content("log.txt"), "values:\ndouble x(1,1)\n  5.0000000000000000E-01\n\nend\n");
}

TEST(PutMatrix, PadCharacter) {
    const AmatMatrix texts{"x", 3, 0, Texts{"a", "bcd"}};    // the third row is missing
    // By rows, short strings are filled with the pad character alone: "a..", "bcd", "...". By
    // columns, a zero byte first ends each short string, giving a\0. and bcd and \0.. as rows,
    // which are stored column by column as ab\0, \0c. and .d. in turn. The explicit length 9 keeps
    // the zeros in the expected string. The width of 3 comes from the longest string, as the
    // matrix declares 0 columns.
    const struct {
        Layout layout;
        std::string bytes;
    } cases[] = {{Layout::binTrans, "a..bcd..."}, {Layout::binNormal, {"ab\0\0c..d.", 9}}};
    for (const auto& c : cases) {
        AmatPutFile file;
        ASSERT_EQ(amatPutOpen("a.mat", true, c.layout, "", "", "", file), 0);
        ASSERT_EQ(amatPutMatrixSep(file, texts, '.'), 0);
        ASSERT_EQ(amatPutClose(file), 0);
        // Skips the header of five 4-byte numbers and the name "x" with its closing zero: 20 + 2
        // bytes.
        EXPECT_EQ(content("a.mat").substr(22), c.bytes);
    }
}

// A file of two rows whose last time is known at the end.
int openGrowing(const std::string& path, bool binary, MatrixType type, AmatPutFile& file) {
    // The first column is 0, 10. The 10 stands in for the last time, which the growing test
    // replaces later.
    AmatMatrix fixed{"data_1", 2, 2, Doubles{0, 10, 9.81, 9.81}};
    if (type == MatrixType::realMatrix) fixed.data = Floats{0, 10, 9.81f, 9.81f};
    if (amatPutOpen(path, binary, Layout::binTrans, "Growing", "1.0", "", file)) return 1;
    // Armed after the open and before data_1 is written, since that matrix contains the value to
    // be replaced.
    file.patch.state = FinalValuePatch::State::armed;
    // A failure of the first call skips the second, so the message buffer keeps the reason.
    return amatPutMatrix(file, fixed) || amatPutRinit(file, "data_2", 4, type);
}
int putRow(AmatPutFile& file, MatrixType type, double time) {
    // The row has the 4 columns announced to amatPutRinit. Its entries can be told apart when read
    // back: the row's time, a tenth of it, and a last value small enough to show a shift of the
    // data.
    const double row[] = {time, 0.1 * time, -1, 1e-20};
    const float single[] = {float(row[0]), float(row[1]), float(row[2]), float(row[3])};
    return type == MatrixType::realMatrix ? amatPutRfloat(file, single) : amatPutRdouble(file, row);
}

TEST(GrowingMatrix, EveryReaderSeesWholeRows) {
    for (bool binary : {false, true})
        for (MatrixType type : {MatrixType::realMatrix, MatrixType::doubleMatrix}) {
            AmatPutFile file;
            ASSERT_EQ(openGrowing("growing", binary, type, file), 0) << amatMessageBuffer();
            // Twelve rows take the count from one digit to two, so the text header must take in a
            // longer number without moving the rows behind it.
            for (int rows = 1; rows <= 12; rows++) {
                ASSERT_EQ(putRow(file, type, rows), 0);

                // A second, independent open while the writer still has the file open. A row must
                // be complete on disk, and counted in the header, as soon as the call that wrote
                // it returns.
                AmatGetFile reader;
                ASSERT_EQ(amatGetOpen("growing", "Growing", "1.0", reader), 0);
                AmatMatrix fixed, growing;
                ASSERT_EQ(amatGetNext(reader, fixed), 0) << amatMessageBuffer();
                ASSERT_EQ(amatGetNext(reader, growing), 0) << amatMessageBuffer();
                EXPECT_EQ(growing.type(), type);
                EXPECT_EQ(growing.nrow, rows);
                const Doubles values = amatToDouble(growing);
                // The data come back column by column, so the second column starts at index rows.
                // The tolerance of 1e-7 allows for float: 1.2 is stored with an error of up to
                // 6e-8.
                for (int i = 0; i < rows; i++) {
                    EXPECT_EQ(values[i], i + 1);
                    EXPECT_NEAR(values[i + rows], 0.1 * (i + 1), 1e-7);
                }
                EXPECT_NEAR(values.back(), 1e-20, 1e-27);
                AmatMatrix none;
                // The file must end cleanly behind the rows so far, without part of a further row.
                EXPECT_EQ(amatGetNext(reader, none), 3);
            }

            // The place of the final value is noted in binary files only, so in text the 10
            // remains.
            EXPECT_EQ(file.patch.state == FinalValuePatch::State::placed, binary);
            if (binary) {
                // The value is set before the state announces it as waiting. The calls that finish
                // the file then write it over the 10.
                file.patch.value = 5.5;
                file.patch.state = FinalValuePatch::State::waiting;
            }
            ASSERT_EQ(amatPutRclose(file), 0);
            const AmatMatrix last{"last", 1, 1, Ints{7}};
            // A further matrix shows that writing continues at the end of the file after the
            // header and the final value were changed further up.
            ASSERT_EQ(amatPutMatrix(file, last), 0);
            ASSERT_EQ(amatPutClose(file), 0);

            std::vector<AmatReadSpec> specs(3);
            specs[0].matrix.name = "data_1";
            specs[1].matrix.name = "data_2";
            specs[2].matrix.name = "last";
            ASSERT_EQ(amatReadClassFile("growing", "Growing", "", specs), 0) << amatMessageBuffer();
            const Doubles first = amatToDouble(specs[0].matrix);
            EXPECT_EQ(first[0], 0);
            EXPECT_EQ(first[1], binary ? 5.5 : 10);
            EXPECT_NEAR(first[2], 9.81, 1e-6);
            EXPECT_EQ(specs[1].matrix.nrow, 12);
            EXPECT_EQ(specs[2].matrix.data, last.data);
        }
}

TEST(GrowingMatrix, TextHeaderKeepsItsLength) {
    AmatPutFile file;
    ASSERT_EQ(amatPutOpen("a.txt", false, Layout::binTrans, "", "", "", file), 0);
    ASSERT_EQ(amatPutRinit(file, "x", 3, MatrixType::doubleMatrix), 0);
    // Room behind the header, so that a longer row count can be written over it in place.
    const std::string blanks(29, ' ');
    // Before the first row the header has a blank between name and parenthesis, a form that the
    // reader refuses. The first row turns "x (0,3)" into "x(1,3) ", which has the same length.
    EXPECT_EQ(content("a.txt"), "#1\ndouble x (0,3)" + blanks + "\n");
    const double row[] = {1, -0.5, 1e100};
    ASSERT_EQ(amatPutRdouble(file, row), 0);
    // Row-wise output gives each number 24 characters with an exponent, even the 1 that
    // amatPutMatrix would shorten. The three-digit exponent of 1e100 uses up one of the leading
    // blanks.
    const std::string line = "  1.0000000000000000E+00 -5.0000000000000000E-01 1.0000000000000000E+100\n";
    EXPECT_EQ(content("a.txt"), "#1\ndouble x(1,3) " + blanks + "\n" + line);
    ASSERT_EQ(amatPutRclose(file), 0);
    ASSERT_EQ(amatPutClose(file), 0);
    EXPECT_EQ(content("a.txt"), "#1\ndouble x(1,3) " + blanks + "\n" + line + "\n");
}

// The disk is full for some rows: a limit of the file size does the same.
TEST(GrowingMatrix, FailedRowLeavesWholeRows) {
    for (bool binary : {false, true}) {
        const std::string path = binary ? "full.mat" : "full.txt";
        AmatPutFile file;
        ASSERT_EQ(openGrowing(path, binary, MatrixType::doubleMatrix, file), 0);
        ASSERT_EQ(putRow(file, MatrixType::doubleMatrix, 1), 0);

        const size_t size = content(path).size();
        // Five more bytes fit, less than a row in either format, so the next row fails after it
        // has been partly written.
        const FileSizeLimit limit(size + 5);
        EXPECT_EQ(putRow(file, MatrixType::doubleMatrix, 2), 1);
        EXPECT_EQ(amatMessageBuffer(), "Error when writing row 2 of matrix \"data_2\" row-wise\nto file \"" +
                                           path + "\": File too large\n");
        // The part of the row that did fit has been taken back.
        EXPECT_EQ(content(path).size(), size);
        limit.lift();
        // The same file goes on after the failure without being reopened. The row with time 3
        // becomes the second row, and the row with time 2 is missing without a gap.
        ASSERT_EQ(putRow(file, MatrixType::doubleMatrix, 3), 0);
        ASSERT_EQ(amatPutRclose(file), 0);
        ASSERT_EQ(amatPutClose(file), 0);

        std::vector<AmatReadSpec> specs(2);
        specs[0].matrix.name = "data_1";
        specs[1].matrix.name = "data_2";
        ASSERT_EQ(amatReadClassFile(path, "Growing", "", specs), 0) << amatMessageBuffer();
        const Doubles values = amatToDouble(specs[1].matrix);
        EXPECT_EQ(specs[1].matrix.nrow, 2);
        EXPECT_EQ(values[1], 3);
    }
}

TEST(PutMatrix, Failures) {
    const AmatMatrix matrix{"x", 1, 1, Ints{1}};
    for (bool binary : {false, true}) {
        // The device /dev/full can be opened but refuses what is written. With buffered output the
        // error may first show when the buffer is flushed, so success must not be reported before
        // that.
        EXPECT_EQ(amatPutClassFile("/dev/full", binary, "A", "1.0", "", {{matrix}}), 1);
        EXPECT_NE(amatMessageBuffer().find("No space left on device"), std::string::npos);
        EXPECT_EQ(amatPutMatrixFile("/dev/full", binary, matrix), 1);
        EXPECT_NE(amatMessageBuffer().find("No space left on device"), std::string::npos);
    }
    EXPECT_EQ(amatPutMatrixFile("no/such/folder", true, matrix), 1);
    EXPECT_EQ(
        amatMessageBuffer().find("Error opening file \"no/such/folder\": No such file or directory, please"),
        0u);

    AmatPutFile file;
    ASSERT_EQ(amatPutOpen("a.txt", false, Layout::binNormal, "", "", "", file), 0);
    // Without data the matrix has no type, and it is refused before its declaration is written:
    // the file keeps just the "#1" line, and closing it still succeeds.
    EXPECT_EQ(amatPutMatrix(file, {"v", 2, 3, {}}), 1);
    EXPECT_EQ(amatMessageBuffer(),
              "Error when writing matrix \"v(2,3)\" to file \"a.txt\":\nThe datatype of the matrix "
              "is not specified (matrix.type = voidMatrix).\n");
    EXPECT_EQ(amatPutClose(file), 0);
    EXPECT_EQ(content("a.txt"), "#1\n");
}

TEST(GrowingMatrix, Refusals) {
    // Rows can be appended only where they are stored one after the other. In the layout binNormal
    // the columns are stored whole, so a further row would have to be inserted into each of them.
    // Integers are not offered as a type for growing matrices.
    const struct {
        const char* path;
        Layout layout;
        MatrixType type;
        const char* text;
    } cases[] = {
        {"", Layout::binTrans, MatrixType::realMatrix, "Not possible to use functions amatPutRxxx"},
        {"a", Layout::binTrans, MatrixType::integerMatrix,
         "Wrong argument \"type\" (= 1) in function amatPutRinit"},
        {"a", Layout::binNormal, MatrixType::doubleMatrix,
         "In order to write matrix \"x\" row-wise to file \"a\""},
    };
    for (const auto& c : cases) {
        AmatPutFile file;
        ASSERT_EQ(amatPutOpen(c.path, true, c.layout, "", "", "", file), 0);
        EXPECT_EQ(amatPutRinit(file, "x", 2, c.type), 1);
        EXPECT_EQ(amatMessageBuffer().find(c.text), 0u) << amatMessageBuffer();
        EXPECT_EQ(amatPutClose(file), 0);
    }
    EXPECT_GE(std::fputs("", stdout), 0);    // still open
}

}    // namespace
