#include "engine/starter_motor.h"

void StarterMotor::dependentParameters(const World& world) {
    fixedRotation.width = world.widthFraction * length;
    fixedRotation.height = fixedRotation.width;
    fixedRotation.rotate();
    filters.dependentParameters();
    torqueOn = motorTorqueOn;
}
