#include "body/body_sensors.h"

void TurnedSensor::turn() {
    fixedRotation.angle = angle * 57.29577951308232;
    fixedRotation.angles = anglesSensor;
    fixedRotation.rotate();
}

void AccelerationSensor::dependentParameters(const World& world) {
    arrowDiameter = world.defaultArrowDiameter;
    absoluteGuessAngle1 = guessAngle1;
    rotationWidth = arrowDiameter;
    rotationHeight = rotationWidth;
    turn();
}

Vector AccelerationSensor::showAxes(const Orientation& chassis, const Vector& z_a) {
    R = axes(chassis);
    angles = axesRotationsAngles(R.T, sequence, absoluteGuessAngle1);
    const RealOrientation& turn = fixedRotation.R_rel;
    const Vector z = turn.T * z_a - cross(turn.w, turn.T * chassis.w);
    z_0 = transpose(R.T) * z;
    return z;
}

void BodySensors::places(const World& world) {
    fixedTranslation_Body.span(r0Body, world);
    const auto mount = [&](RideHeight& sensor, Bar& translation, const RealVector& place) {
        sensor.k1 = sensor.includeRoughness ? 1 : 0;
        translation.span(place, world);
    };
    mount(rideHeight1, fixedTranslation_RH1, r0RH_1);
    mount(rideHeight2, fixedTranslation_RH2, r0RH_2);
    mount(rideHeight3, fixedTranslation_RH3, r0RH_3);
    mount(rideHeight4, fixedTranslation_RH4, r0RH_4);
}
