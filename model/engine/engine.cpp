/*
 * Carries out the engine's steps that need no unknown accelerations: parameters and shapes, the
 * start speed, the torque on the shaft, fuel, and the values for display. The flywheel's
 * rotatingBody holds the speed w and angle phi that burning, friction, fuel use and the drawn
 * shapes share. burn leaves torqueOnShaft for the balance in torqueLeftOver, and loadBearing needs
 * the flywheel's cut torque that load stores.
 */
#include "engine/engine.h"
#include "dsmodel/guards.h"

void Engine::dependentParameters(const World& world) {
    // Set before transform_3 spans it; the later steps read localOffset, not offsetVehicle.
    localOffset = offsetVehicle;
    transform_1.rotate();
    transform_2.rotate();
    transform_3.span(localOffset, world);
    starterMotor.dependentParameters(world);
    engineBlock.dependentParameters(engineMaps.crankLength, systemMass, world);
    flywheelBody(world);
    friction.lookup2D.take(friction.table);
    engineMaps.dependentParameters(world);
    fuelUsage.dependentParameters();
    shapes();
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
    starterMotor.filters.startValue();
    flywheel.rotatingBody.w = flywheel.w_start;
}

void Engine::startSpeed(double clutch, bool ignitionOn) {
    w_start = modelMax(clutch, w_idling);
    startIgnition = ignitionOn;
    // With w_idling at about 78.5 rad/s, a clutch at 50 gives 78.5 and one at 200 gives 200.
    // Without ignition the engine's w_start keeps that value, but the flywheel starts at 0.
    flywheel.w_start = startIgnition ? double(w_start) : 0;
    flywheel.rotatingBody.w = flywheel.w_start;
}

void Engine::start(bool engineStart, const RealMatrix& chassis) {
    starterMotor.start(engineStart);
    friction.mounting1D.start(chassis);
    engineMaps.mounting1D.start(chassis);
}

void Engine::move(const RealMatrix& chassis, const RealMatrix& der_chassis) {
    friction.mounting1D.move(chassis, der_chassis);
    engineMaps.mounting1D.move(chassis, der_chassis);
    starterMotor.move(chassis, der_chassis);
}

void Engine::burn(double throttle, double fuelCut, double noFuel) {
    const double w = flywheel.rotatingBody.w;
    // Either signal alone cuts the fuel: 0 and 1 give 1.
    fuelCutOff = modelMax(fuelCut, noFuel);
    engineMaps.burn(throttle, fuelCutOff, w);
    starterMotor.turnCrank();
    // Taken after both torques are up to date. torqueOnCrank counts against the shaft, so a
    // starter that helps has a negative one: 100 - (-40) = 140 N.m.
    friction.torqueOnShaft = engineMaps.torque - starterMotor.torqueOnCrank;
    friction.lose(w);
}

double Engine::fuelFlow(double torque) {
    BSFC = fuelUsage.fuelPerEnergy(torque, flywheel.rotatingBody.w);
    return fuelUsage.power * BSFC;
}

void Engine::changeStates(bool engineStart) {
    starterMotor.changeStates(engineStart);
    // Only the angle's derivative is set here; that of w comes from the torque balance in
    // torqueLeftOver.
    flywheel.rotatingBody.phi.der = flywheel.rotatingBody.w;
}

void Engine::place(const Frame& chassis) {
    placeAcross(engineBlock.body.frame_a, chassis, localOffset);
    placeAcross(crankEnd, chassis, crankEndOnChassis());
    // crankEnd must be placed first, since its derivative is the flywheel's velocity.
    flywheel.v_0 = crankEnd.r_0.der;
    friction.mounting1D.place(chassis.R.T);
    engineMaps.mounting1D.place(chassis.R.T);

    const SpinningBody& crank = flywheel.rotatingBody;
    engineMaps.bearing.place(crank.phi);
    // The bearing sees only the turn against its mount: a crank at 2.0 rad and a mount at 0.1 give
    // 1.9. The mounts are therefore placed above.
    friction.bearingFrictionVariableInput.phi = crank.phi - friction.mounting1D.phi;
    friction.angularVelocity.measure(crank.phi, crank.w);
    engineMaps.engineSpeed.measure(crank.phi, crank.w);
}

// Both flow into the coolant.
void Engine::heat(double fuelFlow, double coolant) {
    friction.heat();
    engineMaps.heat(fuelFlow);
    engineBlock.heatOfFriction = friction.prescribedHeatFlow.at(coolant);
    engineBlock.heatOfBurning = engineMaps.prescribedHeatFlow.at(coolant);
}

void Engine::loadBearing() {
    engineMaps.bearing.load(bearingForce);
    // cut.x is the torque about the crank's axis, which loadOfFlywheel stores before it clears it
    // from the load.
    constraintTorque = gearsetTorque.y - flywheel.cut.x;
}

void Engine::show(const Frame& chassis, double fuelFlow, double coolant) {
    // First, because the starter and the shapes below are drawn from the block's frame that it
    // sets.
    place(chassis);
    heat(fuelFlow, coolant);
    loadBearing();
    starterMotor.show(engineBlock.body.frame_a, flywheel.rotatingBody.phi);
    turnShapes();
}

void Engine::shapes() {
    // Centres the flywheel on the crank's end: a length of 0.02 m reaches from -0.01 to 0.01.
    flywheelShapes.shaft.r_shape.x = -flywheel.length / 2;
    flywheelShapes.sizes();
    crankShapes.sizes();
    bearingShapes.sizes();
}
void Engine::turnShapes() {
    engineBlock.engineBlockVis.turn(engineBlock.body.frame_a.R);
    for (ShaftShapes* shaft : {&flywheelShapes, &crankShapes}) shaft->turn(flywheel.rotatingBody.phi);
}
