/*
 * Gives the values of the powertrain their further names, at the flanges, frames and buses where
 * its parts are joined. nameJointsOfPowertrain builds one PowertrainJoints from the vehicle, and
 * its name methods name connectors with those joints; helpers such as shaftEnd and transform name
 * the angle, speed, torque and frame at a shaft's end. The joints and shafts hold references and
 * pointers into the vehicle, so it must outlive them and stay in place. Relative names such as
 * "flange.tau" count from the scope that a living Name or Inside object has opened.
 */
#include "powertrain_names.h"
#include "body/vehicle_motion.h"
#include "connections.h"
#include "control_bus.h"
#include "controllers/engine_controller.h"
#include "controllers/engine_supplies.h"
#include "driveline/driveline.h"
#include "driver/driver_environment.h"
#include "engine/engine.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/engine_mounts.h"
#include "transmission/transmission.h"

// The Name is not read; it counts by being alive while the names are given. Both derivatives of
// the angle come from one RealWithDer: the first is shaft.w itself, the second its der, so nothing
// is computed here.
void shaftEnd(const Name&, const Joint& bearing, const TurningShaft& shaft) {
    bearingFlange("", bearing, shaft.phi);
    alsoNamed(Label("flange.phi").der(1), flangeAngle, shaft.w);
    alsoNamed(Label("flange.phi").der(2), flangeAngle, shaft.w.der);
}
// Names angle, speed and frame through the overload above, then adds the torque. sign lets the two
// flanges of a part share one tau: transform passes sign for flange_a and -sign for flange_b.
void shaftEnd(const Name& name, const Joint& bearing, const TurningShaft& shaft, const Real& tau,
              double sign) {
    shaftEnd(name, bearing, shaft);
    alsoNamed("flange.tau", flangeTorque, tau, sign);
}
// An end that passes nothing on. The load is taken off a copy of the bearing, so the caller's
// joint keeps its own for other names, and the torque is a constant 0.
void freeEnd(const Name& name, const Joint& bearing, const TurningShaft& shaft) {
    shaftEnd(name, bearing.carriesNothing(), shaft);
    alsoNamed("flange.tau", flangeTorque, 0);
}

// Three constants that belong together: an angle of 0 means the same direction, hence true and a
// ratio of 1.
void turnAlike(const Name&) {
    alsoNamed("angle", "Angle between both shafts [rad|deg]", 0);
    alsoNamed("signChoice", "=true if both shafts turn the same way", true);
    alsoNamed("ratio", "Speed of one shaft per speed of the other one [1]", 1);
}
// Two steps in a row, from world to vehicle and from vehicle to sensor. The first keeps the
// direction, the second reverses it, so a speed of 100 in the world is 100 * 1 * -1 = -100 in the
// sensor's frame. Change a ratio only along with its angle and signChoice.
void resolvedInWorld(const Name&) {
    alsoNamed("angle1", "Angle between the world's frame and that of the vehicle [rad|deg]", 0);
    alsoNamed("signChoice1", "=true if a shaft turns the same way in both", true);
    alsoNamed("ratio1", "Speed in the vehicle's frame per speed in the world's [1]", 1);
    alsoNamed("angle2", "Angle between the vehicle's frame and that of the sensor [rad|deg]",
              FlangeTransform::quarterTurn);
    alsoNamed("signChoice2", "=true if a shaft turns the same way in both", false);
    alsoNamed("ratio2", "Speed in the sensor's frame per speed in the vehicle's [1]", -1);
}

