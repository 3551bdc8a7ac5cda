/*
 * Gives quantities of transmission and driveline, computed elsewhere, further names at connectors,
 * shaft ends and summaries. nameTransmission opens the transmission's scope and calls the helpers
 * for its ends, the clutch and the gearset; nameDriveline covers propshaft, differential and
 * wheels. The joints they share, such as chassis and outputOnChassis, must be set beforehand.
 * Inside and Name objects put names below a component for as long as they live, so the order of
 * declarations decides where a name lands. A factor of -1 names a torque as the other side of a
 * connection has it.
 */
#include "brakes/brakes.h"
#include "driveline/driveline.h"
#include "engine/engine.h"
#include "powertrain_names.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"
#include "wheels/wheel.h"

// ---- Transmission ----

void PowertrainJoints::nameTransmissionEnds() const {
    const Transmission& transmission = vehicle.transmission;
    const Real &clutch = transmission.summary.tauClutch, &out = transmission.summary.tauOut;
    connector("mountFrame", chassis);
    connector("transform_3.frame_a", chassis);
    const CutLoad& load = transmission.housingCut;
    // The gearbox joint carries housingCut, and this end of the bar names the reaction to it.
    connector("transform_3.frame_b", gearbox.carries(load).reaction());
    // The gearbox axes are a quarter turn from the chassis axes, so x takes the negative y and y
    // takes x: a force (10, 4, -500) gets the names (-4, 10, -500).
    alsoNamed(Label("transform_3.frame_a.f").element(1), cutForce, load.f.y, -1);
    alsoNamed(Label("transform_3.frame_a.f").element(2), cutForce, load.f.x);
    alsoNamed(Label("transform_3.frame_a.f").element(3), cutForce, load.f.z);
    connector("housing.frame_a", gearbox);
    connector("housing.frame_b", gearbox);
    connector("housing.fixedTranslation.frame_a", gearbox);

    // tauClutch is negative when the engine drives, so with the factor -1 a value of -100 shows as
    // 100 N.m at this flange.
    shaftEnd("engineFlange", endOnChassis, crank, clutch, -1);
    transform("transform_1", endOnChassis, crankEnd, crank, clutch, -1);
    const RealVector& turningGearset = vehicle.engine.gearsetTorque;
    alsoNamed("transform_1.fixedRotation.frame_a.t", cutTorque, turningGearset, -1);
    alsoNamed("transform_1.fixedRotation.frame_b.t", cutTorque, turningGearset);
    transform("transform_2", outputOnChassis, output.carriesNothing(), outputShaft, out);
    shaftEnd("drivelineFlange", outputOnChassis, outputShaft, out);
}

// It turns with its shaft, and is drawn in axes of its own.
static void turningPart(const Name&, const TurningPart& part, const Joint& bearing,
                        const TurningShaft& shaft) {
    // The drawn part supplies only place and orientation, so v_0 and a_0 are taken from the
    // bearing.
    Joint turned = Joint(part.r_0, part.R).carriesNothing().copies(members::frame);
    turned.v_0 = bearing.v_0;
    turned.a_0 = bearing.a_0;
    // The unnamed Name parameter does the work here: the string at the call makes a temporary that
    // lives until this function has returned, so flange_a becomes shaft_a.flange_a for the first
    // part. Removing it as unused would let the five parts give the same names.
    freeEnd("flange_a", bearing, shaft);
    connector("bearingFrame", bearing.carriesNothing());
    connector("frame_a", bearing.carriesNothing().without(members::r_0));
    connector("fixedRotation.frame_a", turned);
    connector("fixedRotation.frame_b", turned.without(members::axes));
}

