/*
 * Puts hand-picked inputs into single mechanics components, runs the pass that derives their other
 * parameters, and compares the results with numbers worked out beforehand. Each test builds the
 * Declarations first, then its components, then Values from those Declarations, and sets inputs
 * after that. Where a World takes part, its sizes() runs before a frame, shaft or body is given
 * it. Bad inputs are checked through the text that reportOf() hands back from the failing pass.
 */
#include "mechanics/fixed_rotation.h"
#include "mechanics/rigid_body.h"
#include "mechanics/rigid_shaft.h"
#include "mechanics/rotor.h"
#include "values.h"

struct WorldSizes : testing::Test {
    Declarations declarations;
    World world{"world"};
    Values values{declarations};

    void compute() {
        world.sizes();
        world.arrows();
    }
};

// The numbers fit an arrow 0.5 long: 0.5 / 40 = 0.0125 thick, with a head of five times that,
// 0.0625, and a line of the remaining 0.4375. The label starts a twentieth past the tip, at 0.525.
TEST_F(WorldSizes, FollowFromTheNominalLength) {
    compute();
    EXPECT_EQ(world.axisDiameter, 0.0125);
    EXPECT_EQ(world.headLength, 0.0625);
    EXPECT_EQ(world.lineLength, 0.4375);
    EXPECT_EQ(world.labelStart, 0.525);
    EXPECT_EQ(world.gravityHeadLength, 0.05);
    EXPECT_EQ(world.gravityLineLength, 0.2);
    EXPECT_EQ(world.defaultBodyDiameter, 1.0 / 9);

    // Arrows as thick as a quarter of their length have no line.
    world.defaultFrameDiameterFraction = 4;
    // A thickness of 0.5 / 4 = 0.125 would ask for a head of 0.625, longer than the arrow itself,
    // so the head is held to 0.5 and nothing is left for the line.
    compute();
    EXPECT_EQ(world.headLength, 0.5);
    EXPECT_EQ(world.lineLength, 0);
}

// Both fractions are zero but the expected text names just one, so the division by the frame's
// fraction has to come first and end the computation.
TEST_F(WorldSizes, ReportFractionsOfZero) {
    world.defaultFrameDiameterFraction = 0;
    world.defaultWidthFraction = 0;
    EXPECT_EQ(reportOf([&] { compute(); }),
              "\nModel error - division by zero: (1.0) / (world.defaultFrameDiameterFraction) = (1) / (0)\n");
}

// Arrows of a tenth of a metre, a fortieth of their length thick, or a quarter.
TEST(CoordinateFrame, HasArrowsAndLetters) {
    Declarations declarations;
    World world{"world"};
    CoordinateFrame frame{"frame"};
    Values values{declarations};
    const struct {
        double fraction, diameter, headLength, headWidth, lineLength;
    } cases[] = {{40, 0.0025, 0.0125, 0.0075, 0.0875}, {4, 0.025, 0.1, 0.075, 0}};
    // Heads are five diameters long and three wide: 0.0025 gives 0.0125 and 0.0075. At 0.025 five
    // diameters would be 0.125, so the length stops at the arrow's own 0.1 while the width still
    // becomes 0.075.
    for (const auto& c : cases) {
        world.defaultFrameDiameterFraction = c.fraction;
        world.sizes();
        frame.sizes(0.1, world);
        EXPECT_NEAR(frame.diameter, c.diameter, 1e-15);
        EXPECT_NEAR(frame.headLength, c.headLength, 1e-15);
        EXPECT_NEAR(frame.headWidth, c.headWidth, 1e-15);
        EXPECT_NEAR(frame.lineLength, c.lineLength, 1e-15);
        EXPECT_NEAR(frame.scaledLabel, c.headWidth, 1e-15);
        EXPECT_NEAR(frame.labelStart, 0.105, 1e-15);
    }
}

struct Shaft : testing::Test {
    Declarations declarations;
    World world{"world"};
    RigidShaft shaft{"shaft"};
    Values values{declarations};

    Shaft() {
        world.sizes();
        shaft.length = 0.012;
        shaft.outerDiameter = 0.25;
        shaft.innerDiameter = 0.15;
        shaft.m = 0.5;
        shaft.r_CM = 0;
        shaft.I_xx = 0.1;
        shaft.I_yy = 0.05;
    }
};

TEST_F(Shaft, HasItsBodyInTheMiddle) {
    // A negative length turns the shaft round: the centre of mass goes to -0.006, while the drawn
    // sizes come from the absolute length, with a width of 0.012 / 20 and a height of 0.012 / 3.
    for (const double length : {0.012, -0.012}) {
        shaft.length = length;
        shaft.dependentParameters(world);
        EXPECT_EQ(shaft.shaftLength.length, length);
        EXPECT_EQ(shaft.shaftLength.fixedTranslation.length, 0.012);
        EXPECT_DOUBLE_EQ(shaft.shaftLength.fixedTranslation.width, 0.0006);
        EXPECT_EQ(shaft.body.internal.r_CM.x, length / 2);
        EXPECT_EQ(shaft.body.length, 0.012);
        EXPECT_EQ(shaft.body.height, 0.004);
        EXPECT_EQ(shaft.body.internal.m, 0.5);
    }
}

// The extra value is inner over outer diameter, 0.15 / 0.25 = 0.6. A solid shaft gets 1e-15 in
// place of zero, and the outer diameter is a divisor even then, so zero is reported.
TEST_F(Shaft, ShowsAPipe) {
    shaft.dependentParameters(world);
    EXPECT_DOUBLE_EQ(shaft.shaftLength.extra, 0.6);
    shaft.innerDiameter = 0;
    shaft.dependentParameters(world);
    EXPECT_EQ(shaft.shaftLength.extra, 1e-15);
    shaft.outerDiameter = 0;
    EXPECT_EQ(reportOf([&] { shaft.dependentParameters(world); }),
              "\nModel error - division by zero: (1.0) / (shaft.outerDiameter) = (1) / (0)\n");
}

