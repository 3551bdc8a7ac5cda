#pragma once
#include "late_text.h"
#include "mechanics/body_shape.h"
#include "mechanics/cut_load.h"
#include "mechanics/joint_shapes.h"
#include "mechanics/moving_point.h"
#include "mechanics/shim_adjuster.h"

struct Steering;

// Accelerations of the rack's ends, the frames that hold both front trackrods.
template <class T> struct RackEnds { Vector3<T> right, left; };

// Mass of the rack, resolved in chassisFrame. The steering has it as parameters and hands it on.
struct RackMass : Component, Settled {
    using Component::Component;

    Real mR{"mR", "Mass of rack [kg]", given(1.5)};
    RealVector r0CMR{"r0CMR", "Centre of mass of rack, from the left inner joint [m]"};
    Boolean r0CMR_InLocal{"r0CMR_InLocal", "=true if r0CMR is resolved in the rack's axes", given()};
    RealVector rROrigin{"rROrigin", "Origin of the rack's axes [m]", given()};
    Real IR_11{"IR_11", "(1,1) element of rack's inertia tensor [kg.m2]"};
    Real IR_22{"IR_22", "(2,2) element of rack's inertia tensor [kg.m2]"};
    Real IR_33{"IR_33", "(3,3) element of rack's inertia tensor [kg.m2]"};
    Real IR_21{"IR_21", "(2,1) element of rack's inertia tensor [kg.m2]", given()};
    Real IR_31{"IR_31", "(3,1) element of rack's inertia tensor [kg.m2]", given()};
    Real IR_32{"IR_32", "(3,2) element of rack's inertia tensor [kg.m2]", given()};
    RealVector n_XR{"n_XR", "x axis of rack [1]"};
    RealVector n_YR{"n_YR", "y axis of rack [1]", {computed(), computed(), 0}};

    void cylinder(double diameter, double length);
    void giveTo(Mass& body) const;
};

// Rack that slides across the car between both trackrods, and the pinion that drives it.
struct Rack : Component {
    Rack(const Name& name, const Steering& steering);
    const Steering& steering;

    // given
    Settled settled;
    Real ratio{"ratio", "Pinion angle per rack travel [rad/m]"};
    RealVector r0TIJ_L{"r0TIJ_L", "Left trackrod inner joint, resolved in chassisFrame [m]"};
    RealVector r0TIJ_R{"r0TIJ_R", "Right trackrod inner joint, resolved in chassisFrame [m]"};
    RealVector r0SCM{"r0SCM", "Lower steering column mount, resolved in chassisFrame [m]"};

    RackMass mass{""};

    // displayed
    Displayed displayed;
    Colour colour{"colour", "Colour of rack"};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light"};

    // components
    Real pinionRatio{"pinion.ratio", "Pinion angle per rack travel [rad/m]"};
    Real pinionOffset{"pinion.fixedR.phi0", "Pinion angle with the rack in the middle [rad|deg]",
                      parameter(0)};
    Moving moving;
    PrismaticAdjustment prismatic{"prismatic", computed()};
    Real rackOffset{"prismatic.fixed.s0", "Rack travel at the pinion's offset [m]", parameter(0)};
    BodyShape rack;
    BodyShapes rackShapes{"rack.body", rack.body, {sameAs(colour), sameAs(specularCoefficient)}};
    Bar fromRackMount{"fromRackMount"};
    Bar toPinion{"toPinion"};
    Bar toColumMount{"toColumMount"};

    // motion, to the left
    Real s{"prismatic.s", "Travel of rack [m]"};
    RealWithDer v{"prismatic.v", "Velocity of rack [m/s]"};

    MovingPoint slideStart{"prismatic.frame_a.r_0"}, slideEnd{"prismatic.frame_b.r_0"};

    // forces, from the left end over the bar and its slide to the chassis
    CutLoad leftEndCut{"rack.frameTranslation.frame_a"};
    CutLoad bodyCut{"rack.body.frame_a"};
    CutLoad barCut{"rack.frame_b"};
    CutLoad rightEndCut{"fromRackMount.frame_b"};
    CutLoad slideEndCut{"prismatic.frame_b"};
    CutLoad slideCut{"prismatic.frame_a"};
    CutLoad mountCut{"toPinion.frame_a"};
    Real pinionTorque{"SteeringFlange.flange.tau", "Torque of the column on the pinion [N.m]"};

    void span();    // from one inner joint to the other
    void dependentParameters();

    // The pinion drives the rack, and the rack's force turns the pinion.
    void place(const Real& pinionAngle);
    void move(const Real& pinionSpeed);
    void accelerate(const Real& pinionAcceleration);
    void twistPinion(const Real& force);

    // Accelerations of both ends from that of the chassis, and what the chassis has to give for their loads.
    template <class T> RackEnds<T> accelerate(const Frame& chassis, const FrameAcceleration<T>& a);
    template <class T>
    Load<T> load(const FrameAcceleration<T>& leftEnd, const Load<T>& right, const Load<T>& left);
    void show(const Frame& chassis);

private:
    void solve(Real& unknown, double right, LateText text);    // -ratio*unknown = right
};
