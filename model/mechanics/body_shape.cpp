/*
 * Builds a bar with mass and passes its data on: the constructor sets up body and
 * frameTranslation, and dependentParameters copies the current values into both.
 */
#include "mechanics/body_shape.h"

BodyShape::BodyShape(const Name& name, const Paint& paint, const BodyShapeGiven& data)
    : Bar(name, data.bar, paint),
      mass("", data.mass),
      rMassOrigin("rMassOrigin", "Vector from frame_a to the mass origin, resolved in frame_a [m]",
                  data.rMassOrigin),
      sphereDiameter("sphereDiameter", "Diameter of sphere [m]", data.sphereDiameter),
      lengthInertiaFrame("lengthInertiaFrame", "Length of inertia frame arrows [m]", data.lengthInertiaFrame),
      colourInertia("colourInertia", "Colour of inertia frame", data.colourInertia),
      body("body", {.mass = copyOf(data.mass)}),
      frameTranslation("frameTranslation", body.frame_a, paint, copyOf(data.bar), data.colourOfFrame) {}

void BodyShape::dependentParameters(const SystemMass& system, const World& world) {
    // Hands over what the bar knows in one assignment.
    frameTranslation = *this;
    body.mass = mass;
    body.rOrigin = rMassOrigin;
    body.start = start;
    body.sphereDiameter = sphereDiameter;
    body.lengthInertiaFrame = lengthInertiaFrame;
    body.colourInertia = colourInertia;
    // Runs last, because the body works from the values assigned above; a value set later would
    // come too late for it.
    body.dependentParameters(system, world);
}
