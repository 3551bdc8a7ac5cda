/*
 * Checks the overloads that take arrays against those that take plain vectors and component
 * variables. The first test passes arrays of wrong size and compares the whole failure text caught
 * by reportOf. The second sends the same numbers through the three kinds of overload and wants
 * results equal to the last bit. The fixture calls ResetMarks after each test, also after a failed
 * expectation.
 */
#include "functions/array_forms.h"
#include "functions/values.h"
#include "matrixop/real_arrays.h"
#include "variables/declarations.h"

static constexpr Vector x{1, 0, 0}, y{0, 1, 0};

class ArrayForms : public testing::Test {
    void TearDown() override { ResetMarks(); }
};

TEST_F(ArrayForms, CheckTheSizesInTheirOrder) {
    const auto vector = [](int n) { return RealFillAllocate(1, {n}); };
    const auto report = [](const char* condition, const char* function) {
        return std::string("  Dimension check of input to function failed\n  Failed condition: ") +
               condition + "\nThe stack of functions is:\n" + function + "\n";
    };
    // Both sizes are wrong here, yet the report names n_x, so this fixes the order of the checks
    // as well as their text.
    EXPECT_EQ(reportOf([&] { from_nxy(vector(2), vector(4)); }),
              report("size(n_x, 1) == 3", "Modelica.Mechanics.MultiBody.Frames.from_nxy"));
    EXPECT_EQ(reportOf([&] { from_nxy(vector(3), vector(4)); }),
              report("size(n_y, 1) == 3", "Modelica.Mechanics.MultiBody.Frames.from_nxy"));
    EXPECT_EQ(reportOf([&] {
                  // The first dimension is a correct 3, which lets the check reach the second one.
                  orientation(RealFillAllocate(1, {3, 2}), vector(3));
              }),
              report("size(T, 2) == 3", "Modelica.Mechanics.MultiBody.Frames.Orientation"));
    EXPECT_EQ(reportOf([&] { to_Q(toArrays(nullRotation()), vector(3)); }),
              report("size(Q_guess, 1) == 4", "Modelica.Mechanics.MultiBody.Frames.to_Q"));
    EXPECT_EQ(RealElement(from_nxy(toArray(x), toArray(y)).T, {2, 2}), 1);
}

TEST_F(ArrayForms, GiveTheSameBitsAsValuesAndVariables) {
    Declarations declarations;
    struct Axes : Component {
        using Component::Component;
        RealVector n_x{"n_x", "", {0.3, 1.7, -0.2}}, n_y{"n_y", "", {1.1, 0.1, 0.9}};
        IntegerVector sequence{"sequence", "", {3, 1, 2}};
    } axes{"axes"};
    const Vector n_x = axes.n_x, n_y = axes.n_y;
    // Equality is exact, without a tolerance. The first three elements of a matrix array are its
    // first row, which is why whole matrices are compared with e_x below.
    const auto same = [](const Vector& value, const Vector& variable, const RealArray& array) {
        EXPECT_EQ(std::vector({value.x, value.y, value.z}),
                  std::vector({variable.x, variable.y, variable.z}));
        EXPECT_EQ(std::vector({value.x, value.y, value.z}), std::vector(array.data, array.data + 3));
    };
    same(normalizeWithAssert(n_x), normalizeWithAssert(axes.n_x), normalizeWithAssert(toArray(n_x)));
    same(resolve2(from_nxy(n_x, n_y), n_y), resolve2(from_nxy(axes.n_x, axes.n_y), axes.n_y),
         resolve2(from_nxy(toArray(n_x), toArray(n_y)), toArray(n_y)));

    int sequence[] = {3, 1, 2}, size = 3;
    const RealArray zero = toArray(Vector{0, 0, 0});
    // The IntegerArray only points to size and sequence, so both locals must outlive the call.
    same(axesRotations({3, 1, 2}, n_x).T.e_x, axesRotations(axes.sequence, axes.n_x).T.e_x,
         axesRotations(IntegerArray{1, &size, sequence}, toArray(n_x), zero).T);
    same(reflectVector(n_y, n_x, n_y, true, y), reflectVector(axes.n_y, axes.n_x, axes.n_y, true, y),
         reflectVector(toArray(n_y), toArray(n_x), toArray(n_y), true, toArray(y)));
}
