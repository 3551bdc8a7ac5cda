/*
 * Checks the design geometry of the front and rear suspension: the directions, lengths and offsets
 * that parameters() derives from joint positions, colours and shims. A test first changes the
 * setup or a joint, then calls parameters(), and then reads the results from the linkages, so a
 * change made after that call would not show. One test works on a lone ArmForces and calls its
 * axes() directly. Another makes directions vanish and reads the division by zero that is
 * reported.
 */
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "whole_car.h"

class LinkageAxes : public testing::Test {
protected:
    // The references below point into this model, so it has to be declared before them.
    WholeCar model;
    FrontAxle& front = model.car.vehicle.frontAxle;
    RearAxle& rear = model.car.vehicle.rearAxle;
    SuspensionLinkage& corner = front.leftLinkage;
};

static bool moves(const std::string& name) {
    for (const char* part : {".frame_", ".R.", ".r[", "visobj["})
        if (name.find(part) != std::string::npos) return true;
    // Of a marker only these three kinds of value are skipped: ".marker_1.size[1]" is passed over,
    // while ".marker_1.size[2]" still has to be a number after parameters().
    const bool marker = name.find(".marker_") != std::string::npos;
    return marker && (name.find(".r_shape") != std::string::npos || name.ends_with(".length") ||
                      name.ends_with(".size[1]"));
}

// Whatever its twins have, no corner and no damper misses it.
TEST_F(LinkageAxes, AreAllComputed) {
    model.parameters();
    model.declarations.move();
    const char* const parts[] = {
        ".rodShape.",        ".sphericalShape_",    ".forceCalculation.r", "_ChassisMount[1].", ".const",
        ".adjust.",          ".adjust_1.",          ".rod1Shape.",         ".marker_",          ".joint_2.",
        ".rod2Adjustment.e", ".flexureAxis",        "Visualiser.",         ".eRod1_ia",         ".rodColour",
        ".housing.",         "adjustment.revolute."};
    for (const char* part : parts) {
        size_t found = 0;
        for (size_t i = 0; i < model.declarations.variables.size(); i++) {
            const std::string name(model.declarations.record(i).name);
            // A variable counts if its name holds both fragments, so one entry of the list covers
            // front and rear axle alike.
            if (name.find("Axle.") == std::string::npos || name.find(part) == std::string::npos) continue;
            if (moves(name)) continue;
            EXPECT_FALSE(std::isnan(model.declarations.value(i))) << name;
            found++;
        }
        // A fragment that matches nothing would let the loop pass without a check, for instance
        // after a variable was renamed.
        EXPECT_GT(found, 0u) << part;
    }
}

TEST_F(LinkageAxes, ShowRodsBetweenTheirJoints) {
    // Colour and shim are set before parameters(), which carries both into the shapes read below.
    corner.colour.x = corner.colour.y = corner.colour.z = 255;
    front.setup.left.shim_5 = 0.01;
    model.parameters();
    // The direction runs from the inner to the outer joint. The shim adds its 0.01 to the rod's
    // length but must leave this direction alone.
    const Vector joints = corner.r0TOJ - corner.r0TIJ, along = joints / length(joints);
    const ShownRod& trackrod = corner.trackrod.trackrod;
    EXPECT_NEAR(trackrod.rodShape.length, length(joints) + 0.01, 1e-15);
    expectNear(trackrod.rodShape.axes.e_x, along, 1e-15, "e_x");
    // The turn of the shape about its own rod is left open: e_y need only be a unit vector at
    // right angles to the rod.
    EXPECT_NEAR(dot(trackrod.rodShape.axes.e_y, along), 0, 1e-15);
    EXPECT_NEAR(dot(trackrod.rodShape.axes.e_y, trackrod.rodShape.axes.e_y), 1, 1e-15);
    // The shape starts half a diameter before the joint, so that the sphere is centred on it: a
    // diameter of 0.02 gives -0.01.
    EXPECT_EQ(trackrod.sphericalShape_a.r_shape.x, -trackrod.sphereDiameter / 2);

    // The upright's rod stays grey.
    EXPECT_EQ(trackrod.rodShape.Material, 9999996);
    EXPECT_EQ(corner.upright.outerJoints.upright.rodShape.Material, 6060606);
    EXPECT_EQ(trackrod.sphericalShape_b.Material, 996);
}

TEST_F(LinkageAxes, FollowShims) {
    SharedSetup& shared = front.setup.left.shared;
    front.setup.left.shim_1 = -0.002;
    // This shim is thinner than the smallest box that is drawn. The shift s keeps the exact value,
    // while the length of the box becomes 1e-6.
    front.setup.left.shim_6 = -5e-7;
    shared.shim_13 = {0.001, 0.002, 0};
    shared.angle_17 = 0.1;
    model.parameters();
    const UprightBody& upright = corner.upright.upright;
    EXPECT_EQ(upright.adjuster_1.adjust.s, -0.002);
    // A negative shim keeps its sign in the box, which then extends the other way.
    EXPECT_EQ(upright.adjuster_1.adjust.box.length, -0.002);
    EXPECT_EQ(upright.adjuster_6.adjust.s, -5e-7);
    EXPECT_EQ(upright.adjuster_6.adjust.box.length, 1e-6);

    const MountAdjustment& mount = corner.lowerControlArmMounts.adjustment;
    expectNear({mount.adjust_1.s, mount.adjust_2.s, mount.adjust_3.s}, {0.001, 0.002, 0}, 0, "shims");
    EXPECT_EQ(mount.adjust_3.box.length, 1e-6);
    // The angle turns about the third axis, and the rows of T are the turned axes: 0.1 gives about
    // (0.995, 0.0998, 0) for the first.
    expectNear(mount.R_rel.T.e_x, {std::cos(0.1), std::sin(0.1), 0}, 0, "row 1");
    expectNear(mount.R_rel.T.e_y, {-std::sin(0.1), std::cos(0.1), 0}, 0, "row 2");
}

