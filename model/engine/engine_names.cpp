/*
 * Gives variables of the mounts, the engine and its supplies the further names under which their
 * connectors and signals are shown. Labels are relative to the part whose Inside object is in
 * scope, so nameEngineEnds, nameCrank, nameStarter, nameSensors and nameSignals have to be called
 * from nameEngine while its Inside lives. nameMounts and nameSupplies open their own. Where two
 * parts meet, one variable serves both sides and a sign of -1 marks the side that sees the
 * reaction.
 */
#include "controllers/engine_supplies.h"
#include "engine/accessory_drive.h"
#include "engine/engine.h"
#include "powertrain_names.h"
#include "transmission/engine_mounts.h"
#include "transmission/transmission.h"

// A vector of the chassis' axes, as the powertrain sees it.
static void seenAcross(const Label& label, Description description, const RealVector& v, double sign) {
    // A quarter turn about the third axis: (1, 2, 3) becomes (2, -1, 3), or (-2, 1, -3) with a
    // sign of -1.
    alsoNamed(label.element(1), description, v.y, sign);
    alsoNamed(label.element(2), description, v.x, -sign);
    alsoNamed(label.element(3), description, v.z, sign);
}

// ---- Mounts ----

// From the chassis' origin out to the joint, and back to the origin of engine and transmission.
void PowertrainJoints::nameMounts() const {
    const EngineMounts& mounts = vehicle.mounts;
    const Inside inside(mounts);
    // Both take the force of cut_a. At the joint it goes with the torque of jointF, because the
    // torque depends on the point about which it is taken.
    const Joint origin = chassis.carries(mounts.cut_a),
                joint = mount.carries(mounts.cut_a.f, mounts.jointF.torque);
    connector("frame_a", chassis);
    connector("frame_b", chassis);
    alsoNamed("frame_b.f", cutForce, mounts.cut_a.f, -1);
    // What goes in at one end comes out as a reaction at the other. The torque changes just
    // between origin and joint, so the parts between transform_1 and transform_2 show the joint's
    // load at both ends.
    connectors("transform_1", origin, joint.reaction());
    connectors("fromDatum", joint, joint.reaction());
    connectors("toDatum", joint, joint.reaction());
    connectors("transform_2", joint, origin.reaction());

    const Inside inner(mounts.jointF);
    Joint turns = mount.axes();    // it has its place already
    // Holds the address and not the value, so the force has to be a member that outlives this
    // joint.
    turns.f = &mounts.cut_a.f;
    connector("frame_a", turns);
    connector("frame_b", joint.reaction());
    for (const char* part : {"toJoint_a", "toJoint_b", "fixedRotation"})
        connectors(part, joint, joint.reaction());
    const Joint seen = mount.carriesNothing();
    connectors("relativeAngles", seen, seen);
    connectors("relativeAngles.relativeAngles", seen, seen);
}

// ---- Engine ----

