/*
 * Tests what parameters() derives for the steering from a few given sizes: the rack between the
 * inner joints, the wheel with its rim and spokes, the column and its shaft. Each test changes
 * parameters, calls parameters() and reads the derived lengths, inertias, directions and body
 * numbers. None of them moves the car. The last test sets several sizes to zero and repairs them
 * in the order in which they are reported.
 */
#include "suspension/front_axle.h"
#include "whole_car.h"

class CarSteering : public testing::Test {
protected:
    WholeCar model;
    FrontAxle& axle = model.car.vehicle.frontAxle;
    Steering& steering = axle.steering;
    const Rack& rack = steering.steeringLinkage;
    const SteeringWheel& wheel = steering.steeringWheelModel;
    LowerColumn& column = steering.lowerColumn;

    // Both sides get the same vector, with y counted from the middle of the car, so the rack is
    // twice as long as y. It takes effect with the next parameters().
    void placeInnerJoints(const Vector& r0TIJ) {
        axle.leftLinkage.r0TIJ = r0TIJ;
        axle.rightLinkage.r0TIJ = r0TIJ;
    }
};

TEST_F(CarSteering, HasARackBetweenBothTrackrods) {
    placeInnerJoints({0.1, 0.26, 0.05});
    steering.rackMass.mR = 5;
    model.parameters();
    EXPECT_EQ(rack.rack.length, 0.52);
    // These fit a solid cylinder of 5 kg, 0.52 long, with a radius of 0.013: 5 * 0.013² / 2 along
    // its axis, and 5 * 0.52² / 12 + 5 * 0.013² / 4 across it.
    EXPECT_DOUBLE_EQ(rack.mass.IR_11, 0.0004225);
    EXPECT_DOUBLE_EQ(rack.mass.IR_22, 0.11287791666666666);
    EXPECT_EQ(rack.pinionRatio, 200);
    expectNear(rack.prismatic.e, {0, 1, 0}, 0, "direction of travel");
    expectNear(rack.toPinion.r, {0.1, 0, 0.05}, 0, "pinion");
    expectNear(rack.fromRackMount.r, {0, -0.26, 0}, 0, "right end");

    // Its x axis points to the right.
    const RigidBody& body = rack.rack.body;
    expectNear(Matrix(body.R.T).e_x, {0, -1, 0}, 0, "e_x");
    expectNear(Matrix(body.R.T).e_y, {-1, 0, 0}, 0, "e_y");
    // The centre lies half the length from the left end. It is given in the axes of the chassis,
    // as along the body's own x axis it would be {0.26, 0, 0}.
    expectNear(body.r_CM_a, {0, -0.26, 0}, 0, "centre of mass");
    EXPECT_DOUBLE_EQ(Matrix(body.I).e_x.x, 0.0004225);
}

TEST_F(CarSteering, HasSpokesThatEndAtTheRim) {
    SteeringWheel& shown = steering.steeringWheelModel;
    steering.diameterSW = 0.4;
    shown.innerDiameter = 0.8;
    model.parameters();
    EXPECT_DOUBLE_EQ(shown.wheelRim.shape.extra, 0.8);
    // The spokes span the inner diameter, 0.8 * 0.4 = 0.32. The second one is half as high and
    // starts at the hub, so it reaches from 0 to 0.16.
    EXPECT_DOUBLE_EQ(shown.spokes_1.width, 0.32);
    EXPECT_DOUBLE_EQ(shown.spokes_2.r_shape.z - shown.spokes_2.height / 2, 0);
    EXPECT_DOUBLE_EQ(shown.spokes_2.r_shape.z + shown.spokes_2.height / 2, 0.16);
}

TEST_F(CarSteering, StartsItsShaftAboutTheGivenAxes) {
    const double quarter = std::acos(0);
    RigidBody& body = column.shaft.body;
    // With the sequence beginning at axis 3, the first angle turns about z. phi_start has to
    // report the same turn sorted by axis, so it appears as the third component.
    body.start.angles_start = {quarter, 0, 0};
    body.sequence_start.x = 3;
    body.sequence_start.z = 1;
    model.parameters();
    expectNear(Matrix(body.R_start.T).e_x, {0, 1, 0}, 1e-15, "about the z axis");
    expectNear(body.phi_start, {0, 0, quarter}, 1e-15, "as angles about x, y and z");
}

