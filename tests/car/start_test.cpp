/*
 * Checks which values the states and guesses of the car hold once its start values are taken. The
 * tests set start parameters, run start(), which works out the parameters and then takes the start
 * values, and read the states inside the parts. Where a value is handed on unchanged the
 * comparison is exact, and where it is computed there is mostly a small tolerance. The last test
 * shows under which conditions of the instance the start values are taken at all.
 */
#include "body/body.h"
#include "brakes/brakes.h"
#include "control_bus.h"
#include "controllers/engine_controller.h"
#include "driveline/driveline.h"
#include "driver/driver.h"
#include "engine/engine.h"
#include "masses.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"
#include "wheels/wheel.h"
#include "whole_car.h"
#include <cstring>
#include <numbers>

// What the parameters leave to the initialization.
class StartOfTheCar : public testing::Test {
protected:
    WholeCar model;
    // Both references lead into model, so model has to stay declared above them.
    Car& car = model.car;
    Vehicle& vehicle = car.vehicle;

    // Start parameters must be set before this call. The order of the two steps matters, as start
    // values may depend on parameters worked out in the first.
    void start() {
        model.parameters();
        model.run(takeStartValues);
    }
};

// The speed is split along the road axes by the yaw of 30 degrees: 20 * cos(30) = 17.32 for x and
// 20 * sin(30) = 10 for y.
TEST_F(StartOfTheCar, GivesStatesTheirStartValues) {
    MountJoint& arm = vehicle.rearAxle.leftLinkage.lowerControlArmMounts.joint_1;
    arm.w_start = 0.3;
    vehicle.v_start = 20;
    VehicleMotion& motion = vehicle.motion;
    motion.yaw_start = std::numbers::pi / 6;
    motion.roll_start = 0.01;
    motion.pitch_start = 0.02;
    start();

    EXPECT_EQ(arm.motion.phi, arm.phi_start);
    EXPECT_EQ(arm.motion.w, 0.3);
    // 20 m/s over 77.91 rad/s is a radius of 0.2567 m, somewhat less than the 0.2641 m of the
    // unloaded tyre.
    EXPECT_NEAR(vehicle.wheel_4.rim.mass.w, 77.91038124665958, 1e-12);
    EXPECT_NEAR(motion.prismatic_x.v, 17.320508075688775, 1e-14);
    EXPECT_NEAR(motion.prismatic_y.v, 10, 1e-14);
    EXPECT_EQ(motion.prismatic_z.s, 0.25);
    EXPECT_EQ(motion.revolute_x.phi, 0.01);
    EXPECT_EQ(motion.revolute_y.phi, 0.02);
    EXPECT_EQ(motion.revolute_z.phi, motion.yaw_start);
}

// The road turns left, to the side of the car's y axis, and falls to that side where it is banked.
TEST_F(StartOfTheCar, PutsTheChassisOnTheRoad) {
    struct Case {
        double banking, s, w, yaw;
        Vector r_0, e_x, e_y;
    };
    // The arc of 5 m over the radius of the road, 0.6557 rad. It is the heading there, to which
    // the yaw is added.
    const double angle = 5 / 7.625;
    // The curve has its centre at the origin, and a positive w leads away from it: 7.625 + 0.2 =
    // 7.825, and 7.825 * sin(0.6557) = 4.771 in the second case. With banking the height is 0.2 *
    // sin(0.1) + 0.25 * cos(0.1) = 0.2687.
    const Case cases[] = {
        {0, 0, 0, 0, {0, -7.625, 0.25}, {1, 0, 0}, {0, 1, 0}},
        {0,
         5,
         0.2,
         0.3,
         {4.771247683, -6.202081952, 0.25},
         {std::cos(angle + 0.3), std::sin(angle + 0.3), 0},
         {-std::sin(angle + 0.3), std::cos(angle + 0.3), 0}},
        {0.1,
         5,
         0.2,
         0,
         {4.756029474, -6.182300003, 0.268717725},
         {std::cos(angle), std::sin(angle), 0},
         {-std::cos(0.1) * std::sin(angle), std::cos(0.1) * std::cos(angle), -std::sin(0.1)}}};
    VehicleMotion& motion = vehicle.motion;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.r_0.x);
        car.road.banking = c.banking;
        vehicle.s_start = c.s;
        vehicle.w_start = c.w;
        motion.yaw_start = c.yaw;
        start();
        // start() only sets the states. The frame of the chassis follows from them here, so it
        // must not be read earlier.
        motion.place();
        expectNear(vehicle.chassisFrame.r_0, c.r_0, 5e-10, "r_0");
        expectNear(vehicle.chassisFrame.R.T.e_x, c.e_x, 1e-15, "x axis");
        expectNear(vehicle.chassisFrame.R.T.e_y, c.e_y, 1e-15, "y axis");
    }
}