// Both sides turn by the same angle, and the torque that enters at flange_a leaves at flange_b: a
// tau of 50 with sign 1 shows as 50 and -50, which add up to 0. The ideal gear inside and the
// outer flanges must carry the same pair of signs.
void transform(const Name&, const Joint& onChassis, const Joint& inPowertrain, const TurningShaft& shaft,
               const Real& tau, double sign) {
    shaftFlange("idealGear.flange_a", shaft.phi, tau, sign);
    shaftFlange("idealGear.flange_b", shaft.phi, tau, -sign);
    shaftEnd("flange_a", onChassis, shaft, tau, sign);
    shaftEnd("flange_b", inPowertrain, shaft, tau, -sign);
    connectors("fixedRotation", onChassis, onChassis);
    connector("bendAngle.frame_b", onChassis.carriesNothing());
}
// The transform without a torque: constants of 0 stand in place of the signed tau. freeEnd takes
// the load off by itself and so gets the joints as they are.
void freeTransform(const Name&, const Joint& onChassis, const Joint& inPowertrain,
                   const TurningShaft& shaft) {
    freeEnd("flange_a", onChassis, shaft);
    freeEnd("flange_b", inPowertrain, shaft);
    // The inner frames get copies without load, to agree with the zero torques at the flanges.
    const Joint chassis = onChassis.carriesNothing(), powertrain = inPowertrain.carriesNothing();
    connectors("fixedRotation", chassis, chassis);
    connectors("bendAngle", powertrain, chassis);
    alsoNamed("idealGear.flange_a.phi", flangeAngle, shaft.phi);
    alsoNamed("idealGear.flange_a.tau", flangeTorque, 0);
    alsoNamed("idealGear.flange_b.phi", flangeAngle, shaft.phi);
    alsoNamed("idealGear.flange_b.tau", flangeTorque, 0);
}

// The place of the part, but the axes of the chassis. This makes the partner of a joint that lies
// across the car: blockOnChassis and block share r_0 and differ in whose R they show.
static Joint onChassis(const Vehicle& vehicle, const Frame& part) {
    return Joint(part.r_0, vehicle.chassisFrame.R);
}

// Works in three steps: the initialisers fix places and axes, the body adds the accelerations, and
// the loops add the rates and tell which members are copies.
PowertrainJoints::PowertrainJoints(const Vehicle& vehicle)
    : vehicle(vehicle),
      crank{vehicle.engine.flywheel.rotatingBody.phi, vehicle.engine.flywheel.rotatingBody.w},
      inputShaft{vehicle.transmission.gearset.inputShaft.phi, vehicle.transmission.gearset.inputShaft.w},
      outputShaft{vehicle.transmission.gearset.outputShaft.phi, vehicle.transmission.gearset.outputShaft.w},
      chassis(vehicle.chassisFrame),
      mount(vehicle.mounts.jointF.r_0, vehicle.chassisFrame.R),
      blockOnChassis(onChassis(vehicle, vehicle.engine.engineBlock.body.frame_a)),
      endOnChassis(onChassis(vehicle, vehicle.engine.crankEnd)),
      gearboxOnChassis(onChassis(vehicle, vehicle.transmission.housing.body.frame_a)),
      inputOnChassis(onChassis(vehicle, vehicle.transmission.gearset.inputFrame)),
      outputOnChassis(onChassis(vehicle, vehicle.transmission.outputFrame)),
      block(vehicle.engine.engineBlock.body.frame_a),
      crankEnd(vehicle.engine.crankEnd),
      gearbox(vehicle.transmission.housing.body.frame_a),
      input(vehicle.transmission.gearset.inputFrame),
      output(vehicle.transmission.outputFrame),
      differential(vehicle.driveline.rearDifferential.differentialMount) {
    // All of them accelerate with the chassis.
    const RigidBody& engine = vehicle.engine.engineBlock.body;
    mount.v_0 = &vehicle.mounts.jointF.velocity;
    chassis.a_0 = &vehicle.driverEnvironment.absoluteSensor.a_0;
    mount.a_0 = &vehicle.mounts.jointF.acceleration;
    // One acceleration serves both joints of a pair, as they are the same place in two sets of
    // axes. With two different vectors one place would show two accelerations.
    block.a_0 = blockOnChassis.a_0 = &engine.a_0;
    crankEnd.a_0 = endOnChassis.a_0 = &vehicle.engine.flywheel.a_0;
    gearbox.a_0 = gearboxOnChassis.a_0 = &vehicle.transmission.housing.body.a_0;
    const FrameRates& rates = vehicle.motion.rates;
    input.a_0 = inputOnChassis.a_0 = &vehicle.transmission.gearset.inputAcceleration;
    output.a_0 = outputOnChassis.a_0 = &vehicle.transmission.outputAcceleration;
    differential.a_0 = &vehicle.driveline.rearDifferential.mountAcceleration;
    // These joints have the axes of the chassis and take z_a from the vehicle; the next loop takes
    // it from the engine's body for those that lie across. A new joint belongs in exactly one of
    // the two lists.
    for (Joint* joint : {&chassis, &mount, &blockOnChassis, &endOnChassis, &gearboxOnChassis, &inputOnChassis,
                         &outputOnChassis, &differential}) {
        joint->z_a = &vehicle.motion.z_a;
        *joint = joint->turns(rates).copies(members::frame);
    }
    // turnsAcross instead of turns, because the same rates of the vehicle serve both loops while
    // these five joints have other axes.
    for (Joint* joint : {&block, &crankEnd, &gearbox, &input, &output}) {
        joint->z_a = &engine.z_a;
        *joint = joint->turnsAcross(rates).copies(members::frame);
    }
    for (Joint* joint : {&chassis, &endOnChassis})    // the others name them
        *joint = joint->copies(members::der_T);

    // Behind the flywheel are only rotors, which have no mass, and the driveline turns beside the chassis.
    for (Joint* joint : {&endOnChassis, &inputOnChassis, &input, &output, &differential})
        joint->hasNoForce = true;
    // Not in the list above, since here the whole load goes and not the force alone.
    outputOnChassis = outputOnChassis.carriesNothing();
}

