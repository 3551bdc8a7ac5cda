#include "dsmodel/guards.h"
#include "suspension/front_axle.h"
#include <numbers>

PlungingShaft::PlungingShaft(const Name& name)
    : Component(name),
      body("body", {.own = parameter(),
                    .mass = {.products = parameter(0),
                             .r_CM = {computed(), 0, 0},
                             .n_x = parameter(1, 0, 0),
                             .n_y = parameter(0, 1, 0),
                             .r_CM_InLocal = parameter(true)},
                    .rOrigin = parameter(0),
                    .cylinderDiameter = computed()}) {}

void LowerColumn::shaftData() {
    shaft.length = shapeLength(steering.r0SCLJ, steering.r0SCUJ);
    shaft.outerDiameter = steering.lowerShaftOuterDiameter;
    shaft.m = steering.mLC;
    shaft.I_xx = steering.I_xx_LC;
    shaft.I_yy = steering.I_yy_LC;
    shaft.w_start = w_start;
    shaft.relativeStates = relativeStates;

    UniversalSpherical& shape = shaft.shaft;
    shape.rodWidth = shaft.outerDiameter;
    shape.rodHeight = shaft.outerDiameter;
    shape.sphereDiameter = shaft.outerDiameter * 1.1;
    shape.cylinderLength = shaft.outerDiameter * 1.1;
    shape.cylinderDiameter = shaft.outerDiameter * 0.2;
}

void LowerColumn::shaftEnds() {
    for (Rotor* end : {&shaft.shaft_a, &shaft.shaft_b}) {
        end->J = shaft.I_xx / 2;
        end->cylinderDiameter = steering.axle.world.defaultJointWidth * 2;
        end->axis();
        end->enter(steering.axle.systemMass);
    }
}

void LowerColumn::shaftBody() {
    const World& world = steering.axle.world;
    RigidBody& body = shaft.body;
    body.mass.m = shaft.m;
    body.mass.r_CM.x = shaft.length / 2 + shaft.r_CM;
    body.mass.inertia.I_11 = shaft.I_xx;
    body.mass.inertia.I_22 = shaft.I_yy;
    body.mass.inertia.I_33 = shaft.I_yy;
    body.sphereDiameter = world.defaultBodyDiameter;
    body.cylinderDiameter = body.sphereDiameter / 3;
    body.dependentParameters(steering.axle.systemMass, world);
}

void LowerColumn::joints() {
    joint_a.phi_start = phi_start;
    joint_a.w_start = w_start;
    joint_a.z_start = z_start;
    for (ColumnJoint* joint : {&joint_a, &joint_b}) joint->dependentParameters(shaft, steering.axle.world);
}

void ColumnJoint::dependentParameters(const PlungingShaft& shaft, const World& world) {
    outerDiameter = shaft.outerDiameter;
    w_crit = f_crit * 2 * std::numbers::pi;
    rigidShaft.m = m;
    rigidShaft.m_Thermal = rigidShaft.m;
    rigidShaft.length = length;
    rigidShaft.outerDiameter = outerDiameter;
    rigidShaft.r_CM = r_CM;
    rigidShaft.I_xx = I_xx;
    rigidShaft.I_yy = I_yy;
    rigidShaft.dependentParameters(world);
    compliance.damping_start = compliance.damping * 100;
}

void PlungingShaft::displaySizes() {
    marker_a.size(outerDiameter * 0.01);
    marker_b.size(outerDiameter * 0.01);
}
