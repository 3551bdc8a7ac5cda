#include "controllers/engine_supplies.h"

void EngineCoolantSystem::dependentParameters() {
    systemMass.assignSystem();
    T = T_coolant;
}

void FuelTank::dependentParameters() {
    localOffset = offset;
    systemMass.assignSystem();
}
