#include "mechanics/connector.h"

static void show(const Label& label, const char* description, const RealVector& v, bool asCopy) {
    if (!asCopy) return alsoNamed(label, description, v);
    follow(label.element(1), description, v.x);
    follow(label.element(2), description, v.y);
    follow(label.element(3), description, v.z);
}

static constexpr const char* axes = "Transformation matrix from reference frame to this frame [1]";

namespace {
// How the axes turn. Results hold it on request.
struct Turning : Component {
    Turning(const Name& name, const Joint& joint) : Component(name) {
        storeOnRequest();
        if (joint.der_T) {
            alsoNamed(Label("T").element(1).der(1), axes, joint.der_T->e_x);
            alsoNamed(Label("T").element(2).der(1), axes, joint.der_T->e_y);
            alsoNamed(Label("T").element(3).der(1), axes, joint.der_T->e_z);
        }
        if (joint.rates) show(*joint.rates, joint.liesAcross);
    }

private:
    void show(const FrameRates& rates, bool across) const;
};
}    // namespace

// Across the car the first axes are exchanged, and one of them points backwards.
void Turning::show(const FrameRates& rates, bool across) const {
    struct Row {
        const RealVector& der;
        const LastColumns::Row& der2;
        double sign = 1;
    };
    const Row x{rates.der.e_x, rates.der2.e_x, across ? -1.0 : 1.0}, y{rates.der.e_y, rates.der2.e_y},
        z{rates.der.e_z, rates.der2.e_z};
    const Row* const rows[] = {across ? &y : &x, across ? &x : &y, &z};
    for (int i = 0; i < 3; i++) {
        const Label row = Label("T").element(i + 1);
        alsoNamed(row.der(1), axes, rows[i]->der, rows[i]->sign);
        alsoNamed(row.element(2).der(2), axes, rows[i]->der2.y, rows[i]->sign);
        alsoNamed(row.element(3).der(2), axes, rows[i]->der2.z, rows[i]->sign);
    }
}

void connector(const Name& name, const Joint& joint) {
    static constexpr const char *place = "Position of the origin, resolved in world frame [m]",
                                *turns = "Angular velocity, resolved in this frame [rad/s]";
    const Component component(name);
    if (joint.r_0) show("r_0", place, *joint.r_0, joint.isCopy);
    if (joint.v_0) show(Label("r_0").der(1), place, *joint.v_0, joint.isCopy);
    if (joint.a_0) alsoNamed(Label("r_0").der(2), place, *joint.a_0);
    const bool ownAxes = joint.isCopy || joint.hasOwnAxes;
    if (joint.T) {
        show(Label("R.T").element(1), axes, joint.T->e_x, ownAxes);
        show(Label("R.T").element(2), axes, joint.T->e_y, ownAxes);
        show(Label("R.T").element(3), axes, joint.T->e_z, ownAxes);
    }
    if (joint.der_T || joint.rates) Turning("R", joint);
    if (joint.w) show("R.w", turns, *joint.w, ownAxes);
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
void bearingFlange(const Name&, const Joint& bearing, const Real& phi) {
    connector("bearingFrame", bearing);
    alsoNamed("flange.phi", angle, phi);
}
void bearingFlange(const Name& name, const Joint& bearing, const Real& phi, const Real& tau, double sign) {
    bearingFlange(name, bearing, phi);
    alsoNamed("flange.tau", torque, tau, sign);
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
