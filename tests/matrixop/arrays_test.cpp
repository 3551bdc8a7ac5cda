/*
 * Tests operations on real, integer and string arrays by comparing the sizes and elements of each
 * result with written-out lists. The fixture resets the marks and then builds a 3 by 4 array whose
 * elements spell their own indices, so an expected list shows which elements were picked. Elements
 * are listed in storage order, the last index running fastest. Failures are compared by condition
 * text and message, so a change of either in the library must be repeated here.
 */
#include "matrixop/array_values.h"
#include "matrixop/matrixop.h"
#include "matrixop/model_errors.h"
#include "matrixop/vector_matrix_views.h"
#include <cmath>

namespace {

const auto all = Subscript::all;
// Takes two or three bounds. With three, the middle one is the stride: range(4, -2, 1) picks 4 and
// 2.
const auto range = [](auto... bounds) { return Subscript::range(bounds...); };

struct Arrays : testing::Test {
    RealArray a;
    Arrays() {
        // The reset must come before the first allocation, since it gives the room of earlier
        // arrays free for reuse.
        ResetMarks();
        a = table(3, 4);
    }

    // a[i, j] = 10 i + j
    RealArray table(int rows, int columns) {
        // The const covers the handle alone; the elements lie behind its data pointer and can
        // still be set.
        const RealArray a = RealAllocate({rows, columns});
        for (int i = 1; i <= rows; i++)
            for (int j = 1; j <= columns; j++) RealSetElement(10 * i + j, a, {i, j});
        return a;
    }
    IntegerArray indices(std::initializer_list<int> values) { return IntegerVectorConstruct(values); }
};

TEST_F(Arrays, Subscripts) {
    // A scalar subscript removes its dimension, while a range or an index vector keeps it, and
    // missing trailing subscripts take everything. An index vector may repeat or reorder indices.
    // A range whose start lies past its stop is empty, even when the start is out of bounds:
    // range(9, 1) on three rows gives sizes {0, 4}. Two scalars leave no dimension at all, and the
    // product over no sizes is 1, so valuesOf still yields the one element.
    const struct {
        Subscripts subscripts;
        Integers sizes;
        Reals values;
    } cases[] = {
        {{2}, {4}, {21, 22, 23, 24}},
        {{2, all}, {4}, {21, 22, 23, 24}},
        {{all, 2}, {3}, {12, 22, 32}},
        {{all, indices({4, 1})}, {3, 2}, {14, 11, 24, 21, 34, 31}},
        {{indices({3, 1, 3}), range(1, 2)}, {3, 2}, {31, 32, 11, 12, 31, 32}},
        {{3, range(4, -2, 1)}, {2}, {34, 32}},
        {{1, range(1, 3, 4)}, {2}, {11, 14}},
        {{1, range(3, 2, 2)}, {0}, {}},
        {{range(9, 1)}, {0, 4}, {}},
        {{3, 4}, {}, {34}},
        {{}, {3, 4}, {11, 12, 13, 14, 21, 22, 23, 24, 31, 32, 33, 34}},
    };
    for (const auto& c : cases) {
        // Names the index of the failing case in the test output.
        SCOPED_TRACE(&c - cases);
        const RealArray part = RealSubscript(a, c.subscripts);
        EXPECT_EQ(sizesOf(part), c.sizes);
        EXPECT_EQ(valuesOf(part), c.values);
    }
}

TEST_F(Arrays, SubscriptsThatDoNotFit) {
    // Each case breaks one rule. The range 1, 3, 5 ends beyond the four columns, the promoted
    // index is a 1 by 1 matrix instead of a vector, and the last case has three subscripts for two
    // dimensions.
    const struct {
        Subscripts subscripts;
        const char *condition, *message;
    } cases[] = {
        {{1, range(0, 2)}, "(start>=1)&&(start<=a.dims[a_dim])", "Range subscripting: start out of range"},
        {{1, range(1, 2, 5)}, "(stop >=1)&&(stop <=a.dims[a_dim])", "Range subscripting: end out of range"},
        {{1, range(1, 0, 5)}, "stride!=0", "range requires non-zero stride"},
        {{1, indices({1, 5})},
         "(v.data[i]>=1)&&(v.data[i]<=a.dims[a_dim])",
         "Array subscripting: vector index out of range"},
        {{IntegerPromote(indices({1}), 2)},
         "v.ndims==1",
         "Array subscripting: only vectors (and scalars) allowed as indicies"},
        {{4}, "(i>=1)&&(i<=a.dims[a_dim])", "Array subscripting: scalar index out of range"},
        {{1, 1, 1}, "nargs<=a.ndims", "Too many subscripts for array"},
    };
    for (const auto& c : cases)
        expectFailure(c.condition, c.message, [&] { RealSubscript(a, c.subscripts); });
}

TEST_F(Arrays, NinetyFiveSubscriptsAtMost) {
    // One element in 96 dimensions of size 1, so that the number of subscripts reaches its limit
    // before the number of dimensions does.
    const RealArray deep = RealPromote(RealVectorConstruct({7}), 96);
    // Expands to as many subscripts as the sequence is long, all of them 1. The conditional is
    // there to mention i, without which the pack could not be expanded.
    const auto first = [&]<int... i>(std::integer_sequence<int, i...>) {
        return RealSubscript(deep, {(i ? 1 : 1)...});
    };
    // 95 scalars remove 95 of the 96 dimensions, which leaves one of size 1.
    EXPECT_EQ(sizesOf(first(std::make_integer_sequence<int, 95>())), Integers{1});
    expectFailure("i+4<sizeof(VA_handler)/sizeof(*VA_handler)", "Out of memory for va_list",
                  [&] { first(std::make_integer_sequence<int, 96>()); });
}

TEST_F(Arrays, AssignmentThroughSubscripts) {
    // The source fills the picked elements in the order of the subscripts. For the columns {4, 1},
    // the first source column 11, 21 goes to column 4 and the second, 12, 22, to column 1. A
    // falling range works alike: row 2 gets the 1 and row 1 the 2. An empty range changes nothing
    // but still needs a source of matching sizes, here 0 by 4.
    const struct {
        Subscripts target;
        RealArray source;
        Reals values;
    } cases[] = {
        {{1, range(2, 4)}, RealSubscript(a, {1, range(1, 3)}), {11, 11, 12, 13, 21, 22, 23, 24}},
        {{2}, RealVectorConstruct({1, 2, 3, 4}), {11, 12, 13, 14, 1, 2, 3, 4}},
        {{all, indices({4, 1})}, table(2, 2), {12, 12, 13, 11, 22, 22, 23, 21}},
        {{range(2, -1, 1), 3}, RealVectorConstruct({1, 2}), {11, 12, 2, 14, 21, 22, 1, 24}},
        {{range(2, 1)}, table(0, 4), {11, 12, 13, 14, 21, 22, 23, 24}},
    };
    for (const auto& c : cases) {
        // Each case starts from a fresh array, so that no assignment shows up in the next one.
        const RealArray target = table(2, 4);
        RealAssignSubscript(c.source, target, c.target);
        EXPECT_EQ(valuesOf(target), c.values) << &c - cases;
    }

    // Both sides may be parts of one array.
    RealAssignSubscript(RealView(a.data, {3}), a, {1, range(2, 4)});
    // The source view covers columns 1 to 3 of the same row, without a copy. A plain forward copy
    // would read elements it had just overwritten and give 11, 11, 11, 11.
    EXPECT_EQ(valuesOf(RealSubscript(a, {1})), (Reals{11, 11, 12, 13}));
}

TEST_F(Arrays, AssignmentsThatDoNotFit) {
    const std::string prefix = "Assignment array subscripting: ";
    const RealArray two = RealVectorConstruct({1, 2});
    // A scalar subscript uses up a dimension of the target alone; a range, a vector or a colon
    // uses up one of the target and one of the source. The last cases run out of either: with {1,
    // 1, range(1, 2)} the target has none left for the range, with two ranges the source vector
    // has none left for the second. The blank at the end of one range message is part of its text
    // and belongs to the source side.
    const struct {
        Subscripts target;
        RealArray source;
        const char* condition;
        std::string message;
    } cases[] = {
        {{1, range(1, 3)}, two, "a.dims[a_dim]==num", prefix + "A[a:b]=B must have identical sizes"},
        {{1, range(0, 1)},
         two,
         "(start>=1)&&(start<=out.dims[out_dim])",
         prefix + "start of range out of bounds"},
        {{1, range(4, 5)},
         two,
         "(stop>=1)&&(stop<=out.dims[out_dim])",
         prefix + "end of range out of bounds"},
        {{1, indices({1})}, two, "a.dims[a_dim]==v.dims[0]", prefix + "A[vect]=B must have identical sizes"},
        {{1, indices({1, 5})},
         two,
         "(v.data[i]>=1)&&(v.data[i]<=out.dims[out_dim])",
         prefix + "vector index out of bounds"},
        {{IntegerPromote(indices({1}), 2)}, two, "v.ndims==1", prefix + "array index must be a vector"},
        {{1, all}, two, "out.dims[out_dim]==a.dims[a_dim]", prefix + "A[:]=B must have identical sizes"},
        {{0}, two, "(i>=1)&&(i<=out.dims[out_dim])", prefix + "scalar index out of bounds"},
        {{1, 1}, two, "a.ndims-a_dim==out.ndims-out_dim", prefix + "unequal number of dimensions"},
        {{1}, two, "a.dims[i]==out.dims[(i-a_dim)+out_dim]", "Internal error in subscripting"},
        {{1, 1, 1}, two, "out_dim<out.ndims", "Internal error in scalar subscripting"},
        {{1, 1, range(1, 2)}, two, "out_dim<out.ndims", "Internal error in subscripting: range"},
        {{range(1, 2), range(1, 2)}, two, "a_dim<a.ndims", "Internal error in subscripting: range "},
        {{1, 1, indices({1})}, two, "out_dim<out.ndims", "Internal error in vector subscripting"},
        {{range(1, 2), all}, two, "a_dim<a.ndims", "Internal error in subscripting (:)"},
    };
    const Reals before = valuesOf(a);
    for (const auto& c : cases)
        expectFailure(c.condition, c.message.c_str(), [&] { RealAssignSubscript(c.source, a, c.target); });
    // A failed assignment must leave the target as it was. The index vector {1, 5} is the sharpest
    // case: its first index is valid, so storing before both are checked would turn a[1, 1] from
    // 11 into 1.
    EXPECT_EQ(valuesOf(a), before);
}

TEST_F(Arrays, Concatenation) {
    // b is the matrix 1, 2 over 3, 4, and ten holds the same elements times ten.
    const RealArray b = RealView(RealVectorConstruct({1, 2, 3, 4}).data, {2, 2}), ten = RealScale(b, 10);
    EXPECT_EQ(valuesOf(RealCat(1, {b, ten})), (Reals{1, 2, 3, 4, 10, 20, 30, 40}));
    // Along dimension 2 the rows are joined piece by piece, so row 1 becomes 1, 2, 10, 20, 1, 2.
    const RealArray wide = RealCat(2, {b, ten, b});
    EXPECT_EQ(sizesOf(wide), (Integers{2, 6}));
    EXPECT_EQ(valuesOf(wide), (Reals{1, 2, 10, 20, 1, 2, 3, 4, 30, 40, 3, 4}));

    // Unlike cat, this puts a new dimension in front: two matrices of 2 by 2 become 2 by 2 by 2.
    const RealArray stack = RealArrayConstruct({b, ten});
    EXPECT_EQ(sizesOf(stack), (Integers{2, 2, 2}));
    EXPECT_EQ(valuesOf(RealSubArray(1, 1, stack)), (Reals{10, 20, 30, 40}));
    // Joining along the last dimension puts one zero behind each pair of elements.
    EXPECT_EQ(valuesOf(RealCat(3, {stack, RealFillAllocate(0, {2, 2, 1})})),
              (Reals{1, 2, 0, 3, 4, 0, 10, 20, 0, 30, 40, 0}));

    const StringArray square = StringFillAllocate("x", {2, 2});
    // Sizes must agree except along the joined dimension: a row of three does not fit below two
    // columns, a row of two does and gives three rows.
    expectFailure("first.dims[j]==a.dims[j]", "Sizes must match for cat", [&] {
        StringCat(1, {square, StringFillAllocate("y", {1, 3})});
    });
    EXPECT_EQ(sizesOf(StringCat(1, {square, StringFillAllocate("y", {1, 2})})), (Integers{3, 2}));
    // A vector does not pass for a matrix with one row, even though its length would fit.
    expectFailure("a.ndims==first.ndims", "Number of dimensions must match for cat", [&] {
        RealCat(1, {b, RealVectorConstruct({5, 6})});
    });
    expectFailure("RealMatchingSizes(first,next)", "Arrays in array must be of equal sizes", [&] {
        RealArrayConstruct({b, a});
    });
}

TEST_F(Arrays, ViewsShareTheirElements) {
    // Promotion appends dimensions of size 1, so the three elements and their order stay the same.
    const RealArray column = RealPromote(RealVectorConstruct({1, 2, 3}), 3);
    EXPECT_EQ(sizesOf(column), (Integers{3, 1, 1}));
    // Both writes go through temporary views of other shapes, yet they must show up in column.
    RealSetElement(7, RealMatrix(column), {2, 1});
    RealSetElement(8, RealVector(column), {3});
    EXPECT_EQ(valuesOf(column), (Reals{1, 7, 8}));
    // The 12 elements do not fit into the 2 by 3 matrix of the first two sizes.
    expectFailure("RealNrElements(a)==RealNrElements(res)", "matrix requires size(x,i)=1 for i>2", [] {
        RealMatrix(RealAllocate({2, 3, 2}));
    });
    expectFailure("n>=a.ndims", "Promote cannot decrease number of dimensions", [&] { RealPromote(a, 1); });

    // An array of one element has sizes that are all 1, or no sizes at all; both must count as a
    // scalar.
    EXPECT_EQ(RealScalar(RealFromScalar(5, 2)), 5);
    EXPECT_EQ(RealScalar(RealFromScalar(5, 0)), 5);
    expectFailure("IntegerNrElements(a)==1", "scalar requires exactly one element", [&] {
        IntegerScalar(indices({1, 2}));
    });
}

TEST_F(Arrays, FillAndCopy) {
    // The new sizes go in front of those of the repeated array: {2, 1} and {2} give {2, 1, 2}.
    const RealArray copies = RealFillArray(RealVectorConstruct({1, 2}), {2, 1});
    EXPECT_EQ(sizesOf(copies), (Integers{2, 1, 2}));
    EXPECT_EQ(valuesOf(copies), (Reals{1, 2, 1, 2}));

    const RealArray copy = RealCopy(a);
    // Overwriting a shows whether the copy has elements of its own.
    RealFill(a, 0);
    EXPECT_EQ(RealElement(copy, {2, 3}), 23);
    RealAssign(a, copy);
    EXPECT_EQ(valuesOf(a), valuesOf(copy));
    // The transposed array also has 12 elements, but 4 by 3 is not 3 by 4, and an equal count is
    // not enough.
    expectFailure("RealMatchingSizes(a,b)", "Array dimensions did not match",
                  [&] { RealAssign(a, RealTranspose(a)); });
}

TEST_F(Arrays, ElementsAndSizes) {
    // Besides indices outside their dimension, too few and too many indices are refused, with the
    // same condition.
    for (Sizes outside : {Sizes{0, 1}, Sizes{4, 1}, Sizes{1, 5}, Sizes{1}, Sizes{1, 1, 1}})
        expectFailure("(j>=1)&&(j<=dim)", "Index out of bounds", [&] { RealElement(a, outside); });
    // Indices count from 1 but the position from 0: (3 - 1) * 4 + (2 - 1) = 9.
    EXPECT_EQ(LinearIndex(a.ndims, a.dims, {3, 2}), 9);
    EXPECT_EQ(RealSize(a, 2), 4);
    EXPECT_EQ(valuesOf(RealSizeVector(a)), (Integers{3, 4}));
    expectFailure("(i>=1)&&(i<=a.ndims)", "Size must be between 1 and ndims of array",
                  [&] { RealSize(a, 3); });
}

TEST_F(Arrays, NoArrayLargerThanItsPool) {
    // These sizes defeat a simple check of the product. 2^16 * 2^16 wraps to 0 in 32 bits, 2^90
    // wraps to 0 even in 64, and -2 * -3 is a harmless looking 6. So each size and each step of
    // the product matter.
    for (Sizes sizes : {Sizes{1 << 30, 1 << 30, 1 << 30}, Sizes{1 << 16, 1 << 16}, Sizes{-1}, Sizes{-2, -3}})
        EXPECT_THROW(RealAllocate(sizes), ModelError);
}

TEST_F(Arrays, Transposition) {
    const RealArray deep = RealView(RealRange(1, 12, 1).data, {2, 3, 2});
    const RealArray first = RealTranspose(deep), reversed = RealTransposeAll(deep);
    EXPECT_EQ(sizesOf(first), (Integers{3, 2, 2}));
    // The first two dimensions change places and the third stays, so the pairs 1, 2 and 7, 8
    // remain together.
    EXPECT_EQ(valuesOf(first), (Reals{1, 2, 7, 8, 3, 4, 9, 10, 5, 6, 11, 12}));
    EXPECT_EQ(sizesOf(reversed), (Integers{2, 3, 2}));
    // Here the order of all dimensions is reversed. The outer sizes are both 2, so the sizes look
    // unchanged and the values must tell: element [1, 1, 2] comes from [2, 1, 1], which is 7.
    EXPECT_EQ(valuesOf(reversed), (Reals{1, 7, 3, 9, 5, 11, 2, 8, 4, 10, 6, 12}));

    const StringArray texts = StringView(StringVectorConstruct({"a", "b", "c", "d"}).data, {2, 2});
    // The element below the diagonal is taken from the one above it, "b" in place of "c".
    EXPECT_STREQ(StringElement(StringSymmetric(texts), {2, 1}), "b");
    EXPECT_STREQ(StringElement(StringTransposeAll(texts), {2, 1}), "b");
    expectFailure("a.dims[0]==a.dims[1]", "symmetric requires square matrix", [&] { RealSymmetric(a); });
}

TEST_F(Arrays, RealsBecomeIntegers) {
    // Conversion cuts toward zero, so 2147483647.5 still fits as the largest int. NaN and values
    // beyond the range give the smallest int.
    const double values[] = {-2.7, 2.7, 3e9, -3e9, NAN, 2147483647.5, -2147483648.5};
    const int smallest = std::numeric_limits<int>::min();
    EXPECT_EQ(valuesOf(IntegerFromReal(values, {7})),
              (Integers{-2, 2, smallest, smallest, smallest, 2147483647, smallest}));
    // Rounding down differs from cutting for negative values: -0.5 gives -1, not 0.
    EXPECT_EQ(valuesOf(IntegerFloorArray(RealVectorConstruct({-0.5, 2, NAN}))), (Integers{-1, 2, smallest}));
    EXPECT_EQ(valuesOf(RealFromInteger(indices({-1, 2}))), (Reals{-1, 2}));
}

TEST_F(Arrays, PersistentTextsOutliveTheRelease) {
    const int two = 2;
    const StringArray texts = persistentStringArray(1, &two);
    // One entry is a literal, the other lies in the temporary string area, which the reset below
    // gives free.
    StringAssign(texts, StringVectorConstruct({"literal", StringConcat("tempo", "rary")}));
    const char* const literal = texts.data[0];
    StringArray kept;
    StringArrayMakePersistent(kept, texts);
    ResetMarks();
    // Nine characters, as many as "temporary" has, go over the released text, and the next line
    // reuses released entries. A kept pointer into that room would now read x's.
    StringConcat("xxxxxxxxx", "");
    StringFillAllocate("y", {2});
    // The literal is carried over by its address, while the temporary text must have been copied.
    EXPECT_EQ(kept.data[0], literal);
    EXPECT_STREQ(kept.data[1], "temporary");
}

TEST_F(Arrays, WhenOneOfSeveralConditionsFires) {
    // Where eval is 0, armed stays as it is, as the 7 in the third place shows although its
    // condition holds. Elsewhere a false condition arms with 1. A true one fires if enabled and
    // armed, and is then disarmed with 0; with enable 0 it leaves armed at 7.
    const struct {
        int enable, result, fired;
        Integers armed;
    } cases[] = {{1, 1, 1, {1, 0, 7}}, {0, 0, 0, {1, 7, 7}}};
    for (const auto& c : cases) {
        const IntegerArray armed = IntegerFillAllocate(7, {3});
        int fired = 0;
        EXPECT_EQ(ArrayWhen(indices({0, 1, 1}), indices({1, 1, 0}), armed, c.enable, fired), c.result);
        EXPECT_EQ(fired, c.fired);
        EXPECT_EQ(valuesOf(armed), c.armed);
    }
    int fired = 0;
    const IntegerArray three = indices({0, 0, 0}), two = indices({0, 0});
    // Both size checks give the same message, so the condition text alone tells which of them
    // failed.
    expectFailure("IntegerMatchingSizes(cond,eval)", "Internal error in array when.",
                  [&] { ArrayWhen(three, two, three, 1, fired); });
    expectFailure("IntegerMatchingSizes(cond,armed)", "Internal error in array when.",
                  [&] { ArrayWhen(three, three, two, 1, fired); });
}

}    // namespace
