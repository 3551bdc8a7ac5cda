/*
 * Sizes and places the cylinder of a rod and the spheres on its joints. shapes() needs the rod's
 * directions and sizes to be set, while placeShapes() copies only positions and the rod's
 * orientation, for each new position of the rod.
 */
#include "mechanics/rod_shapes.h"

static void setSizes(auto& shape, const Vector& sizes, double reflection) {
    shape.length = sizes.x;
    shape.width = sizes.y;
    shape.height = sizes.z;
    shape.specularCoefficient = reflection;
}

void ShownRod::universalJoint(const World& world) {
    cylinderLength = world.defaultJointLength;
    cylinderDiameter = world.defaultJointWidth;
}

void ShownRod::shapes() {
    rodShape.lengthDirection = eRod_ia;
    rodShape.widthDirection = e2_ia;
    setSizes(rodShape, {rodLength, rodWidth, rodHeight}, colours.specularCoefficient);
    const double diameter = sphereDiameter;
    for (Shape* sphere : {&sphericalShape_b, &sphericalShape_a}) {
        sphere->R = nullRotation();
        // Moves the start back by half the length so that the sphere's middle lies on the joint:
        // -0.02 for a diameter of 0.04.
        sphere->r_shape.x = -0.5 * diameter;
        setSizes(*sphere, {diameter, diameter, diameter}, colours.specularCoefficient);
    }
}

void ShownRod::placeShapes() {
    rodShape.R = frame_ia.R;
    rodShape.r = frame_ia.r_0;
    sphericalShape_b.r = r0_b;
    sphericalShape_a.r = r0_a;
}
