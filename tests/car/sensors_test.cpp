/*
 * Poses and moves a chassis by writing its joints and frame directly, calls single sensor methods
 * and compares what they put on the chassis bus with known numbers. A pose goes through standAt,
 * which also restarts the searches for the points on the road; searchFrom restarts them again
 * after the road has changed or when the car stands far from the start. The road is a circle
 * around the origin that begins at (0, -7.625) in the direction of x. The last test runs the whole
 * model instead, to see the lap count change at an event.
 */
#include "body/body.h"
#include "control_bus.h"
#include "driver/driver.h"
#include "instance/sim_instance.h"
#include "road/road.h"
#include "state_of.h"
#include "whole_car.h"

// A chassis that the tests place and move over the road. Its sensors know it only by its motion.
class Sensors : public testing::Test {
protected:
    // The references below point into this model, so it must be declared, and thus built, before
    // them.
    WholeCar model;
    Road& road = model.car.road;
    VehicleMotion& motion = model.car.vehicle.motion;
    Frame& chassis = model.car.vehicle.chassisFrame;
    BodySensors& sensors = model.car.vehicle.body.sensors;
    Lap& lap = model.car.driver.senses.lap;
    const ChassisBus& shown = model.car.controlBus.chassisBus;
    ModelCallArguments call = model.arguments();

    Sensors() {
        model.parameters();
        motion.r0_start = {0, 0, 0};
        motion.startFrame = nullRotation().T;
        standAt({0, -7.625, 0.25}, 0, 0, 0);
    }
    void standAt(const Vector& place, double yaw, double roll, double pitch) {
        motion.prismatic_x.s = place.x;
        motion.prismatic_y.s = place.y;
        motion.prismatic_z.s = place.z;
        motion.revolute_z.phi = yaw;
        motion.revolute_x.phi = roll;
        motion.revolute_y.phi = pitch;
        motion.place();
        searchFrom(0);
    }
    // The start value has to lie near the car. It also carries whole laps: a start at 5 + 2 *
    // road.length ends in the third lap.
    void searchFrom(double s) {
        road.s_start = s;
        for (GroundCoordinates* point : sensors.onRoad) point->startValues(road);
        for (GroundCoordinates* point :
             std::initializer_list<GroundCoordinates*>{&motion.groundCoordinates, &lap})
            point->startValues(road);
    }
    Vector heights() const { return {shown.rideHeight_1, shown.rideHeight_2, shown.rideHeight_3}; }
};

TEST_F(Sensors, SeeTheRoadFromALeaningCar) {
    road.banking = 0.1;
    standAt({5, -6, 0.25}, 0.8, 0.05, -0.02);
    // The car stands at about s = 7.625 * atan2(5, 6) = 5.30, so the searches restart near there
    // instead of at the 0 from standAt.
    searchFrom(5);
    sensors.angles(call, road);
    // The road points 0.695 to the left here and the car 0.8, so it heads 0.105 down the banking.
    // That adds about 0.105 * 0.1 = 0.0105 to the pitch of 0.02. The banking of 0.1 adds to the
    // roll of 0.05, and the bus shows roll with the opposite sign.
    EXPECT_NEAR(shown.pitchAngle, -0.030461348, 5e-10);
    EXPECT_NEAR(shown.rollAngle, -0.149525550, 5e-10);

    sensors.heights(call, road);
    expectNear(heights(), {0.304518830, 0.156133620, 0.199891843}, 5e-10, "ride heights");
    EXPECT_NEAR(shown.rideHeight_4, 0.058130204, 5e-10);

    motion.watch(call, road);
    const GroundCoordinates& place = motion.groundCoordinates;
    expectNear({place.s, place.w, place.z}, {5.293770309, 0.173934278, 0.232939867}, 5e-10, "chassis");
}

TEST_F(Sensors, MeasureHeightsStraightDown) {
    sensors.rideHeight2.k2 = 0.5;
    standAt({2, -7, 0.3}, 0.4, 0.1, 0.05);
    sensors.heights(call, road);
    // The road is level at z = 0 here, so the expected heights are the z of the mounting points.
    // Only the second is halved, by its k2.
    const Vector right = position(chassis, sensors.r0RH_2), rear = position(chassis, sensors.r0RH_3);
    expectNear(heights(), {position(chassis, sensors.r0RH_1).z, right.z / 2, rear.z}, 1e-12, "ride heights");
}

