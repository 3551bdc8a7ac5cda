#include "mechanics/connector.h"

void connector(const Name& name, const Joint& joint) {
    static constexpr const char *place = "Position of the origin, resolved in world frame [m]",
                                *turns = "Angular velocity, resolved in this frame [rad/s]",
                                *axes = "Transformation matrix from reference frame to this frame [1]";
    const Component component(name);
    if (joint.r_0) alsoNamed("r_0", place, *joint.r_0);
    if (joint.v_0) alsoNamed(Label("r_0").der(1), place, *joint.v_0);
    if (joint.a_0) alsoNamed(Label("r_0").der(2), place, *joint.a_0);
    if (joint.T) {
        alsoNamed(Label("R.T").element(1), axes, joint.T->e_x);
        alsoNamed(Label("R.T").element(2), axes, joint.T->e_y);
        alsoNamed(Label("R.T").element(3), axes, joint.T->e_z);
    }
    if (joint.w) alsoNamed("R.w", turns, *joint.w);
    if (joint.z_a) alsoNamed(Label("R.w").der(1), turns, *joint.z_a);
    for (int i = 1; i <= 3; i++) {
        if (joint.hasNoForce) alsoNamed(Label("f").element(i), cutForce, 0);
        if (joint.hasNoTorque) alsoNamed(Label("t").element(i), cutTorque, 0);
    }
    if (joint.f) alsoNamed("f", cutForce, *joint.f, joint.sign);
    if (joint.t) alsoNamed("t", cutTorque, *joint.t, joint.sign);
}

void connectors(const Name& component, const Joint& frame_a, const Joint& frame_b) {
    const Component holder(component);
    connector("frame_a", frame_a);
    connector("frame_b", frame_b);
}

static constexpr Description angle{"Absolute rotation angle of flange [rad|deg]"},
    torque{"Cut torque in the flange [N.m]", true}, distance{"Absolute position of flange [m]"},
    force{"Cut force directed into flange [N]", true};

void shaftFlange(const Name& name, const Real& phi, const Real& tau, double sign) {
    const Component component(name);
    alsoNamed("phi", angle, phi);
    alsoNamed("tau", torque, tau, sign);
}
void fixedShaftFlange(const Name& name, const Real& tau, double sign) {
    const Component component(name);
    alsoNamed("phi", angle, 0);
    alsoNamed("tau", torque, tau, sign);
}

void slidingFlange(const Name& name, const Real& s, const Real& f, double sign) {
    const Component component(name);
    alsoNamed("s", distance, s);
    alsoNamed("f", force, f, sign);
}
void fixedSlidingFlange(const Name& name, const Real& f, double sign) {
    const Component component(name);
    alsoNamed("s", distance, 0);
    alsoNamed("f", force, f, sign);
}