void PowertrainJoints::nameClutch() const {
    const Clutch& clutch = vehicle.transmission.clutch;
    const Real& tau = clutch.torque;
    // Ends with this method, so the gearset can use flange_a and flange_b again for its own ends.
    const Inside inside(clutch);
    shaftEnd("flange_a", crankEnd, crank, tau, -1);
    shaftEnd("flange_b", input, inputShaft);
    connectors("fixedTranslation", crankEnd, input);
    turningPart("shaft_a", clutch.shaft_a, crankEnd, crank);
    turningPart("plate_a", clutch.plate_a, crankEnd, crank);
    turningPart("shaft_b", clutch.shaft_b, input, inputShaft);
    turningPart("plate_b", clutch.plate_b, input, inputShaft);
    turningPart("frictionMaterial", clutch.frictionMaterial, input, inputShaft);

    // -tau and tau add up to 0: what one plate gives, the other takes.
    shaftFlange("clutchPlates.flange_a", crank.phi, tau, -1);
    shaftFlange("clutchPlates.flange_b", inputShaft.phi, tau);
    // The derivatives of the flange angle are the shaft's speed and acceleration, so no separate
    // values are kept for them.
    alsoNamed(Label("clutchPlates.flange_b.phi").der(1), flangeAngle, inputShaft.w);
    alsoNamed(Label("clutchPlates.flange_b.phi").der(2), flangeAngle, inputShaft.w.der);
    alsoNamed("clutchPlates.tau", "Torque between both plates [N.m]", tau);
    turnAlike("resolveRotationsR3D.resolveRotations");
    // From here on names fall below resolveRotationsR3D, so these two ends do not clash with
    // flange_a and flange_b above. Here flange_b is given the torque, above it is given none.
    const Name resolve("resolveRotationsR3D");
    shaftEnd("flange_a", crankEnd, crank, tau, -1);
    shaftEnd("flange_b", input, inputShaft, tau);
}

// From the clutch over the losses and the ratio to the driveline.
void PowertrainJoints::nameGearset() const {
    const Gearset& gearset = vehicle.transmission.gearset;
    // With an input of 100 N.m, a tauLoss of -2 and a ratio of 3, Gearset::accelerate stores -100
    // for in, 98 for lossy and 294 for out. The sign of in differs from the other two, which
    // explains the mixed factors of -1 below.
    const Real &in = gearset.kinematicClutch_ZeroGearDisconnect.tau, &lossy = gearset.gearLosses.torque,
               &out = gearset.variator.torque;
    const RealWithDer& behindClutch = gearset.gearLosses.phi_a;

    shaftEnd("flange_a", input, inputShaft, vehicle.transmission.clutch.torque, -1);
    shaftEnd("flange_b", output, outputShaft, vehicle.transmission.summary.tauOut);
    connector("frame_a", input);
    connector("frame_b", gearbox);
    connectors("fixedTranslation_InputToOutput", input, output);
    connector("bearing.position.frame_a", input);
    connector("bearing.position.frame_b", gearbox);
    for (const char* part : {"bearing.constraint.frame_a", "bearing.constraint.frame_b", "bearing.frame_a"})
        connector(part, input);
    shaftEnd("bearing.flange_a", input, inputShaft);
    connector("mounting1D.frame_a", input);
    connector("bearing.mounting1D.frame_a", input);
    connector("distanceCheck.frame_b", output);
    connector("bearing.distanceCheck.frame_b", gearbox);
    const Joint checked = input.carriesNothing().without(members::axes);
    connector("distanceCheck.frame_a", checked);
    connector("bearing.distanceCheck.frame_a", checked);

    shaftFlange("kinematicClutch_ZeroGearDisconnect.flange_a", inputShaft.phi, in);
    // The clutch has no inertia of its own, so its second side shows the same torque with the
    // other sign, while the angle is already the one behind the slip.
    shaftFlange("kinematicClutch_ZeroGearDisconnect.flange_b", behindClutch, in, -1);
    shaftFlange("gearLosses.flange_a", behindClutch, in);
    alsoNamed("gearLosses.flange_b.phi", flangeAngle, behindClutch);
    alsoNamed("gearLosses.support.phi", flangeAngle, gearset.mounting1D.phi);
    shaftFlange("variator.flange_a", behindClutch, lossy, -1);
    alsoNamed("variator.flange_b.phi", flangeAngle, outputShaft.phi);
    alsoNamed("variator.support.phi", flangeAngle, gearset.mounting1D.phi);

    const Joint still = input.carriesNothing();
    shaftEnd("inputShaft.flange_a", still, inputShaft, vehicle.transmission.clutch.torque, -1);
    // The two ends differ by what accelerates the shaft: in Gearset::accelerate, input minus
    // clutch torque is J times w.der.
    shaftEnd("inputShaft.flange_b", still, inputShaft, in, -1);
    connector("outputShaft.frame_a", output);
    shaftEnd("outputShaft.flange_a", output, outputShaft, out, -1);
    shaftEnd("outputShaft.flange_b", output, outputShaft, vehicle.transmission.summary.tauOut);
}

