#pragma once
#include "mechanics/rigid_body.h"
#include "mechanics/rigid_shaft.h"
#include "mechanics/rotor.h"
#include "mechanics/universal_spherical.h"

struct Steering;

// Shaft between two joints. It turns at both ends and may change its length.
struct PlungingShaft : Component {
    explicit PlungingShaft(const Name& name);

    // given
    Real length{"length", "Length of shaft [m]"};
    Real outerDiameter{"outerDiameter", "Outer diameter of shaft [m]"};
    Real m{"m", "Mass of shaft [kg]"};
    Real r_CM{"r_CM", "Distance of the centre of mass from the middle [m]", parameter(-0.09)};
    Real I_xx{"I_xx", "Moment of inertia about the shaft's axis [kg.m2]"};
    Real I_yy{"I_yy", "Moment of inertia across the shaft's axis [kg.m2]"};
    Real d_plunge{"d_plunge", "Damping of the plunging motion [N.s/m]", parameter(0)};
    Real phi_start{"phi_start", "Initial angle [rad|deg]", parameter(0)};
    Real w_start{"w_start", "Initial angular velocity [rad/s]"};
    Real z_start{"z_start", "Initial angular acceleration [rad/s2]", parameter(0)};
    Boolean relativeStates{"relativeStates", "=true to use relative angles as states"};

    // components
    Rotor shaft_a{"shaft_a"};
    Rotor shaft_b{"shaft_b"};
    Real phaseOffset{"fixedRotation.offset", "Angle between both ends [rad|deg]", parameter(0)};
    RigidBody body;
    UniversalSpherical shaft{"shaft", 53, constant(0, 0, 1)};

    // displayed
    Colour sphereColour{"shaft.sphereColour", "Colour of joint spheres", parameter(0, 0, 255)};
    Real specularCoefficient{"shaft.specularCoefficient", "Reflection of ambient light", parameter(0.7)};
    AngleMarker marker_a{"marker_a"}, marker_b{"marker_b"};

    void displaySizes();
};

// Constant-velocity joint with a short piece of shaft.
struct ColumnJoint : Component {
    using Component::Component;

    // given
    Real length{"length", "Length of joint [m]", parameter(0.03)};
    Real outerDiameter{"outerDiameter", "Outer diameter of joint [m]"};
    Real m{"m", "Mass of joint [kg]", parameter(0.1)};
    Real r_CM{"r_CM", "Distance of the centre of mass from the middle [m]", parameter(0)};
    Real I_xx{"I_xx", "Moment of inertia about the shaft's axis [kg.m2]", parameter(5e-6)};
    Real I_yy{"I_yy", "Moment of inertia across the shaft's axis [kg.m2]", parameter(2e-5)};
    Real phi_start{"phi_start", "Initial angle [rad|deg]"};
    Real w_start{"w_start", "Initial angular velocity [rad/s]"};
    Real z_start{"z_start", "Initial angular acceleration [rad/s2]"};
    Real offset{"rigidLink.offset", "Angle between both flanges [rad|deg]", parameter(0)};

    // components
    Real f_crit{"dynamics.f_crit", "Critical frequency of the joint's dynamics [Hz]", parameter(50)};
    Real w_crit{"dynamics.w_crit", "Critical frequency of the joint's dynamics [rad/s]"};
    RigidShaft rigidShaft{"rigidShaft"};
    struct JointCompliance : Component {
        using Component::Component;
        Integer Characteristic{"Characteristic", "Law of the spring", constant(1)};
        Real stiffness{"stiffness", "Stiffness [N.m/rad]", parameter(0)};
        Real phi0{"phi0", "Angle at rest [rad|deg]", parameter(0)};
        Boolean useNaturalAngle{"useNaturalAngle", "=true if phi0 is used, else tau0", parameter(false)};
        Real tau0{"tau0", "Preload [N.m]", parameter(0)};
        Real damping{"damping", "Damping [N.m.s/rad]", parameter(1)};
        Real damping_start{"damping_start", "Damping at the start [N.m.s/rad]"};
    } compliance{"compliance"};

    void dependentParameters(const PlungingShaft& shaft, const World& world);
};

// Lower steering column: a plunging shaft between the upper column and the pinion.
struct LowerColumn : Component {
    LowerColumn(const Name& name, const Steering& steering) : Component(name), steering(steering) {}
    const Steering& steering;

    // given
    Real phi_start{"phi_start", "Initial angle [rad|deg]", parameter(0)};
    Real w_start{"w_start", "Initial angular velocity [rad/s]", parameter(0)};
    Real z_start{"z_start", "Initial angular acceleration [rad/s2]", parameter(0)};
    Boolean relativeStates{"relativeStates", "=true to use relative angles as states", parameter(false)};

    // components
    PlungingShaft shaft{"shaft"};
    ColumnJoint joint_a{"joint_a"};
    ColumnJoint joint_b{"joint_b"};
    Real phi_a{"flange_a.flange.phi", "Angle at the upper column [rad|deg]"};
    Real phi_b{"joint_b.flange_a.flange.phi", "Angle at the lower joint [rad|deg]"};
    Real w_a{"summary.w_a", "Angular velocity at the upper column [rad/s]"};
    RealVector bendAxis{"bendAngle.n", "Axis about which the column bends [1]", parameter(0, 1, 0)};

    void shaftData();
    void shaftEnds();
    void shaftBody();
    void joints();

    void start() {    // first guesses
        phi_a = joint_a.phi_start;
        phi_b = joint_b.phi_start;
        w_a = joint_a.w_start;
        shaft.shaft_a.phi = shaft.phi_start;
        shaft.shaft_b.phi = shaft.phi_start;
        shaft.shaft_a.w = shaft.w_start;
        shaft.shaft_a.w.der = shaft.z_start;
        shaft.body.startMotion();
    }
};
