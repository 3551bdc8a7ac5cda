/*
 * Checks that named matrices come out of text and MAT files alike, that failures give the right
 * message, that MAT files are written correctly and that tables naming the same file share its
 * data. A test first makes its input in the current folder, with store for text or a Python script
 * for MAT files, and then reads it through the table functions. Errors arrive as ModelError and
 * are compared through errorOf, while CapturedMessages collects warnings and notes.
 */
#include "comma_locale.h"
#include "matrixfile/fixtures.h"
#include "solvers/captured_messages.h"
#include "tables/matio_calls.h"
#include "tables/table_1d.h"
#include "tables/table_2d.h"
#include "tables/table_file.h"
#include "tables/table_text.h"
#include "tables/table_values.h"
#include <cmath>

namespace {

TEST(TableFile, TextAndMatFilesHoldTheSame) {
    // x comes before t, so the reader has to pass over a variable first. MAT files of level 4 have
    // no structs, so the nested table goes into the level 5 files alone.
    EXPECT_EQ(python("import numpy as np\n"
                     "m = np.array([[1, 2, 3], [4, 5, 6.5]])\n"
                     "small = np.array([[1, 2, 3], [4, 5, 6]])\n"
                     "nested = {'b': {'c': m, 'e': small.astype('int16')}}\n"
                     "for name, form, z in ('4.mat', '4', 0), ('5.mat', '5', 0), ('7.MAT', '5', 1):\n"
                     "    more = {} if form == '4' else {'a': nested, 's': small.astype('float32')}\n"
                     "    scipy.io.savemat(name, {'x': small, 't': m, **more}, format=form,\n"
                     "                     do_compression=z, appendmat=False)\n"),
              "");
    // Puts many freedoms of the text form into one table: a byte order mark, Windows line ends, a
    // size without parentheses, comments, and semicolon, comma or blank between numbers. The
    // second row is spread over two lines, and 0.65e1 must come out as 6.5.
    store("t.txt", "\xEF\xBB\xBF#1 tables\r\ndouble x(1,1)\r\n7\r\n\r\nfloat\tt 2 3 # values\r\n"
                   "# over several lines\r\n 1; 2,3 # first row\r\n\r\n4\r\n+5 0.65e1");
    // While this object lives, 0.65e1 must keep its decimal point and the comma in 2,3 must still
    // part two numbers.
    const CommaLocale comma;
    const Doubles values{1, 2, 3, 4, 5, 6.5}, small{1, 2, 3, 4, 5, 6};
    const struct {
        const char *file, *table;
        const Doubles& values;
    } cases[] = {
        {"t.txt", "t", values},     {"4.mat", "t", values},    {"5.mat", "t", values},
        {"7.MAT", "t", values},     {"5.mat", "s", small},     {"5.mat", "a.b.c", values},
        {"7.MAT", "a.b.c", values}, {"7.MAT", "a.b.e", small},
    };
    for (const auto& c : cases) {
        const TableFileMatrix table = tableFileRead(c.file, c.table, 0);
        EXPECT_EQ(table.nRow * 10 + table.nCol, 23u) << c.file << " " << c.table;
        // MAT files store column after column, so the reader has to turn the order: 1, 2, 3, 4, 5,
        // 6.5 is right, while 1, 4, 2, 5, 3, 6.5 would be the raw order.
        EXPECT_EQ(table.values, c.values) << c.file << " " << c.table;
        EXPECT_TRUE(tableExists(c.table, c.file, c.values == values));
    }
}

std::string readError(const std::string& file, const std::string& table) {
    return errorOf([&] { tableFileRead(file, table, 0); });
}

TEST(TableFile, MatFilesThatCannotBeRead) {
    // Python's savemat cannot write version 7.3, so matio makes the file. It stays empty, since
    // the version is refused before t is looked for.
    mat_t* hdf5 = matio::CreateVer("73.mat", nullptr, MAT_FT_MAT73);
    ASSERT_TRUE(hdf5);
    matio::Close(hdf5);
    // Random numbers hardly compress, so half of a compressed file still ends within the 72000
    // bytes of values and not in the header, and the message can name t(300,30).
    EXPECT_EQ(
        python("import numpy as np\n"
               "m = np.random.rand(300, 30)\n"
               "pair = np.zeros((1, 2), dtype=[('b', object)])\n"
               "scipy.io.savemat('a.mat', {'z': m + 1j, 'pair': pair, 'one': {'b': m}, 'word': 'hello',\n"
               "                           'cube': np.zeros((2, 2, 2))})\n"
               "for form, z in ('4', 0), ('5', 0), ('5', 1):\n"
               "    name = f'cut{form}{z}.mat'\n"
               "    scipy.io.savemat(name, {'t': m}, format=form, do_compression=z)\n"
               "    data = open(name, 'rb').read()\n"
               "    open(name, 'wb').write(data[:len(data) // 2])\n"),
        "");
    store("no.mat", "This is a text.");
    const std::string longName(70, 'n');
    const struct {
        std::string file, table, error;
    } cases[] = {
        {"none.mat", "t", "Not possible to open file \"none.mat\": No such file or directory\n"},
        {"a.mat", "t", "Variable \"t\" not found on file \"a.mat\".\n"},
        {"a.mat", "one.c", "Variable \"one.c\" not found on file \"a.mat\".\n"},
        {"a.mat", longName, "Variable \"" + std::string(63, 'n') + "...\" not found on file \"a.mat\".\n"},
        {"a.mat", "z", "Matrix \"z\" must not be complex.\n(reading \"z\" from file \"a.mat\")\n"},
        {"a.mat", "word",
         "Matrix \"word\" is not a numeric array.\n(reading \"word\" from file \"a.mat\")\n"},
        {"a.mat", "cube", "Variable \"cube\" is not of rank 2.\n(reading \"cube\" from file \"a.mat\")\n"},
        {"a.mat", "pair.b",
         "Variable \"pair\" of \"pair.b\" is not a 1x1 struct array.\n(reading \"pair.b\" from file \"a.mat\")\n"},
        {"a.mat", "z.b",
         "Variable \"z\" of \"z.b\" is not a struct array.\n(reading \"z.b\" from file \"a.mat\")\n"},
        {"73.mat", "t", "Files of version 7.3 are not supported.\n(reading \"t\" from file \"73.mat\")\n"},
        {"no.mat", "t",
         "\"no.mat\" does not seem to be a valid MAT file\n(reading \"t\" from file \"no.mat\")\n"},
        {"cut40.mat", "t",
         "Error when reading numeric data of matrix \"t(300,30)\" from file \"cut40.mat\"\n"},
        {"cut50.mat", "t",
         "Error when reading numeric data of matrix \"t(300,30)\" from file \"cut50.mat\"\n"},
        {"cut51.mat", "t",
         "Error when reading numeric data of matrix \"t(300,30)\" from file \"cut51.mat\"\n"},
    };
    for (const auto& c : cases) EXPECT_EQ(readError(c.file, c.table), c.error);
}

TEST(TableFile, TextFilesThatCannotBeRead) {
    const struct {
        const char *text, *error;
    } cases[] = {
        {"", "Error reading first line from file \"f\": End-Of-File reached.\n"},
        {"\n#1",
         "Error reading format and version information in first line of file \"f\": \"#1\" expected.\n"},
        {"x\r\n",
         "Error reading format and version information in first line of file \"f\": \"#1\" expected, "
         "but \"x\" found.\n"},
        {"#2\n", "Error reading format and version information in first line of file \"f\": \"#1\" expected, "
                 "but \"#2\" found.\n"},
        {"#1\ndouble T(1,1)\n1", "Table matrix \"t\" not found on file \"f\".\n"},
        {"#1\ndouble t(3,x)\n1", "Table matrix \"t\" not found on file \"f\".\n"},
        {"#1\ndouble t(2,2)\n1 2\n3\n",
         "End-of-file reached when reading numeric data of matrix \"t(2,2)\" from file \"f\"\n"},
        {"#1\ndouble t(2,2)\n1 2\n3 4#x\n",
         "Error in line 4 when reading numeric data of matrix \"t(2,2)\" from file \"f\"\n"},
        {"#1\ndouble t(2,2)\n1 2 3 4 x\n",
         "Error in line 3 when reading numeric data of matrix \"t(2,2)\" from file \"f\"\n"},
        {"#1\ndouble t(2,2)\n\n1 2 3 4 5\n",
         "The table dimensions of matrix \"t(2,2)\" from file \"f\" do not "
         "match the actual table size (line 4).\n"},
        {"#1\ndouble t(99999999999,99999999999)\n1", "Memory allocation error\n"},
        {"#1\ndouble t(99999999999,2)\n1", "End-of-file reached when reading numeric data of matrix "
                                           "\"t(99999999999,2)\" from file \"f\"\n"},
    };
    for (const auto& c : cases) {
        store("f", c.text);
        EXPECT_EQ(readError("f", "t"), c.error);
    }
    EXPECT_EQ(readError("none", "t"), "Not possible to open file \"none\": No such file or directory\n");
}

TEST(TableFile, ValuesBehindATable) {
    const std::string warning = "The table dimensions of matrix \"t(2,2)\" from file \"f\" do not match the "
                                "actual table size (line 5).\n";
    for (const auto& [behind, message] :
         {std::pair{"\n\n5", warning}, {" # all\n\n5", ""}, {"\n# 5\nfloat", ""}}) {
        const CapturedMessages messages;
        store("f", std::string("#1\ndouble t(2,2)\n1 2 3 4") + behind);
        EXPECT_EQ(tableFileRead("f", "t", 0).values, (Doubles{1, 2, 3, 4}));
        EXPECT_EQ(messages.text, message) << behind;
    }
    for (const char* number : {"5.", ".5", "1e-5", "-3", "+2E+1"})
        EXPECT_TRUE(textIsNumber(number)) << number;
    // strtod would take nan and 0x1, but here a number is decimal and needs a digit beside the
    // point and after the e.
    for (const char* word : {"", ".", "1e", "e5", "nan", "0x1", "1.2.3", "+-1"})
        EXPECT_FALSE(textIsNumber(word)) << word;
}

TEST(TableFile, MissingTables) {
    store("f", "#1\nfloat other(1,1)\n1\ndouble t(2,1)\n3 4");
    const CapturedMessages messages;
    EXPECT_FALSE(tableExists("t", "NoName", false));
    EXPECT_EQ(messages.text, "");
    EXPECT_FALSE(tableExists("t", "none", false));
    EXPECT_EQ(messages.text, "... checking for existence of table \"t\" in \"none\"\n"
                             "Not possible to open file \"none\": No such file or directory\n");
    EXPECT_TRUE(tableExists("t", "f", true));

    const int defaults[] = {7, 8};
    int sizes[2];
    // The table t has 2 rows, but useDefaults puts the 7 in their place, as does a table that is
    // missing.
    for (const auto& [table, useDefaults, rows] :
         {std::tuple{"t", false, 2}, {"t", true, 7}, {"u", false, 7}}) {
        tableReadSizesOrDefault("f", table, defaults, useDefaults, sizes);
        EXPECT_EQ(sizes[0], rows);
    }
    const double own[] = {8, 9};
    double data[2];
    tableReadDataOrDefault("f", "u", 2, 1, own, true, data);
    EXPECT_EQ(data[1], 9);
    tableReadDataOrDefault("f", "t", 2, 1, own, true, data);
    EXPECT_EQ(data[1], 4);
    // Defaults replace a missing table, not one of the wrong size: t exists with 2 rows, so asking
    // for 3 is an error.
    EXPECT_EQ(errorOf([&] { tableReadDataOrDefault("f", "t", 3, 1, own, true, data); }),
              "Failed to read file");

    EXPECT_EQ(matWriteRealMatrix("a.mat", "a", matrix(2, {1, 2}), false, "6"), 1);
    EXPECT_TRUE(tableExists("a.b", "a.mat", true));    // an array that ends the path
    EXPECT_FALSE(tableExists("b", "a.mat", true));
    EXPECT_TRUE(messages.contain("Table variable \"b\" not found on file \"a.mat\".\n"));
}

TEST(TableFile, WritesMatFiles) {
    const RealArray a = matrix(3, {1, 2, 3, 4, 5, 6}), b = matrix(1, {7, 8});
    for (const char* version : {"4", "6", "7"}) {
        matWriteRealMatrix("w.mat", "a", a, false, version);
        // Appending b twice must leave the second one: first it is 2 x 3 like a, then 2 x 1. The
        // false in the call before starts the file anew for each version.
        matWriteRealMatrix("w.mat", "b", a, true, version);
        matWriteRealMatrix("w.mat", "b", b, true, version);
        EXPECT_EQ(python("f = scipy.io.loadmat('w.mat')\nprint(f['a'].tolist(), f['b'].tolist())"),
                  "[[1.0, 2.0, 3.0], [4.0, 5.0, 6.0]] [[7.0], [8.0]]\n")
            << version;
    }
    int sizes[2];
    // matReadRealMatrix takes the shape of its target as the request, so the sizes are asked
    // first; b with its single column is refused below.
    matReadMatrixSizes("w.mat", "a", sizes);
    const RealArray read = RealAllocateMatrix(sizes[0], sizes[1]);
    matReadRealMatrix("w.mat", "a", read, 0);
    EXPECT_EQ(Doubles(read.data, read.data + 6), Doubles(a.data, a.data + 6));
    EXPECT_EQ(errorOf([&] { matReadRealMatrix("w.mat", "a", b, 0); }),
              "Cannot read 1 columns of array \"a(2,3)\" from file \"w.mat\"\n");
    EXPECT_EQ(errorOf([&] { matWriteRealMatrix("w.mat", "a", a, false, "5"); }),
              "Invalid version 5 for file \"w.mat\"\n");
    EXPECT_EQ(errorOf([&] { matWriteRealMatrix("none/w.mat", "a", a, false, "7"); }),
              "Not possible to newly create file \"none/w.mat\"\n(maybe version 7.3 not supported)\n");
    EXPECT_EQ(errorOf([&] { matWriteRealMatrix("none.mat", "a", a, true, "7"); }),
              "Not possible to open file \"none.mat\"\n");
    // Its 80000 bytes are far above the limit, which holds until the end of the test and so has to
    // come after the writes that must work.
    const RealArray large = RealAllocateMatrix(100, 100);
    const FileSizeLimit limit(1000);
    EXPECT_EQ(errorOf([&] { matWriteRealMatrix("w.mat", "a", large, false, "6"); }),
              "Cannot write variable \"a\" to \"w.mat\"\n");
}

// Tables that share a file

auto tableFromFile(const char* table) {
    return owned(table1DInit("f", table, {}, IntegerVectorConstruct({2}), 2, 1, 1), table1DClose);
}

TEST(TableCache, ReadsAFileOnce) {
    store("f", "#1\ndouble t(3,2)\n0 0 1 1 2 4\ndouble u(2,2)\n0 5 1 5");
    const CapturedMessages messages;
    auto first = tableFromFile("t");
    const auto second = tableFromFile("t");
    // One note for two tables shows that the second took the matrix already in memory.
    EXPECT_EQ(messages.text, "... loading \"t\" from \"f\"\n");
    EXPECT_EQ(first->source.matrix, second->source.matrix);
    EXPECT_EQ(table1DValue(tableFromFile("u").get(), 1, 0.5), 5);

    // Reading again would change the data under first as well, so it is refused while both are
    // open.
    EXPECT_EQ(errorOf([&] { table1DRead(second.get(), true, 0); }),
              "Not possible to update shared table \"t\" from \"f\": File and table name must be unique.\n");
    // Closing one user must leave the matrix alive for the other.
    first.reset();
    EXPECT_EQ(table1DValue(second.get(), 1, 2), 4);
}

TEST(TableCache, ReadsAgain) {
    store("f", "#1\ndouble t(4,2)\n0 0 1 1 2 4 3 9");
    const auto table = tableFromFile("t");
    EXPECT_EQ(table1DValue(table.get(), 1, 3), 9);
    store("f", "#1\ndouble t(2,2)\n0 0 1 7");
    EXPECT_EQ(table1DRead(table.get(), false, 0), 1);
    EXPECT_EQ(table1DValue(table.get(), 1, 3), 9);
    EXPECT_EQ(table1DRead(table.get(), true, 0), 1);
    EXPECT_EQ(table1DValue(table.get(), 1, 1), 7);
    EXPECT_EQ(table1DValue(tableFromFile("t").get(), 1, 1), 7);

    // A file that is no good any more leaves the table as it was.
    store("f", "#1\ndouble t(2,2)\n1 0 0 7");
    // The first column falls from 1 to 0, so the rows are refused, and the old line from 0 to 7
    // still gives 3.5 in the middle.
    EXPECT_THROW(table1DRead(table.get(), true, 0), ModelError);
    EXPECT_EQ(table1DValue(table.get(), 1, 0.5), 3.5);

    store("g", "#1\ndouble t(2,3)\n0 1 2\n 0 5 7");
    const auto surface = owned(table2DInit("g", "t", {}, 1, 1, 0), table2DClose);
    // The table grows from one row of values to two, so the point now lies amid four of them: (5 +
    // 7 + 6 + 9) / 4 = 6.75.
    store("g", "#1\ndouble t(3,3)\n0 1 2\n 0 5 7\n 1 6 9");
    table2DRead(surface.get(), true, 0);
    EXPECT_EQ(table2DValue(surface.get(), 0.5, 1.5), 6.75);
}

}    // namespace
