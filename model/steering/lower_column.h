/*
 * Models the lower steering column as a shaft that can change its length, with a constant-velocity
 * joint at each end, between the steering wheel's bearing and the pinion. Angle, speed and
 * acceleration go down the column and end in phi_a and w_a, which the steering hands to the rack.
 * Torque goes the other way: the pinion's torque enters twist(), which gives the torque on the
 * steering wheel. The parameters have to be settled and the joints' turns found before the column
 * is moved.
 */
#pragma once
#include "mechanics/joint_shapes.h"
#include "mechanics/moving_point.h"
#include "mechanics/rigid_body.h"
#include "mechanics/rigid_shaft.h"
#include "mechanics/rotor.h"
#include "mechanics/turning_shapes.h"
#include "mechanics/universal_spherical.h"

struct Steering;

// What the lower column needs at its mount on the chassis, and the force on its upper end, resolved in the
// steering wheel's bearing.
template <class T> struct ColumnLoads {
    Load<T> mount;
    Vector3<T> upperEnd;
};

// How a shaft turns behind a bent joint: backwards if the bend is more than a right angle.
struct TurnBehindJoint : Component {
    using Component::Component;
    Real angle{"angle", "Angle between the axes of both shafts [rad|deg]"};
    // A bend of 30 degrees gives true and a ratio of 1, one of 120 degrees gives false and -1.
    Boolean signChoice{"signChoice", "=true if both shafts turn the same way"};
    Real ratio{"ratio", "Angle of one shaft per angle of the other one, 1 or -1"};

    void bend(double by);
};

// Shaft between two joints. It turns at both ends and may change its length. Its frame_a is at the pinion.
struct PlungingShaft : Component {
    explicit PlungingShaft(const Name& name);

    // which way it turns
    TurnBehindJoint resolveRotations{"resolveRotations"};      // at the pinion
    TurnBehindJoint resolveRotations1{"resolveRotations1"};    // at the upper column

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
    RealVector bodyTorque{"body.frame_a.t", cutTorque};
    UniversalSpherical shaft{"shaft", 53, constant(0, 0, 1)};

    // motion
    Real phi_a{"flange_a.flange.phi", "Angle at the joint to the pinion [rad|deg]"};
    Real phi_rel{"summary.phi_rel", "Angle between both ends [rad|deg]"};
    Real rod1Length{"rod1Length", "Distance between both ends [m]"};
    // Positive when the ends are further apart than length: 0.31 m between the ends of a 0.30 m
    // shaft is an extension of 0.01 m. Its derivative is the speed on which d_plunge acts.
    RealWithDer s_plunge{"s_plunge", "Extension against the length of the shaft [m]"};
    Real jointAngle_a{"jointAngle_a", "Bend of the joint to the pinion [rad|deg]"};
    Real jointAngle_b{"jointAngle_b", "Bend of the joint to the upper column [rad|deg]"};

    // torques, from the pinion upwards
    Real tau_a{"flange_a.flange.tau", "Torque at the joint to the pinion [N.m]"};
    // tauBelow and tauBetween are the two sides of shaft_a, tauBetween and tauAbove those of
    // shaft_b, so each pair differs by what that rotor's inertia takes.
    Real tauBelow{"shaft_a.flange_a.tau", "Torque at the lower end [N.m]"};
    Real tauBetween{"shaft_a.flange_b.tau", "Torque between both ends [N.m]"};
    Real tauAbove{"shaft_b.flange_b.tau", "Torque at the upper end [N.m]"};
    Real tau_b{"flange_b.flange.tau", "Torque at the joint to the upper column [N.m]"};