TEST_F(Sensors, KnowHowTheCarLeans) {
    struct Case {
        double roll, pitch, shownRoll, shownPitch;
    };
    // Near zero the sign changes smoothly.
    for (const Case& c : {Case{0, 0, 0, 0}, Case{0.1, 0, -0.1, 0}, Case{0, 0.1, 0, 0.1},
                          Case{-0.001, 0, 0.001, 0}, Case{1e-5, 0, -5.511659713e-6, 0}}) {
        standAt({0, -7.625, 0.25}, 0.3, c.roll, c.pitch);
        sensors.angles(call, road);
        // A roll of 0.001 comes out in full but one of 1e-5 only to 0.55 of its size, so the
        // smoothing acts in a narrow band around zero.
        EXPECT_NEAR(shown.rollAngle, c.shownRoll, 5e-16) << c.roll;
        EXPECT_NEAR(shown.pitchAngle, c.shownPitch, 5e-16) << c.pitch;
    }
    standAt({0, -7.625, 0.25}, 0.3, 0.05, -0.02);
    // The motion keeps the sign of its own roll, where the bus turns it round, and leaves out the
    // yaw of 0.3.
    motion.watch(call, road);
    motion.anglesToRoad();
    expectNear(motion.angles, {0.05, -0.02, 0}, 1e-15, "angles to the road");
}

TEST_F(Sensors, FeelACurve) {
    const double speed = 5, turning = speed / 7.625;
    chassis.r_0.der = {speed, 0, 0};
    chassis.R.w = {0, 0, turning};
    const FrameAcceleration<double> a{{0, speed * turning, 0}, {0, 0, 0}};
    sensors.speedAndAcceleration(a);
    EXPECT_EQ(shown.longitudinalVelocity, 5);
    EXPECT_EQ(shown.longitudinalAcceleration, 0);
    EXPECT_NEAR(shown.lateralAcceleration, 3.278688525, 5e-10);

    // One metre behind the origin the sensor circles around it and feels turning squared, 0.656 *
    // 0.656 = 0.43, pointing forward.
    sensors.fixedTranslation_Body.r = {-1, 0, 0};
    sensors.speedAndAcceleration(a);
    EXPECT_NEAR(shown.longitudinalAcceleration, 0.429991938, 5e-10);

    // Turned to the left they show the way to the middle first.
    for (TurnedSensor* sensor :
         std::initializer_list<TurnedSensor*>{&sensors.velocitySensor, &sensors.accelerationSensor})
        sensor->fixedRotation.R_rel.T = planarRotation({0, 0, 1}, std::numbers::pi / 2).T;
    // The sensors' x axis is now the car's y axis. One metre behind the origin the car's turning
    // moves them to the right, hence -turning, and the forward speed appears as -5 along their own
    // y axis.
    sensors.speedAndAcceleration(a);
    EXPECT_NEAR(shown.longitudinalVelocity, -turning, 1e-15);
    EXPECT_NEAR(shown.longitudinalAcceleration, 3.278688525, 5e-10);
    EXPECT_NEAR(sensors.velocitySensor.v.variables[0], -speed, 1e-15);
}

// Against differences of their axes, while the car turns faster and faster.
TEST_F(Sensors, KnowHowTheirAxesTurn) {
    VelocitySensor& sensor = sensors.velocitySensor;
    sensor.fixedRotation.R_rel.T = planarRotation({1, 0, 0}, 0.4).T;
    const Vector axis{0.6, 0, 0.8};
    const auto axesAt = [&](double t) {
        // The angle, its rate 2 + 3 * t and its second derivative 3 belong together; change one
        // and the other two must follow.
        sensor.moveWith(planarRotation(axis, 0.3 + 2 * t + 1.5 * t * t, 2 + 3 * t), 3 * axis);
        return Matrix(sensor.R.T).e_y;
    };
    const double h = 1e-4;
    // The call for t = 0 has to be the last, since each call moves the sensor and the checks below
    // read the rates it leaves behind.
    const Vector before = axesAt(-h), after = axesAt(h), now = axesAt(0);
    expectNear(Matrix(sensor.rates.der).e_y, (after - before) / (2 * h), 1e-6, "first derivative");
    const Vector second = (after - 2 * now + before) / (h * h);
    EXPECT_NEAR(sensor.rates.der2.e_y.y, second.y, 1e-5);
    EXPECT_NEAR(sensor.rates.der2.e_y.z, second.z, 1e-5);
}

TEST_F(Sensors, TurnOverTheGroundAsFastAsTheCarWhenItLeans) {
    standAt({0, -7.625, 0.25}, 0.7, 0.1, 0);
    // R.w is given in the axes of the chassis, so a turn about the vertical is first brought into
    // them.
    chassis.R.w = chassis.R.T * Vector{0, 0, 1};
    sensors.angles(call, road);
    sensors.yaw(call, road);
    EXPECT_NEAR(shown.yawRate, std::cos(0.1), 1e-15);
    EXPECT_NEAR(shown.yawRate_G, 1, 1e-15);

    road.banking = 0.1;
    searchFrom(0);
    chassis.R.w = chassis.R.T * Vector{0, 0.2, 1};    // straight across the road, here at its foot
    sensors.yaw(call, road);
    sensors.show({{0, 0, 0}, {0, 0, 0}});
    const Real* w = sensors.w_G.variables;
    EXPECT_NEAR(w[0], 0, 1e-15);
    // The road's normal is (0, sin(0.1), cos(0.1)) here. The turn (0, 0.2, 1) has 0.0992 across
    // the road and 1.0150 along the normal.
    EXPECT_NEAR(w[1], 0.2 * std::cos(0.1) - std::sin(0.1), 1e-9);
    EXPECT_NEAR(shown.yawRate_G, 0.2 * std::sin(0.1) + std::cos(0.1), 1e-9);
}