// What a frame shows that has its place and axes already.
static Joint accelerationOf(const Joint& joint) { return joint.without(members::frame | members::load); }

// Names what is left when parts of a joint are taken away: accelerationOf leaves out frame and
// load, and the local turns leaves out the place as well. The subframes differ, as they are there
// to show loads.
void PowertrainJoints::nameSystems() const {
    const Joint chassisMoves = accelerationOf(chassis), engineMoves = accelerationOf(blockOnChassis);
    const auto turns = [](const Joint& joint) { return accelerationOf(joint).without(members::place); };
    connector("vehicle.driveline.rearDifferential.differentialMount", turns(differential));
    for (const char* system : {"vehicle.driveline.systemMass", "vehicle.frontSubframe.systemMass",
                               "vehicle.rearSubframe.systemMass", "vehicle.transmission.systemMass",
                               "vehicle.fuelTank.systemMass"}) {
        // The Name lives for one pass of the loop, so frame_resolve falls under another system
        // each time.
        const Name name(system);
        connector("frame_resolve", chassisMoves);
    }
    // These two take their acceleration from the engine block instead of the chassis, though still
    // in the axes of the chassis.
    for (const char* system : {"vehicle.fead.systemMass", "vehicle.engineCoolantSystem.systemMass"}) {
        const Name name(system);
        connector("frame_resolve", engineMoves);
    }
    connector("vehicle.engine.systemMass.frame_resolve", turns(chassis));
    connector("vehicle.chassisFrame", chassisMoves.without(members::der_T));    // those have its name
    // Subframes have no mass: what hangs on them acts on the body.
    const std::pair<const char*, Joint> subframes[] = {
        {"vehicle.frontSubframe", chassis.carries(vehicle.connections.frontSubFrame)},
        {"vehicle.rearSubframe", chassis.carries(vehicle.rearAxle.subFrameCut).reaction()}};
    // The load at subFrame comes back with the opposite sign at bodyFrame, and chassisFrame has
    // none, so the three balance: 100 N on one stand against -100 N on the other.
    for (const auto& [subframe, onBody] : subframes) {
        const Name name(subframe);
        connector("chassisFrame", chassis.carriesNothing());
        connector("subFrame", onBody.copies(members::load));
        connector("bodyFrame", onBody.reaction().copies(members::load));
    }
    connector("vehicle.engine.engineBlock.body.frame_a", accelerationOf(block));
    connector("vehicle.engine.transform_2.bendAngle.frame_a", accelerationOf(crankEnd).carriesNothing());
    connector("vehicle.transmission.housing.body.frame_a", accelerationOf(gearbox));
    connector("vehicle.transmission.transform_2.bendAngle.frame_a", turns(output).carriesNothing());
    connector("vehicle.transmission.gearset.inputShaft.frame_a", turns(input));
}