    // displayed
    Colour sphereColour{"shaft.sphereColour", "Colour of joint spheres", parameter(0, 0, 255)};
    Real specularCoefficient{"shaft.specularCoefficient", "Reflection of ambient light", parameter(0.7)};
    RealOrientation sphereAxes{"shaft.sphereFrame.R", worldAxes};
    // Members are constructed in the order of declaration, so both balls have to stay below body,
    // shaft, sphereColour, specularCoefficient and sphereAxes, which their initializers name.
    Ball sphericalShape_b{"shaft.sphericalShape_b",
                          {shaft.r0_b, sphereAxes},
                          shaft.sphereDiameter,
                          {sameAs(sphereColour), sameAs(specularCoefficient)}};
    Ball sphericalShape_a{"shaft.sphericalShape_a",
                          {body.frame_a.r_0, sphereAxes},
                          shaft.sphereDiameter,
                          {sameAs(sphereColour), sameAs(specularCoefficient)}};
    AngleMarker marker_a{"marker_a", body.frame_a, computed()},
        marker_b{"marker_b", body.frame_a, computed()};

    void displaySizes();
    void turnMarkers();
    void bendJoints(const Vector& pinionAxis, const Vector& upperAxis);
    void twist();    // from the joint to the pinion up to the other one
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
    // This is f_crit as an angular frequency, 2*pi*f_crit: the default of 50 Hz is about 314
    // rad/s.
    Real w_crit{"dynamics.w_crit", "Critical frequency of the joint's dynamics [rad/s]"};
    RigidShaft rigidShaft{"rigidShaft"};
    // A spring and damper between the joint's flanges, with a rigid link beside them. The link
    // holds the flanges at a fixed angle and takes the part of the torque that the spring does
    // not: with law 1, no stiffness and no preload, that is all of it.
    struct JointCompliance : Component {
        using Component::Component;
        Integer Characteristic{"Characteristic", "Law that is used: 1 stiffness, else none", parameter(1)};
        Real stiffness{"stiffness", "Stiffness [N.m/rad]", parameter(0)};
        Real phi0{"phi0", "Angle at rest [rad|deg]", parameter(0)};
        Boolean useNaturalAngle{"useNaturalAngle", "=true if phi0 is used, else tau0", parameter(false)};
        Real tau0{"tau0", "Preload [N.m]", parameter(0)};
        Real damping{"damping", "Damping [N.m.s/rad]", parameter(1)};
        // Equals damping times relativeStart: the defaults 1 and 100 give 100 N.m.s/rad.
        Real damping_start{"damping_start", "Damping at the start [N.m.s/rad]"};
        Real relativeStart{"relativeStart", "Damping at the start against that later on [1]", parameter(100)};
        Real phi_rel{"phi_rel", "Angle between both flanges [rad|deg]"};
        Real tau_c{"tau_c", "Torque of the spring without its preload [N.m]"};
        Real tau{"flange_a.tau", "Torque of the spring [N.m]"};

        void twist(double angle);
    } compliance{"compliance"};
    Real phi_rel{"summary.phi_rel", "Angle between both flanges [rad|deg]", sameAs(compliance.phi_rel)};
    static constexpr const char* velocity = "Velocity of the joint, resolved in world frame [m/s]";
    Real tau_link{"rigidLink.flange_a.tau", "Torque of the rigid link beside the spring [N.m]"};
    RealVector r_0{"rigidShaft.body.r_0", "Position of the joint, resolved in world frame [m]"};
    RealVector v_0{"rigidShaft.body.v_0", velocity};
    RealVector a_0{Label("rigidShaft.body.v_0").der(1), velocity};
    RealOrientation R{"rigidShaft.body.internal.bearingFrame.R"};
    ShaftShapes shapes{"rigidShaft.shaftLength", {r_0, R}, rigidShaft.shaftLength};

    void dependentParameters(const PlungingShaft& shaft, const World& world);

    double passOn(double torque);    // through the spring and the link beside it
};

// Lower steering column: a plunging shaft between the upper column and the pinion.
struct LowerColumn : Component {
    LowerColumn(const Name& name, const Steering& steering);
    // The steering holds this column as a member and passes itself in while it is still being
    // constructed. Its cut loads lowerMount and wheelMount are declared after the column, so the
    // constructor may keep this reference but must not use those members.
    const Steering& steering;

