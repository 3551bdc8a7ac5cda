/*
 * Measures how the chassis moves and how it stands against the road, and writes the results to the
 * bus. dependentParameters comes first, as the later steps use the rotations, bars and road
 * numbers it sets. speedAndAcceleration works without the road. lookAtRoad runs angles, heights
 * and yaw, where angles must come before yaw because it sets the position r0 that both search
 * from. show fills in further values for display and relies on the places found on the road before
 * it.
 */
#include "body/body_sensors.h"
#include "dsmodel/guards.h"
#include "functions/smooth_sign.h"

void TurnedSensor::rotate() {
    // The factor is 180 / pi and turns radians into degrees: an angle of 0.1 becomes 5.73.
    fixedRotation.angle = angle * 57.29577951308232;
    fixedRotation.angles = anglesSensor;
    fixedRotation.rotate();
}

// R comes first, because the rates are derived from it, and z_a comes before accelerate, which
// takes it as input. The zero vector fits a turn that is fixed to the chassis and adds no
// acceleration of its own.
void TurnedSensor::moveWith(const Orientation& chassis, const Vector& z_a) {
    const RealOrientation& turn = fixedRotation.R_rel;
    R = turnedBy(turn, chassis);
    rates.move(R);
    rates.z_a = angularAcceleration(chassis.w, z_a, turn, Vector{0, 0, 0});
    rates.accelerate(R, rates.z_a);
}

void AccelerationSensor::dependentParameters(const World& world) {
    arrowDiameter = world.defaultArrowDiameter;
    absoluteGuessAngle1 = guessAngle1;
    rotationWidth = arrowDiameter;
    rotationHeight = rotationWidth;
    rotate();
}

void AccelerationSensor::showAxes(const Orientation& chassis, const Vector& z_a) {
    moveWith(chassis, z_a);
    const Running call("Brakmor.Mechanics.MultiBody.Frames.TransformationMatrices.axesRotationsAngles("
                       "%1.absoluteAngles.frame_a.R.T, %2, %3)",
                       *this, sequence, absoluteGuessAngle1);
    angles = axesRotationsAngles(R.T, sequence, absoluteGuessAngle1);
    z_0 = transpose(R.T) * rates.z_a;
    w_0 = transpose(R.T) * R.w;
}

void BodySensors::dependentParameters(const World& world) {
    velocitySensor.rotate();
    accelerationSensor.dependentParameters(world);
    fixedTranslation_Body.span(r0Body, world);
    bodyAngles.enterRoad();
    yawRate.enterRoad();
    for (const auto& [sensor, place, mount, result] : heightSensors) {
        sensor.k1 = sensor.includeRoughness ? 1 : 0;
        sensor.number.enterRoad();
        sensor.roughnessNumber.enterRoad();
        mount.span(place, world);
    }
}

void BodySensors::speedAndAcceleration(const FrameAcceleration<double>& a) {
    velocitySensor.v_0 = velocity(chassis, fixedTranslation_Body.r);
    accelerationSensor.a_0 = acceleration(chassis, a, fixedTranslation_Body.r);
    const auto shownBy = [&](const TurnedSensor& sensor, const Vector& v) {
        // Read from right to left: world to chassis, then chassis to sensor.
        return sensor.fixedRotation.R_rel.T * (chassis.R.T * v);
    };
    const Vector v = store(velocitySensor.v, shownBy(velocitySensor, velocitySensor.v_0)),
                 along = store(accelerationSensor.a, shownBy(accelerationSensor, accelerationSensor.a_0));
    bus.longitudinalVelocity = v.x;
    bus.longitudinalAcceleration = along.x;
    bus.lateralAcceleration = along.y;
}

// ---- Against the road ----

// The angle about an axis from one direction to another. Its sign changes smoothly.
static double angleAbout(const Vector& axis, const Vector& from, const Vector& to) {
    // The part of from along the axis is removed. atan2 of a length gives only 0 to pi, so the
    // sign comes from the side of the axis on which the normal lies. With axis {0, 1, 0}, from {0,
    // 0, 1} and to {0.1, 0, 0.995}, normal is {0, 0.1, 0} and the angle is about +0.1.
    const Vector projected = cross(axis, cross(from, axis)), normal = cross(projected, to);
    return smoothSign(dot(axis, normal), 100'000) * std::atan2(length(normal), dot(to, projected));
}

void BodySensors::angles(ModelCallArguments& call, const Road& road) {
    r0 = position(chassis, fixedTranslation_Body.r);
    bodyAngles.groundCoordinates.find(call, road, r0, Vector{0, 1, 0});

    const Vector& normal = bodyAngles.groundCoordinates.n_z;
    bus.pitchAngle = angleAbout(chassis.R.T.e_y, normal, chassis.R.T.e_z);
    bus.rollAngle = -angleAbout(chassis.R.T.e_x, normal, chassis.R.T.e_z);
}

void BodySensors::heights(ModelCallArguments& call, const Road& road) {
    for (const auto& [sensor, place, mount, result] : heightSensors) {
        sensor.r0 = position(chassis, mount.r);
        sensor.groundCoordinates.find(call, road, sensor.r0, chassis.R.T.e_y);
        sensor.z = sensor.groundCoordinates.distance(sensor.r0);
        result = sensor.k2 * sensor.z;
    }
}

void BodySensors::yaw(ModelCallArguments& call, const Road& road) {
    bus.yawRate = chassis.R.w.z;
    yawRate.groundCoordinates.find(call, road, r0, Vector{0, 1, 0});
    // w is resolved in the chassis and goes to the world before the dot product. A turn of 1 rad/s
    // about a chassis axis tilted by 0.1 rad against the normal gives 0.995.
    bus.yawRate_G = dot(yawRate.groundCoordinates.n_z, transpose(chassis.R.T) * chassis.R.w);
}

void BodySensors::lookAtRoad(ModelCallArguments& call, const Road& road) {
    angles(call, road);
    heights(call, road);
    yaw(call, road);
}

void BodySensors::show(const FrameAcceleration<double>& ofChassis) {
    {
        const Running call("Modelica.Mechanics.MultiBody.Frames.from_nxz({1, 0, 0}, %1.normal.n_z)", yawRate);
        ground = from_nxz({1, 0, 0}, yawRate.groundCoordinates.n_z);
    }
    store(w_G, ground.T * (transpose(chassis.R.T) * chassis.R.w));
    for (RoadSensor* sensor : {&bodyAngles, &yawRate}) sensor->z = sensor->groundCoordinates.distance(r0);
    for (const auto& [sensor, place, mount, result] : heightSensors) {
        sensor.mount.moveWith(chassis, ofChassis, mount.r);
        sensor.e_spin = axis(chassis.R.T.e_y);
    }
}
