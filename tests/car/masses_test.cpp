/*
 * Evaluates the whole car at rest and in motion and checks the values it shows: masses and centres
 * of mass, inertias, marker shapes, arrows, angles and warnings. The fixture initializes the model
 * once, after which a test writes states directly, calls evaluate() and reads the results from the
 * same car object. Some tests compare with fixed numbers, others with a second way to reach the
 * same value. The powertrain test instead drives complete runs and compares their wheel loads.
 */
#include "body/body.h"
#include "body/vehicle_motion.h"
#include "car_drive.h"
#include "control_bus.h"
#include "engine/accessory_drive.h"
#include "engine/engine.h"
#include "instance/sim_instance.h"
#include "state_of.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "suspension/subframe.h"
#include "system/total_mass.h"
#include "transmission/transmission.h"
#include "values.h"
#include "wheels/wheel.h"

// What is known of the whole car once it stands: its masses, and what it shows of its frames.
class ShownCar : public testing::Test {
protected:
    // Has to stand before the references below, which lead into the car that belongs to this
    // model.
    ModelWithVectors model{carModel()};
    Car& car = theCar().car;
    Vehicle& vehicle = car.vehicle;

    // Runs before each test. If the initialization fails, the assertion ends the set-up and the
    // test body is skipped.
    void SetUp() override {
        letGoOfTheWheel(model);
        ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    }

    double& state(const Real& variable) { return stateOf(model, variable); }
    // Turns and moves everything.
    void swing() {
        // These lines change states and nothing else. Frames and sums keep their old values until
        // evaluate() is called.
        state(vehicle.motion.revolute_x.phi) = 0.1;
        state(vehicle.motion.revolute_y.phi) = -0.2;
        state(vehicle.motion.revolute_z.phi) = 2;
        state(vehicle.motion.revolute_x.w) = 0.3;
        state(vehicle.motion.revolute_z.w) = -1;
        state(vehicle.motion.prismatic_y.s) = 0.5;
        state(vehicle.motion.prismatic_x.v) = 7;
    }
    void swingLinkages() {
        // Gives the linkages different motions. The first turns by 0.05 * 0.5 = 0.025 and gets a
        // speed of -0.75; the second turns by -0.0375 and gets 1.125. The angle uses w before it
        // is changed, and the speed uses it after.
        double w = 0.5;
        for (SuspensionLinkage* linkage : vehicle.linkages) {
            state(linkage->lowerControlArmMounts.joint_1.motion.phi) += 0.05 * w;
            state(linkage->lowerControlArmMounts.joint_1.motion.w) = w = -1.5 * w;
        }
    }
    // A failed assertion leaves this helper but not the test that called it, so later checks would
    // still run.
    void evaluate() { ASSERT_EQ(model.evaluateAnew(Demand::auxiliaries), 0); }
};

// Centres and inertias are in the axes of the car. Those of the whole car have wider tolerances
// than those of the engine and the body.
TEST_F(ShownCar, KnowsItsMasses) {
    const SystemMass &engine = vehicle.engine.systemMass, &body = vehicle.body.systemMass;
    EXPECT_NEAR(car.totalMass.m, 228.3, 1e-9);
    expectNear(car.totalMass.r_cm, {-0.891374, 0.023578, 0.018404}, 2e-6, "car");
    const Matrix inertia = car.totalMass.I_cm;
    expectNear({inertia.e_x.x, inertia.e_y.y, inertia.e_z.z}, {30.965, 71.342, 82.655}, 0.02, "its inertia");
    EXPECT_NEAR(inertia.e_x.y, 1.329, 0.02);
    EXPECT_EQ(engine.m, 36);
    expectNear(engine.r_cm, {-1.2, 0.066667, 0.02}, 5e-7, "engine");
    expectNear({engine.I.e_x.x, engine.I.e_y.y, engine.I.e_z.z}, {0.78, 0.66, 0.78}, 1e-12, "its inertia");
    EXPECT_NEAR(body.m, 131.4, 1e-12);
    expectNear(body.r_cm, {-0.840361, 0.007479, 0.025875}, 5e-7, "body");
    expectNear({body.I.e_x.x, body.I.e_y.y, body.I.e_z.z}, {7.58991, 24.14045, 25.06631}, 5e-6,
               "its inertia");
}

