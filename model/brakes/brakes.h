/*
 * Holds the four brakes with the signals that lead from the pedal to them. Each brake gets
 * references to its line, gain, force, torque and hub, so press and the brakes exchange values
 * through the fields here without passing them on. Parameters have to be completed by
 * dependentParameters before press is of use, since the right gains are copies. The loops over the
 * brakes run through the array all.
 */
#pragma once
#include "brakes/brake.h"

// The four brakes. Those of an axle share their line and its gain.
struct Brakes : Component {
    Brakes(const Name& name, const World& world) : Component(name), world(world) {}
    const World& world;

    SystemMass systemMass{"systemMass"};

    // from the pedal to the force on a brake
    Real Scale{"scaling_Input.Scale", "Line force for the pedal's travel [1/m]", parameter(4)};
    // The two shares scale y independently and need not add up to 1.
    Real gainFront{"gain_Bias[1].k", "Share of the front brakes [1]", parameter(1)};
    Real gainRear{"gain_Bias[2].k", "Share of the rear brakes [1]", parameter(1)};
    // With the other defaults the limit is reached at a pedal travel of 0.3 / 4 = 0.075.
    Real maxRear{"brakeLine.maxRear", "Highest force in the line of the rear brakes [1]", parameter(0.3)};
    // Used twice: press multiplies the line by it, and the friction takes it as the torque that
    // sets z_max. A change therefore alters both.
    Real forceToBrake1{"forceToBrake1.k", "Gain of front left brake, and its maximum torque [N.m]",
                       parameter(1000)};
    Real forceToBrake2{"forceToBrake2.k", "Gain of front right brake, and its maximum torque [N.m]"};
    Real forceToBrake3{"forceToBrake3.k", "Gain of rear left brake, and its maximum torque [N.m]",
                       parameter(500)};
    Real forceToBrake4{"forceToBrake4.k", "Gain of rear right brake, and its maximum torque [N.m]"};

    // motion
    Real y{"scaling_Input.y", "Line force [1]"};
    Real frontLine{"brakeLine.f[1]", "Line force of the front brakes [1]"};
    Real rearLine{"brakeLine.f[2]", "Line force of the rear brakes before its limit [1]"};
    Real wheel_3{"brakeLine.wheel_3", "Line force of the rear left brake [1]"};
    Real wheel_4{"brakeLine.wheel_4", "Line force of the rear right brake [1]"};
    // Brakes::press writes the forces and Brake::applyForces the torques, through the references
    // given to the brakes below.
    struct Summary : Component {
        using Component::Component;
        static constexpr const char* force = "Force on the brake [N]";
        Real brakeForce1{"brakeForce1", force};
        Real brakeForce2{"brakeForce2", force};
        Real brakeForce3{"brakeForce3", force};
        Real brakeForce4{"brakeForce4", force};
        static constexpr const char* torque = "Torque of the brake on its wheel [N.m]";
        Real brakeTorque1{"brakeTorque1", torque};
        Real brakeTorque2{"brakeTorque2", torque};
        Real brakeTorque3{"brakeTorque3", torque};
        Real brakeTorque4{"brakeTorque4", torque};
    } summary{"summary"};

    BrakeHub wheelHub_1{"wheelHub_1"}, wheelHub_2{"wheelHub_2"}, wheelHub_3{"wheelHub_3"},
        wheelHub_4{"wheelHub_4"};

    // Members are built in the order of declaration, so the lines, summary and hubs exist before
    // the brakes that refer to them. The number is the first of three relations; the brakes'
    // numbers lie three apart so that their ranges do not overlap.
    Brake brake_1{
        "brake_1",
        *this,
        {true, 25, frontLine, forceToBrake1, summary.brakeForce1, summary.brakeTorque1, wheelHub_1}};
    Brake brake_2{
        "brake_2",
        *this,
        {false, 22, frontLine, forceToBrake2, summary.brakeForce2, summary.brakeTorque2, wheelHub_2}};
    Brake brake_3{"brake_3",
                  *this,
                  {true, 28, wheel_3, forceToBrake3, summary.brakeForce3, summary.brakeTorque3, wheelHub_3}};
    Brake brake_4{"brake_4",
                  *this,
                  {false, 31, wheel_4, forceToBrake4, summary.brakeForce4, summary.brakeTorque4, wheelHub_4}};
    // These pointers, like the references in the brakes, aim at this very object, so it must stay
    // where it was built.
    const std::array<Brake*, 4> all{&brake_1, &brake_2, &brake_3, &brake_4};

    void nameSignals() const;
    void dependentParameters();
    void press(double pedalTravel);
    void weigh() {    // the discs
        // Uses the current frame of each carrier, so the frames must be up to date.
        for (Brake* brake : all) brake->disc.body.addTo(systemMass, brake->caliper.body.frame_a);
    }
};