// The parts that put something on the bus, or read it there.
static void nameBuses(const Vehicle& vehicle, const ControlBus& bus) {
    // connector is the name inside a system, part the bus that gets it as a further name. part is
    // a reference, so no bus is copied.
    struct Reader {
        const char* connector;
        const Component& part;
    };
    const auto join = [](const Component& system, std::initializer_list<Reader> readers) {
        // Needs a variable of its own: an unnamed temporary would end at its semicolon, before the
        // loop gives the names. On return the scope closes again, ready for the next system.
        const Inside inside(system);
        for (const auto& [connector, part] : readers) alsoNamed(connector, part);
    };
    join(vehicle.engineController, {{"ignition.driverBus", bus.driverBus},
                                    {"ignition.engineControlBus", bus.engineControlBus},
                                    {"idleSpeedControl.chassisBus", bus.chassisBus},
                                    {"idleSpeedControl.engineControlBus", bus.engineControlBus},
                                    {"revLimiter.engineBus", bus.engineBus},
                                    {"fuelling.driverBus", bus.driverBus},
                                    {"fuelling.engineControlBus", bus.engineControlBus},
                                    {"throttleDemand.driverBus", bus.driverBus},
                                    {"throttleDemand.engineControlBus", bus.engineControlBus}});
    join(vehicle.engine, {{"starterMotor.engineControlBus", bus.engineControlBus},
                          {"engineMaps.engineControlBus", bus.engineControlBus},
                          {"friction.engineBus", bus.engineBus}});
    join(vehicle.driverEnvironment, {{"steeringConverter.driverBus", bus.driverBus},
                                     {"AcceleratorByWireConverter.driverBus", bus.driverBus},
                                     {"BrakeByWireConverter.driverBus", bus.driverBus}});

    join(vehicle, {{"engine.summary", bus.engineBus}});

    // One coolant temperature feeds three tables, so their inputs are names of the same value.
    const Real& coolant = vehicle.engineCoolantSystem.T;
    // Stays open to the end of the function, so a name added below falls under the engine
    // controller. It comes after the calls of join, which open scopes of their own.
    const Inside inside(vehicle.engineController);
    for (const char* table : {"idleSpeedControl.looku1Ds_IdleSpeed.u", "revLimiter.table_TempMaxSpeed.u",
                              "fuelling.lookup1Ds_OverHeatFuelOffMap.u"})
        alsoNamed(table, coolant);
}

// One set of joints serves all the calls, so a place shows the same frame under each of its names.
// The set lives only as long as this call.
void nameJointsOfPowertrain(const Car& car) {
    const Vehicle& vehicle = car.vehicle;
    const PowertrainJoints joints(vehicle);
    vehicle.driverEnvironment.nameJoints(joints.chassis,
                                         vehicle.frontAxle.steering.steeringWheelModel.bearing, car.driver,
                                         car.controlBus.driverBus);
    joints.nameMounts();
    joints.nameEngine();
    joints.nameTransmission();
    joints.nameDriveline();
    joints.nameSupplies();
    joints.nameSystems();
    nameBuses(vehicle, car.controlBus);
}
