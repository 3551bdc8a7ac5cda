/*
 * Joins clutch, gearset, lever and housing into one transmission and ties them to the engine's
 * crank and the propshaft. dependentParameters prepares the parts, and startSpeed derives the
 * starting speed from the gear that is selected by then. During the run slip turns the pedal into
 * clutch torque, watch places the frames and checks their distances, and show fills in angles,
 * accelerations and shapes. show reads the frames and shaft accelerations that earlier calls left,
 * so it comes after them.
 */
#include "transmission/transmission.h"
#include "engine/engine.h"

void Transmission::dependentParameters(int gear, double wDriveline, const World& world) {
    localOffset = offset;
    transform_1.rotate();
    transform_2.rotate();
    transform_3.span(localOffset, world);
    initialGear = gear;
    wDriveline_start = wDriveline;
    housing.dependentParameters(systemMass, world);

    summary.gearRatios = gearset.ratios;
    clutch.lining();
    clutch.shapes(world);
    gearset.dependentParameters(systemMass, world);
    shiftActuation.dependentParameters();
    clutchActuator.clutchForceTable.take(clutchActuator.table);
    // Last, because the shapes read r_center, which gearset.dependentParameters sets.
    shapes();
}

void Transmission::startSpeed() {
    // ratio_calculated comes from Gearset::select, which must have run. Neutral gives 0 there and
    // so a w_start of 0, whatever the driveline's speed.
    gearset.ratio_start = gearset.ratio_calculated;
    ratio_start = gearset.ratio_start;
    w_start = wDriveline_start * ratio_start;
    gearset.w_start = w_start;
    // Starts the lagging ratio at its target, so no shift is under way at the start.
    gearset.variator.ratio_s = gearset.variator.ratio;
}

void Transmission::slip(double pedal, double engine) {
    clutchActuator.clutchForceTable.lookUp(pedal);
    // The table gives a positive force; with 1500 N at the released pedal fClutch is -1500.
    summary.fClutch = -clutchActuator.clutchForceTable.y[0];
    clutch.slip(summary.fClutch, gearset.inputShaft.w, engine);
    summary.tauClutch = clutch.torque;
}

void Transmission::place(const Frame& chassis, const Vector& crankEnd) {
    const Vector input = crankEnd + inChassis(Vector(clutch.fixedTranslation.r));
    placeAcross(housing.body.frame_a, chassis, localOffset);
    placeAcross(gearset.inputFrame, chassis, input);
    placeAcross(outputFrame, chassis, input + inChassis(Vector(gearset.fixedTranslation_InputToOutput.r)));
}

void Transmission::show(const Frame& chassis, const FrameAcceleration<double>& ofChassis, double propshaft,
                        const Engine& engine) {
    for (const auto& [point, part] :
         {std::pair<PointAcceleration&, const Frame&>{gearset.inputAcceleration, gearset.inputFrame},
          {outputAcceleration, outputFrame}})
        store(point, acceleration(chassis, ofChassis, chassis.R.T * (part.r_0 - chassis.r_0)));

    const SpinningBody& flywheel = engine.flywheel.rotatingBody;
    // Sets the shaft angles, so it must precede the sensor, the angle between the plates and the
    // shapes, which read them.
    gearset.place(propshaft, chassis.R.T);
    angularVelocity.measure(gearset.outputShaft.phi, gearset.outputShaft.w);
    clutch.clutchPlates.phi_rel = gearset.inputShaft.phi - flywheel.phi;
    clutch.clutchPlates.slipped = clutch.clutchPlates.phi_rel - clutch.clutchPlates.z;
    clutch.clutchPlates.w_rel.der = gearset.inputShaft.w.der - flywheel.w.der;
    gearset.gearLosses.lossPower = gearset.gearLosses.tauLoss * gearset.gearLosses.phi_a.der;
    turnShapes(engine.crankEnd, flywheel);
}

void Transmission::watch(const Frame& chassis, const Vector& crankEnd) {
    place(chassis, crankEnd);
    gearset.distanceCheck.check(outputFrame.r_0);
    gearset.bearingCheck.check(housing.body.frame_a.r_0);
    gearset.distanceCheck.warn("Manual Transmission, Gearset");
    gearset.bearingCheck.warn("Manual Transmission, Gearset, Break Loop");
}

// Shapes

ShapeGiven Transmission::shaftShape(const Rotor& shaft, const Real& length) {
    return {.type = "cylinder",
            .r_shape = {computed(), 0, 0},
            .length = sameAs(length),
            .width = sameAs(shaft.cylinderDiameter),
            .height = sameAs(shaft.cylinderDiameter)};
}
void Transmission::shapes() {
    housingShapes.sizes();
    // With r_center 0.1 and length 0.2 the input shaft begins at 0, its own frame; the output
    // shaft, with r_center -0.1, begins at -0.2.
    inputShapes.shaft.r_shape.x = gearset.inputShaft.r_center - gearset.inputShaftLength / 2;
    outputShapes.shaft.r_shape.x = gearset.outputShaft.r_center - gearset.outputShaftLength / 2;
    inputShapes.sizes();
    outputShapes.sizes();
    bearingShapes.sizes();
}
void Transmission::turnShapes(const Frame& crankEnd, const SpinningBody& flywheel) {
    clutch.turnShapes(crankEnd, flywheel, gearset.inputFrame, gearset.inputShaft);
    inputShapes.turn(gearset.inputShaft.phi);
    outputShapes.turn(gearset.outputShaft.phi);
}