// Wherever the car is. Only the centre's place in the world goes along.
TEST_F(ShownCar, WeighsTheSameEverywhere) {
    // Copies, not references, because evaluate() writes new values into the same variables. The
    // linkages are left where they are, since moving them would shift the centre within the car.
    const Vector centre = car.totalMass.r_cm;
    const Matrix inertia = car.totalMass.I_cm, wheel = vehicle.wheel_2.systemMass.I_ref;
    swing();
    evaluate();
    expectNear(car.totalMass.r_cm, centre, 1e-12, "centre");
    const Matrix now = car.totalMass.I_cm, wheelNow = vehicle.wheel_2.systemMass.I_ref;
    expectNear(now.e_x, inertia.e_x, 1e-10, "x");
    expectNear(now.e_y, inertia.e_y, 1e-10, "y");
    expectNear(now.e_z, inertia.e_z, 1e-10, "z");
    expectNear(wheelNow.e_x, wheel.e_x, 1e-12, "wheel");
    expectNear(car.totalMass.marker.r_cm_0, position(vehicle.chassisFrame, centre), 1e-12, "place");
}

TEST_F(ShownCar, MarksItsCentresOfMass) {
    swing();
    evaluate();
    const Shape &ofCar = car.totalMass.marker.cog, &ofEngine = vehicle.engine.systemMass.marker.cog;
    EXPECT_EQ(ofCar.length, 0.15);
    EXPECT_EQ(ofCar.Material, 9900006);
    // The marker's origin lies half its size before the centre along the x axis of the world, even
    // when the car is turned: 0.03 is half of the height 0.06 checked below.
    expectNear(ofEngine.rvisobj + Vector{0.03, 0, 0},
               position(vehicle.chassisFrame, vehicle.engine.systemMass.r_cm), 1e-12, "engine");
    EXPECT_EQ(ofEngine.height, 0.06);
    EXPECT_EQ(ofEngine.Material, 9999006);
    // A group without mass has a marker of no size.
    EXPECT_EQ(vehicle.frontSubframe.systemMass.m, 0);
    EXPECT_EQ(vehicle.frontSubframe.systemMass.marker.cog.width, 0);
}

// Values that nothing but results needs, as sums of others.
TEST_F(ShownCar, ShowsWhatFollowsFromOtherValues) {
    using Sum = std::vector<std::pair<double, std::string>>;
    const std::string linkage = "vehicle.frontAxle.leftLinkage.", brake = "vehicle.brakes.brake_1.",
                      wheel = "vehicle.wheel_1.", force = wheel + "forceApplication.",
                      joint = linkage + "lowerControlArmMounts.joint_1.motion.",
                      link = "vehicle.rearAxle.inboardSuspension.antiRoll.jointUPSPR1.",
                      arrow = "vehicle.driveline.rearDifferential.torque.",
                      frame = "vehicle.body.visualiser.carLineCoordinate.",
                      pitch = "vehicle.motion.revolute_y.R_rel.";
    // Each case names a value and the factors and terms that have to add up to it. The first says
    // that the torsion bar's twist is the rocker angle less the adjuster's constant.
    const std::pair<std::string, Sum> cases[] = {
        {linkage + "rockerPushrod.torsionBar.phi_rel",
         {{1, "controlBus.frontSuspensionBus.quarterCarBus_L.rockerAngle"},
          {-1, linkage + "rockerPushrod.adjuster.const.k"}}},
        {linkage + "lowerControlArmMounts.stiffness.phi_rel",
         {{1, joint + "phi"}, {-1, joint + "fixed.phi0"}}},
        {brake + "brake.friction.der(w_rel)",
         {{1, brake + "torqueReaction.flange_b.der(phi, 2)"}, {-1, wheel + "rim.mass.der(w)"}}},
        {force + "resolveForcesAndTorques.r_0[2]",
         {{1, wheel + "systemMass.frame_resolve.r_0[2]"}, {-1, force + "forceXYZ.r_0[2]"}}},
        {link + "rod2.frame_a.t[3]", {{1, link + "frame_ib.t[3]"}, {-1, link + "revolute.frame_b.t[3]"}}},
        {arrow + "arrow.r_head[2]", {{-1, arrow + "t_in_m[2]"}}},
        {pitch + "der(T[1, 3], 2)", {{-1, pitch + "der(T[3, 1], 2)"}}},
        {frame + "y_label.lines[2, 2, 2]", {{0.75, frame + "scaledLabel"}}}};

    // Both parameters are set away from zero and need a new initialization to take effect. The car
    // is swung after that, so that the evaluation sees the states set here.
    valueIn(model.DP, vehicle.frontAxle.setup.left.preload_8) = 0.03;
    valueIn(model.DP, vehicle.frontAxle.leftLinkage.lowerControlArmMounts.joint_1.motion.phi0) = 0.05;
    ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    swing();
    swingLinkages();
    evaluate();
    const Declarations& declarations = theCar().declarations;
    std::map<std::string, double> values;
    // Names and values share one index. The table is filled after evaluate() and holds copies.
    for (size_t i = 0; i < declarations.variables.size(); i++)
        values[std::string(declarations.record(i).name)] = declarations.value(i);
    for (const auto& [name, sum] : cases) {
        double expected = 0;
        // at() throws on an unknown name, so a misspelled term fails the test and does not count
        // as zero.
        for (const auto& [factor, term] : sum) expected += factor * values.at(term);
        // Two zeros would agree without proving anything, so each sum must have a value. It also
        // keeps the relative tolerance below from shrinking to nothing.
        EXPECT_NE(expected, 0) << name;
        EXPECT_NEAR(values.at(name), expected, 1e-12 * std::abs(expected)) << name;
    }
}