// On its side the car has no place on the road that the search could find.
TEST_F(Sensors, FailWithoutMovingTheCar) {
    standAt({0, -7.625, 0.25}, 0, std::numbers::pi / 2, 0);
    // The cosine of pi / 2 is not quite zero in floating point, so the axis is set upright
    // exactly.
    chassis.R.T.e_y = {0, 0, 1};
    call.computedLevel = 1;
    EXPECT_THROW(motion.watch(call, road), ModelError);
    EXPECT_EQ(call.statusWord, 1);
    expectNear(chassis.r_0, {0, -7.625, 0.25}, 0, "r_0");
    expectNear(chassis.R.T.e_y, {0, 0, 1}, 0, "y axis");
}

TEST_F(Sensors, ShowWhereTheyAre) {
    road.banking = 0.1;
    const Vector place{5, -6, 0.25};
    standAt(place, 0.8, 0, 0);
    searchFrom(5);
    sensors.angles(call, road);
    sensors.yaw(call, road);
    sensors.show({{0, 0, 0}, {0, 0, 0}});
    // The normal stands on the surface right here, not quite square to it.
    const Vector onRoad = sensors.bodyAngles.groundCoordinates.rG_0;
    // The surface climbs by sin(0.1) for each metre outwards on the level. A normal tilted by 0.1
    // would be square to a slope of tan(0.1).
    EXPECT_NEAR(onRoad.z, (std::hypot(onRoad.x, onRoad.y) - 7.625) * std::sin(0.1), 1e-12);
    EXPECT_NEAR(sensors.yawRate.z, dot(place - onRoad, sensors.yawRate.groundCoordinates.n_z), 1e-12);
    expectNear(sensors.rideHeight3.e_spin, {-std::sin(0.8), std::cos(0.8), 0}, 1e-15, "axis");
}

TEST_F(Sensors, CountLaps) {
    road.banking = 0.1;
    standAt({5, -6, 0.25}, 0, 0, 0);
    searchFrom(5 + 2 * road.length);
    lap.count(call, road, chassis.r_0);
    EXPECT_NEAR(lap.w, 0.208247381, 5e-10);
    EXPECT_NEAR(lap.z, 0.230360797, 5e-10);
    EXPECT_EQ(lap.nLap, 3);
    EXPECT_NEAR(lap.sLap, 7.625 * std::atan2(5, 6), 1e-9);
}

// In calls of the whole model.
TEST(LapsInTheModel, ChangeAtEventsOnly) {
    ModelWithVectors model{carModel()};
    ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    Car& car = theCar().car;
    const Lap& lap = car.driver.senses.lap;
    const double radius = 10, length = radius * 2 * std::numbers::pi;
    car.road.radius = radius;
    car.vehicle.s_start = length - 0.1;
    model.settings.trace = Trace::events;
    ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    EXPECT_EQ(lap.nLap, 1);
    EXPECT_NEAR(lap.sLap, length - 0.1, 1e-9);
    EXPECT_NEAR(car.vehicle.motion.groundCoordinates.s, length - 0.1, 1e-9);
    // Only the sign of this value counts: it must flip when the car passes the line.
    const bool lineAhead = model.Z[233] > 0;

    stateOf(model, car.vehicle.motion.prismatic_x.s) = 0.3;
    // Between events the count stands still, so sLap runs on past the length of the road until the
    // event below takes off the full lap.
    ASSERT_EQ(model.evaluateAnew(Demand::auxiliaries), 0);
    EXPECT_EQ(lap.nLap, 1);
    EXPECT_GT(lap.sLap, length);
    EXPECT_NE(model.Z[233] > 0, lineAhead);

    std::string log;
    simInstance().log.messageCallback = [&](int, const std::string& text) {
        log += text;
        return 0;
    };
    ASSERT_EQ(model.evaluateAnew(Demand::event), 0);
    // The callback holds a reference to the local log, so it must be gone before this test
    // returns.
    simInstance().log.messageCallback = {};
    EXPECT_NE(log.find("integer( 0.015915494309189534*driver.senses.lap.s) became 1"), std::string::npos)
        << log;
    EXPECT_EQ(lap.nLap, 2);
    // A straight step of 0.3 along the tangent covers 10 * atan(0.03) = 0.29991 of the circle. The
    // car began 0.1 before the line, which leaves 0.19991.
    EXPECT_NEAR(lap.sLap, radius * std::atan(0.3 / radius) - 0.1, 1e-9);
}
