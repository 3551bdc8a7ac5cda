/*
 * Describes what components share at a frame and publishes it under each component's names. A
 * Joint is a small value that holds pointers to variables owned elsewhere; its methods return
 * changed copies, so calls can be chained. connector then walks the pointers, skips the null ones,
 * and names the rest through show, either as further names or as copies. The flange functions do
 * the same for shafts and sliding parts without a Joint.
 */
#include "mechanics/connector.h"

// ---- What is joined ----

Joint Joint::carries(const RealVector& force, const RealVector& torque) const {
    // Dropping the old load also clears the flags for no force and no torque, so a joint that
    // carried nothing can carry again. The sign is kept. Only addresses are stored, so force and
    // torque must outlive the joint.
    Joint other = without(members::load);
    other.f = &force;
    other.t = &torque;
    return other;
}
// Starts from carriesNothing, so the torque stays marked as zero while the force is set and its
// flag is cleared.
Joint Joint::carries(const RealVector& force) const {
    Joint other = carriesNothing();
    other.f = &force;
    other.hasNoForce = false;
    return other;
}
Joint Joint::carriesNothing() const {
    Joint other = without(members::load);
    other.hasNoForce = other.hasNoTorque = true;
    return other;
}
// Flips only the sign of the load; applied twice it gives the first joint back. Position and axes
// are the same for both sides.
Joint Joint::reaction() const {
    Joint other = *this;
    other.sign = -sign;
    return other;
}

Joint Joint::accelerates(const RealVector& acceleration, const RealVector& angular) const {
    Joint other = *this;
    other.a_0 = &acceleration;
    other.z_a = &angular;
    return other;
}
// Stores the rates of the chassis instead of a matrix derivative; Turning picks the rows out
// later.
Joint Joint::turns(const FrameRates& ofChassis) const {
    Joint other = *this;
    other.rates = &ofChassis;
    return other;
}
Joint Joint::turnsAcross(const FrameRates& ofChassis) const {
    Joint other = turns(ofChassis);
    other.liesAcross = true;
    return other;
}
Joint Joint::turns(const RealMatrix& derivative) const {
    Joint other = *this;
    other.der_T = &derivative;
    return other;
}

// Base of the at functions. Place and load belong to one point and are dropped, while axes and
// rotation hold for the whole part and stay. The sign returns to 1, so an earlier reaction does
// not leak into a new load.
Joint Joint::axes() const {
    Joint other = without(members::place | members::load);
    other.sign = 1;
    return other;
}
// Leaves T and w, without their derivatives.
Joint Joint::orientation() const { return axes().without(members::der_T | members::der_w); }
// Velocity and acceleration are empty after this; the overloads below fill them in.
Joint Joint::at(const RealVector& point) const {
    Joint other = axes();
    other.r_0 = &point;
    return other;
}
Joint Joint::at(const VectorWithDer& point) const {
    Joint other = at(static_cast<const RealVector&>(point));
    other.v_0 = &point.der;
    return other;
}
Joint Joint::at(const VectorWithDer& point, const RealVector& acceleration) const {
    return at(point, point.der, acceleration);
}
Joint Joint::at(const RealVector& point, const RealVector& velocity, const RealVector& acceleration) const {
    Joint other = at(point);
    other.v_0 = &velocity;
    other.a_0 = &acceleration;
    return other;
}

// Takes bits of members, which can be joined: members::load is 128 | 256 and clears both force and
// torque.
Joint Joint::without(int which) const {
    Joint other = *this;
    if (which & members::r_0) other.r_0 = nullptr;
    if (which & members::der_r_0) other.v_0 = nullptr;
    if (which & members::der2_r_0) other.a_0 = nullptr;
    if (which & members::T) other.T = nullptr;
    if (which & members::w) other.w = nullptr;
    // The turning of the axes has two sources, a matrix or the chassis rates, and one bit removes
    // both.
    if (which & members::der_T) other.der_T = nullptr, other.rates = nullptr;
    if (which & members::der_w) other.z_a = nullptr;
    // The flag goes too, so the force is then left out altogether and not shown as zero.
    if (which & members::f) other.f = nullptr, other.hasNoForce = false;
    if (which & members::t) other.t = nullptr, other.hasNoTorque = false;
    return other;
}
// Adds to the bits already set, so repeated calls pile up.
Joint Joint::copies(int which) const {
    Joint other = *this;
    other.copied |= which;
    return other;
}

// ---- How a component calls it ----

static void show(const Label& label, Description description, const Real& variable, bool asCopy,
                 double sign = 1) {
    if (asCopy)
        alsoCopied(label, description, variable, sign);
    else
        alsoNamed(label, description, variable, sign);
}
// Elements count from 1, so x, y and z become 1, 2 and 3.
static void show(const Label& label, Description description, const RealVector& v, bool asCopy,
                 double sign = 1) {
    show(label.element(1), description, v.x, asCopy, sign);
    show(label.element(2), description, v.y, asCopy, sign);
    show(label.element(3), description, v.z, asCopy, sign);
}

