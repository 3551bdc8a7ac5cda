/*
 * Models the clutch as a twisting lining whose torque is cut off at what the pressing force can
 * hold. The constants of the lining come first, because the slip calculation uses its stiffness,
 * damping and friction radius; the shapes are sized and turned separately and do not affect the
 * torque.
 */
#include "transmission/clutch.h"
#include "dsmodel/guards.h"
#include "dsmodel/relations.h"
#include "functions/smooth_sign.h"

void Clutch::lining() {
    clutchPlates.mue = mue_pos;
    // Number of faces times the mean radius: 2 * 0.5 * (0.25 + 0.2) = 0.45 m with the defaults.
    clutchPlates.cgeo = n * 0.5 * (outerDiameter + innerDiameter);
    // The lining reaches tau_max when twisted by z_max: 600 / 0.4363 = 1375 N.m/rad.
    clutchPlates.c = reciprocal(clutchPlates.z_max) * tau_max;
    clutchPlates.d = clutchPlates.c * dampingOfLining;
    lockedThreshold = w_locked;
}

void Clutch::startLining() {
    Plates& p = clutchPlates;
    if (!greater(p.relations[0], p.fn, 0))
        p.z = 0;
    else if (greater(p.relations[1], p.w_rel, p.z_max))
        p.z = p.z_max;
    else if (relation(p.relations[2], p.w_rel, Is::less, Side(-p.z_max, Expression(" -%1", p.z_max))))
        p.z = -p.z_max;
    else
        p.z = 0;
}

void Clutch::slip(double force, double gearset, double engine) {
    Plates& p = clutchPlates;
    p.fn = std::abs(force);
    p.tau_max = p.mue * p.cgeo * p.fn;
    p.w_rel = gearset - engine;

    // The lining twists until it slips.
    const double direction = signOf(p.w_rel);
    // The bracket falls to 0 as z nears z_max in the direction of slip, so the twist stops growing
    // there. If the slip reverses at full twist the bracket is 2, and the lining unwinds twice as
    // fast as the plates slip.
    p.z.der = p.w_rel * (1 - p.z * direction / p.z_max);
    p.ofLining = p.c * p.z + p.d * p.z.der;
    // The limit covers the lining alone; viscous friction is added afterwards and acts even
    // without pressing force.
    torque = modelMax(-p.tau_max, modelMin(p.tau_max, p.ofLining)) + p.d_viscous * p.w_rel;
}

void Clutch::shapes(const World& world) {
    fixedTranslation.span(fixedTranslation.r, world);
    shaft_a.round(shaftDiameter);
    shaft_b.round(shaftDiameter);
    plate_a.round(outerDiameter * plateDiameter);
    plate_b.round(outerDiameter * plateDiameter);
    frictionMaterial.round(outerDiameter);
}

void Clutch::turnShapes(const Frame& engine, const SpinningBody& flywheel, const Frame& gearset,
                        const Rotor& inputShaft) {
    for (TurningPart* part : {&shaft_a, &plate_a}) part->turn(engine.R, flywheel.phi, flywheel.w);
    for (TurningPart* part : {&shaft_b, &plate_b, &frictionMaterial})
        part->turn(gearset.R, inputShaft.phi, inputShaft.w);
}
