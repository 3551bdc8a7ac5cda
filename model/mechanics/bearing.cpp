/*
 * Turns the force on a bearing into axial and radial loads, and shapes the bearing and its housing
 * as two pipes.
 */
#include "mechanics/bearing.h"
#include "dsmodel/guards.h"

void Bearing::load(const Vector& force) {
    // The x axis runs along the shaft. Both loads are magnitudes and do not fall below f_min: with
    // y = 3 and z = 4 the radial load is 5, with no force it is f_min.
    summary.f_axial = modelMax(constraint.f_min, std::fabs(force.x));
    summary.f_normal = modelMax(constraint.f_min, std::hypot(force.y, force.z));
}

static ShapeGiven pipe(const Real& length, const Real& diameter) {
    return {.type = "pipe",
            .r_shape = {computed(), 0, 0},
            .length = sameAs(length),
            .width = sameAs(diameter),
            .height = sameAs(diameter),
            .extra = computed()};
}
BearingShapes::BearingShapes(const Name& name, const Carrier& shaft, const Carrier& block, const Bearing& of)
    : Component(name),
      looks(of.looks),
      bearing("bearing", shaft, pipe(looks.bearingLength, looks.bearingOuterDiameter),
              {sameAs(looks.bearingColour), sameAs(of.specularCoefficient)}),
      housing("housing", block, pipe(looks.bearingLength, looks.housingDiameter),
              {sameAs(looks.housingColour), sameAs(of.specularCoefficient)}) {}

void BearingShapes::sizes() {
    // Half a length back centres the pipe: a length of 0.02 gives -0.01.
    for (Shape* pipe : {&bearing, &housing}) pipe->r_shape.x = -looks.bearingLength / 2;
    // Ratio of inner to outer diameter, 0.05 / 0.07 or about 0.71 by default. The housing's bore
    // is the bearing's outer diameter.
    bearing.extra = reciprocal(looks.bearingOuterDiameter) * looks.bearingInnerDiameter;
    housing.extra = reciprocal(looks.housingDiameter) * looks.bearingOuterDiameter;
}
