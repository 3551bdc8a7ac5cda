/*
 * Groups the exchanged signals by system, with nested components where a system has parts of its
 * own, such as a wheel with its belt, contact, hub and tyre forces. ControlBus joins the groups
 * and adds some single signals of tank and transmission. Members are constructed in the order of
 * their declaration, so moving a line or inserting one moves the outputs after it. Two arrays of
 * pointers let other code go through wheel speeds and suspension corners by index; they add no
 * signals of their own.
 */
#pragma once
#include "variables/variables.h"

// Signals that the car's systems exchange. They are the outputs of the model, in this order.

struct WheelBus : Component {
    using Component::Component;

    // Three single signals instead of a vector, so that each has its own name and place among the
    // outputs.
    struct BeltConnector : Component {
        using Component::Component;
        Real w_x{"w_x", "X-component of tyre belt rotational speed vector [rad/s]", output()};
        Real w_y{"w_y", "Y-component of tyre belt rotational speed vector [rad/s]", output()};
        Real w_z{"w_z", "Z-component of tyre belt rotational speed vector [rad/s]", output()};
    } beltConnector{"beltConnector"};
    struct ContactPoint : Component {
        using Component::Component;
        // Starts as false and is discrete: it changes in steps, unlike the continuous signals
        // around it.
        Boolean contact{"contact", "=true if the tyre touches the road", output(false, {.discrete = true})};
        Real gamma{"gamma", "Inclination (wheel camber angle) [rad|deg]", output()};
        Real mue{"mue", "Friction coefficient of the road [1]", output()};
        Real penetrationDepth{"penetrationDepth", "Wheel-ground indentation [m]", output()};
        Real penetrationVelocity{"penetrationVelocity", "Velocity of compression [m/s]", output()};
        Real spinVelocity{"spinVelocity", "Spin velocity of rim [rad/s]", output()};
        // A distance, not to be confused with effectiveRadius among the tyre forces, which is a
        // value of its own.
        Real tyreRadius{"tyreRadius", "Tyre radial distance to ground contact point [m]", output()};
        Real v_x{"v_x", "Contact patch velocity in heading direction [m/s]", output()};
        Real v_y{"v_y", "Contact patch velocity in lateral direction [m/s]", output()};
    } contactPoint{"contactPoint"};
    struct HubData : Component {
        using Component::Component;
        Real phi{"phi", "Rotation angle of rim [rad|deg]", output()};
        Real w{"w", "Wheel rotational speed [rad/s]", output()};
    } hubData{"hubData"};
    struct TyreForces : Component {
        using Component::Component;
        Real alpha{"alpha", "Lateral slip angle [rad|deg]", output()};
        // The slip angle at which the lateral force peaks, not a bound: alpha can go beyond it
        // when the tyre slides. The same holds for kappaMax and kappa.
        Real alphaMax{"alphaMax", "Slip angle for peak lateral effort [rad|deg]", output()};
        Real effectiveRadius{"effectiveRadius", "Effective radius [m]", output()};
        Real fx{"fx", "Wheel contact force in longitudinal direction [N]", output()};
        Real fy{"fy", "Wheel contact force in lateral direction [N]", output()};
        Real fz{"fz", "Wheel contact force in normal direction [N]", output()};
        Real fz_external{"fz_external", "External vertical force [N]", output()};
        Real kappa{"kappa", "Longitudinal slip ratio", output()};
        Real kappaMax{"kappaMax", "Slip ratio for peak tractive effort", output()};
        // The torques are about the same three directions as fx, fy and fz, so tz is the one about
        // the normal of the road.
        Real tx{"tx", "Wheel contact torque in longitudinal direction [N.m]", output()};
        Real ty{"ty", "Wheel contact torque in lateral direction [N.m]", output()};
        Real tz{"tz", "Wheel contact torque in normal direction [N.m]", output()};
    } tyreForces{"tyreForces"};
};