void PowertrainJoints::nameCrank() const {
    const Engine& engine = vehicle.engine;
    const Real &starter = engine.starterMotor.torqueOnCrank, &burning = engine.engineMaps.torque,
               &onShaft = engine.friction.torqueOnShaft, &onFlywheel = engine.flywheel.torque;

    // The accessory drive takes no torque, so the crank begins behind the starter.
    shaftEnd("engineMaps.flange_a", block, crank, starter, -1);
    shaftEnd("engineMaps.flange_b", crankEnd, crank, onShaft, -1);
    connector("engineMaps.frame", block);
    alsoNamed("engineMaps.mounting1D.flange_b.tau", flangeTorque, burning, -1);
    // No torque is passed, because torqueOnShaft itself already bears the name of this flange's
    // torque.
    shaftEnd("friction.flange_a", crankEnd, crank);
    shaftEnd("friction.flange_b", crankEnd, crank, onFlywheel, -1);
    connector("friction.frame", crankEnd);
    alsoNamed("friction.mounting1D.flange_b.tau", flangeTorque, engine.friction.reaction, -1);

    // Its shaft carries the flywheel, and a bearing carries both.
    const RealVector& force = engine.bearingForce;
    // Copies, so that bearingForce replaces the force in these two alone, and block and crankEnd
    // keep their own for the other names.
    Joint atBearing = block, atFlywheel = crankEnd;
    atBearing.f = atFlywheel.f = &force;
    const Inside inside(engine.engineMaps);
    // The shaft and the shaftLength inside it have the same ends, so the same two labels serve
    // both.
    for (const char* name : {"crankShaft", "crankShaft.shaftLength"}) {
        const Name shaft(name);
        shaftEnd("flange_a", atBearing.reaction(), crank);
        shaftEnd("flange_b", atFlywheel, crank);
    }
    connectors("crankShaft.shaftLength.fixedTranslation", atBearing.reaction(), atFlywheel);
    shaftEnd("crankShaft.body.flange_a", block, crank);
    connector("crankShaft.body.internal.bearingFrame", block);
    connector("bearing.position.frame_a", atBearing.reaction());
    connector("bearing.position.frame_b", block);
    connector("bearing.constraint.frame_a", block);
    connector("bearing.constraint.frame_b", block);
    shaftEnd("bearing.flange_a", block, crank);
}

void PowertrainJoints::nameStarter() const {
    const StarterMotor& motor = vehicle.engine.starterMotor;
    const Inside inside(motor);
    connector("frame", block);
    connector("fixedRotation.frame_a", block);
    alsoNamed("fixedRotation.frame_a.t", motor.torqueOnBlock);
    shaftEnd("flange", block, crank);
    // The torque acts about the motor's axis alone: reaction itself bears the name of element 1,
    // and the other two are zero.
    alsoNamed(Label("fixedRotation.frame_b.t").element(2), cutTorque, 0);
    alsoNamed(Label("fixedRotation.frame_b.t").element(3), cutTorque, 0);
    alsoNamed("torque.flange.tau", flangeTorque, motor.reaction);
    alsoNamed("mounting1D.flange_b.tau", flangeTorque, motor.reaction, -1);
    // In front of the gear the angle is the motor's, behind it the crank's: with a ratio of 10, a
    // crank angle of 0.1 shows here as 1.
    alsoNamed("idealGear.flange_a.phi", flangeAngle, motor.shaftAngle);
    alsoNamed("idealGear.flange_a.tau", flangeTorque, motor.reaction, -1);
    shaftFlange("idealGear.flange_b", crank.phi, motor.torqueOnCrank);
}

void PowertrainJoints::nameEngineEnds() const {
    const Real& clutch = vehicle.transmission.summary.tauClutch;
    connector("mountFrame", chassis.carries(vehicle.engine.mountCut));
    connector("transform_3.frame_a", chassis);
    connector("transform_3.frame_b", block);
    // The cut's force is resolved in the chassis' axes and this frame has those of the powertrain,
    // hence the turn. The minus makes it the force at the far end.
    seenAcross("transform_3.frame_b.f", cutForce, vehicle.engine.mountCut.f, -1);
    freeTransform("transform_1", blockOnChassis, block, crank);
    freeEnd("accessoryFlange", blockOnChassis, crank);
    transform("transform_2", endOnChassis, crankEnd, crank, clutch);
    shaftEnd("transmissionFlange", endOnChassis, crank, clutch);
    alsoNamed("transform_2.fixedRotation.frame_b.t", cutTorque, vehicle.engine.gearsetTorque, -1);
    freeEnd("end_2", crankEnd, crank);
    // Angle, speed and acceleration are read from the crank itself, since this end turns with it.
    alsoNamed("end_2.zeroTorque1D.phi", flangeAngle, crank.phi);
    alsoNamed(Label("end_2.zeroTorque1D.phi").der(1), flangeAngle, crank.w);
    alsoNamed(Label("end_2.zeroTorque1D.phi").der(2), flangeAngle, crank.w.der);
    alsoNamed("end_2.zeroTorque1D.tau", flangeTorque, 0);
}