    // given
    Real phi_start{"phi_start", "Initial angle [rad|deg]", parameter(0)};
    Real w_start{"w_start", "Initial angular velocity [rad/s]", parameter(0)};
    Real z_start{"z_start", "Initial angular acceleration [rad/s2]", parameter(0)};
    Boolean relativeStates{"relativeStates", "=true to use relative angles as states", parameter(false)};

    // displayed, against the diameter of the shaft
    Real relativeJointSize{"relativeJointSize", "Size of the joints [1]", parameter(1.1)};
    Real relativePinDiameter{"relativePinDiameter", "Diameter of the joints' pins [1]", parameter(0.2)};

    // components
    PlungingShaft shaft{"shaft"};
    ColumnJoint joint_a{"joint_a"};
    ColumnJoint joint_b{"joint_b"};
    Real phi_a{"flange_a.flange.phi", "Angle at the pinion [rad|deg]"};
    Real phi_b{"joint_b.flange_a.flange.phi", "Angle behind the joint to the upper column [rad|deg]"};
    // Steering::move() reads phi_a and w_a right after place() and move(), and
    // Steering::accelerate() reads w_a.der right after accelerate(), to drive the rack.
    RealWithDer w_a{"summary.w_a", "Angular velocity at the pinion [rad/s]"};
    // The default steering wheel centre and upper joint both have y = 0, so the upper column lies
    // in the x-z plane, which a turn about y keeps.
    RealVector bendAxis{"bendAngle.n", "Axis about which the column bends [1]", parameter(0, 1, 0)};
    Real bendAngle{"bendAngle.y", "Angle between the pinion's axis and the upper column [rad|deg]"};
    MovingPoint upperJoint{"bendAngle.frame_b.r_0"};
    TurnBehindJoint wholeColumn{""};

    // against the steering wheel
    Real phi_rel{"summary.phi_rel", "Angle between both ends [rad|deg]"};
    RealWithDer w_rel{"summary.w_rel", "Angular velocity between both ends [rad/s]"};

    void dependentParameters();

    // Takes the start fields as they stand, so the joints and the shaft need theirs first. The
    // pinion's angle and speed come from joint_a, the angle at the upper end from joint_b.
    void startValues() {    // first guesses
        phi_a = joint_a.phi_start;
        phi_b = joint_b.phi_start;
        w_a = joint_a.w_start;
        shaft.shaft_a.phi = shaft.phi_start;
        shaft.shaft_b.phi = shaft.phi_start;
        shaft.shaft_a.w = shaft.w_start;
        shaft.shaft_a.w.der = shaft.z_start;
    }

    // Once: which way the shafts turn behind the joints.
    void findTurns();

    // From the steering wheel to the pinion: angle, speed and acceleration.
    void place(double phi);
    void move(double w);
    void accelerate(double der_w);

    // Steering::move() places the wheel's bearing before placeShaft() and gives it its speed
    // before moveShaft(), because the shaft's upper end hangs on that bearing.
    void placeShaft();
    void moveShaft();
    template <class T>
    ColumnLoads<T> load(const FrameAcceleration<T>& chassis, const FrameAcceleration<T>& wheel);
    void show(double phi, double w, double der_w);

    // The torque that the column puts on the steering wheel.
    double twist(double phi, double pinionTorque);

private:
    void shaftData();
    void shaftEnds();
    void shaftBody();
    void joints();
    template <class T>
    Load<T> loadOnShaft(const FrameAcceleration<T>& chassis, const FrameAcceleration<T>& wheel);
    void bend();
    // The two ends are resolved in different frames, so one has to be converted before they can be
    // subtracted.
    Vector lowerEnd() const;    // of the shaft, in the chassis
    Vector upperEnd() const;    // in the steering wheel's bearing
};
