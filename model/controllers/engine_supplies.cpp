#include "controllers/engine_supplies.h"

void EngineCoolantSystem::dependentParameters() {
    systemMass.assignSystem();
    T = T_coolant;
}

void FuelTank::dependentParameters(const World& world) {
    localOffset = offset;
    transform_ChassisFrameMount.span(localOffset, world);
    systemMass.assignSystem();
}