// The start values differ among themselves almost throughout, so a value that ends up in the wrong
// state is noticed.
TEST_F(StartOfTheCar, StartsEngineGearsAndControllers) {
    Engine& engine = vehicle.engine;
    engine.starterMotor.filters.y_start = 2;
    engine.flywheel.w_start = 300;
    Gearset& gearset = vehicle.transmission.gearset;
    gearset.w_start = 100;
    gearset.ratio_start = 3;
    EngineController& controller = vehicle.engineController;
    controller.throttleDemand.throttleFilter.y_start = 0.1;
    controller.idleSpeedControl.PID_IdleThrottleDemand.xi_start = 0.2;
    controller.idleSpeedControl.PID_IdleThrottleDemand.xd_start = 0.3;
    car.driver.lateralControl.headingPID[3].derivative.x_start = 0.4;
    start();

    EXPECT_EQ(engine.starterMotor.filters.firstOrder.y, 2);
    EXPECT_EQ(engine.flywheel.rotatingBody.w, 300);
    EXPECT_EQ(gearset.inputShaft.w, 100);
    // The output shaft has no start value in this test: its speed is the input speed times the
    // ratio, 100 * 3.
    EXPECT_EQ(gearset.outputShaft.w, 300);
    EXPECT_EQ(gearset.kinematicClutch_ZeroGearDisconnect.w_rel.der, 0);
    EXPECT_EQ(gearset.kinematicClutch_ZeroGearDisconnect.aClose, 0);
    EXPECT_EQ(controller.throttleDemand.throttleFilter.firstOrder.y, 0.1);
    EXPECT_EQ(controller.idleSpeedControl.PID_IdleThrottleDemand.I.y, 0.2);
    EXPECT_EQ(controller.idleSpeedControl.PID_IdleThrottleDemand.D.x, 0.3);
    EXPECT_EQ(car.driver.lateralControl.headingPID[3].derivative.x, 0.4);
    // Nothing above sets this one, so -5 comes from the parameters as they stand.
    EXPECT_EQ(car.driver.longitudinalControl.controller.currentPID.derivative.x, -5);
}

TEST_F(StartOfTheCar, GuessesPlacesOnTheRoad) {
    car.road.banking = 0.2;
    model.parameters();
    // Set between the two steps of start(), so that model.parameters() cannot change it before the
    // start values are taken.
    car.road.s_start = 7;
    model.run(takeStartValues);

    std::vector<const GroundCoordinates*> points{&vehicle.motion.groundCoordinates};
    for (Wheel* wheel : vehicle.wheels) {
        points.push_back(&wheel->contact.findContactPoint);
        // The guess puts the wheel centre one unloaded tyre radius above the road.
        EXPECT_NEAR(wheel->contact.findContactPoint.height, 0.2641, 1e-15);
    }
    EXPECT_NEAR(car.controlBus.wheel_2.contactPoint.tyreRadius, 0.2641, 1e-15);
    const auto& sensors = vehicle.body.sensors.onRoad;
    points.insert(points.end(), sensors.begin(), sensors.end());
    points.push_back(&car.driver.senses.groundCoordinates);
    points.push_back(&car.driver.senses.lap);
    // Guards the loop below against an empty or shortened list of wheels or sensors.
    EXPECT_EQ(points.size(), 13u);
    for (const GroundCoordinates* point : points) {
        EXPECT_EQ(point->s, 7);
        // The normal of the road leans with the banking, and its vertical part is cos(0.2) =
        // 0.98007.
        EXPECT_NEAR(point->n_z.z, 0.9800665778412416, 1e-15);
    }
}