void PowertrainJoints::nameEngine() const {
    const Engine& engine = vehicle.engine;
    const Inside inside(engine);
    nameEngineEnds();
    const Joint still = block.carriesNothing();
    connector("engineBlock.frame_a", block.carries(engine.blockCut));
    connector("engineBlock.frame_b", block);
    connector("engineBlock.engineBlockVis.frame_a", still);
    connector("engineBlock.engineBlockVis.fixedRotation.frame_a", still);
    connector("engineBlock.engineBlockVis.fixedRotation.frame_b", Joint().carriesNothing());
    nameCrank();
    nameStarter();

    // What the clutch takes leaves the flywheel.
    const Real& clutch = vehicle.transmission.summary.tauClutch;
    const Joint carried = crankEnd.carries(engine.bearingForce).without(members::t);
    shaftEnd("flywheel.flange_a", carried.reaction(), crank);
    shaftEnd("flywheel.flange_b", crankEnd, crank, clutch);
    shaftEnd("flywheel.rotatingBody.flange_a", carried.reaction(), crank);
    connector("flywheel.rotatingBody.internal.bearingFrame", carried.reaction());
    connectors("torque.fixedTranslation", crankEnd, crankEnd);
    // The sign flips where two parts meet: with tauClutch at -50, flywheel.flange_b shows -50,
    // this flange 50, torque.flange_b -50 and summary.engineTorque 50.
    shaftEnd("torque.flange_a", crankEnd, crank, clutch, -1);
    turnAlike("torque.flange_b_a");
    resolvedInWorld("torque");
    shaftEnd("torque.flange_b", crankEnd, crank, clutch);
    alsoNamed("summary.engineTorque", "Torque on the clutch [N.m]", clutch, -1);
    nameSensors();
    nameSignals();
}

void PowertrainJoints::nameSensors() const {
    for (const char* sensor : {"friction.angularVelocity", "engineMaps.engineSpeed"}) {
        resolvedInWorld(sensor);
        const Name name(sensor);
        // The sensors take no load, so the flange is a free end and the frame carries nothing.
        freeEnd("flange_a", crankEnd, crank);
        connector("frame", crankEnd.carriesNothing());
    }
    // The torques of three of these mounts are named in nameCrank and nameStarter; what is left is
    // the end on the block.
    for (const char* mount : {"friction.mounting1D", "engineMaps.mounting1D", "engineMaps.bearing.mounting1D",
                              "starterMotor.mounting1D"}) {
        const Name name(mount);
        connector("frame_a", block);
    }
}