TEST_F(ShownCar, DrawsTheAxesOfBodiesAtTheirCentres) {
    swing();
    evaluate();
    for (RigidBody* body : vehicle.rearAxle.rightLinkage.bodies()) {
        // The centre is stored in the axes of the car, so it goes through the chassis frame before
        // it is compared with the drawn frame in the world.
        const Vector centre = position(vehicle.chassisFrame, body->addToTotal.r_cm_Sys);
        expectNear(body->inertiaFrame.r_0, centre, 1e-12, nameOf(*body).c_str());
    }
    const RigidBody& driver = vehicle.body.mass.driver;
    expectNear(driver.originFrame.r_0, position(vehicle.chassisFrame, vehicle.body.mass.rCMDriver), 1e-12,
               "driver");
    expectNear(driver.v_0, velocity(vehicle.chassisFrame, vehicle.body.mass.rCMDriver), 1e-12, "its speed");
}

// The two ends of a rod are reached along different ways through the mechanism. The linkages move
// as well, so that the rods also turn against the car.
TEST_F(ShownCar, KeepsTrackrodsAndDropLinksStraight) {
    swing();
    swingLinkages();
    evaluate();
    const AntiRollBar& bar = vehicle.rearAxle.inboardSuspension.antiRoll;
    for (const UniversalSpherical* rod : std::initializer_list<const UniversalSpherical*>{
             &vehicle.frontAxle.leftLinkage.trackrod.trackrod,
             &vehicle.frontAxle.rightLinkage.trackrod.trackrod,
             &vehicle.rearAxle.leftLinkage.trackrod.trackrod,
             &vehicle.rearAxle.rightLinkage.trackrod.trackrod, &bar.jointUPSPR.rod1, &bar.jointUPSPR1.rod1}) {
        // From one end the rod runs its full length along its direction, in its own frame. The far
        // end must lie there and also move with that point, which the check of the speeds shows.
        const Vector end = rod->rodLength * rod->eRod_ia;
        expectNear(rod->r0_b, position(rod->frame_ia, end), 1e-9, nameOf(*rod).c_str());
        expectNear(rod->r0_b.der, velocity(rod->frame_ia, end), 1e-9, "its speed");
    }
}

