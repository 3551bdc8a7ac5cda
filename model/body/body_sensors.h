/*
 * Declares the sensors on the chassis together with the variables they show. BodySensors owns a
 * velocity sensor, an acceleration sensor, two sensors that look at the road under the reference
 * point and four ride height sensors, and refers to a frame and a bus that it does not own.
 * Signals of the bus are not stored a second time; the Elements members hold just the components
 * that the bus lacks. The tables heightSensors and onRoad refer to members of the same object, so
 * it must stay where it was built.
 */
#pragma once
#include "control_bus.h"
#include "mechanics/cut_load.h"
#include "mechanics/fixed_rotation.h"
#include "mechanics/fixed_translation.h"
#include "mechanics/moving_point.h"
#include "mechanics/orientation_rates.h"
#include "road/ground_coordinates.h"
#include "road/road_number.h"

struct Joint;

// How axes that are turned against the chassis move with it.
struct TurnedAxes : FrameRates {
    using FrameRates::FrameRates;
    // The label makes this the first derivative of w in the same frame.
    RealVector z_a{Label("w").der(1), frameTurning};
};

// Sensor whose axes are turned against the chassis.
struct TurnedSensor : Component {
    // One text serves R and the rates, so the rotation and its derivatives appear under the same
    // frame. The derived sensors pass the frame inside their transformation.
    TurnedSensor(const Name& name, const char* axes) : Component(name), R(axes), rates(axes) {}

    Real angle{"angle", "Angle about the axis [rad|deg]", parameter(0)};
    RealVector anglesSensor{"anglesSensor", "Angles about the axes [deg]", parameter(0.0)};
    FixedRotationInDegrees fixedRotation{"fixedRotation", FixedRotationInDegrees::RotationTypes::aboutAxis,
                                         computed()};

    // its axes in the world
    RealOrientation R;
    TurnedAxes rates;

    void rotate();
    // Uses the fixed rotation, so rotate must have run before.
    void moveWith(const Orientation& chassis, const Vector& z_a);
};

struct AccelerationSensor : TurnedSensor {
    explicit AccelerationSensor(const Name& name)
        : TurnedSensor(name, "transformVector_a.basicTransformVector.frame_a.R") {}

    Real guessAngle1{"guessAngle1", "Guess of the first angle [rad|deg]", parameter(0)};
    // dependentParameters copies guessAngle1 into it, and showAxes works with the copy.
    Real absoluteGuessAngle1{"absoluteAngles.guessAngle1", "Guess of the first angle [rad|deg]"};

    // how it turns in the world
    IntegerVector sequence{"absoluteAngles.sequence", "Axes of the angles",
                           constant(1, 2, 3, {.min = 1, .max = 3})};
    RealVector angles{"absoluteAngles.angles", "Angles against the world [rad|deg]"};
    RealVector z_0{"transformVector_z.basicTransformVector.r_in",
                   "Angular acceleration, resolved in world frame [rad/s2]"};
    RealVector w_0{"w_0", "Angular velocity, resolved in world frame [rad/s]"};

    // what it measures beside the signals of the bus
    RealVector a_0{"transformVector_a.basicTransformVector.r_in",
                   "Acceleration of the reference point, resolved in world frame [m/s2]"};
    // Only z is stored; x and y go to the bus as longitudinal and lateral acceleration.
    Elements<3> a{"a", "Acceleration of the reference point along the sensor's axes [m/s2]"};

    // displayed
    Real arrowDiameter{"arrowDiameter", "Diameter of arrow [m]"};
    Real rotationWidth{"fixedRotation.width", "Width of shape [m]"};
    Real rotationHeight{"fixedRotation.height", "Height of shape [m]"};

    // Also turns the sensor's axes, so rotate need not be called separately.
    void dependentParameters(const World& world);
    void showAxes(const Orientation& chassis, const Vector& z_a);
};

struct VelocitySensor : TurnedSensor {
    explicit VelocitySensor(const Name& name)
        : TurnedSensor(name, "transformAbsoluteVector.basicTransformVector.frame_a.R") {}
    RealVector v_0{"transformAbsoluteVector.basicTransformVector.r_in",
                   "Velocity of the reference point, resolved in world frame [m/s]"};
    // Only y and z are stored; x is the longitudinal velocity on the bus.
    Elements<2, 3> v{"v", "Velocity of the reference point along the sensor's axes [m/s]"};
};

// Distance from a point of the chassis to the road.
struct RideHeight : Component {
    RideHeight(const Name& name, int system)
        : Component(name), groundCoordinates("groundCoordinates", {0, system, Demand::auxiliaries}) {}

    Boolean includeRoughness{"includeRoughness", "=true to include the road's roughness", parameter(false)};
    Real k1{"add_Roughness.k1", "Share of the roughness [1]"};
    // heights multiplies the distance by this: with 0.5, a distance of 0.3 m gives 0.15 on the
    // bus.
    Real k2{"add_Roughness.k2", "Share of the distance [1]", parameter(1)};
    // The search and the roughness have a number each, and dependentParameters enters both into
    // the road.
    RoadNumber number{"groundCoordinates"}, roughnessNumber{"roughnessOffset"};
    GroundCoordinates groundCoordinates;
    RealVector r0{"groundCoordinates.r0", "Position of the sensor, resolved in world frame [m]"};
    Real z{"groundCoordinates.z", "Distance to the road's surface [m]"};

