/*
 * Gives the rack its mass and geometry and couples its travel with the pinion. The pinion's angle,
 * speed and acceleration become those of the rack, and the rack's force becomes a torque on the
 * pinion, all through solve(). span() has to run before dependentParameters(), which reads the
 * points it fetches.
 */
#include "dsmodel/guards.h"
#include "functions/vectors.h"
#include "suspension/front_axle.h"

void RackMass::cylinder(double diameter, double length) {
    const double radius = diameter / 2;
    IR_11 = mR * 0.5 * (radius * radius);
    IR_22 = mR * (1. / 12) * (radius * radius * 3 + length * length);
    IR_33 = IR_22;
}
void RackMass::giveTo(Mass& body) const {
    body.m = mR;
    body.r_CM = r0CMR;
    body.r_CM_InLocal = r0CMR_InLocal;
    body.inertia.I_11 = IR_11;
    body.inertia.I_22 = IR_22;
    body.inertia.I_33 = IR_33;
    body.inertia.I_21 = IR_21;
    body.inertia.I_31 = IR_31;
    body.inertia.I_32 = IR_32;
    body.n_x = n_XR;
    body.n_y = n_YR;
}

Rack::Rack(const Name& name, const Steering& steering)
    : Component(name),
      steering(steering),
      rack("rack", {sameAs(colour), sameAs(specularCoefficient)},
           {.mass = {.n_y = {computed(), computed(), 0}}, .rMassOrigin = parameter(0)}) {}

void Rack::span() {
    r0TIJ_L = steering.r0TIJ_L;
    r0TIJ_R = steering.r0TIJ_R;
    r0SCM = steering.r0SCM;
    rack.span(r0TIJ_R - r0TIJ_L, steering.axle.world);
}

void Rack::dependentParameters() {
    const World& world = steering.axle.world;
    ratio = steering.ratio;
    pinionRatio = ratio;
    // Points from right to left, so a positive s moves the rack to the left. Coinciding joints
    // would leave no direction to normalize.
    prismatic.n = r0TIJ_L - r0TIJ_R;
    prismatic.e = normalizeWithAssert(prismatic.n);
    prismatic.boxWidth = world.defaultJointWidth;
    prismatic.boxHeight = prismatic.boxWidth;

    mass = steering.rackMass;
    mass.giveTo(rack.mass);
    rack.sphereDiameter = rack.width * 2;
    rack.dependentParameters(steering.axle.systemMass, world);
    colour = steering.colour;
    specularCoefficient = steering.specularCoefficient;

    const Vector middle = (r0TIJ_L + r0TIJ_R) * 0.5;
    fromRackMount.span(r0TIJ_R - middle, world);
    toPinion.span(middle, world);
    toColumMount.span(r0SCM, world);
    rackShapes.sizes();
}

void Rack::show(const Frame& chassis) {
    const Vector e = prismatic.e;
    slideStart.moveWith(chassis, toPinion.r);
    slideEnd.moveWith(chassis, toPinion.r + s * e);
    // moveWith() covers only the chassis' motion; the rack's own speed along e is added, turned
    // into the world frame.
    slideEnd.der = slideEnd.der + transpose(chassis.R.T) * (v * e);
}

// Motion

void Rack::solve(Real& unknown, double right, LateText text) {
    const double coefficient = -pinionRatio;
    if (coefficient == 0)
        modelScalarSystemError(Expression("%1", unknown), text, Expression(" -%1", pinionRatio), right,
                               coefficient, ScalarSystem::alwaysSingular | ScalarSystem::isError);
    unknown = right / coefficient;
}

void Rack::place(const Real& pinionAngle) {
    // With a ratio of 200 and no offsets, 1 rad gives -1 / -200, a travel of 0.005 m.
    solve(s, -(pinionAngle - pinionOffset + pinionRatio * rackOffset),
          Expression(" -(%1-%2+%3*%4)", pinionAngle, pinionOffset, pinionRatio, rackOffset));
}
void Rack::move(const Real& pinionSpeed) { solve(v, -pinionSpeed, Expression(" -%1", pinionSpeed)); }
void Rack::accelerate(const Real& pinionAcceleration) {
    solve(v.der, -pinionAcceleration, Expression(" -%1", pinionAcceleration));
}
// The same ratio serves forces: 1000 N at a ratio of 200 gives -5 N.m.
void Rack::twistPinion(const Real& force) { solve(pinionTorque, force, Expression("%1", force)); }
