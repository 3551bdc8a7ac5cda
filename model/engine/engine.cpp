#include "engine/engine.h"

void Engine::enter() {
    systemMass.assignSystem();
    localOffset = offsetVehicle;
}

void Engine::blockAndFlywheel(const World& world) {
    engineBlock.massOfBody(engineMaps.crankLength, systemMass, world);
    engineBlock.heat();
    engineBlock.engineBlockVis.outline();
    flywheelBody(world);
    friction.takeTable();
}

void Engine::flywheelBody(const World& world) {
    SpinningBody& body = flywheel.rotatingBody;
    body.include3D = flywheel.include3D;
    body.setMass(flywheel.m, flywheel.I_xx, flywheel.I_yy);
    body.shapeSizes();
    body.innerCopy(world);
    body.enter(systemMass);
}

void Engine::startValues() {
    engineBlock.body.startMotion();
    starterMotor.filters.startValue();
    flywheel.rotatingBody.w = flywheel.w_start;
}
