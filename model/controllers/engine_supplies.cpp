/*
 * Derives the values that coolant and tank work with from their parameters.
 */
#include "controllers/engine_supplies.h"

void EngineCoolantSystem::dependentParameters() { T = T_coolant; }

void FuelTank::dependentParameters(const World& world) {
    localOffset = offset;
    transform_ChassisFrameMount.span(localOffset, world);
}
