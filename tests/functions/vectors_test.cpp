/*
 * Checks normalisation, comparison and the maximum of vectors, both for the fixed Vector type and
 * for lists of numbers. Ordinary input is compared exactly, and input without a direction or
 * without elements is checked through the report of its failure.
 */
#include "functions/values.h"
#include "functions/vectors.h"
#include <vector>

using Numbers = std::vector<double>;

TEST(Vectors, HaveUnitLengthOnceNormalised) {
    // The reciprocal of the length rounds in another way than a quotient.
    EXPECT_EQ(normalize(Vector{3, 0, 4}).x, 0.6000000000000001);
    EXPECT_EQ(brakmor::normalize(Vector{3, 0, 4}).x, 0.6000000000000001);
    EXPECT_EQ(normalize(Vector{0, 0, 0}).x, 0);
    // The length 1e-3 is below the limit 0.1, so the vector is divided by the limit: 1e-3 / 0.1 =
    // 0.01. This is also why a zero vector stays zero above.
    EXPECT_EQ(normalize(Vector{0, 1e-3, 0}, 0.1).y, 0.01);

    // The length is sqrt(4) = 2, which makes each 1 exactly 0.5.
    const Numbers v{1, 1, 1, 1, 0};
    Numbers unit(5);
    normalizeWithAssert(v, unit);
    EXPECT_EQ(unit, Numbers({0.5, 0.5, 0.5, 0.5, 0}));
}

TEST(Vectors, ReportWhatHasNoDirection) {
    const std::string division = "  Division by zero in function RealScaleDiv\n  Failed condition: t!=0\n"
                                 "The stack of functions is:\n";
    EXPECT_EQ(reportOf([] {
                  brakmor::normalize(Vector{0, 0, 0});
              }),
              division + "Brakmor.Functions.Vectors.normalize\n");
    EXPECT_EQ(reportOf([] {
                  // A limit of 0 takes that protection away, and the division by zero is reported.
                  normalize(Vector{0, 0, 0}, 0);
              }),
              division + "Modelica.Math.Vectors.normalize\n");
    EXPECT_NE(reportOf([] {
                  normalizeWithAssert(Vector{0, 0, 0});
              }).find("Provide a non-zero vector!"),
              std::string::npos);
}

TEST(Vectors, CompareElementByElement) {
    const struct {
        Numbers a, b;
        // A difference equal to eps still counts as equal. So does NAN, since no comparison finds
        // it larger than eps, whereas different sizes are never equal.
        double eps;
        bool equal;
    } cases[] = {
        {{1, 2}, {1, 2, 3}, 1, false}, {{}, {}, 0, true},           {{1, 2}, {1, 2.5}, 0.5, true},
        {{1, 2}, {1, 2.5}, 0, false},  {{NAN, 2}, {1, 2}, 0, true},
    };
    for (const auto& c : cases) EXPECT_EQ(isEqual(c.a, c.b, c.eps), c.equal);
    EXPECT_TRUE(anyTrue(std::vector{0, 7, 0}));
    EXPECT_FALSE(anyTrue(std::vector<int>()));
}

TEST(Vectors, FindTheirFirstMaximum) {
    // The index starts at 1 and the first of two equal maxima wins. NAN is passed over because it
    // does not compare as larger.
    const auto largest = brakmor::max(Numbers{3, 5, NAN, 5});
    EXPECT_EQ(largest.value, 5);
    EXPECT_EQ(largest.index, 2);
    EXPECT_EQ(reportOf([] { brakmor::max(Numbers()); }),
              "  The size of the data vector must be larger then 0\n  Failed condition: size(data, 1) > 0\n"
              "The stack of functions is:\nBrakmor.Functions.Vectors.max\n");
}
