/*
 * Finds the angle between the chassis' x axis and the shaft, and turns a fixed rotation that has
 * no extent.
 */
#include "mechanics/flange_transform.h"
#include "dsmodel/guards.h"
#include "functions/vectors.h"

void FlangeTransform::rotate() {
    fixedRotation.rotate();
    fixedRotation.width = fixedRotation.height = 0;    // it has no shape
}

double bendAngle(const RealMatrix& chassis) {
    const Vector e_x = chassis.e_x, shaft = chassis.e_y, bend = cross(e_x, shaft);
    // The arc tangent of sine and cosine stays accurate for nearly parallel axes, where an arc
    // cosine would not. Parallel axes give 0.001 instead of 0.
    return modelMax(0.001, std::atan2(length(bend), dot(e_x, shaft)));
}
