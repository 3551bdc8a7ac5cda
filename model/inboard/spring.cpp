/*
 * Turns the movement of a damper into the force of the spring beside it. Spring::move() places the
 * spring's ends on the damper's frames, and SpringLine reduces them to a length and a speed.
 * SpringModel turns the deflection into a force by three laws, and SpringLine::push() points that
 * force along the line. The steps share their state, so parameters and preload come first, then
 * move(), push() and accelerate() in that order.
 */
#include "dsmodel/relations.h"
#include "inboard/inboard_suspension.h"

// The linear law is number 1, so the two table laws are 2 and 3. They use two tables in a row,
// which is why the caller must leave room for both.
SpringModel::SpringModel(const Name& name, int firstTable)
    : ForceLaws(name, springAlongLine),
      nonLinearSpring("nonLinearSpring", 2,
                      {"stiffness", "Spring rate over deflection [N/m]", "id_1", firstTable}),
      forceCurveSpring("forceCurveSpring", 3,
                       {"force", "Force over deflection [N]", "id_1", firstTable + 1}) {}

Spring::Spring(const Name& name, const InboardSuspension& suspension, const SpringDesign& design)
    : Component(name),
      suspension(suspension),
      design(design),
      springModel("springModel", design.firstTable),
      motion("motion", design.relations),
      topPlate("springTopVisualiser", {motion.top, design.damper.damperBase.R}, {0.1},
               {sameAs(colour), sameAs(specularCoefficient)}),
      bottomPlate("springBottomVisualiser", {motion.base, design.damper.damperBase.R}, {0.1},
                  {sameAs(colour), sameAs(specularCoefficient)}),
      lineShape("motion.lineShape", Carrier(motion.top),
                {.type = "spring",
                 .lengthDirection = sameAs(motion.e_rel_0),
                 .widthDirection = sameAs(design.damper.damperBase.R.T.e_y),
                 .length = sameAs(motion.length),
                 .width = sameAs(diameter),
                 .height = sameAs(wireDiameter),
                 .extra = sameAs(windings),
                 .swings = true},
                {sameAs(springColour), sameAs(specularCoefficient)}) {}

void Spring::dependentParameters() {
    r0FT = design.frameTop;
    r0FB = design.frameBase;
    r0ST = design.top;
    r0SB = design.base;
    springPreload = design.setup.springPreload;
    offset = design.setup.preload_9;
    f_crit = suspension.f_crit;
    diameter = suspension.springDiameter;
    wireDiameter = suspension.springWireDiameter;
    springColour = design.colour;
    colour = suspension.colour;
    specularCoefficient = suspension.specularCoefficient;
    // With a natural length, s is the full distance and the laws subtract the natural length
    // themselves. Otherwise s counts from the design position and is 0 there.
    motion.s0 = springModel.length.useNaturalLength ? 0 : shapeLength(r0ST, r0SB);
    // Must precede springModel.dependentParameters(), which hands f0 on to the laws.
    springModel.length.f0 = springPreload;
    springModel.dependentParameters();

    // InboardSuspension puts the spring mounts on the damper mounts, so both bars span a zero
    // vector there.
    fixedTranslation_SpringTop.span(r0ST - r0FT, translationDiameter);
    fixedTranslation_SpringBase.span(r0SB - r0FB, translationDiameter);
    adjusterOffset = offset;
    adjusterFrequency = f_crit;
    adjusterDisplacement = adjusterOffset;
    shapes();
}

void SpringModel::handOver(ForceElement& element, SpringLength& itsLength) const {
    element.initialDamping = initialDamping;
    itsLength.useNaturalLength = length.useNaturalLength;
    itsLength.s0 = length.s0;
    // Only the picked law gets the preload; the laws are added up in push(), so it would otherwise
    // count more than once.
    itsLength.f0 = element.picked() ? length.f0 : 0.0;
}
void SpringModel::dependentParameters() {
    linearSpring.take(*this);
    handOver(linearSpring, linearSpring.length);
    linearSpring.stiffness = c;
    nonLinearSpring.take(*this);
    handOver(nonLinearSpring, nonLinearSpring.length);
    nonLinearSpring.table = stiffnessTable;
    forceCurveSpring.take(*this);
    handOver(forceCurveSpring, forceCurveSpring.length);
    forceCurveSpring.table = forceTable;
}

void Spring::shapes() {
    for (StrutPart* plate : {&topPlate, &bottomPlate}) plate->sizes(diameter, diameter + wireDiameter);
    // The two plates point in opposite directions, each outward from its end of the spring.
    topPlate.vis.lengthDirection = normalize(r0ST - r0SB);
    bottomPlate.vis.lengthDirection = normalize(r0SB - r0ST);
}

// Forces

void SpringModel::preload() {
    const SpringLength& its = forceCurveSpring.length;
    // The shift applies to a picked force curve alone. It is the natural length if that is used,
    // otherwise the deflection at which the curve gives f0, or 0 if the preload is ignored.
    if (!forceCurveSpring.picked())
        sPreload = 0;
    else if (its.useNaturalLength)
        sPreload = its.s0;
    else
        sPreload = ignoreF0 ? 0 : forceCurveSpring.shiftFor(its.f0);
}

