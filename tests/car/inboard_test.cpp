/*
 * Checks how model.parameters() turns mounts, setup values and tables into the data of dampers,
 * springs and the anti-roll bar at both axles. Most tests follow one pattern: write inputs, call
 * it, and compare the geometry or the values handed down to the force laws. Tables are looked up
 * afterwards by their slot, which depends on a fixed order of the parts. Two tests give input that
 * must be refused and read the report.
 */
#include "functions/tables.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "whole_car.h"

class InboardParts : public testing::Test {
protected:
    WholeCar model;
    FrontAxle& frontAxle = model.car.vehicle.frontAxle;
    RearAxle& rearAxle = model.car.vehicle.rearAxle;
    InboardSuspension& front = frontAxle.inboardSuspension;
    RearInboardSuspension& rear = rearAxle.inboardSuspension;
    AntiRollBar& bar = rear.antiRoll;
};

TEST_F(InboardParts, StandBetweenChassisAndRockers) {
    rearAxle.setup.left.springPreload = 300;
    rearAxle.setup.left.preload_9 = 0.004;
    model.parameters();
    const Damper &left = rear.leftDamper, &right = rear.rightDamper;
    const double digits = 5e-7;
    // The length of nAxis_ia, the way from top to base: the root of 0.165999² + 0.114029² +
    // 0.037323² is 0.204820. Divided by it, the vector becomes eAxis_ia.
    EXPECT_NEAR(left.motion.s_offset, 0.204820, digits);
    expectNear(left.motion.nAxis_ia, {-0.165999, -0.114029, 0.037323}, digits, "nAxis_ia");
    expectNear(left.motion.eAxis_ia, {-0.810462, -0.556727, 0.182223}, digits, "eAxis_ia");
    // Agrees with eAxis_ia crossed with the vertical and normalised: (-0.556727, 0.810462, 0) /
    // 0.983257. It is thus horizontal and perpendicular to the damper.
    expectNear(left.motion.n1_a, {-0.566207, 0.824263, 0}, digits, "n1_a");
    expectNear(left.motion.e2_ia, {0.150200, 0.103176, 0.983257}, digits, "e2_ia");
    expectNear(left.motion.e3_ia, {-0.566207, 0.824263, 0}, digits, "e3_ia");
    // The right side mirrors the left one, so only the sign of y differs.
    expectNear(right.motion.eAxis_ia, {-0.810462, 0.556727, 0.182223}, digits, "right");
    expectNear(right.fixedTranslation_DamperTop.r, {-1.086398, -0.311008, 0.145104}, 0, "top");
    expectNear(right.fixedTranslation_DamperBase.r,
               {-1.252397 + 1.357586, -0.196979 + 0.225022, 0.182427 - 0.121098}, 1e-15,
               "from the rocker's pivot to the base");

    // The spring shares the mounts of the damper and takes over its length, unless
    // useNaturalLength sets the offset to zero as below.
    EXPECT_EQ(rear.leftSpring.motion.s0, left.motion.s_offset);
    EXPECT_EQ(rear.leftSpring.adjusterOffset, 0.004);
    EXPECT_EQ(rear.leftSpring.springModel.linearSpring.length.f0, 300);
    EXPECT_EQ(rear.leftSpring.fixedTranslation_SpringTop.length, 0);
    rear.leftSpring.springModel.length.useNaturalLength = true;
    model.parameters();
    EXPECT_EQ(rear.leftSpring.motion.s0, 0);
}

TEST_F(InboardParts, MayStandUpright) {
    // The base is straight below the top. A cross product with the vertical would be zero, so the
    // auxiliary axis has to be y instead.
    front.r0DB_L = front.r0DT_L + Vector{0, 0, -0.3};
    model.parameters();
    expectNear(front.leftDamper.nAxis, {0, 1, 0}, 0, "auxiliary axis");
    expectNear(front.leftDamper.motion.n1_a, {1, 0, 0}, 1e-15, "n1_a");
    expectNear(front.leftDamper.motion.e2_ia, {0, 1, 0}, 1e-15, "e2_ia");
}

TEST_F(InboardParts, NeedTwoMounts) {
    // With both mounts in one place the axis has length zero and no direction, which must end in a
    // report.
    rear.r0DB_L = rear.r0DT_L;
    const std::string report = reportOf([&] { model.parameters(); });
    EXPECT_NE(
        report.find("normalizeWithAssert(vehicle.rearAxle.inboardSuspension.leftDamper.motion.nAxis_ia)"),
        std::string::npos)
        << report;
}

// Parameters come from files as any numbers.
static void set(const Integer& code, double value) { const_cast<double&>(*placeOf(code)) = value; }