struct BrakesBus : Component {
    using Component::Component;
    Real wheelSpeed_1{"wheelSpeed_1", "Speed of front left wheel [rad/s]", output()};
    Real wheelSpeed_2{"wheelSpeed_2", "Speed of front right wheel [rad/s]", output()};
    Real wheelSpeed_3{"wheelSpeed_3", "Speed of rear left wheel [rad/s]", output()};
    Real wheelSpeed_4{"wheelSpeed_4", "Speed of rear right wheel [rad/s]", output()};
    // Index 0 is wheelSpeed_1, front left, and index 3 is wheelSpeed_4, rear right. The pointers
    // lead to the members of this very object; in a copy they would still lead to the original.
    const std::array<Real*, 4> wheelSpeeds{&wheelSpeed_1, &wheelSpeed_2, &wheelSpeed_3, &wheelSpeed_4};
};

struct ChassisBus : Component {
    using Component::Component;
    Real lateralAcceleration{"lateralAcceleration", "Lateral acceleration [m/s2]", output()};
    // The engine controller hands this to its idle speed control.
    Real longitudinalAcceleration{"longitudinalAcceleration", "Longitudinal acceleration [m/s2]", output()};
    Real longitudinalVelocity{"longitudinalVelocity", "Longitudinal velocity [m/s]", output()};
    // Positive nose down, so that a car that squats under power has a negative angle.
    Real pitchAngle{"pitchAngle", "Pitch angle to the road, positive nose down [rad|deg]", output()};
    Real rideHeight_1{"rideHeight_1", "Ride height at sensor 1 [m]", output()};
    Real rideHeight_2{"rideHeight_2", "Ride height at sensor 2 [m]", output()};
    Real rideHeight_3{"rideHeight_3", "Ride height at sensor 3 [m]", output()};
    Real rideHeight_4{"rideHeight_4", "Ride height at sensor 4 [m]", output()};
    Real rollAngle{"rollAngle", "Roll angle to the road, positive left side down [rad|deg]", output()};
    Real yawRate{"yawRate", "Yaw rate of chassis [rad/s]", output()};
    Real yawRate_G{"yawRate_G", "Yaw rate over the ground [rad/s]", output()};
};

struct DriverBus : Component {
    using Component::Component;
    // In metres, not as a share. With the throttle demand's default gain of 10 per metre, 0.05 m
    // is a demand of 0.5.
    Real acceleratorPedalPosition{"acceleratorPedalPosition", "Accelerator pedal position [m]", output()};
    Real brakePedalPosition{"brakePedalPosition", "Brake pedal position [m]", output()};
    Real handbrakeDemand{"handbrakeDemand", "Handbrake demand, 0 to 1 [1]", output()};
    // Starts at 1, off. The engine controller compares by at least, so that position 3 keeps the
    // ignition on while it starts the engine.
    Integer ignition{"ignition", "Ignition key: 1 off, 2 on, 3 start",
                     output(1, {.min = 1, .max = 3, .discrete = true})};
    Real steeringWheelAngle{"steeringWheelAngle", "Steering wheel angle [rad|deg]", output()};
    Real steeringWheelTorque{"steeringWheelTorque", "Steering wheel torque [N.m]", output()};
};

struct EngineBus : Component {
    using Component::Component;
    Real coolantTemperature{"coolantTemperature", "Temperature of coolant [K|degC]", output()};
    Real power{"power", "Power of engine [W]", output()};
    Real speed{"speed", "Speed of engine [rad/s|rev/min]", output()};
    Real torque{"torque", "Torque of engine, positive when it drives [N.m]", output()};
    // In rev/min, while speed above is in rad/s; convert one of them before comparing.
    Real wRedLine{"wRedLine", "Red line speed of engine [rev/min]", output()};
};