TEST_F(ShownCar, ShowsHowHubsAndArmsStand) {
    const SuspensionLinkage &left = vehicle.frontAxle.leftLinkage, &right = vehicle.rearAxle.rightLinkage;
    expectNear(left.summary.phihub, {0.035522, -0.034938, 0.017453}, 5e-7, "front left");
    expectNear(right.summary.phihub, {-0.017453, -0.000057, 0.003490}, 5e-7, "rear right");
    const Vector hub = left.summary.rhub;
    swing();
    evaluate();
    // The angles are measured against the car, so turning the car must leave them unchanged.
    expectNear(left.summary.phihub, {0.035522, -0.034938, 0.017453}, 5e-7, "turned");
    expectNear(left.summary.rhub, hub, 1e-12, "its place");

    const MountJoint& joint = left.lowerControlArmMounts.joint_1;
    // Turns about x, y and z, one after the other, lead from the mount to the arm. Two matching
    // axes suffice, because the third is at right angles to both.
    const Matrix arm = axesRotations({1, 2, 3}, joint.relativeAngles.angles).T * joint.frame_a.R.T;
    expectNear(arm.e_x, left.lowerControlArm.frame.R.T.e_x, 1e-12, "arm's x axis");
    expectNear(arm.e_y, left.lowerControlArm.frame.R.T.e_y, 1e-12, "arm's y axis");
}

TEST_F(ShownCar, ShowsHowItsSensorStands) {
    AccelerationSensor& sensor = vehicle.body.sensors.accelerationSensor;
    // The sensor is turned on its mount by 0.5 about z, so its own axes and those of the chassis
    // give different readings.
    sensor.fixedRotation.R_rel = planarRotation({0, 0, 1}, 0.5);
    const Orientation chassis = axesRotations({1, 2, 3}, {0.1, 0.2, -0.3});
    // Called directly with made-up values, without evaluating the model. The reading is in chassis
    // axes: a 1 along x becomes cos(0.5) along the sensor's x and -sin(0.5) along its y, while z
    // keeps its 2.
    sensor.showAxes(chassis, {1, 0, 2});
    expectNear(sensor.rates.z_a, {std::cos(0.5), -std::sin(0.5), 2}, 1e-15, "along its axes");
    expectNear(sensor.z_0, transpose(chassis.T) * Vector{1, 0, 2}, 1e-15, "in the world");
    // The turn of the mount is about the last axis of the sequence, so it simply adds to the third
    // angle: -0.3 + 0.5 = 0.2.
    expectNear(sensor.angles, {0.1, 0.2, 0.2}, 1e-15, "angles");
}

TEST_F(ShownCar, ShowsForcesAsArrows) {
    ForceArrow& arrow = vehicle.wheel_1.forceApplication.forceXYZ;
    arrow.scale = 1000;
    // The frame's x axis points along y of the world and its y axis along -x, so a mix-up of the
    // two sets of axes would be noticed.
    const Orientation turned{{{0, 1, 0}, {-1, 0, 0}, {0, 0, 1}}};
    arrow.point({1, 2, 3}, turned, {-500, 100, 0});
    // Force divided by scale: -500 / 1000 = -0.5 and 100 / 1000 = 0.1. The head takes 0.15 of the
    // first and leaves 0.35 for the line. The second is shorter than 0.15, so it is all head and
    // has no line.
    expectNear(arrow.length, {-0.5, 0.1, 0}, 1e-15, "length");
    expectNear(arrow.headLength, {0.15, 0.1, 0}, 1e-15, "head");
    expectNear(arrow.lineLength, {0.35, 0, 0}, 1e-15, "line");
    // The head starts where the line ends. The force is negative, so that is 0.35 back along y: 2
    // - 0.35 = 1.65. In the next check the line has no length and the head stays at the foot of
    // the arrow.
    expectNear(arrow.x.head.r, {1, 1.65, 3}, 1e-15, "x");
    expectNear(arrow.y.head.r, {1, 2, 3}, 1e-15, "y");

    // Works out the directions of the shapes, so it has to run before they are read.
    car.shapes.place();
    expectNear(arrow.x.line.rxvisobj, {0, -1, 0}, 1e-15, "against the axis");
    expectNear(arrow.y.head.rxvisobj, {-1, 0, 0}, 1e-15, "along the axis");
    // Without a force the arrow has no direction of its own. What is expected is (0, 1, 0), the
    // same as the frame's x axis.
    expectNear(arrow.z.head.rxvisobj, {0, 1, 0}, 1e-15, "without force");
    EXPECT_NEAR(arrow.y.head.width, 0.06, 1e-15);
}

