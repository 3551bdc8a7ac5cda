/*
 * Prepares the mass data of a body that turns with a flange. The outer body holds the data as
 * given, in the axes of the mass; its inner copy adds the orientation, the inertia tensor in the
 * flange's axes and gravity. Mass and centre of mass must be set before shapeSizes() and
 * innerCopy(), since neither follows later changes.
 */
#include "mechanics/rotating_body.h"
#include "dsmodel/guards.h"

RotatingMass::RotatingMass(const Name& name, const RotatingBodyGiven& data, const Given& own)
    : Component(name, own),
      include3D("include3D", "=true if the body acts in three dimensions", data.include3D),
      r_CM("r_CM", "Vector from flange_a to centre of mass, resolved in flange_a [m]", data.r_CM),
      inertia("", computed(), data.across, data.products),
      bodyStateSelect("bodyStateSelect", "Priority of the body's states [:#(type=StateSelect)]",
                      data.stateSelect) {
    alsoNamed("lengthDirection", "Vector in length direction of shape [1]", Vector{1, 0, 0});
    alsoNamed("widthDirection", "Vector in width direction of shape [1]", Vector{0, 1, 0});
}

// Leaves inSystem at its default. That has no effect, as the constructor of RotatingMass does not
// read it.
static RotatingBodyGiven copyOf(const RotatingBodyGiven& data) {
    return {copyOf(data.r_CM), copyOf(data.across), copyOf(data.products), copyOf(data.include3D),
            copyOf(data.stateSelect)};
}
// A body outside the registry of masses has the constant ID -1.
RotatingBody::RotatingBody(const Name& name, const RotatingBodyGiven& data)
    : RotatingMass(name, data, parameter()),
      rotationalStateSelect("rotationalStateSelect",
                            "Priority of the rotational states [:#(type=StateSelect)]", data.stateSelect),
      internal("internal", copyOf(data), computed()),
      ID("addToTotal.ID", "Number of the body in its system", data.inSystem ? computed() : constant(-1)),
      addToTotal("addToTotal", data.inSystem) {
    alsoNamed("addToTotal.m", "Mass [kg]", m);
    alsoNamed("addToTotal.r_cm", "Centre of mass, resolved in the flange's axes [m]", r_CM);
    const char* const inertia =
        "Inertia tensor about the centre of mass, resolved in the flange's axes [kg.m2]";
    // The rows come from the inner copy, because the body's own inertia is in the axes of the
    // mass.
    alsoNamed(Label("addToTotal.I").element(1), inertia, internal.I.e_x);
    alsoNamed(Label("addToTotal.I").element(2), inertia, internal.I.e_y);
    alsoNamed(Label("addToTotal.I").element(3), inertia, internal.I.e_z);
}

// For a body that is symmetric about its axis: y and z get the same moment, and the products of
// inertia stay as they are.
void RotatingBody::setMass(double mass, double aboutAxis, double across) {
    m = mass;
    inertia.I_11 = aboutAxis;
    inertia.I_22 = across;
    inertia.I_33 = across;
}

// Tests the inner copy's mass, so innerCopy() must have run.
void RotatingBody::checkMass() const {
    modelAssert(internal.m >= 0, Expression("%1 >= 0", internal.m),
                "Mass value in rotating is less than zero");
}

void RotatingBody::shapeSizes() {
    // Twice the distance to the centre of mass: r_CM = (0.15,0,0) gives a length of 0.3 and a
    // width of 0.1.
    length = squareRoot(4 * dot(r_CM, r_CM), Expression("4*(%1*%1+%2*%2+%3*%3)", r_CM.x, r_CM.y, r_CM.z));
    width = length / 3;
    height = width;
}

void RotatingBody::innerCopy(const World& world) {
    internal = *this;
    internal.R = from_nxy(internal.n_x, internal.n_y);
    const Matrix T = internal.R.T;
    // T leads from the flange's axes to those of the mass, so this product brings the tensor back
    // to the flange. With n_x = (0,1,0) and n_y = (-1,0,0), principal moments 1, 2, 3 become 2, 1,
    // 3.
    internal.I = transpose(T) * internal.inertia.tensor() * T;
    internal.g_0.z = -world.g;
}
