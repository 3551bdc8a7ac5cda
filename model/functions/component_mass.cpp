/*
 * Carries a component's mass data over to the other side of the car, changing nothing but r_CM.
 */
#include "functions/component_mass.h"
#include "dsmodel/model_error.h"
#include "functions/frames.h"

ComponentMassValues mapMass(const ComponentMassValues& massData, const Vector& n_x, const Vector& n_y,
                            bool mirrorKinematics, const Vector& nMirror) {
    const Running function("Trackrunner.QuarterCar.ComponentMasses.mapMass");
    ComponentMassValues mapped = massData;
    const Vector factors = mirrorKinematics ? mirrorFactors(nMirror) : Vector{1, 1, 1};
    // In the car's axes a factor per axis is enough. Local axes are mirrored themselves, so
    // reflectVector has to change frames.
    mapped.r_CM = massData.useLocalCoordinates
                      ? reflectVector(massData.r_CM, n_x, n_y, mirrorKinematics, nMirror)
                      : elementwise(factors, massData.r_CM);
    return mapped;
}