TEST_F(LinkageAxes, LieInThePlaneOfTheirArm) {
    model.parameters();
    for (const SuspensionLinkage* linkage : model.car.vehicle.linkages) {
        for (const ControlArm* arm : {&linkage->upperControlArm, &linkage->lowerControlArm}) {
            const ArmForces& forces = arm->forceCalculation;
            // The arm's x axis runs from inner joint 2 to inner joint 1, and its y axis points to
            // the side of the outer joint. Hence the outer joint has no z and a positive y.
            expectNear(forces.r_1_2_CA, {length(arm->r0IJ_1 - arm->r0IJ_2), 0, 0}, 1e-15, "inner joints");
            EXPECT_NEAR(forces.r_1_OJ_CA.z, 0, 1e-15);
            EXPECT_GT(forces.r_1_OJ_CA.y, 0);
            EXPECT_NEAR(length(forces.r_2_OJ_CA), length(arm->r0OJ - arm->r0IJ_2), 1e-15);
        }
    }
}

TEST(ArmForces, HaveAxesInAnyCase) {
    Declarations declarations;
    ArmForces forces{"forces"};
    Values values{declarations};
    const struct {
        // Joint 1 is at the origin, so the axis is minus the position of joint 2. At 5e-14 the
        // distance is too short for a unit vector: it is divided by 1e-13 instead, which gives
        // 0.5. Coinciding joints give a zero axis, and TCA must be the unit matrix even then.
        Vector joint, axis;
    } cases[] = {{{-1, 0, 0}, {1, 0, 0}}, {{-5e-14, 0, 0}, {0.5, 0, 0}}, {{0, 0, 0}, {0, 0, 0}}};
    for (const auto& c : cases) {
        forces.r0IJ_1 = {0, 0, 0};
        forces.r0IJ_2 = c.joint;
        forces.r0OJ = {0, 1, 0};
        forces.axes();
        expectNear(forces.rotationAxis, c.axis, 1e-15, "axis");
        expectNear(forces.TCA.e_x, {1, 0, 0}, 0, "row 1");
        expectNear(forces.TCA.e_y, {0, 1, 0}, 0, "row 2");
        expectNear(forces.TCA.e_z, {0, 0, 1}, 0, "row 3");
    }
}

TEST_F(LinkageAxes, ReportWhatHasNoDirection) {
    // Each call runs parameters() anew and returns what it reported.
    const auto report = [&] { return reportOf([&] { model.parameters(); }); };
    const std::string division = "\nModel error - division by zero: (1.0) / (";
    const std::string rearRight = "vehicle.rearAxle.rightLinkage.";
    rear.rightLinkage.upright.upright.hubBearing_2.housingDiameter = 0;
    EXPECT_EQ(report(), division + rearRight + "upright.upright.hubBearing_2.housingDiameter) = (1) / (0)\n");
    // Without this the next report would again start with the bearing.
    rear.rightLinkage.upright.upright.hubBearing_2.housingDiameter = 0.1;

    // A shim may use up a whole trackrod.
    rear.setup.right.shim_5 = -length(rear.rightLinkage.r0TOJ - rear.rightLinkage.r0TIJ);
    // The text after << is evaluated only if the check fails, so the model is not computed a
    // second time otherwise.
    EXPECT_TRUE(report().starts_with(division + "sqrt((" + rearRight + "trackrod.r0J2[1]-")) << report();

    // With both outer joints in one place the steering pivot has no direction. The rear trackrod
    // still has no length, so this also checks that the front corner is reported first.
    corner.r0UCAOJ = corner.r0LCAOJ;
    front.setup.left.shim_1 = 0;
    EXPECT_TRUE(report().starts_with(division + "sqrt(" +
                                     "vehicle.frontAxle.leftLinkage.upright.outerJoints.steeringPivot.n[1]*"))
        << report();
}

TEST_F(LinkageAxes, HaveDampersAndSpringsOfTheirSize) {
    rear.inboardSuspension.springDiameter = 0.06;
    model.parameters();
    const Damper& damper = rear.inboardSuspension.rightDamper;
    EXPECT_NEAR(damper.basePart.vis.length, 0.153615, 5e-7);
    EXPECT_NEAR(damper.topPart.vis.length, 0.102410, 5e-7);
    EXPECT_EQ(damper.basePart.vis.height, 0.02);
    const Spring& spring = rear.inboardSuspension.rightSpring;
    EXPECT_NEAR(spring.bottomPlate.vis.length, 0.006, 1e-15);
    EXPECT_NEAR(spring.bottomPlate.vis.width, 0.07, 1e-15);
    const AntiRollBar& bar = rear.inboardSuspension.antiRoll;
    // Both sides take the length of the same difference, so they must agree to the last bit.
    EXPECT_EQ(bar.jointUPSPR1.rod1Shape.length, length(bar.r0ARBL_R - bar.r0ARBDL_R));
}