void PowertrainJoints::nameSignals() const {
    const Engine& engine = vehicle.engine;
    const EngineMaps& maps = engine.engineMaps;
    alsoNamed("engineMaps.add_FuelCutCorrection.u1", maps.throttleShare);
    alsoNamed("engineMaps.add_FuelCutCorrection.u2", engine.fuelCutOff);
    alsoNamed("engineMaps.add_FuelCutCorrection.y", maps.throttleLeft);
    alsoNamed("engineMaps.const_LowerInfiniteBoundary.y", maps.lowestThrottle);
    alsoNamed("engineMaps.gain_InfinteFuelCut.y", maps.limit);
    alsoNamed("engineMaps.variableLimiter_FuelCutLimit.limit2", maps.lowestThrottle);
    // The limiter's output and the table's first input are one variable, so there is no second
    // copy of the limited throttle to keep in step.
    alsoNamed("engineMaps.variableLimiter_FuelCutLimit.y", maps.lookup2D_map.u1s);
    alsoNamed("engineMaps.lookup2D_map.y", maps.torque);
    alsoNamed("engineMaps.engineSpeed.w", maps.engineSpeed.phi_a.der);
    alsoNamed("engineMaps.thermalEfficiency.w", maps.engineSpeed.phi_a.der);
    alsoNamed("engineMaps.thermalEfficiency.torque", maps.torque);
    alsoNamed("engineMaps.thermalEfficiency.product_Power.u1", maps.torque);
    alsoNamed("engineMaps.thermalEfficiency.product_Power.u2", maps.engineSpeed.phi_a.der);

    const BearingFriction& bearing = engine.friction.bearingFrictionVariableInput;
    alsoNamed("friction.angularVelocity.w", engine.friction.angularVelocity.phi_a.der);
    // The bearing keeps the table's output in u, which is also the second factor of the friction
    // power below.
    alsoNamed("friction.lookup2D.y", bearing.u);
    alsoNamed("friction.productPower.u1", engine.friction.angularVelocity.phi_a.der);
    alsoNamed("friction.productPower.u2", bearing.u);
    alsoNamed("friction.sign.u", engine.friction.power);
    alsoNamed("friction.sign.y", engine.friction.prescribedHeatFlow.Q_flow);
    // Relative to the mount, since w is the crank's speed minus the mount's.
    alsoNamed("friction.bearingFrictionVariableInput.a_relfric",
              "Acceleration of the shaft in its bearing [rad/s2]", bearing.w.der);
    alsoNamed("friction.bearingFrictionVariableInput.tau", "Friction on the shaft [N.m]",
              engine.friction.reaction, -1);

    const FuelUsage& fuel = engine.fuelUsage;
    alsoNamed("fuelUsage.product_BSFCPower.u2", engine.BSFC);
    // A tauClutch of -50 shows as 50, the sign with which fuelPerEnergy counts torque as work that
    // takes fuel; it treats a negative one as 0.
    alsoNamed("fuelUsage.engineTorque", "Torque on the clutch [N.m]", vehicle.transmission.summary.tauClutch,
              -1);
    alsoNamed("fuelUsage.engineSpeed", crank.w);
    alsoNamed("fuelUsage.product_Power.y", fuel.crankPower);
}

// ---- What belongs to the engine ----

void PowertrainJoints::nameSupplies() const {
    const AccessoryDrive& drive = vehicle.fead;
    {
        // The braces end this object's scope before the next part begins. Labels such as
        // chassisFrame occur in all three parts, and without the braces they would land under the
        // wrong one.
        const Inside inside(drive);
        connector("chassisFrame", chassis.carriesNothing());
        freeEnd("engineFlange", blockOnChassis, crank);
        freeEnd("coolantFlange", blockOnChassis, crank);
        freeTransform("engineFlangeTransform", blockOnChassis, block, crank);
        connectors("transform_1", chassis.carriesNothing(), blockOnChassis.carriesNothing());
    }
    {
        const Inside inside(vehicle.engineCoolantSystem);
        connector("engineFrame", blockOnChassis.carriesNothing());
        connector("chassisFrame", chassis.carriesNothing());
        freeEnd("engineFlange", blockOnChassis, crank);
        freeEnd("speedSensor", blockOnChassis, crank);
        alsoNamed("fixedTemperature.port.T", vehicle.engineCoolantSystem.T);
    }
    const Inside inside(vehicle.fuelTank);
    // The tank sits rigidly on the chassis, so it has the same orientation here and takes over z_a
    // and rates below; only its place is its own.
    Joint tank = Joint(vehicle.fuelTank.place, vehicle.chassisFrame.R).carriesNothing();
    tank.z_a = chassis.z_a;
    tank.rates = chassis.rates;
    connector("chassisFrame", chassis.carriesNothing());
    connector("transform_ChassisFrameMount.frame_a", chassis.carriesNothing());
    connector("transform_ChassisFrameMount.frame_b", tank.without(members::r_0));
}
