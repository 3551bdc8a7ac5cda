/*
 * Gives a housing its mass and hands mass, inertia and drawing sizes to the rigid body inside it.
 */
#include "mechanics/casing.h"

Casing::Casing(const Name& name, double mass, const GivenVector& r_CM)
    : Component(name),
      m("m", "Mass [kg]", parameter(mass)),
      body("body", {.own = parameter(),
                    .mass = {.r_CM = r_CM,
                             .n_x = parameter(1, 0, 0),
                             .n_y = parameter(0, 1, 0),
                             .r_CM_InLocal = parameter(true)},
                    .rOrigin = parameter(0),
                    .cylinderDiameter = computed()}) {}

void Casing::dependentParameters(const SystemMass& system, const World& world) {
    body.mass.m = m;
    body.mass.inertia = inertia;
    body.sphereDiameter = world.defaultBodyDiameter;
    // A third of the sphere just set, so the order matters: a sphere of 0.3 m gives a cylinder of
    // 0.1 m.
    body.cylinderDiameter = body.sphereDiameter / 3;
    body.dependentParameters(system, world);
    // Sizes the axes at the mass origin from the casing's own length.
    body.originFrame.sizes(lengthOriginFrame, world);
}
