/*
 * Derives from a shaft's length, diameters and mass data what its two parts need: the pipe that is
 * shown and the rotating body that carries the inertia. dependentParameters() runs these steps
 * once the shaft's own values are set.
 */
#include "mechanics/rigid_shaft.h"
#include "dsmodel/guards.h"
#include <algorithm>

RigidShaft::RigidShaft(const Name& name, const ShaftGiven& data)
    : Component(name),
      include3D("include3D", "=true if the shaft acts in three dimensions", data.include3D),
      m("m", "Mass [kg]", data.m),
      innerDiameter("innerDiameter", "Inner diameter [m]", data.innerDiameter),
      r_CM("r_CM", "Distance of the centre of mass from the middle [m]", data.r_CM),
      I_xx("I_xx", "Moment of inertia about the shaft's axis [kg.m2]", data.I_xx),
      I_yy("I_yy", "Moment of inertia across the shaft's axis [kg.m2]", data.I_yy),
      bodyStateSelect("bodyStateSelect", "Priority of the body's states [:#(type=StateSelect)]",
                      data.stateSelect),
      rotationalStateSelect("rotationalStateSelect",
                            "Priority of the rotational states [:#(type=StateSelect)]", data.stateSelect),
      body("body", {.include3D = copyOf(data.include3D),
                    .stateSelect = copyOf(data.stateSelect),
                    .inSystem = data.inSystem}) {}

// The order matters: shapeSizes() computes from the centre of mass that massOfBody() sets, and
// innerCopy() copies the body including those sizes.
void RigidShaft::dependentParameters(const World& world) {
    shape(world);
    massOfBody();
    body.shapeSizes();
    body.innerCopy(world);
}

void RigidShaft::shape(const World& world) {
    shaftLength.r.x = length;
    shaftLength.length = length;
    shaftLength.width = outerDiameter;
    shaftLength.height = outerDiameter;
    // Diameters of 0.02 inside and 0.08 outside give 0.25. A solid shaft gets 1e-15 instead of
    // zero.
    shaftLength.extra = std::max(reciprocal(outerDiameter) * innerDiameter, 1e-15);
    // Needs r, so r.x must be set before.
    shaftLength.fixedTranslation.span(shaftLength.r, world);
}

void RigidShaft::massOfBody() {
    body.include3D = include3D;
    // The shaft counts r_CM from its middle, the body from flange_a: length 0.4 and r_CM 0.05 give
    // 0.25. With length -0.4 it is -0.15.
    body.r_CM.x = length / 2 + r_CM;
    // I_yy serves for both axes across the shaft.
    body.setMass(m, I_xx, I_yy);
    body.bodyStateSelect = bodyStateSelect;
    body.rotationalStateSelect = rotationalStateSelect;
}