TEST_F(InboardParts, GiveThePreloadToTheLawInUse) {
    frontAxle.setup.left.springPreload = 100;
    bar.spring.tau0 = 7;
    // Codes 1 to 3 each select a law. Neither 4 nor 2.5 selects one, and then no law may get the
    // preload.
    for (const double code : {1.0, 2.0, 3.0, 4.0, 2.5}) {
        SpringModel& spring = front.leftSpring.springModel;
        set(spring.characteristic, code);
        set(bar.spring.characteristic, code);
        model.parameters();
        // Listed in the order of the codes, so that law - 1 finds the matching entry.
        const Real* springs[] = {&spring.linearSpring.length.f0, &spring.nonLinearSpring.length.f0,
                                 &spring.forceCurveSpring.length.f0};
        const Real* torsions[] = {&bar.spring.linearSpring.preload.tau0,
                                  &bar.spring.nonLinearSpring.preload.tau0,
                                  &bar.spring.torqueCurveSpring.preload.tau0};
        for (int law = 1; law <= 3; law++) {
            EXPECT_EQ(*springs[law - 1], code == law ? 100 : 0) << code;
            EXPECT_EQ(*torsions[law - 1], code == law ? 7 : 0) << code;
        }
        // The code is handed on as it is, even 2.5, without rounding.
        EXPECT_EQ(*placeOf(spring.nonLinearSpring.Characteristic), code);
    }
}

TEST_F(InboardParts, HandTheirDataToAllLaws) {
    DamperModel& damper = front.rightDamper.damperModel;
    damper.damping_start = 11;
    damper.initialDamping = true;
    damper.f0 = 50;
    damper.stiffness = 60;
    model.parameters();
    // Each law gets the common data, whichever of them is in use.
    for (const ForceElement* law : std::initializer_list<const ForceElement*>{
             &damper.linearDamper, &damper.nonLinearDamperTable, &damper.forceCurveDamper}) {
        EXPECT_EQ(law->damping_start, 11);
        EXPECT_TRUE(law->initialDamping);
        EXPECT_EQ(law->T, 293.15);
    }
    // The stiffness of 60 counts only once includeStiffness is set; until then the spring inside
    // the damper gets zero.
    EXPECT_EQ(damper.linearSpring.stiffness, 0);
    damper.includeStiffness = true;
    model.parameters();
    EXPECT_EQ(damper.linearSpring.f0, 50);
    EXPECT_EQ(damper.linearSpring.stiffness, 60);
    EXPECT_EQ(rear.rightDamper.damperModel.linearDamper.damping, 5000);
}

TEST_F(InboardParts, HaveAnAntiRollBar) {
    bar.shim_12 = 0.01;
    bar.jointUPSPR1.shim_2 = 0.002;
    rearAxle.setup.left.shared.fAntiRoll = 40;
    model.parameters();
    expectNear(bar.lever1.r, {0, 0, 0.05}, 1e-15, "lever1");
    // The two arms of the bar run from its middle to opposite sides, 0.2110005 each.
    expectNear(bar.lever2.r, {0, -0.2110005, 0}, 0, "lever2");
    expectNear(bar.lever3.r, {0, 0, 0.05}, 1e-15, "lever3");
    expectNear(bar.lever4.r, {0, 0.2110005, 0}, 0, "lever4");
    expectNear(bar.toARBPivot.r, {-1.4549915, 0, 0.1517625}, 1e-15, "pivot");
    EXPECT_EQ(bar.fAntiRoll_R, 40);
    EXPECT_DOUBLE_EQ(bar.jointUPSPR.sphereDiameter, 0.022);
    EXPECT_EQ(bar.jointUPSPR.rod1.rodWidth, 0.02);

    // Only the left drop link has a shim.
    const double length = std::hypot(0.15, 0.05);
    const DropLink &left = bar.jointUPSPR, &right = bar.jointUPSPR1;
    // The drop link spans 0.15 in x and 0.05 in z, so its length is 0.158114, and 0.168114 with
    // the shim of 0.01.
    EXPECT_NEAR(left.revolute.lengthConstraint, length + 0.01, 1e-15);
    EXPECT_NEAR(right.revolute.lengthConstraint, length, 1e-15);
    for (const DropLink* link : {&left, &right}) {
        expectNear(link->rod1.eRod_ia, {-0.15 / length, 0, -0.05 / length}, 1e-14, "drop link");
        EXPECT_NEAR(dot(link->rod1.e2_ia, link->n1_a), 0, 1e-15);
        expectNear(link->revolute.e, {0, -1, 0}, 0, "axis of the bar");
    }
    expectNear(left.revolute.r_b, {0, 0.2110005, -0.05}, 1e-15, "left lever");
    // The shim of 0.002 on the right link moves its lever in x and leaves the length of the link
    // alone.
    expectNear(right.revolute.r_b, {0.002, -0.2110005, -0.05}, 1e-15, "right lever");
}