struct EngineControlBus : Component {
    using Component::Component;
    // Written by EngineController::readKey together with ignitionOn, and true only as long as the
    // key stays in its start position.
    Boolean engineStart{"engineStart", "=true to start the engine",
                        output(false, {.discrete = true, .change = Change::signal})};
    // A number that holds a truth value: throttleAndFuelCut assigns the bool of Fuelling::cut,
    // which becomes 0 or 1.
    Real fuelCutOffReal{"fuelCutOffReal", "Fuel cut-off, 0 or 1 [1]", output()};
    // Must be set for the current key before the fuel cut is decided, since a missing ignition
    // cuts the fuel.
    Boolean ignitionOn{"ignitionOn", "=true if the ignition is on",
                       output(false, {.discrete = true, .change = Change::signal})};
    // The output of the throttle filter, so it follows the chosen demand with a delay.
    Real throttleAngle_1{"throttleAngle_1", "Throttle demand, 0 to 1 [1]", output()};
};

// One corner of the suspension; both axles use the same type, which lets ControlBus list all four
// in one array.
struct QuarterCarBus : Component {
    using Component::Component;
    Real damperLength{"damperLength", "Length of damper [m]", output()};
    Real rockerAngle{
        "rockerAngle",
        "Relative angle between two flanges (= flange_b.phi - flange_a.phi) as output signal [rad|deg]",
        output()};
};
struct FrontSuspensionBus : Component {
    using Component::Component;
    // Steering is reported for the front axle only, as the anti-roll bar's torque is for the rear
    // one.
    Real steeredAngle{"steeredAngle", "Steering angle, measured at the steering wheel [rad|deg]", output()};
    QuarterCarBus quarterCarBus_L{"quarterCarBus_L"};
    QuarterCarBus quarterCarBus_R{"quarterCarBus_R"};
};
struct RearSuspensionBus : Component {
    using Component::Component;
    QuarterCarBus quarterCarBus_L{"quarterCarBus_L"};
    QuarterCarBus quarterCarBus_R{"quarterCarBus_R"};
    Real arbTorque{"arbTorque", "Torque of anti-roll bar [N.m]", output()};
};

// The order of the members here is the order of the groups among the outputs; the single signals
// come last.
struct ControlBus : Component {
    using Component::Component;

    WheelBus wheel_1{"wheel_1"};
    WheelBus wheel_2{"wheel_2"};
    WheelBus wheel_3{"wheel_3"};
    WheelBus wheel_4{"wheel_4"};
    BrakesBus brakesBus{"brakesBus"};
    ChassisBus chassisBus{"chassisBus"};
    DriverBus driverBus{"driverBus"};
    EngineBus engineBus{"engineBus"};
    EngineControlBus engineControlBus{"engineControlBus"};
    FrontSuspensionBus frontSuspensionBus{"frontSuspensionBus"};
    RearSuspensionBus rearSuspensionBus{"rearSuspensionBus"};
    Real fuelLevel{"fuelTankBus.fuelLevel", "Fuel level [l]", output()};
    // Like clutchLocked below a Real with 0 or 1, not a Boolean, so test it against a value
    // between, such as 0.5.
    Real noFuel{"fuelTankBus.noFuel", "=1 if the tank is empty [1]", output()};
    Real fuelFlow{"fuelTankControlBus.fuelFlow", "Fuel flow to the engine [kg/s]", output()};
    Real clutchLocked{"transmissionBus.clutchLocked", "=1 if the clutch does not slip [1]", output()};
    Real outputSpeed{"transmissionBus.outputSpeed", "Speed of output shaft [rad/s]", output()};
    // Negative in reverse, so it can't serve as an array index without an offset.
    Integer currentGear{"transmissionControlBus.currentGear", "Gear: -1 reverse, 0 neutral, 1 to 6",
                        output()};

    // from front left to rear right
    const std::array<QuarterCarBus*, 4> corners{
        &frontSuspensionBus.quarterCarBus_L, &frontSuspensionBus.quarterCarBus_R,
        &rearSuspensionBus.quarterCarBus_L, &rearSuspensionBus.quarterCarBus_R};
};
