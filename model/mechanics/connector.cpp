#include "mechanics/connector.h"

static void alsoNamed(const Label& label, const char* description, const RealVector& v, double sign = 1) {
    alsoNamed(label.element(1), description, v.x, sign);
    alsoNamed(label.element(2), description, v.y, sign);
    alsoNamed(label.element(3), description, v.z, sign);
}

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
    if (joint.f) alsoNamed("f", cutForce, *joint.f, joint.sign);
    if (joint.t) alsoNamed("t", cutTorque, *joint.t, joint.sign);
}

void shaftFlange(const Name& name, const Real& phi, const Real& tau, double sign) {
    const Component component(name);
    alsoNamed("phi", "Absolute rotation angle of flange [rad|deg]", phi);
    alsoNamed("tau", "Cut torque in the flange [N.m]", tau, sign);
}

void slidingFlange(const Name& name, const Real& s, const Real& f, double sign) {
    const Component component(name);
    alsoNamed("s", "Absolute position of flange [m]", s);
    alsoNamed("f", "Cut force directed into flange [N]", f, sign);
}
