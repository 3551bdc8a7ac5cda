/*
 * Calls the array functions with small operands and compares sizes, values and error messages with
 * tables. The helpers matrix and vector build the operands, and the results live in shared
 * buffers, which the tests reset with ResetMarks before they create arrays. Wrong operands must
 * end in a ModelError that carries the condition and the message. The inverse has tests of its
 * own, since rounding can hide a singular matrix and extreme units can make a regular one look
 * singular.
 */
#include "matrixop/array_values.h"
#include "matrixop/matrixop.h"
#include "matrixop/model_errors.h"
#include <cmath>

namespace {

RealArray matrix(int rows, int columns, std::initializer_list<double> values) {
    // The list is read row by row, unlike the column order of the matrix files, and must hold rows
    // * columns values.
    return RealView(RealVectorConstruct(values).data, {rows, columns});
}
RealArray vector(std::initializer_list<double> values) { return RealVectorConstruct(values); }

TEST(Algebra, KnownResults) {
    ResetMarks();
    const RealArray m = matrix(2, 3, {1, 2, 3, 4, 5, 6}), square = matrix(2, 2, {1, 2, 3, 4});
    const RealArray x = vector({1, 2, 3}), y = vector({4, 5, 6});
    // The results are computed while the table is built and compared only afterwards, so a
    // function that overwrote an earlier result would be noticed. Symmetric mirrors the upper
    // triangle: {1, 2, 3, 4} becomes {1, 2, 2, 4} and the 3 is dropped. The skew matrix of x times
    // y must equal their cross product. The fifth power of {1, 1, 1, 0} gives the Fibonacci
    // numbers 8, 5, 5, 3.
    const struct {
        const char* what;
        RealArray result;
        Integers sizes;
        Reals values;
    } cases[] = {
        {"sum", RealAdd(x, y), {3}, {5, 7, 9}},
        {"difference", RealSubtract(x, y), {3}, {-3, -3, -3}},
        {"scaled", RealScale(m, 2), {2, 3}, {2, 4, 6, 8, 10, 12}},
        {"divided", RealScaleDiv(x, 4), {3}, {0.25, 0.5, 0.75}},
        {"negative", RealNegate(x), {3}, {-1, -2, -3}},
        {"outer product", RealOuterProduct(x, vector({1, 10})), {3, 2}, {1, 10, 2, 20, 3, 30}},
        {"symmetric", RealSymmetric(square), {2, 2}, {1, 2, 2, 4}},
        {"diagonal", RealDiagonal(vector({7, 8})), {2, 2}, {7, 0, 0, 8}},
        {"cross", RealCross(x, y), {3}, {-3, 6, -3}},
        {"skew", RealMultiplyMV(RealSkew(x), y), {3}, {-3, 6, -3}},
        {"matrix by matrix", RealMultiplyMM(square, m), {2, 3}, {9, 12, 15, 19, 26, 33}},
        {"matrix by vector", RealMultiplyMV(m, x), {2}, {14, 32}},
        {"vector by matrix", RealMultiplyVM(vector({1, 2}), m), {3}, {9, 12, 15}},
        {"power 5", RealPower(matrix(2, 2, {1, 1, 1, 0}), 5), {2, 2}, {8, 5, 5, 3}},
        {"power 0", RealPower(square, 0), {2, 2}, {1, 0, 0, 1}},
        {"points", RealLinspace(0, 1, 5), {5}, {0, 0.25, 0.5, 0.75, 1}},
        {"range down", RealRange(3, 1, -1), {3}, {3, 2, 1}},
        {"empty range", RealRange(1, 0, 1), {0}, {}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(sizesOf(c.result), c.sizes) << c.what;
        // Exact comparison works because the operands and results, such as 0.25 and 0.75, have
        // exact binary forms.
        EXPECT_EQ(valuesOf(c.result), c.values) << c.what;
    }
    // The first power returns the data of its argument and no copy, so writing to the result would
    // change the operand too.
    EXPECT_EQ(RealPower(square, 1).data, square.data);
    EXPECT_EQ(RealScalarProduct(x, y), 32);
    // The points are 0, 0.3, 0.6 and 0.9, as the end need not be hit.
    EXPECT_EQ(RealRange(0, 1, 0.3).dims[0], 4);
    EXPECT_EQ(RealRange(1, 2, 0.1).dims[0], 11);
    // In doubles 0.3 / 0.1 is slightly below 3. Simply cutting it to 2 would lose the last point.
    EXPECT_EQ(RealRange(0, 0.3, 0.1).dims[0], 4);
}

TEST(Algebra, Integers) {
    ResetMarks();
    EXPECT_EQ(valuesOf(IntegerRange(10, 1, -4)), (Integers{10, 6, 2}));
    EXPECT_EQ(valuesOf(IntegerRange(1, 10, 3)), (Integers{1, 4, 7, 10}));
    EXPECT_EQ(valuesOf(IntegerRange(5, 1, 2)), Integers{});
    // The end lies before the start by less than one stride. Integer division gives (4 - 5) / 2 =
    // 0, which must not be taken for a range of one element.
    EXPECT_EQ(valuesOf(IntegerRange(5, 4, 2)), Integers{});
    // The range ends at the largest int, so stepping once beyond it would overflow.
    EXPECT_EQ(valuesOf(IntegerRange(2147483646, 2147483647, 1)), (Integers{2147483646, 2147483647}));

    // Integer results wrap modulo 2^32: twice the largest int is -2, twice the smallest is 0, and
    // the smallest is its own negative. In the scalar product the squares leave 1 and 0, so the
    // sum is 1.
    const IntegerArray huge = IntegerVectorConstruct({2147483647, -2147483647 - 1});
    EXPECT_EQ(valuesOf(IntegerAdd(huge, huge)), (Integers{-2, 0}));
    EXPECT_EQ(valuesOf(IntegerNegate(huge)), (Integers{-2147483647, -2147483647 - 1}));
    EXPECT_EQ(IntegerScalarProduct(huge, huge), 1);

    // Any value other than 0 counts as true and results are 0 or 1. The last pair, 1 and 2, shows
    // that the operation is not bitwise, for 1 & 2 would be 0.
    const IntegerArray a = IntegerVectorConstruct({0, 0, 1, 1}), b = IntegerVectorConstruct({0, 1, 0, 2});
    EXPECT_EQ(valuesOf(IntegerAnd(a, b)), (Integers{0, 0, 0, 1}));
    EXPECT_EQ(valuesOf(IntegerOr(a, b)), (Integers{0, 1, 1, 1}));
    EXPECT_EQ(valuesOf(IntegerNot(b)), (Integers{1, 0, 1, 0}));
}

TEST(Algebra, OverAllElements) {
    ResetMarks();
    const RealArray a = matrix(2, 2, {1, -2, 3, -4}), none = RealAllocate({0});
    EXPECT_EQ(RealSum(a), -2);
    EXPECT_EQ(RealSumAbs(a), 10);
    EXPECT_EQ(RealProduct(a), 24);
    EXPECT_EQ(RealMax(a), 3);
    EXPECT_EQ(RealMin(a), -4);
    // Just the last elements differ, -4 against 1, and the result is 1, not their distance 5. The
    // number of elements must agree but not the shape: a 2 by 2 matrix is compared with a vector
    // of four.
    EXPECT_EQ(RealDiff(a, vector({1, -2, 3, 1})), 1);
    // Without elements the result is the neutral start value: the lowest double for the maximum, 1
    // for the product, the largest int for the minimum.
    EXPECT_EQ(RealMax(none), -1.7976931348623157e308);
    EXPECT_EQ(RealProduct(none), 1);
    EXPECT_EQ(IntegerMin(IntegerAllocate({0})), 2147483647);
}

TEST(Algebra, OperandsThatDoNotFit) {
    ResetMarks();
    const RealArray m = matrix(2, 3, {1, 2, 3, 4, 5, 6}), v = vector({1, 2});
    const IntegerArray i = IntegerVectorConstruct({1, 2}), j = IntegerVectorConstruct({1, 2, 3});
    const struct {
        const char *condition, *message;
        // The lambdas capture nothing, so they convert to this plain pointer, and the operands
        // come in as arguments. The order of checks shows in the table: raising the 2 by 3 matrix
        // to power 0 fails for its shape, although an exponent of 0 is permitted.
        void (*call)(const RealArray& m, const RealArray& v);
    } cases[] = {
        {"RealMatchingSizes(a,b)", "Add of arrays require arguments of matching size",
         [](auto& m, auto& v) { RealAdd(m, v); }},
        {"RealMatchingSizes(res,a)", "Subtract of arrays require result of matching size",
         [](auto& m, auto& v) { RealSubtractInto(v, m, m); }},
        {"RealMatchingSizes(res,a)", "Array times scalar require result of matching size",
         [](auto& m, auto& v) { RealScaleInto(v, m, 2); }},
        {"RealMatchingSizes(res,a)", "Negating a matrix require result of matching size",
         [](auto& m, auto& v) { RealNegateInto(v, m); }},
        {"t!=0", "Division by zero in function RealScaleDiv", [](auto& m, auto&) { RealScaleDiv(m, 0); }},
        {"a.dims[1]==b.dims[0]", "Matrix multiply requires that inner dimensions of operands match",
         [](auto& m, auto&) { RealMultiplyMM(m, m); }},
        {"a.ndims==2", "Matrix multiply requires that first operand is a matrix",
         [](auto& m, auto& v) { RealMultiplyMM(v, m); }},
        {"a.dims[1]==b.dims[0]", "Matrix times vector: requires size(M,2)==size(v,1)",
         [](auto& m, auto& v) { RealMultiplyMV(m, v); }},
        {"b.ndims==2", "Vector times matrix requires a matrix as second operand",
         [](auto&, auto& v) { RealMultiplyVM(v, v); }},
        {"a.ndims==1", "Scalar product requires vector as first operand",
         [](auto& m, auto& v) { RealScalarProduct(m, v); }},
        {"x.dims[0]==3", "cross requires 3-vector input for first argument",
         [](auto&, auto& v) { RealCross(v, v); }},
        {"x.dims[0]==3", "skew requires 3-vector input", [](auto&, auto& v) { RealSkew(v); }},
        {"n>=0", "Matrices can only be raised to positive integer", [](auto& m, auto&) { RealPower(m, -1); }},
        {"a.dims[0]==a.dims[1]",
         "Matrix raised to a positive integer requires a square matrix as first operand",
         [](auto& m, auto&) { RealPower(m, 0); }},
        {"n>=2", "Linspace number of point>=2", [](auto&, auto&) { RealLinspace(0, 1, 1); }},
        {"stride!=0", "range requires non-zero stride", [](auto&, auto&) { RealRange(0, 1, 0); }},
        {"max_elem==RealNrElements(b)", "Diff", [](auto& m, auto& v) { RealDiff(m, v); }},
    };
    for (const auto& c : cases) expectFailure(c.condition, c.message, [&] { c.call(m, v); });
    // Stands outside the table because the calls there take real arrays only.
    expectFailure("IntegerMatchingSizes(a,b)", "or of arrays require arguments of matching size",
                  [&] { IntegerOr(i, j); });
    EXPECT_THROW(RealRange(0, NAN, 1), ModelError);
    // This stride would need about 10^12 points, far more than an int can count.
    EXPECT_THROW(RealRange(0, 1, 1e-12), ModelError);
}

// Rounding errors make a second one of two equal equations.
TEST(Algebra, InverseOfContradictions) {
    for (int a = -19; a <= 19; a++)
        for (int b = -19; b <= 19; b++) {
            // Leaves 38 values for each of a and b, so 1444 pairs, each tried in two arrangements.
            if (a * b == 0) continue;
            ResetMarks();
            const double x = a, y = b;
            EXPECT_THROW(RealInverse(matrix(2, 2, {x, y, x, y})), ModelError) << a << ' ' << b;
            // Here the second row is y / x times the first. A factor such as 7 / 3 is rounded, so
            // elimination may leave a tiny remainder in place of 0, which must not pass for a
            // usable pivot.
            EXPECT_THROW(RealInverse(matrix(2, 2, {x, x, y, y})), ModelError) << a << ' ' << b;
        }
}

TEST(Algebra, InverseOfAnySize) {
    // The determinant is 1e-6 * rows * columns, so relative to its entries the matrix is equally
    // close to singular in all units. A fixed limit for the pivot would reject the small ones. The
    // largest entry ranges from 2e-300 to 2e300 and stays within double.
    for (const double rows : {1e-150, 1e-9, 1., 1e150})
        for (const double columns : {1e-150, 1., 1e9, 1e150}) {
            ResetMarks();
            // 2 x + y and x + (1 + 1e-6) / 2 y, in other units
            const double A[] = {2 * rows * columns, rows, columns, (1 + 1e-6) / 2};
            const RealArray inverse = RealInverse(matrix(2, 2, {A[0], A[1], A[2], A[3]}));
            for (int i = 0; i < 2; i++)
                for (int j = 0; j < 2; j++) {
                    // The product should be the identity, but its rounding errors carry units: the
                    // entry at row 0, column 1 scales with rows, the opposite one with 1 / rows.
                    // Dividing by that size lets one tolerance serve all cases.
                    const double size = i == j ? 1 : i ? 1 / rows : rows;
                    const double product = A[2 * i] * inverse.data[j] + A[2 * i + 1] * inverse.data[2 + j];
                    EXPECT_NEAR(product / size, i == j, 1e-8) << rows << ' ' << columns;
                }
        }
}

TEST(Algebra, Inverse) {
    ResetMarks();
    // The determinant is 4 * 6 - 7 * 2 = 10, so the inverse is {6, -7, -2, 4} / 10.
    const double expected[] = {0.6, -0.7, -0.2, 0.4};
    const RealArray inverse = RealInverse(matrix(2, 2, {4, 7, 2, 6}));
    for (int i = 0; i < 4; i++) EXPECT_NEAR(inverse.data[i], expected[i], 1e-15);
    EXPECT_EQ(SaveMark().place.Realbuffer, inverse.data + 4);    // no work areas are left

    // A single 0 is inverted to 0 without an error, unlike the singular 2 by 2 matrix below, whose
    // second row is twice the first.
    EXPECT_EQ(RealScalar(RealInverse(matrix(1, 1, {0}))), 0);
    expectFailure("IError==0", "Inverse failed", [] { RealInverse(matrix(2, 2, {1, 2, 2, 4})); });
    expectFailure("A.dims[0]==A.dims[1]", "Can only invert square matrices", [] {
        RealInverse(matrix(1, 2, {1, 2}));
    });
}

}    // namespace