double SpringModel::push(double s_rel, double time) {
    // Uses v_rel, which Spring::move() must have set for the same instant.
    const auto act = [&](auto& element, double ofLaw) {
        element.act(element.length.preload(), ofLaw, v_rel, time);
    };
    // A force curve has its preload inside.
    SpringTable& curve = forceCurveSpring;
    curve.s_rel = s_rel;
    // The table is read relative to the shift: with s_rel = -0.01 and sPreload = 0.03 it is read
    // at -0.04. The preload is added to the law's value here, while the other two laws leave it
    // out.
    act(curve,
        curve.valueAt(s_rel - sPreload, Expression("%1-%2", curve.s_rel, sPreload)) + curve.length.preload());
    linearSpring.s_rel = s_rel;
    // With a rate of 70000 N/m, no natural length and s_rel = -0.01 the law gives -700 N. With a
    // natural length of 0.22 and s_rel = 0.2 it gives -1400 N.
    act(linearSpring,
        linearSpring.picked() ? linearSpring.stiffness * (s_rel - linearSpring.length.rest()) : 0);
    nonLinearSpring.s_rel = s_rel;
    // The rate is looked up at s_rel itself, but multiplied by the deflection from rest, so the
    // two differ when a natural length is used.
    nonLinearSpring.c = nonLinearSpring.valueAt(s_rel, Expression("%1", nonLinearSpring.s_rel));
    act(nonLinearSpring, nonLinearSpring.c * (s_rel - nonLinearSpring.length.rest()));
    return curve.force + linearSpring.force + nonLinearSpring.force;
}

void SpringModel::currentRate() {
    SpringTable& curve = forceCurveSpring;
    // A secant rate, not the slope of the curve: 1400 N at 0.02 m from sPreload gives 70000 N/m.
    // The lower bound of 1e-5 m keeps the divisor from reaching zero at sPreload.
    curve.c =
        curve.picked() ? std::fabs(curve.lawForce) / modelMax(1e-5, std::fabs(sPreload - curve.s_rel)) : 0;
}

// Motion

static constexpr double shortest = 1e-8;

// Must describe the same length as distance(), since both are passed together to the relations and
// divisions.
static auto lengthOf(const RealVector& r) { return Expression("sqrt(%1*%1+%2*%2+%3*%3)", r.x, r.y, r.z); }

// The speed is the part of the relative velocity along the line: ends 0.2 m apart that approach at
// 0.1 m/s give -0.02 / 0.2 = -0.1. With zeroProtect, ends closer than 1e-8 m count as together,
// the length stays at that minimum and the speed is 0.
double SpringLine::move() {
    r_rel = base - top;
    r_rel.der = base.der - top.der;
    const double apart = distance();
    const bool together =
        zeroProtect && modelRelationCrossing(shorter, {apart, lengthOf(r_rel)}, Is::less, shortest);
    length = together ? shortest : apart;
    s = length - s0;
    if (together) return 0;
    return divide(
        dot(r_rel.der, r_rel), apart,
        Expression("%1*%2+%3*%4+%5*%6", r_rel.der.x, r_rel.x, r_rel.der.y, r_rel.y, r_rel.der.z, r_rel.z),
        lengthOf(r_rel));
}

Vector SpringLine::push(double force) {
    f = force;
    const bool apart = !zeroProtect || relation(longer, {distance(), lengthOf(r_rel)}, Is::greater, shortest);
    // Ends that have come together have no direction, so a fixed unit vector stands in and no
    // force is returned. f still keeps the value from the law.
    e_rel_0 = apart ? axis(r_rel) : Vector{1, 0, 0};
    return apart ? f * e_rel_0 : Vector{0, 0, 0};
}

double SpringLine::accelerate(double speed) {
    r_rel.der2 = base.der2 - top.der2;
    const double apart = distance();
    if (zeroProtect && relation(accelerating, {apart, lengthOf(r_rel)}, Is::less, shortest)) return 0;
    // Derivative of the speed from move(). Sideways motion counts too: 0.2 m apart, 0.1 m/s across
    // the line and no acceleration give 0.01 / 0.2 = 0.05 m/s2.
    return divide(
        dot(r_rel.der2, r_rel) + dot(r_rel.der, r_rel.der) - speed * speed, apart,
        Expression("%1*%2+%3*%4+%5*%6", r_rel.der2.x, r_rel.x, r_rel.der2.y, r_rel.y, r_rel.der2.z, r_rel.z),
        lengthOf(r_rel));
}

void Spring::move(const Damper& damper) {
    const Vector toTop = fixedTranslation_SpringTop.r, toBase = fixedTranslation_SpringBase.r;
    motion.top = position(damper.damperTop, toTop);
    motion.base = position(damper.damperBase, toBase);
    motion.top.der = velocity(damper.damperTop, toTop);
    motion.base.der = velocity(damper.damperBase, toBase);
    springModel.v_rel = motion.move();
}
Vector Spring::push(double time) {
    // A positive offset makes the laws see a shorter spring: s = -0.01 with an offset of 0.002
    // gives -0.012, so a linear spring of 70000 N/m yields -840 N instead of -700 N.
    return motion.push(springModel.push(motion.s - adjusterDisplacement, time));
}
void Spring::accelerate(const Damper& damper) {
    // The damper must have its own accelerations by now, as the spring's ends ride on its frames.
    const auto [top, base] = damper.accelerations();
    motion.top.der2 = acceleration(damper.damperTop, top, fixedTranslation_SpringTop.r);
    motion.base.der2 = acceleration(damper.damperBase, base, fixedTranslation_SpringBase.r);
    springModel.v_rel.der = motion.accelerate(springModel.v_rel);
}