    // displayed
    PointMotion mount{"MountingFrame.r_0"};
    RealVector e_spin{"groundCoordinates.e_spin", "Axis across the chassis, resolved in world frame [1]"};
};

// Angles or rates of the chassis against the road under its reference point.
struct RoadSensor : RoadNumber {
    RoadSensor(const Name& name, int system)
        : RoadNumber(name), groundCoordinates("groundCoordinates", {0, system, Demand::auxiliaries}) {}

    GroundCoordinates groundCoordinates;
    static constexpr const char* normal = "Normal of the road, resolved in world frame [1]";
    // Both repeat the normal that the search found. groundCoordinates is declared above them
    // because members are built in order of declaration.
    RealVector normalAtPoint{"normal.n_z", normal, sameAs(groundCoordinates.n_z)};
    RealVector normalAtPosition{"position.n_z", normal, sameAs(groundCoordinates.n_z)};

    // displayed
    Real z{"groundCoordinates.z", "Distance to the road's surface [m]"};
};

// Sensors on the chassis.
struct BodySensors : Component {
    BodySensors(const Name& name, Frame& chassis, ChassisBus& bus)
        : Component(name), chassis(chassis), bus(bus) {}
    // Held by reference, so the frame and the bus must outlive this object.
    Frame& chassis;
    ChassisBus& bus;

    // places, resolved in chassisFrame
    RealVector r0Body{"r0Body", "Reference point of the body [m]", parameter(0.0)};
    // The two pairs lie 2.3 m apart in x, and within a pair the sensors sit at y = 0.5 and y =
    // -0.5.
    RealVector r0RH_1{"r0RH_1", "Ride height sensor 1 [m]", parameter(0, 0.5, 0)};
    RealVector r0RH_2{"r0RH_2", "Ride height sensor 2 [m]", parameter(0, -0.5, 0)};
    RealVector r0RH_3{"r0RH_3", "Ride height sensor 3 [m]", parameter(-2.3, 0.5, 0)};
    RealVector r0RH_4{"r0RH_4", "Ride height sensor 4 [m]", parameter(-2.3, -0.5, 0)};

    // components
    VelocitySensor velocitySensor{"velocitySensor"};
    AccelerationSensor accelerationSensor{"accelerationSensor"};
    Bar fixedTranslation_Body{"fixedTranslation_Body"};
    // The six sensors that search the road have the system numbers 13 to 18, with none used twice.
    RoadSensor bodyAngles{"bodyAngles", 13};
    // angles sets it; yaw and show then work with the same place.
    RealVector r0{"bodyAngles.r0", "Position of the reference point, resolved in world frame [m]"};
    RoadSensor yawRate{"yawRate", 18};
    RealOrientation ground{"yawRate.R_ground"};
    // The third component is yawRate_G on the bus.
    Elements<1, 2> w_G{"yawRate.w_G", "Angular velocity along the road and across it [rad/s]"};
    RideHeight rideHeight1{"rideHeight1", 14};
    Bar fixedTranslation_RH1{"fixedTranslation_RH1"};
    RideHeight rideHeight2{"rideHeight2", 15};
    Bar fixedTranslation_RH2{"fixedTranslation_RH2"};
    RideHeight rideHeight3{"rideHeight3", 16};
    Bar fixedTranslation_RH3{"fixedTranslation_RH3"};
    RideHeight rideHeight4{"rideHeight4", 17};
    Bar fixedTranslation_RH4{"fixedTranslation_RH4"};

    // The members are references, so a loop over the const table can still write to the sensor,
    // the bar and the bus.
    struct HeightSensor {
        RideHeight& sensor;
        const RealVector& place;
        Bar& mount;
        Real& result;
    };
    // Row n must join the sensor, place, bar and bus signal of the same number, because the loops
    // rely on the rows alone.
    const std::array<HeightSensor, 4> heightSensors{
        {{rideHeight1, r0RH_1, fixedTranslation_RH1, bus.rideHeight_1},
         {rideHeight2, r0RH_2, fixedTranslation_RH2, bus.rideHeight_2},
         {rideHeight3, r0RH_3, fixedTranslation_RH3, bus.rideHeight_3},
         {rideHeight4, r0RH_4, fixedTranslation_RH4, bus.rideHeight_4}}};

    std::array<GroundCoordinates*, 6> onRoad{&bodyAngles.groundCoordinates,  &yawRate.groundCoordinates,
                                             &rideHeight1.groundCoordinates, &rideHeight2.groundCoordinates,
                                             &rideHeight3.groundCoordinates, &rideHeight4.groundCoordinates};

    void dependentParameters(const World& world);

    // They measure.
    void speedAndAcceleration(const FrameAcceleration<double>& a);
    // Sets r0, so it comes before yaw.
    void angles(ModelCallArguments& call, const Road& road);
    void heights(ModelCallArguments& call, const Road& road);
    void yaw(ModelCallArguments& call, const Road& road);
    void lookAtRoad(ModelCallArguments& call, const Road& road);    // all three

    void show(const FrameAcceleration<double>& ofChassis);

    void nameJoints(const Joint& chassis);

private:
    void nameSensorAxes(const Joint& point);
    void nameRoadSensors(const Joint& point);
};
