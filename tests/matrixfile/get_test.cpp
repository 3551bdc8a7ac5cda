/*
 * Checks the reading functions by writing matrices, or storing handmade text and bytes, and
 * comparing what comes back: data, result codes and messages. A read opens the file, which also
 * examines its class, and then calls amatGetNext once per matrix in file order until it returns 3.
 * The matrix passed in is both request and result, so its fields decide what is accepted before
 * they are overwritten. The samples feed the round trip and the exchange with SciPy, while
 * readText serves the tests that need just the first matrix of a short text. The last tests cover
 * sets of matrices read by name and the search for names in a text matrix.
 */
#include "comma_locale.h"
#include "fixtures.h"
#include "matrixfile/get.h"
#include "matrixfile/put.h"
#include <cmath>
#include <gtest/gtest.h>

namespace {

// Numbers are stored column by column: in "i" the first column is 1, -2. The order of the entries
// matters, since the SciPy test picks samples[1] and samples[2] by index. RoundTrip relies on the
// float matrix having six elements. The 7 columns of "c" are the length of its longest string,
// counted before escaping: a, backslash, b, line end, c, backslash, n. The smallest int is written
// as a difference because 2147483648 does not fit an int literal.
const AmatMatrix samples[] = {
    {"i", 2, 3, Ints{1, -2, 3, 4, 2147483647, -2147483647 - 1}},
    {"f", 3, 2, Floats{0.1f, 12, -3e-20f, 1e30f, 5, 6.5f}},
    {"d", 2, 2, Doubles{0.1, -1e-300, 123456789012345, 2.0 / 3}},
    {"wide", 2, 9, Doubles{1, 2, 0.3, 4, 5, 0.6, 7, 8, 0.9, 1, 2, 0.3, 4, 5, 0.6, 7, 8, 0.9}},
    {"c", 4, 7, Texts{"a\\b\nc\\n", "", " x", "#1"}},
    {"one", 1, 1, Doubles{3}},
};

TEST(MatrixFile, RoundTrip) {
    // Stays in scope for the whole test, so it covers writing as well as reading.
    const CommaLocale comma;
    for (bool binary : {false, true})
        for (Layout layout : {Layout::binNormal, Layout::binTrans}) {
            AmatPutFile put;
            ASSERT_EQ(amatPutOpen("round", binary, layout, "A", "1.0", "round trip", put), 0);
            // The samples go into one file, so reading a matrix must stop exactly where the next
            // one begins. The two row names are passed for matrices of one to four rows, so their
            // number need not agree with the rows.
            for (const AmatMatrix& m : samples)
                ASSERT_EQ(amatPutMatrixCommented(put, m, "# c", {"1", "2 3"}, 1), 0);
            ASSERT_EQ(amatPutClose(put), 0);

            AmatGetFile get;
            // The same path is used for text and binary and for both layouts, and no argument
            // tells which was written. The reader has to find out from the content.
            ASSERT_EQ(amatGetOpen("round", "A", "1.0", get), 0) << amatMessageBuffer();
            EXPECT_EQ(amatGetDescription(get), "round trip");
            for (const AmatMatrix& m : samples) {
                // A new matrix for each read, because leftover fields would count as a request:
                // with the name "i" still in it, reading "f" would be refused with result 2.
                AmatMatrix read;
                ASSERT_EQ(amatGetNext(get, read), 0) << amatMessageBuffer();
                EXPECT_EQ(read.name, m.name);
                EXPECT_EQ(read.nrow, m.nrow);
                EXPECT_EQ(read.ncol, m.ncol);
                // This must stop the test on failure, because std::get<Floats> below throws if the
                // data hold another type.
                ASSERT_EQ(read.type(), m.type());
                // Text carries floats with 8 significant digits, as in 1.0000000E-01, but 9 are
                // needed to restore any float exactly. Floats from text are therefore compared
                // within a few units in the last place, and the other cases exactly.
                if (binary || m.type() != MatrixType::realMatrix)
                    EXPECT_EQ(read.data, m.data) << m.name;
                else
                    for (size_t i = 0; i < 6; i++)
                        EXPECT_FLOAT_EQ(std::get<Floats>(read.data)[i], std::get<Floats>(m.data)[i]);
            }
            AmatMatrix none;
            // Result 3 is the regular end of the file, distinct from the codes for damaged data.
            EXPECT_EQ(amatGetNext(get, none), 3);
        }
}

TEST(MatrixFile, SciPyReadsAndWrites) {
    std::vector<AmatPutItem> items;
    for (const AmatMatrix& m : samples) items.push_back({m});
    ASSERT_EQ(amatPutClassFile("a.mat", true, "A", "1.0", "for others", items), 0);
    // Python indexes from 0, so r['f'][2, 1] is the last element, 6.5, and r['wide'][1] is the
    // second row: 2, 4, 0.6 and so on, every second value of the sample. The rows of Aclass are
    // cut at the first zero byte because shorter strings are filled up to a common width. Its
    // fourth row names the layout.
    EXPECT_EQ(
        python(
            "r = scipy.io.loadmat('a.mat')\n"
            "print([row.split('\\0')[0] for row in r['Aclass']], r['i'].tolist(), r['f'][2, 1], r['d'].tolist(), r['wide'][1].tolist())\n"
            "scipy.io.savemat('b.mat', {'x': r['d'], 's': ['ab', 'c'], 'f': r['f']}, format='4')\n"),
        "['A', '1.0', 'for others', 'binNormal'] [[1, 3, 2147483647], [-2, 4, -2147483648]] 6.5 "
        "[[0.1, 123456789012345.0], [-1e-300, 0.6666666666666666]] "
        "[2.0, 4.0, 0.6, 8.0, 1.0, 0.3, 5.0, 7.0, 0.9]\n");

    AmatGetFile get;
    // The file from SciPy has no Aclass matrix, and with the class name "NoClass" the open accepts
    // that.
    ASSERT_EQ(amatGetOpen("b.mat", "NoClass", "", get), 0);
    AmatMatrix x, s, f;
    // The matrices arrive in the order of the Python dictionary. The chain stops at the first
    // failure, so the message buffer still describes that one.
    ASSERT_EQ(amatGetNext(get, x) || amatGetNext(get, s) || amatGetNext(get, f), 0) << amatMessageBuffer();
    EXPECT_EQ(x.data, samples[2].data);
    // The shorter string comes back as "c", without the fill that brought it to the width of "ab".
    EXPECT_EQ(s.data, (AmatMatrix{"", 2, 2, Texts{"ab", "c"}}).data);
    EXPECT_EQ(f.data, samples[1].data);
}

// Reads the first matrix of a file with this text.
int readText(const std::string& text, AmatMatrix& matrix) {
    store("a.txt", text);
    AmatGetFile file;
    const int result = amatGetOpen("a.txt", "NoClass", "", file);
    // A failed open returns its own code and no matrix is read, so callers see the codes of both
    // steps in one number.
    return result ? result : amatGetNext(file, matrix);
}

TEST(GetMatrix, TextInFreeFormat) {
    // Column by column, whereas the texts list rows: "1 .5" is the first row, so 1 and 2 come
    // first here.
    const Doubles values{1, 2, 0.5, -3e5};
    // Four spellings of one matrix: plain, with a UTF-8 byte order mark, with CRLF, tabs and
    // comments, and with the numbers on a single line. Line ends do not separate rows: the third
    // text has "1." alone on its line and still fills a 2 by 2 matrix. It also ends without a line
    // end.
    const std::string texts[] = {
        "#1\ndouble x(2,2)\n1 .5\n2 -3e5\n",
        "\xEF\xBB\xBF#1\ndouble x(2,2)\n1 .5\n2 -3e5\n",
        "#1  \r\n\r\n# comment\r\n  double \t x( 2, 2 )  # more (1,1)\r\n1.\r\n# 7 8\r\n+0.5# 9\r\n\t2 -300000.0",
        "#1\ndouble x(2,2)\n1 0.5 2 -3.0E+005 # x",
    };
    for (const std::string& text : texts) {
        AmatMatrix x;
        ASSERT_EQ(readText(text, x), 0) << text << amatMessageBuffer();
        EXPECT_EQ(x.name, "x");
        EXPECT_EQ(x.data, (AmatMatrix{"", 2, 2, values}).data) << text;
    }

    AmatMatrix numbers, rows, extreme;
    // Fractions are cut toward zero, so 2.9 gives 2 and -2.9 gives -2. Numbers beyond the int
    // range become the nearest limit, even 1e999, which is too large for a double as well.
    ASSERT_EQ(readText("#1\nint x(1,5)\n2.9 -2.9 1e99 -1e99 1e999\n", numbers), 0);
    EXPECT_EQ(std::get<Ints>(numbers.data), (Ints{2, -2, 2147483647, -2147483647 - 1, 2147483647}));
    // Overflow gives infinity and underflow gives 0, neither being an error, while the denormal
    // 4e-320 is kept. A comment may follow a number without a blank, as "#1" does here.
    ASSERT_EQ(readText("#1\ndouble x(1,4)\n1e9999 -1e9999 1e-9999 4e-320#1\n", extreme), 0);
    EXPECT_EQ(std::get<Doubles>(extreme.data), (Doubles{HUGE_VAL, -HUGE_VAL, 0, 4e-320}));
    // In text rows "#" is an ordinary character. A double backslash becomes one, while the unknown
    // escape \t and a lone backslash at the end stay as they are. The declared width of 1 is no
    // limit: ncol becomes 21, the length of the first row.
    ASSERT_EQ(readText("#1\nchar x(3,1)\n longer than declared\r\n\n\\t\\\\ # \\", rows), 0);
    EXPECT_EQ(std::get<Texts>(rows.data), (Texts{" longer than declared", "", "\\t\\ # \\"}));
    EXPECT_EQ(rows.ncol, 21);
}

TEST(GetMatrix, DeliversTheTypeAskedFor) {
    const MatrixType i = MatrixType::integerMatrix, f = MatrixType::realMatrix, d = MatrixType::doubleMatrix,
                     any = MatrixType::voidMatrix;
    // The last three columns give the type delivered for the int, float and double matrix of the
    // file. A preferred type leaves integers alone and converts between float and double.
    // Requesting Ints or Floats converts all three matrices, but requesting Doubles leaves the
    // float matrix as float.
    const struct {
        AmatMatrix request;
        MatrixType preferred;
        MatrixType fromInt, fromFloat, fromDouble;
    } cases[] = {
        {{}, any, i, f, d},
        {{}, f, i, f, f},
        {{}, d, i, d, d},
        {{"", 0, 0, Ints{}}, any, i, i, i},
        {{"", 0, 0, Floats{}}, any, f, f, f},
        {{"", 0, 0, Doubles{}}, any, d, f, d},
    };
    for (bool binary : {false, true}) {
        const std::vector<AmatPutItem> items = {
            {{"i", 1, 2, Ints{2, -3}}}, {{"f", 1, 2, Floats{2.5, -3.5}}}, {{"d", 1, 2, Doubles{2.5, -3.5}}}};
        ASSERT_EQ(amatPutClassFile("a", binary, "A", "", "", items), 0);
        for (const auto& c : cases) {
            AmatGetFile file;
            ASSERT_EQ(amatGetOpen("a", "A", "", file), 0);
            for (MatrixType type : {c.fromInt, c.fromFloat, c.fromDouble}) {
                // A copy, because the read overwrites the request and the next matrix must meet
                // the same one.
                AmatMatrix matrix = c.request;
                ASSERT_EQ(amatGetMatrixAs(file, matrix, c.preferred), 0) << amatMessageBuffer();
                EXPECT_EQ(matrix.type(), type);
                // Whole numbers are expected in two cases that share the same values: the int
                // matrix in whatever type, and fractions cut to int, where 2.5 becomes 2 and -3.5
                // becomes -3.
                const bool whole = type == i || matrix.name == "i";
                EXPECT_EQ(amatToDouble(matrix), whole ? (Doubles{2, -3}) : (Doubles{2.5, -3.5}));
            }
        }
    }
}

TEST(GetMatrix, Requests) {
    // The file holds a 4 by 2 matrix. A positive size in the request must be met exactly, a
    // negative one is an upper limit, and 0 leaves the size open. So -4 rows accepts 4, -3 rows
    // refuses them, and 3 columns refuses 2. Data without a type accept the integers, whereas
    // Texts refuses them.
    const struct {
        AmatMatrix request;
        int result;
        const char* text;
    } cases[] = {
        {{"x", -4, 2, {}}, 0, ""},
        {{"x", 4, -3, {}}, 0, ""},
        {{"x", -3, 0, {}}, 2, "because row dimension <= 3 required."},
        {{"x", 0, 3, {}}, 2, "because column dimension = 3 required."},
        {{"y", 0, 0, {}}, 2, "should be \"y\""},
        {{"x", 0, 0, Texts{}}, 2, "should be of type \"char\" and not of type \"integer\""},
    };
    for (const auto& c : cases) {
        AmatMatrix matrix = c.request;
        EXPECT_EQ(readText("#1\nint x(4,2)\n1 2 3 4 5 6 7 8\n", matrix), c.result);
        if (c.result) {
            EXPECT_NE(amatMessageBuffer().find(c.text), std::string::npos) << amatMessageBuffer();
        }
    }
    // Text is not converted to numbers: a request for Ints meets a char matrix and gets 2. An
    // empty matrix has its own result, 1. Its name is still delivered, but ncol is 0 and not the
    // declared 3.
    AmatMatrix numbers{"", 0, 0, Ints{}}, empty;
    EXPECT_EQ(readText("#1\nchar x(1,1)\na\n", numbers), 2);
    EXPECT_EQ(readText("#1\nfloat x(0,3)\n", empty), 1);
    EXPECT_EQ(empty.name, "x");
    EXPECT_EQ(empty.ncol, 0);
}

TEST(GetMatrix, UnreadableText) {
    const struct {
        const char* text;
        int result;
        const char* reason;
    } cases[] = {
        {"", 5, "End-Of-File reached."},
        {"#", 4, "End-Of-File reached."},
        {"#2\n", 5, "\"#1\" expected, but \"#2\" found."},
        {"#1\n# nothing\n", 3, "matrix header from file \"a.txt\":\nEnd-of-File reached\n"},
        {"#1\ndouble x (2,2)\n", 4, "following declaration on file \"a.txt\":\ndouble x (2,2)\nExpected is:"},
        {"#1\nreal x(2,2)\n", 4, "following declaration"},
        {"#1\ndouble x(2;2)\n", 4, "following declaration"},
        {"#1\ndouble (2,2)\n", 4, "following declaration"},
        {"#1\ndouble x\n", 4, "following declaration"},
        {"#1\ndouble", 4, "following declaration"},
        {"#1\ndouble x(-2,2)\n", 4, "Wrong row dimension (= -2)"},
        {"#1\ndouble x(1,2)\n# x\n1 a\n", 4, "matrix \"x(1,2)\" from file\n\"a.txt\"\nLine 4: 1 a\n"},
        {"#1\ndouble x(1,2)\n1 -", 4, "numeric data of matrix \"x(1,2)\""},
        {"#1\ndouble x(1,2)\n1 \n", 4, "End-of-File reached\n"},
        {"#1\nchar x(2,2)\nab\n", 4, "data of text matrix \"x(2,2)\""},
        {"#1\ndouble x(2000000000,2000000000)\n", 4, "numeric data of matrix"},
        {"#1\nchar x(2000000000,2000000000)\n", 4, "data of text matrix"},
    };
    for (const auto& c : cases) {
        AmatMatrix matrix;
        EXPECT_EQ(readText(c.text, matrix), c.result) << c.text;
        EXPECT_NE(amatMessageBuffer().find(c.reason), std::string::npos) << c.text << amatMessageBuffer();
    }
    AmatGetFile file;
    // A file that cannot be opened gives 5, the same code as a wrong first line such as "#2".
    EXPECT_EQ(amatGetOpen("absent", "NoClass", "", file), 5);
    EXPECT_EQ(amatMessageBuffer(), "Not possible to open file \"absent\": No such file or directory\n");
}

TEST(GetMatrix, UnreadableBinary) {
    // The product of two such sizes is 2^60, which is 0 when cut to 32 bits. A size computed in
    // int would make the matrix look empty.
    const int large = 1 << 30;
    const struct {
        // Five 32-bit numbers of a MATLAB version 4 header: type, rows, columns, imaginary flag,
        // and length of the name including its closing zero. The decimal digits of the type count
        // separately: thousands for the number format, tens for the precision, units for numeric
        // or text. So 30 is a numeric matrix with precision 3, and 11 is text with precision 1.
        Ints header;
        int result;
        const char* reason;
    } cases[] = {
        {{0, 1, 1, 0, 2}, 0, ""},
        {{0, 1, 1, 0, 1}, 0, ""},    // a name without its end
        {{1000, 1, 1, 0, 2}, 4, "saved with '-v4' in MATLAB"},
        {{0, 1, 1, 1, 2}, 4, "saved with '-v4' in MATLAB"},
        {{30, 1, 1, 0, 2}, 4, "Wrong precision flag (= 3) of numeric matrix \"x\""},
        {{2, 1, 1, 0, 2}, 4, "Wrong type flag (= 2)"},
        {{11, 1, 1, 0, 2}, 4, "Wrong precision flag (= 1) of character matrix \"x(1,1)\""},
        {{0, -1, 1, 0, 2}, 4, "Wrong row dimension (= -1)"},
        {{0, large, large, 0, 2}, 4, "numeric data of matrix"},
        {{1, large, large, 0, 2}, 4, "data of text matrix"},
        {{51, large, large, 0, 2}, 4, "data of text matrix"},
        {{0, 1, 2, 0, 2}, 4, "numeric data of matrix"},
        {{0, 1, 1, 0, 0}, 4, "the matrix name (length = 0)"},
        {{0, 1, 1, 0, large}, 4, "the matrix name (length = 1073741824)"},
        {{0, 1, 1, 0, 200}, 4, "End-Of-File reached."},
        {{0, 1, 1}, 4, "End-Of-File reached."},
    };
    for (const auto& c : cases) {
        std::string bytes(reinterpret_cast<const char*>(c.header.data()), c.header.size() * 4);
        // The name "x" with its closing zero, then the double 1.0 in little-endian order. The
        // count of 10 is needed because the bytes contain zeros. One element fits exactly, so the
        // case with 1 by 2 elements runs out of data. The header with three numbers gets nothing
        // appended, so that the file ends inside it.
        if (c.header.size() == 5) bytes += std::string("x\0\0\0\0\0\0\0\xF0\x3F", 10);
        AmatMatrix matrix;
        EXPECT_EQ(readText(bytes, matrix), c.result) << amatMessageBuffer();
        if (c.result)
            EXPECT_NE(amatMessageBuffer().find(c.reason), std::string::npos) << amatMessageBuffer();
        else
            EXPECT_EQ(matrix.name, "x");
    }
}

TEST(ClassFile, Refusals) {
    // The first matrix has to be a text matrix named Aclass or class. Another name or class gives
    // 2, another version 3, too few rows 5, and an empty or numeric matrix 1. If no matrix follows
    // the first line the result is 4.
    const struct {
        const char *text, *className, *version;
        int result;
    } cases[] = {
        {"char Aclass(3,9)\nAqarvion\n1.4\n\n", "Aqarvion", "1.4", 0},
        {"char class(3,9)\nAqarvion\n1.4\n\n", "Aqarvion", "", 0},
        {"char Aclass(3,9)\nAother\n1.4\n\n", "Aqarvion", "1.4", 2},
        {"char Aclass(3,9)\nAother\n1.4\n\n", "", "", 2},
        {"char Bclass(3,9)\nAqarvion\n1.4\n\n", "Aqarvion", "1.4", 2},
        {"double x(1,1)\n1\n", "Aqarvion", "1.4", 2},
        {"char Aclass(3,9)\nAqarvion\n2.0\n\n", "Aqarvion", "1.4", 3},
        {"char Aclass(2,9)\nAqarvion\n1.4\n", "Aqarvion", "1.4", 5},
        {"char Aclass(0,0)\n", "Aqarvion", "1.4", 1},
        {"int Aclass(1,1)\n1\n", "Aqarvion", "1.4", 1},
        {"", "Aqarvion", "1.4", 4},
    };
    for (const auto& c : cases) {
        store("a.txt", std::string("#1\n") + c.text);
        AmatGetFile file;
        EXPECT_EQ(amatGetOpen("a.txt", c.className, c.version, file), c.result) << c.text;
        // A refused file leaves no stream behind, so the stream alone tells whether the open
        // succeeded.
        EXPECT_EQ(bool(file.stream), c.result == 0);
    }
}

TEST(ClassFile, SetOfMatrices) {
    using Equal = AmatReadSpec::Equal;
    // Building blocks for the table below. short_ has one row where names has two, which breaks
    // the relation demanded by the specs.
    const std::string aclass = "char Aclass(3,1)\nA\n1\n\n", names = "char names(2,1)\na\nb\n",
                      values = "double values(2,1)\n1 2\n", short_ = "double values(1,1)\n1\n";
    const struct {
        std::string text;
        int result;
        const char* reason;
    } cases[] = {
        {aclass + names + values, 0, ""},
        {aclass + values + "\n" + names, 0, ""},    // in any order
        {aclass + names, 0, ""},
        {aclass + names + "double values(0,1)\n", 0, ""},
        {aclass + values, 5, "because matrix \"names\" is not stored in this file"},
        {aclass, 5, "Matrix \"names\" has to be present"},
        {aclass + names + values + "int more(1,1)\n1\n", 5, "Matrix \"more\" is not expected on file"},
        {aclass + names + short_, 5,
         "because row dimension does not agree with row dimension of\nmatrix \"names(2,1)\""},
        {aclass + names + "values(2,1)\n1 2\n", 4, "following declaration"},
    };
    for (const auto& c : cases) {
        std::vector<AmatReadSpec> specs(2);
        specs[0].matrix.name = "values";
        // The matrix "values" must have as many rows as specs[1], which is "names". The index
        // refers to the list of specs, not to the order in the file, and may point to a later
        // entry.
        specs[0].rowDim = Equal::rows;
        specs[0].rowIndex = 1;
        specs[1].matrix.name = "names";
        specs[1].required = true;
        store("a.txt", "#1\n" + c.text);
        EXPECT_EQ(amatReadClassFile("a.txt", "A", "1", specs), c.result) << c.text << amatMessageBuffer();
        // An empty matrix counts as not found: values(0,1) is accepted, yet found stays false. The
        // search for "values(2" therefore matches only the texts with two rows of values.
        if (c.result)
            EXPECT_NE(amatMessageBuffer().find(c.reason), std::string::npos) << amatMessageBuffer();
        else
            EXPECT_EQ(specs[0].found, c.text.find("values(2") != std::string::npos);
    }

    std::vector<AmatReadSpec> wrong(1);
    wrong[0].colDim = Equal::rows;
    // With a list of one spec just index 0 is valid, so 1 is the first index out of range.
    wrong[0].colIndex = 1;
    EXPECT_EQ(amatReadClassFile("a.txt", "A", "1", wrong), 5);
    EXPECT_NE(amatMessageBuffer().find("not in the required range 0 <= Index < 1."), std::string::npos);
}

TEST(ClassFile, NamesByIndex) {
    const AmatMatrix known = amatTextMatrix("known", {"a", "", "b", "c"});
    const auto rows = [&](const Texts& names, bool mustExist) {
        return amatFindNames(known, amatTextMatrix("asked", names), mustExist);
    };
    // The indices start at 0, so "c" is 3. A repeated name gets the same index again, and an
    // unknown one gets -1.
    EXPECT_EQ(rows({"c", "a", "a", "x", ""}, false), (Ints{3, 0, 0, -1, -1}));
    // When the names must exist, one unknown name spoils the whole result, although "c" is known.
    EXPECT_FALSE(rows({"c", "x"}, true));
    EXPECT_EQ(amatMessageBuffer(), "Name \"x\" in matrix \"asked\" is unknown.\n");
}

}    // namespace