namespace {
// How the axes turn. Results hold it on request.
struct Turning : Component {
    Turning(const Name& name, const Joint& joint) : Component(name) {
        storeOnRequest();
        // One bit decides for first and second derivatives alike.
        const bool asCopy = joint.copied & members::der_T;
        if (joint.der_T) {
            show(Label("T").element(1).der(1), frameAxes, joint.der_T->e_x, asCopy);
            show(Label("T").element(2).der(1), frameAxes, joint.der_T->e_y, asCopy);
            show(Label("T").element(3).der(1), frameAxes, joint.der_T->e_z, asCopy);
        }
        if (joint.rates) showBoth(*joint.rates, joint.liesAcross, asCopy);
    }

private:
    void showBoth(const FrameRates& rates, bool across, bool asCopy) const;
};
}    // namespace

// Across the car the first axes are exchanged, and one of them points backwards.
void Turning::showBoth(const FrameRates& rates, bool across, bool asCopy) const {
    struct Row {
        const RealVector& der;
        const LastColumns::Row& der2;
        double sign = 1;
    };
    // Across the car, row 1 shows the chassis's y axis and row 2 its x axis negated: an x
    // derivative of (1, 0, 0) appears in row 2 as (-1, 0, 0). Row 3 is z either way.
    const Row x{rates.der.e_x, rates.der2.e_x, across ? -1.0 : 1.0}, y{rates.der.e_y, rates.der2.e_y},
        z{rates.der.e_z, rates.der2.e_z};
    // Exchanges pointers only; the sign travels with its axis, not with the row number.
    const Row* const rows[] = {across ? &y : &x, across ? &x : &y, &z};
    for (int i = 0; i < 3; i++) {
        const Label row = Label("T").element(i + 1);
        show(row.der(1), frameAxes, rows[i]->der, asCopy, rows[i]->sign);
        // Second derivatives are shown for elements 2 and 3 only, the two columns used from
        // LastColumns.
        show(row.element(2).der(2), frameAxes, rows[i]->der2.y, asCopy, rows[i]->sign);
        show(row.element(3).der(2), frameAxes, rows[i]->der2.z, asCopy, rows[i]->sign);
    }
}

// Names the members that the joint has; a null pointer leaves its member out.
void connector(const Name& name, const Joint& joint) {
    const Component component(name);
    const auto isCopy = [&](int member) { return bool(joint.copied & member); };
    if (joint.r_0) show("r_0", framePlace, *joint.r_0, isCopy(members::r_0));
    if (joint.v_0) show(Label("r_0").der(1), framePlace, *joint.v_0, isCopy(members::der_r_0));
    if (joint.a_0) show(Label("r_0").der(2), framePlace, *joint.a_0, isCopy(members::der2_r_0));
    if (joint.T) {
        show(Label("R.T").element(1), frameAxes, joint.T->e_x, isCopy(members::T));
        show(Label("R.T").element(2), frameAxes, joint.T->e_y, isCopy(members::T));
        show(Label("R.T").element(3), frameAxes, joint.T->e_z, isCopy(members::T));
    }
    // A temporary does the naming in its constructor and is gone after this statement.
    if (joint.der_T || joint.rates) Turning("R", joint);
    if (joint.w) show("R.w", frameTurning, *joint.w, isCopy(members::w));
    if (joint.z_a) show(Label("R.w").der(1), frameTurning, *joint.z_a, isCopy(members::der_w));
    // A flagged load is named as the constant 0. The functions that build a joint clear the flag
    // when they set a force or torque, so a member does not get both a zero and a variable.
    for (int i = 1; i <= 3; i++) {
        if (joint.hasNoForce) alsoNamed(Label("f").element(i), cutForce, 0);
        if (joint.hasNoTorque) alsoNamed(Label("t").element(i), cutTorque, 0);
    }
    // The sign applies to the load alone, here and in the next line.
    if (joint.f) show("f", cutForce, *joint.f, isCopy(members::f), joint.sign);
    if (joint.t) show("t", cutTorque, *joint.t, isCopy(members::t), joint.sign);
}

void connectors(const Name& component, const Joint& frame_a, const Joint& frame_b) {
    const Component holder(component);
    connector("frame_a", frame_a);
    connector("frame_b", frame_b);
}

// Both sides of a flange share the angle, so the sign touches only the torque.
void shaftFlange(const Name& name, const Real& phi, const Real& tau, double sign) {
    const Component component(name);
    alsoNamed("phi", flangeAngle, phi);
    alsoNamed("tau", flangeTorque, tau, sign);
}
void bearingFlange(const Name&, const Joint& bearing, const Real& phi) {
    connector("bearingFrame", bearing);
    alsoNamed("flange.phi", flangeAngle, phi);
}
// Frame and angle come from the overload above; this one adds the torque.
void bearingFlange(const Name& name, const Joint& bearing, const Real& phi, const Real& tau, double sign) {
    bearingFlange(name, bearing, phi);
    alsoNamed("flange.tau", flangeTorque, tau, sign);
}
// A fixed flange does not turn, so its angle is the constant 0, while the torque is still a
// variable.
void fixedShaftFlange(const Name& name, const Real& tau, double sign) {
    const Component component(name);
    alsoNamed("phi", flangeAngle, 0);
    alsoNamed("tau", flangeTorque, tau, sign);
}

void slidingFlange(const Name& name, const Real& s, const Real& f, double sign) {
    const Component component(name);
    alsoNamed("s", flangePosition, s);
    alsoNamed("f", flangePull, f, sign);
}
// Position 0 marks the fixed end; the force keeps its variable and sign.
void fixedSlidingFlange(const Name& name, const Real& f, double sign) {
    const Component component(name);
    alsoNamed("s", flangePosition, 0);
    alsoNamed("f", flangePull, f, sign);
}