// The body's x axis lies along the flange's y axis, a quarter turn about z. The 0.1 about the
// shaft therefore moves from the first diagonal element to the second, and I_yy serves for both
// cross axes.
TEST_F(Shaft, TurnsItsInertiaToTheFlange) {
    shaft.body.n_x = {0, 1, 0};
    shaft.body.n_y = {-1, 0, 0};
    shaft.dependentParameters(world);
    const Matrix I = shaft.body.internal.I;
    expectNear(I.e_x, {0.05, 0, 0}, 1e-15, "I.e_x");
    expectNear(I.e_y, {0, 0.1, 0}, 1e-15, "I.e_y");
    expectNear(I.e_z, {0, 0, 0.05}, 1e-15, "I.e_z");
    EXPECT_EQ(shaft.body.internal.g_0.z, -9.80665);
}

// The cylinder reaches the sphere, or its centre when it is thinner.
TEST(RigidBody, ShowsWhereItsMassIs) {
    Declarations declarations;
    World world{"world"};
    SystemMass system{"system"};
    RigidBody body{"body", {.own = parameter(), .cylinderDiameter = parameter()}};
    Values values{declarations};
    world.sizes();
    system.assignSystem();
    // With unit axes and a zero origin r_CM keeps its length, so the cases below can be read
    // directly: 0.1 for the second, 0.5 for the last two.
    body.mass.r_CM_InLocal = false;
    body.mass.n_x = {1, 0, 0};
    body.mass.n_y = {0, 1, 0};
    body.rOrigin = {0, 0, 0};
    body.sphereDiameter = 0.2;
    // No cylinder shows while the centre of mass is within the sphere's radius of 0.1, the limit
    // included. The last two cases enclose the switch: at a diameter of 0.22 the cylinder runs the
    // full 0.5, at 0.23 it stops at the surface, 0.5 - 0.1 = 0.4.
    const struct {
        Vector r_CM;
        double cylinderDiameter, length;
    } cases[] = {{{0, 0, 0}, 0.3, 0},
                 {{0, 0.06, 0.08}, 0.3, 0},
                 {{0, 0.3, 0.4}, 0.22, 0.5},
                 {{0, 0.3, 0.4}, 0.23, 0.4}};
    for (const auto& c : cases) {
        body.mass.r_CM = c.r_CM;
        body.cylinderDiameter = c.cylinderDiameter;
        body.dependentParameters(system, world);
        EXPECT_NEAR(body.cylinderLength(), c.length, 1e-15) << c.cylinderDiameter;
    }
}

TEST(Rotor, HasAUnitAxis) {
    Declarations declarations;
    Rotor rotor{"rotor"};
    Values values{declarations};
    rotor.J = 0.5;
    // A very short axis is divided by 1e-13 instead of its length, so 1e-14 gives 0.1 and not a
    // unit vector. That also lets a zero axis stay zero without a division by zero.
    const std::pair<Vector, Vector> axes[] = {
        {{0, 3, 4}, {0, 0.6, 0.8}}, {{1e-14, 0, 0}, {0.1, 0, 0}}, {{0, 0, 0}, {0, 0, 0}}};
    for (const auto& [n, e] : axes) {
        rotor.n = n;
        rotor.axis();
        expectNear(rotor.e, e, 1e-15, "e");
        expectNear(rotor.nJ, e * 0.5, 1e-15, "nJ");
    }
}

// At angle zero the axis does not matter and the rotation must be exactly the identity, hence the
// tolerance of 0. With any turn to make, a zero axis has no direction to offer and is reported.
TEST(FixedRotation, ReportsAZeroAxisUnlessNothingTurns) {
    Declarations declarations;
    FixedRotation rotation{"rotation"};
    Values values{declarations};
    rotation.rotationType = FixedRotation::RotationTypes::aboutAxis;
    rotation.n = {0, 0, 0};
    rotation.angle = 0;
    rotation.rotate();
    expectNear(rotation.R_rel.T.e_x, {1, 0, 0}, 0, "e_x");
    rotation.angle = 0.1;
    EXPECT_NE(reportOf([&] { rotation.rotate(); }).find("Provide a non-zero vector!"), std::string::npos);
}

TEST(FixedRotation, TakesDegreesToo) {
    using enum FixedRotationInDegrees::RotationTypes;
    Declarations declarations;
    FixedRotationInDegrees rotation{"rotation", aboutAxis};
    Values values{declarations};
    rotation.n = {0, 0, 2};
    rotation.angle = 90;
    rotation.n_x = {0, 1, 0};
    rotation.n_y = {-1, 0, 0};
    rotation.angles = {0, 0, 90};
    // Three descriptions of one quarter turn about z: an axis of length 2, which must be
    // normalized, a pair of axes, and a sequence of angles. The rows of T are the new axes seen
    // from the old ones, so the first is {0, 1, 0}, and in the transpose it is {0, -1, 0}.
    for (const auto type : {aboutAxis, twoAxes, sequence}) {
        rotation.rotationType = type;
        rotation.rotate();
        expectNear(rotation.R_rel.T.e_x, {0, 1, 0}, 1e-15, "e_x");
        expectNear(rotation.R_rel_inv.e_x, {0, -1, 0}, 1e-15, "inverse e_x");
    }
}