TEST_F(InboardParts, LetTheLeversAndTheLeftDropLinkBeChanged) {
    rear.lever = {0, 0, -0.08};
    rear.toTorsionBar = {-0.2, 0, 0.02};
    bar.shim_12 = 0.003;
    bar.jointUPSPR1.shim_1 = 0.002;    // has no effect
    model.parameters();
    expectNear(bar.lever1.r, {0, 0, 0.08}, 1e-15, "lever");
    // The pivot follows toTorsionBar: compared with the test above it has moved by -0.05 in x and
    // 0.02 in z.
    expectNear(bar.toARBPivot.r, {-1.5049915, 0, 0.1717625}, 1e-15, "pivot");
    // The height is what the lever exceeds the offset of the bar by, 0.08 - 0.02 = 0.06, which
    // gives 0.208806 before the shim.
    EXPECT_NEAR(bar.jointUPSPR.revolute.lengthConstraint, std::hypot(0.2, 0.06) + 0.003, 1e-15);
    EXPECT_NEAR(bar.jointUPSPR1.revolute.lengthConstraint, std::hypot(0.2, 0.06), 1e-15);
}

// The gas pushes the ends apart, and less so the longer the damper is.
TEST_F(InboardParts, PushWithTheirGas) {
    DamperModel& damper = front.leftDamper.damperModel;
    damper.includeStiffness = true;
    damper.f0 = 50;
    damper.stiffness = 60;
    damper.s_rel = 0.5;
    damper.v_rel = 0;
    model.parameters();
    // Negative means pushing: -(50 - 60 * 0.5) = -20. The damping adds nothing, as the velocity is
    // zero.
    EXPECT_EQ(damper.pull(0), -20);
    set(damper.linearSpring.Characteristic, 2);
    // The code was changed after parameters(), so it acts directly on the law. The part with the
    // stiffness drops out and the 50 of f0 remain.
    EXPECT_EQ(damper.pull(0), -50);
}

// Each table ends at the number of its slot.
TEST_F(InboardParts, HaveTheirTablesInFixedSlots) {
    std::vector<Real*> ends;
    for (InboardSuspension* axle : std::initializer_list<InboardSuspension*>{&front, &rear}) {
        for (const auto& [damper, spring] :
             {std::pair<DamperModel&, SpringModel&>(axle->leftDamper.damperModel,
                                                    axle->leftSpring.springModel),
              {axle->rightDamper.damperModel, axle->rightSpring.springModel}}) {
            // Column 0 holds the abscissas, and the rows named here are the last ones. Four tables
            // for each of four struts fill slots 3 to 18, and the two of the bar follow in 19 and
            // 20.
            ends.insert(ends.end(), {&damper.dampingTable(1, 0), &damper.forceTable(2, 0),
                                     &spring.stiffnessTable(2, 0), &spring.forceTable(2, 0)});
        }
    }
    ends.insert(ends.end(), {&bar.spring.stiffnessTable(2, 0), &bar.spring.torqueTable(2, 0)});
    // The number doubles as a mark: a table that landed in another slot would return the wrong
    // end.
    for (size_t i = 0; i < ends.size(); i++) *ends[i] = 3 + i;
    model.parameters();
    for (int slot = 3; slot <= 20; slot++) EXPECT_EQ(getXMax1D(slot), slot);
    EXPECT_EQ(bar.spring.torqueCurveSpring.xMax1, 20);
    EXPECT_EQ(bar.spring.torqueCurveSpring.xMin1, -1);
    // Front left takes 3 to 6 and front right 7 to 10, with the force table of the spring last.
    EXPECT_EQ(front.rightSpring.springModel.forceCurveSpring.object.id, 10);
}

TEST_F(InboardParts, ReportTablesThatDoNotRise) {
    // The last abscissa falls back to 0, so the column no longer rises.
    front.leftDamper.damperModel.dampingTable(1, 0) = 0;
    const std::string report = reportOf([&] { model.parameters(); });
    const std::string call =
        "\nModelica.Blocks.Types.ExternalCombiTable1D((if "
        "vehicle.frontAxle.inboardSuspension.leftDamper.damperModel.nonLinearDamperTable."
        "tableOnFile then ";
    // The newline in front ties the call to the start of a line; begin + 1 skips it again.
    const size_t begin = report.find(call);
    ASSERT_NE(begin, std::string::npos) << report;
    // That is 400 characters with the dots, and the final newline. Nothing else may follow the
    // call.
    EXPECT_EQ(report.substr(begin + 1).size(), 401u);    // long calls are cut
    EXPECT_TRUE(report.ends_with("leftDamper...\n")) << report;
}