// Engine and gearbox are heavy where their data say it: the rear wheels carry more when they lie farther
// back.
TEST(CarOnItsWheels, CarriesItsPowertrainWhereItIs) {
    struct Loads {
        double rear = 0, wheelbase;
    };
    const auto loadsWith = [](const std::map<std::string, double>& parameters) {
        // Every call is a complete run of its own. What is needed from the car is copied into
        // loads, because the drive ends with the call.
        CarDrive drive({.stopTime = 1.5, .interval = 0.02, .parameters = parameters});
        const Vehicle& vehicle = theCar().car.vehicle;
        Loads loads;
        while (drive.next()) {
            // The first 0.5 s are left out to let the car settle. The remaining second has 50
            // samples at 0.02 s, so dividing by 50 makes the sum a mean.
            if (drive.time() > 0.5)
                loads.rear += (vehicle.wheel_3.bus.tyreForces.fz + vehicle.wheel_4.bus.tyreForces.fz) / 50;
        }
        // The distance in the ground plane between two wheels on the same side, whatever the
        // heading of the car.
        loads.wheelbase = std::hypot(vehicle.wheel_1.carrier.r_0.x - vehicle.wheel_3.carrier.r_0.x,
                                     vehicle.wheel_1.carrier.r_0.y - vehicle.wheel_3.carrier.r_0.y);
        return loads;
    };
    const Loads declared = loadsWith({});
    for (const auto& [centre, mass] : {std::pair{"vehicle.engine.engineBlock.rCM[2]", 30},
                                       {"vehicle.transmission.housing.body.r_CM[2]", 10}}) {
        const double more = loadsWith({{centre, 0.3}}).rear - declared.rear;
        // Moving 30 kg by 0.3 m shifts a moment of 30 * 9.81 * 0.3 = 88.3, and dividing it by the
        // wheelbase gives the load that goes to the rear. This takes 0.3 as the whole shift, so
        // the declared centre has to be zero there. A negative change fails too, as the tolerance
        // would be negative.
        EXPECT_NEAR(more, mass * 9.81 * 0.3 / declared.wheelbase, 0.1 * more) << centre;
    }
}

// The gearbox may lie 0.1 m beside the end of the clutch.
TEST_F(ShownCar, WarnsOnceWhenTheGearboxIsOutOfPlace) {
    std::string messages;
    // The callback writes to a local variable, so it has to be removed before the test ends.
    simInstance().log.messageCallback = [&](int, const std::string& text) {
        messages += text;
        return 0;
    };
    const auto warnings = [&] {
        int count = 0;
        // Going on one place past each match is what ends the loop; otherwise the same match would
        // be found again and again.
        for (size_t at = 0; (at = messages.find("distance between connectors", at)) != std::string::npos;
             at++)
            count++;
        return count;
    };
    Real& y = vehicle.transmission.offset.y;
    const double declared = y;
    // 0.29 and 0.31 lie on either side of the permitted offset, so the pair also pins down where
    // the limit is.
    y = 0.29;
    EXPECT_EQ(model.evaluate(Demand::initialization), 0);
    EXPECT_EQ(warnings(), 0);
    y = 0.31;
    EXPECT_EQ(model.evaluate(Demand::initialization), 0);
    // The gearbox is still out of place at this event, but the count must stay at one.
    model.evaluateAnew(Demand::event);
    EXPECT_EQ(warnings(), 1) << messages;
    EXPECT_NE(messages.find("at time 0"), std::string::npos);
    EXPECT_NE(messages.find("Manual Transmission, Gearset, Break Loop"), std::string::npos);
    // The two conditions are kept apart: the offset must fail the check of the distance and leave
    // that of the bearing fulfilled.
    EXPECT_TRUE(vehicle.transmission.gearset.bearingCheck.condition);
    EXPECT_FALSE(vehicle.transmission.gearset.distanceCheck.condition);
    y = declared;
    simInstance().log.messageCallback = {};
}
