/*
 * Checks small functions of numbers and strings: folding a signal into a period, unit conversion,
 * the branch of a joint, codes for shapes and colours, and smooth transitions between two values.
 * Most expectations are exact, so a changed order of arithmetic can break them. The derivative of
 * the blend is compared with a central difference.
 */
#include "functions/conversions.h"
#include "functions/display_codes.h"
#include "functions/joints.h"
#include "functions/smooth_sign.h"
#include "functions/splice.h"
#include "functions/values.h"

TEST(Conversions, FoldSignalsIntoOnePeriod) {
    const struct {
        // The result lies in [0, duration): -1 folds up to 2, and a full multiple such as 6 gives
        // 0, not 3.
        double signal, duration, local;
    } cases[] = {{7, 3, 1}, {-1, 3, 2}, {6, 3, 0}, {3e10 + 1, 3, 1}};
    for (const auto& c : cases) EXPECT_EQ(getLocalSignal(c.signal, c.duration), c.local) << c.signal;
    EXPECT_EQ(reportOf([] { getLocalSignal(2, 0); }),
              "\nModel error - division by zero: (signal) / (duration) = (2) / (0)\n"
              "The stack of functions is:\nBrakmor.Mechanics.Rotational.Functions.getLocalSignal\n");
}
TEST(Conversions, KnowDegrees) {
    EXPECT_EQ(from_deg(180), 3.141592653589793);
    EXPECT_EQ(to_degC(273.15), 0);
    EXPECT_EQ(to_degF(273.15), 32);
    EXPECT_NEAR(to_degF(373.15), 212, 1e-12);
}

// Two arms of length 1, held at a right angle.
TEST(Joints, TakeTheBranchNearerToTheGuess) {
    const auto branch = [](double rod, double guess) {
        return selectBranch(rod, {0, 0, 1}, guess, {1, 0, 0}, {1, 0, 0});
    };
    EXPECT_TRUE(branch(std::sqrt(2), 1));
    EXPECT_FALSE(branch(std::sqrt(2), -1));
    // The two arms reach at most 1 + 1 = 2, so with a rod of 3 the guess no longer decides.
    EXPECT_TRUE(branch(3, -1)) << "too long a rod has one solution";
}

TEST(DisplayCodes, NumberShapesAndMaterials) {
    // Names are case-sensitive. An unknown one gives 200 plus its leading number, or 200 if it has
    // none: "-3 wings" becomes 197.
    const std::pair<const char*, double> shapes[] = {{"box", 101},  {"cylinder", 103}, {"pipecylinder", 110},
                                                     {"tire", 112}, {"tyre", 112},     {"Box", 200},
                                                     {"17", 217},   {"-3 wings", 197}};
    for (const auto& [shape, code] : shapes) EXPECT_EQ(shapeTypeCode(shape), code) << shape;

    EXPECT_EQ(shapeMaterialCode(1, 1, 1, 1), 9999999);
    EXPECT_EQ(shapeMaterialCode(0, 0, 0, 0), 0);
    // Three colours take two digits each and the last value one, all cut off: 0.5 * 99 = 49, 0.25
    // * 99 = 24, 0 and 0.7 * 9 = 6.
    EXPECT_EQ(shapeMaterialCode(0.5, 0.25, 0, 0.7), 4924006);
    // Values outside 0 to 1 are clamped before the conversion to int, and NAN counts as 0.
    EXPECT_EQ(shapeMaterialCode(1e300, -1e300, NAN, 0), 9900000);
}

TEST(Splice, ChangesSmoothly) {
    EXPECT_EQ(spliceWeight(0, 2), 0.5);
    // With width 0 the weight is a step, and x = 0 still belongs to the lower side.
    EXPECT_EQ(spliceWeight(0, 0), 0);
    EXPECT_EQ(spliceWeight(1e-9, 0), 1);
    EXPECT_EQ(spliceWeight(-0.7, -2), spliceWeight(0.7, 2));

    // x, d and both values move.
    const auto x = [](double t) { return 0.3 + 0.8 * t; };
    const auto d = [](double t) { return 1 + 0.5 * t; };
    const auto blend = [&](double t) {
        const double w = spliceWeight(x(t), d(t));
        return 2 * t * w + (1 - w) * (3 - t);
    };
    for (const double t : {-0.9, 0.0, 0.4, 1.5, 3.0}) {
        const double h = 1e-6, slope = (blend(t + h) - blend(t - h)) / (2 * h);
        // The last four arguments are the time derivatives of the first four: 2, -1, 0.8 and 0.5.
        EXPECT_NEAR(spliceBlendDerivative(2 * t, 3 - t, x(t), d(t), 2, -1, 0.8, 0.5), slope, 1e-8) << t;
    }
    // At x = 3 beyond d = 1 the weight is 1. The other derivative must be left out, since 0 *
    // INFINITY would give NAN.
    EXPECT_EQ(spliceBlendDerivative(1, 1, 3, 1, 5, INFINITY, 1, 0), 5);
}

TEST(SmoothSign, ChangesAroundZeroAndIsExactFurtherOut) {
    EXPECT_NEAR(smoothSign(1e-4), 0.5512, 5e-5);
    EXPECT_NEAR(smoothSign(-1e-4), -0.5512, 5e-5);
    EXPECT_NEAR(smoothSign(1e-4, 1000), 0.0636, 5e-5);
    // Away from zero the result must be exactly 1 or -1, not just close to it, and huge inputs
    // must not overflow.
    const std::pair<double, double> exact[] = {{0, 0}, {0.0038, 1}, {1e300, 1}, {-0.0041, -1}, {-1e300, -1}};
    for (const auto& [x, sign] : exact) EXPECT_EQ(smoothSign(x), sign) << x;
}