void PowertrainJoints::nameTransmission() const {
    const Inside inside(vehicle.transmission);
    nameTransmissionEnds();
    nameClutch();
    freeEnd("angularVelocity.flange_a", outputOnChassis, outputShaft);
    connector("angularVelocity.frame", outputOnChassis.carriesNothing());
    resolvedInWorld("angularVelocity");
    alsoNamed("summary.ratio", vehicle.transmission.gearset.variator.ratio_i);
    alsoNamed("summary.wInput", inputShaft.w);
    alsoNamed("summary.wOutput", outputShaft.w);
    alsoNamed("summary.wSlip", vehicle.transmission.clutch.clutchPlates.w_rel);
    alsoNamed("summary.tauLoss", vehicle.transmission.gearset.gearLosses.tauLoss);
    // Opened only after the summary names, which belong to the transmission itself. nameGearset
    // needs it, as it opens no scope of its own.
    const Inside gearset(vehicle.transmission.gearset);
    nameGearset();
}

// ---- Driveline ----

// It points from its tail to its head, along its line.
static void nameArrow(const TorqueArrow& torque) {
    static constexpr const char *tail = "Tail of the arrow, resolved in frame_b [m]",
                                *head = "Vector from tail to head, resolved in frame_b [m]";
    const Shape& line = torque.arrowLine;
    const Inside inside(torque);
    alsoNamed("basicWorldTorque.frame_b.r_0", framePlace, torque.mount.r_0);
    const Name arrow("arrow");
    alsoNamed("r", framePlace, torque.mount.r_0);
    alsoNamed("r_tail", tail, line.r_shape);
    // The line runs along y, so only the second element comes from lengthDirection; x and z are
    // those of the line's r_shape.
    alsoNamed(Label("r_head").element(1), head, line.r_shape.x);
    alsoNamed(Label("r_head").element(2), head, line.lengthDirection.y);
    alsoNamed(Label("r_head").element(3), head, line.r_shape.z);
    alsoNamed("color", "Colour of torque arrow", torque.color);
    alsoNamed("diameter", "Diameter of torque arrow [m]", torque.diameter);
    alsoCopied("length", "Length of the arrow [m]", line.axes.abs_n_x);
    const Label e_x("e_x");
    alsoCopied(e_x.element(1), nullptr, line.axes.e_x.x);
    alsoCopied(e_x.element(2), nullptr, line.axes.e_x.y);
    alsoNamed(e_x.element(3), "Unit vector in lengthDirection, resolved in object frame [1]", 0);
    alsoCopied("rxvisobj", nullptr, line.rxvisobj);
    alsoCopied("rvisobj", nullptr, line.rvisobj);
}

static Joint onHub(const Wheel& wheel, const Brake& brake, const SuspensionLinkage& linkage) {
    const RigidBody& caliper = brake.caliper.body;
    // Wheel, brake and linkage must be of the same corner, since the place comes from the carrier,
    // the acceleration from the caliper and the turning rates from the upright's bearing.
    Joint hub = Joint(wheel.carrier).accelerates(caliper.a_0, caliper.z_a).carriesNothing();
    return hub.turns(linkage.upright.upright.hubBearing_2.rates).copies(members::frame);
}

