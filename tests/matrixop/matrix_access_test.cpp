/*
 * Writes matrices to files in the working directory and reads them back, for a .txt and a .mat
 * name alike. Further tests write text files by hand, to fix the layout of arrays with more than
 * two dimensions and to provoke each failure of reading and writing. The file names are shared
 * between some tests, so each test first writes the matrices it relies on.
 */
#include "matrixfile/matrix.h"
#include "matrixop/array_values.h"
#include "matrixop/matrix_access.h"
#include "matrixop/matrixop.h"
#include "matrixop/model_errors.h"
#include <filesystem>
#include <fstream>

namespace {

using Texts = std::vector<std::string>;
// The elements are pointers to characters, and comparing those would compare addresses; as
// std::string the texts themselves are compared.
Texts textsOf(const StringArray& a) {
    const auto texts = valuesOf(a);
    return {texts.begin(), texts.end()};
}

struct MatrixAccess : testing::TestWithParam<const char*> {
    RealArray a, none;
    IntegerArray i;
    StringArray s;
    // The data are built as vectors and viewed with two dimensions, because matrices are what can
    // be written. They include awkward values: 1e300 is beyond single precision, one text is
    // empty, one has a blank inside, and none has columns but no rows.
    MatrixAccess() {
        ResetMarks();
        a = RealView(RealVectorConstruct({1, 2.5, 3, 4, 5, 1e300}).data, {2, 3});
        none = RealAllocate({0, 4});
        i = IntegerView(IntegerVectorConstruct({-7, 8}).data, {2, 1});
        s = StringView(StringVectorConstruct({"left", "", "right front", "rear"}).data, {2, 2});
    }
};

TEST_P(MatrixAccess, WhatWasWrittenComesBack) {
    const char* const file = GetParam();
    // With 0 the file is written anew, with 1 the matrices are added to what it holds.
    writeMatrices(file, 0, {{"a", a}, {"none", none}, {"i", i}, {"s", s}});

    const RealArray read = readRealMatrix(file, "a", 2, 3);
    EXPECT_EQ(valuesOf(read), valuesOf(a));
    // A matrix without elements must still keep its sizes, 0 by 4.
    EXPECT_EQ(sizesOf(readRealArray(file, "none", 2)), (Integers{0, 4}));
    // Read with one dimension, the 2 by 3 matrix becomes a vector of its six elements, row by row.
    EXPECT_EQ(valuesOf(readRealArray(file, "a", 1)), valuesOf(a));
    EXPECT_EQ(valuesOf(readIntegerMatrix(file, "i")), (Integers{-7, 8}));
    // Integers may be read as reals; the opposite direction is refused, as a case in Failures
    // shows.
    EXPECT_EQ(valuesOf(readRealArray(file, "i", 2)), (Reals{-7, 8}));
    const StringArray texts = readStringArray(file, "s", 2);
    EXPECT_EQ(sizesOf(texts), (Integers{2, 2}));
    EXPECT_EQ(textsOf(texts), textsOf(s));
}

TEST_P(MatrixAccess, AppendedMatricesStandBesideTheOldOnes) {
    const char* const file = GetParam();
    // The file may still hold matrices of another test. That does no harm, since every name read
    // before the rewrite is written here.
    writeMatrices(file, 1, {{"a", a}, {"s", s}});
    writeMatrices(file, 1, {{"i", i}, {"s", StringView(s.data, {1, 1})}});
    EXPECT_EQ(valuesOf(readRealArray(file, "a", 2)), valuesOf(a));
    EXPECT_EQ(valuesOf(readIntegerArray(file, "i", 2)), valuesOf(i));
    EXPECT_STREQ(readStringScalar(file, "s"), "left");    // the new one replaces the old one
    EXPECT_EQ(sizesOf(readStringArray(file, "s", 2)), (Integers{1, 1}));

    // Writing without appending drops the old contents, so a is gone.
    writeMatrices(file, 0, {{"i", i}});
    expectFailure("found", "Read of matrix failed", [&] { readRealArray(file, "a", 2); });
}
INSTANTIATE_TEST_SUITE_P(Forms, MatrixAccess, testing::Values("data.txt", "data.mat"));

// As reshape() of Octave lays it out.
TEST(MatrixFiles, MoreThanTwoDimensions) {
    ResetMarks();
    // An array with more dimensions is stored as a matrix of its first size by the product of the
    // others, with the sizes in a second matrix named with .size, which may be a row or a column.
    // Earlier indices run faster: a[i, j, k] stands in row i and column j + 3 (k - 1). The digits
    // of each number are its indices.
    std::ofstream("deep.txt") << "#1\nint a.size(1,3)\n 2 3 2\ndouble a(2,6)\n"
                                 " 111 121 131 112 122 132\n 211 221 231 212 222 232\n"
                                 "char t(8,2)\na\nb\nc\nd\ne\nf\ng\nh\nint t.size(3,1)\n 2\n 2\n 2\n";
    const RealArray a = readRealArray("deep.txt", "a", 3);
    EXPECT_EQ(sizesOf(a), (Integers{2, 3, 2}));
    EXPECT_EQ(RealElement(a, {2, 3, 1}), 231);
    // Column 2 + 3 * 1 = 5 of row 1.
    EXPECT_EQ(RealElement(a, {1, 2, 2}), 122);
    // For t the product of the later sizes is also split over columns and rows: [1, 2, 1] is row 1
    // + 2 * (2 - 1) = 3.
    EXPECT_STREQ(StringElement(readStringArray("deep.txt", "t", 3), {1, 2, 1}), "c");
}

TEST(MatrixFiles, Failures) {
    ResetMarks();
    // The sizes of b call for 1 by 6 elements where 1 by 2 are stored, and those of a are not
    // integers. The last matrix breaks off after one number; it stands at the end so that reads of
    // the earlier ones fail for their own reasons.
    std::ofstream("f.txt") << "#1\ndouble a(2,2)\n 1 2\n 3 4\nint b(1,2)\n 1 2\nint b.size(1,3)\n 1 2 3\n"
                              "double a.size(1,3)\n 1 2 2\nchar c(2,1)\nx\ny\nint broken(1,2)\n 1\n";
    const char* const dimensions = "rows==amatrix.nrow && cols==amatrix.ncol";
    // Conditions are compared as text including their blanks, which is how the two integer checks,
    // one for the matrix and one for its sizes, are told apart. The calls are plain function
    // pointers, so the lambdas cannot capture anything.
    const struct {
        const char *condition, *message;
        void (*call)();
    } cases[] = {
        {"found", "Read of matrix failed", [] { readRealArray("ok.txt", "z", 2); }},
        {dimensions, "Matrix dimension incorrect", [] { readRealMatrix("f.txt", "a", 1, 2); }},
        {dimensions, "Matrix dimension incorrect", [] { readIntegerArray("f.txt", "b", 3); }},
        {"amatrix.type==doubleMatrix || amatrix.type==realMatrix || amatrix.type==integerMatrix",
         "No string matrices allowed", [] { readRealArray("f.txt", "c", 2); }},
        {"amatrix.type==integerMatrix", "Integer matrix required", [] { readIntegerMatrix("f.txt", "a"); }},
        {"amatrix.type == integerMatrix", "Integer matrix required", [] { readRealArray("f.txt", "a", 3); }},
        {"amatrix.type==charMatrix", "Only string matrices allowed", [] { readStringVector("f.txt", "a"); }},
        {"(ndims >= 1)", "Current version can only read scalars, vectors, and matrices",
         [] { readRealArray("f.txt", "a", 0); }},
        {"RealNrElements(a)==1", "scalar requires exactly one element", [] { readRealScalar("f.txt", "a"); }},
        {"mat.ndims==2", "Only writing of matrices",
         [] {
             writeMatrices("f.txt", 0, {{"v", RealVectorConstruct({1})}});
         }},
        {"false", "failed to open output file",
         [] {
             // The folder does not exist, so the file cannot be created.
             writeMatrices("no/folder.txt", 0, {{"v", RealIdentity(1)}});
         }},
        {"false", "failed to open output file",
         [] {
             // A name of 300 characters is longer than the 255 that common file systems allow, so
             // opening fails when appending too.
             writeMatrices(std::string(300, 'x'), 1, {{"v", RealIdentity(1)}});
         }},
    };
    // The missing name z is looked for in this complete file, since a search through f.txt would
    // run into its broken matrix. It must exist before the cases run.
    writeMatrices("ok.txt", 0, {{"v", RealIdentity(1)}});
    for (const auto& c : cases) expectFailure(c.condition, c.message, c.call);
}

// The reason stands in the message buffer; a file that cannot be read to its end is not touched.
TEST(MatrixFiles, UnreadableFiles) {
    // Matrix b announces two numbers but has one.
    const std::string broken = "#1\nint a(1,1)\n 1\nint b(1,2)\n 1\n";
    std::ofstream("broken.txt") << broken;
    // Appending has to read the old matrices first, so it meets the broken one just as a read
    // does.
    const struct {
        const char* condition;
        void (*call)();
    } cases[] = {
        {"ret==0", [] { readRealArray("missing.txt", "a", 2); }},
        {"ret<=1", [] { readRealArray("broken.txt", "b", 2); }},
        {"ret<=1",
         [] {
             writeMatrices("broken.txt", 1, {{"c", RealIdentity(1)}});
         }},
    };
    for (const auto& c : cases) {
        try {
            c.call();
            ADD_FAILURE();
        } catch (const ModelError& error) {
            // The wording of the reason is not fixed here, so the error is compared with the
            // message buffer, of which at most 400 characters are taken over. That rules out
            // expectFailure, which needs the text beforehand.
            EXPECT_EQ(error.text, "  " + amatMessageBuffer().substr(0, 400) +
                                      "\n  Failed condition: " + c.condition + "\n");
            EXPECT_NE(error.text.find(".txt"), error.text.npos);
        }
    }
    std::ostringstream text;
    text << std::ifstream("broken.txt").rdbuf();
    // The failed append must have left every byte in place.
    EXPECT_EQ(text.str(), broken);
}

}    // namespace