TEST_F(CarSteering, HasAColumnFromTheWheelToTheRack) {
    steering.diameterSW = 0.4;
    column.phi_start = 0.3;
    model.parameters();
    // The wheel's centre is 0.13 behind and 0.09 above the upper joint.
    const double length = std::hypot(0.13, 0.09);
    EXPECT_DOUBLE_EQ(wheel.L, length);
    EXPECT_DOUBLE_EQ(wheel.steeringColumn.length, length);
    EXPECT_DOUBLE_EQ(wheel.steeringColumn.body.internal.r_CM.x, length / 2);
    const std::pair<const Real&, double> sizes[] = {{wheel.wheelCentre.length, 0.02},
                                                    {wheel.wheelCentre.width, 0.2},
                                                    {wheel.wheelRim.width, 0.4},
                                                    {wheel.spokes_1.width, 0.36},
                                                    {wheel.spokes_2.height, 0.18},
                                                    {wheel.spokes_2.r_shape.z, 0.09},
                                                    {wheel.steeringColumn.outerDiameter, 0.02}};
    for (const auto& [size, expected] : sizes) EXPECT_DOUBLE_EQ(size, expected) << nameOf(size);

    // The wheel looks down its column.
    const Matrix R = steering.fixedTranslation.rotation.R_rel.T;
    // Forward and down, about 0.82 and -0.57.
    expectNear(R.e_x, {0.13 / length, 0, -0.09 / length}, 1e-15, "e_x");
    expectNear(R.e_y, {0, -1, 0}, 1e-15, "e_y");

    const PlungingShaft& shaft = column.shaft;
    // The shaft spans 0.30003 lengthwise and 0.232404 in height, which makes 0.3795. Its centre of
    // mass lies 0.09 short of the middle, at about 0.0998.
    EXPECT_DOUBLE_EQ(shaft.length, std::hypot(0.42 - 0.11997, 0.08 + 0.152404));
    EXPECT_DOUBLE_EQ(shaft.body.r_CM_a.x, shaft.length / 2 - 0.09);
    // Each end of the shaft carries 5e-6, so that both together make 1e-5.
    expectNear(shaft.shaft_b.nJ, {5e-6, 0, 0}, 1e-20, "half of the inertia");
    EXPECT_EQ(column.joint_a.phi_start, 0.3);
    EXPECT_DOUBLE_EQ(column.joint_b.w_crit, 314.1592653589793);
    EXPECT_EQ(column.joint_b.rigidShaft.body.internal.m, 0.1);
    EXPECT_EQ(column.joint_b.compliance.damping_start, 100);
}

TEST_F(CarSteering, EntersItsMassesBehindThoseOfTheLinkages) {
    model.parameters();
    const Integer* numbers[] = {&rack.rack.body.ID, &wheel.wheelCentre.ID, &column.shaft.shaft_a.ID,
                                &column.shaft.shaft_b.ID, &column.shaft.body.ID};
    // The numbers run from 12 to 16 in exactly this order, which pins the order in which the
    // bodies are entered.
    for (int i = 0; i < 5; i++) EXPECT_EQ(*numbers[i], 12 + i);
}

TEST_F(CarSteering, ReportsMissingExtent) {
    // Each call runs parameters() again, which stops at the first fault it meets.
    const auto reports = [&](const char* text) {
        const std::string report = reportOf([&] { model.parameters(); });
        EXPECT_NE(report.find(text), std::string::npos) << report;
    };
    // Three faults at once. With y = 0 both inner joints coincide, and the rack has no direction
    // to normalize. That hides the other two until it is repaired.
    placeInnerJoints({0.1, 0, 0.05});
    steering.diameterSW = 0;
    steering.lowerShaftOuterDiameter = 0;
    reports("normalizeWithAssert(vehicle.frontAxle.steering.steeringLinkage.prismatic.n)");
    placeInnerJoints({0.1, 0.26, 0.05});
    reports(
        "(1.0) / (vehicle.frontAxle.steering.steeringWheelModel.steeringColumn.outerDiameter) = (1) / (0)");
    // The column's diameter follows that of the wheel, so this repairs it and leaves only the
    // lower shaft without a diameter.
    steering.diameterSW = 0.26;
    reports("shaftPlungingTwoCV_LowerSteeringColumn.joint_a.rigidShaft.outerDiameter) = (1) / (0)");
}