void PowertrainJoints::nameDriveline() const {
    const Driveline& driveline = vehicle.driveline;
    const RearDifferential& gear = driveline.rearDifferential;
    const TurningShaft propshaft{driveline.rearPropshaft.phi, driveline.rearPropshaft.w},
        left{driveline.rearLeftShaft.phi, driveline.rearLeftShaft.w},
        right{driveline.rearRightShaft.phi, driveline.rearRightShaft.w};
    const Real &drive = driveline.summary.driveShaftTorque, &carrier = gear.carrierTorque,
               &leftTorque = driveline.summary.rearLeftTorque,
               &rightTorque = driveline.summary.rearRightTorque;

    const Inside inside(driveline);
    connector("drivelineMount", differential);
    alsoNamed(Label("drivelineMount.t").element(1), cutTorque, 0);
    alsoNamed(Label("drivelineMount.t").element(3), cutTorque, 0);
    connectors("rearDiffTranslation", chassis, differential);
    const Label axes("systemMass.T");
    alsoNamed(axes.element(1), chassis.T->e_x);
    alsoNamed(axes.element(2), chassis.T->e_y);
    alsoNamed(axes.element(3), chassis.T->e_z);
    shaftEnd("transmissionFlange", outputOnChassis, propshaft);
    const Joint leftHub = onHub(vehicle.wheel_3, vehicle.brakes.brake_3, vehicle.rearAxle.leftLinkage),
                rightHub = onHub(vehicle.wheel_4, vehicle.brakes.brake_4, vehicle.rearAxle.rightLinkage);
    // No shaft of the driveline reaches the front wheels, so these hubs take angle and speed from
    // the rims themselves.
    freeEnd("wheelHub_1", onHub(vehicle.wheel_1, vehicle.brakes.brake_1, vehicle.frontAxle.leftLinkage),
            {vehicle.wheel_1.rim.mass.phi, vehicle.wheel_1.rim.mass.w});
    freeEnd("wheelHub_2", onHub(vehicle.wheel_2, vehicle.brakes.brake_2, vehicle.frontAxle.rightLinkage),
            {vehicle.wheel_2.rim.mass.phi, vehicle.wheel_2.rim.mass.w});
    shaftEnd("wheelHub_3", leftHub, left);
    shaftEnd("wheelHub_4", rightHub, right);

    // From the transmission to the differential, and on to the wheels.
    connectors("rearPropshaft", outputOnChassis, differential.carriesNothing());
    connectors("rearLeftShaft", differential.carriesNothing(), leftHub);
    connectors("rearRightShaft", differential.carriesNothing(), rightHub);
    // Both ends share one angle, so the shaft doesn't twist, but each end has a torque of its own.
    shaftFlange("rearPropshaft.flange_a", propshaft.phi, driveline.inputTorque);
    shaftFlange("rearPropshaft.flange_b", propshaft.phi, drive);
    // Opposite in sign to leftFlange of the differential below, the other side of this connection.
    shaftFlange("rearLeftShaft.flange_a", left.phi, leftTorque, -1);
    shaftFlange("rearLeftShaft.flange_b", left.phi, driveline.leftHubTorque);
    shaftFlange("rearRightShaft.flange_a", right.phi, rightTorque, -1);
    shaftFlange("rearRightShaft.flange_b", right.phi, driveline.rightHubTorque);

    alsoNamed("summary.wPropshaft", propshaft.w);
    alsoNamed("summary.wRearLeft", left.w);
    alsoNamed("summary.wRearRight", right.w);
    alsoNamed("summary.wDifferential", gear.carrier.der);

    // Names from here on lie below the differential, so those of the driveline must stand above
    // this line.
    const Inside inner(gear);
    connector("frame", differential);
    shaftEnd("sourceFlange", differential, propshaft, drive, -1);
    shaftEnd("leftFlange", differential, left, leftTorque);
    shaftEnd("rightFlange", differential, right, rightTorque);
    connector("torque.frame_a", differential);
    connector("torque.frame_b", differential);
    const Label shown("torque.frame_b.t");    // by the arrow
    // The final drive acts on the chassis about y alone, so the other elements are the constant 0.
    alsoNamed(shown.element(1), cutTorque, 0);
    alsoCopied(shown.element(2), cutTorque, driveline.mountTorque);
    alsoNamed(shown.element(3), cutTorque, 0);
    alsoNamed(Label("torque.torque").element(2), "Torque of the final drive on the chassis [N.m]",
              driveline.mountTorque, -1);
    alsoNamed(Label("differentialMount.t").element(2), cutTorque, driveline.mountTorque);
    nameArrow(gear.torque);
    connector("finalDriveGear.mounting1D.frame_a", differential);
    connector("differential.mounting1D.frame_a", differential);
    shaftFlange("finalDriveGear.flange_a", propshaft.phi, drive, -1);
    shaftFlange("finalDriveGear.flange_b", gear.carrier, carrier, -1);
    // The inner gear has the same ends as the gear around it, so the same angles and torques are
    // named twice.
    shaftFlange("finalDriveGear.idealGear.flange_a", propshaft.phi, drive, -1);
    shaftFlange("finalDriveGear.idealGear.flange_b", gear.carrier, carrier, -1);
    shaftFlange("differential.flange_a", left.phi, leftTorque);
    shaftFlange("differential.flange_b", right.phi, rightTorque);
}