TEST_F(StartOfTheCar, GuessesRodsAndBodies) {
    SuspensionLinkage& corner = vehicle.frontAxle.leftLinkage;
    corner.upright.upright.bodyHub.start.angles_start = {0, 0, std::numbers::pi / 2};
    corner.upright.upright.bodyHub.start.w_0_start = {1, 2, 3};
    corner.upright.upright.bodyHub.start.z_0_start = {4, 5, 6};
    vehicle.frontAxle.steering.lowerColumn.shaft.phi_start = 0.1;
    start();

    const UniversalSpherical& upright = corner.upright.outerJoints.upright;
    expectNear(upright.rRod_0, corner.r0UCAOJ - corner.r0LCAOJ, 1e-15, "upright");
    EXPECT_EQ(upright.f_rod, corner.setup.fUpright);
    const UniversalSpherical& trackrod = corner.trackrod.trackrod;
    const Vector rod = corner.r0TOJ - corner.r0TIJ;
    // The shim as a share of the rod's length. Multiplying the rod by 1 + shim lengthens it by the
    // shim and keeps its direction.
    const double shim = corner.trackrod.shim_5 / std::sqrt(dot(rod, rod));
    expectNear(trackrod.rRod_0, (1 + shim) * rod, 1e-15, "trackrod");
    EXPECT_EQ(trackrod.f_rod, corner.setup.fTrackrod);
    EXPECT_EQ(corner.rockerPushrod.pushrod.rod1.f_rod, corner.setup.fPushrod);

    // The start values are given in the world frame and the body is turned by 90 degrees about z,
    // so in its own frame x takes the old y and y the negative old x: {1, 2, 3} becomes {2, -1,
    // 3}.
    expectNear(corner.upright.upright.bodyHub.frame_a.R.w, {2, -1, 3}, 1e-15, "w");
    expectNear(corner.upright.upright.bodyHub.z_a, {5, -4, 6}, 1e-15, "z_a");
    expectNear(vehicle.chassisFrame.R.w, {0, 0, 0}, 0, "chassis");
    EXPECT_EQ(vehicle.driveline.rearPropshaft.w, vehicle.driveline.w_start);
    EXPECT_EQ(vehicle.frontAxle.steering.lowerColumn.shaft.shaft_b.phi, 0.1);
}

TEST_F(StartOfTheCar, RefusesNegativeMassesOnShafts) {
    // The pairs hold references, so the loop writes into the model itself.
    const std::pair<Real&, const char*> cases[] = {
        {vehicle.brakes.brake_3.mDisc, "vehicle.brakes.brake_3.disc.body.internal.m"},
        {vehicle.frontAxle.steering.mSW,
         "vehicle.frontAxle.steering.steeringWheelModel.wheelCentre.internal.m"},
        {vehicle.engine.flywheel.m, "vehicle.engine.flywheel.rotatingBody.internal.m"}};
    for (const auto& [mass, text] : cases) {
        const double before = mass;
        mass = -1;
        // Carries the negative mass on to the inner body that the message names, which
        // checkMasses() then reads.
        start();
        EXPECT_EQ(reportOf([&] { checkMasses(car); }),
                  std::string("  Mass value in rotating is less than zero\n  Failed condition: ") + text +
                      " >= 0\n");
        // The cases share one model, and a mass left at -1 would be reported again in the next
        // pass.
        mass = before;
    }
}

TEST_F(StartOfTheCar, HappensAtInitializationsOnly) {
    start();
    // Parameters are left out, because a change of h_start itself must not count as a change of
    // the values.
    const auto allValues = [&] {
        std::vector<double> values;
        for (const Kind kind : {Kind::state, Kind::derivative, Kind::output, Kind::auxiliary})
            values.insert(values.end(), model.values[kind].begin(), model.values[kind].end());
        return values;
    };
    const auto changes = [&] {
        const std::vector<double> before = allValues();
        // Taking the same start values twice would change nothing, so h_start has to move before
        // each run for the effect to be visible.
        vehicle.motion.h_start = vehicle.motion.h_start + 1;
        model.run(takeStartValues);
        // Compares bits, so a NaN that stays as it is does not count as a change.
        return std::memcmp(before.data(), allValues().data(), before.size() * sizeof(double)) != 0;
    };
    // Outside an initialization the start values must leave the running states alone.
    model.instance.initCallWord = 0;
    EXPECT_FALSE(changes());

    model.instance.initCallWord = 1;
    model.instance.homotopyActive = 1;
    model.instance.homotopyLambda = 0.5;
    EXPECT_FALSE(changes());
    // Homotopy begins at 0, where the start values are wanted. At 0.5 they would overwrite what
    // has been solved on the way.
    model.instance.homotopyLambda = 0;
    EXPECT_TRUE(changes());
}
