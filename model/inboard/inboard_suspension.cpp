/*
 * Builds the dampers and springs of one axle and runs them as two struts, plus an anti-roll bar
 * where bar is set. Setup and geometry are copied from the axle, completed here and then taken
 * over by the struts. In motion, applyForces() turns the rockers' places into loads on rockers and
 * chassis, and watch() then derives accelerations from the state it left.
 */
#include "inboard/inboard_suspension.h"

// Each spring owns two tables: with a firstTable of 10, the left one takes 12 and 13, the right
// one 16 and 17. The springs keep references to their mount points, so values set later by
// mountPoints() still reach them.
InboardSuspension::InboardSuspension(const Name& name, Axle& axle, InboardSummary& summary,
                                     const InboardDesign& design)
    : Component(name),
      axle(axle),
      world(axle.world),
      leftSetup("leftSetup", {.left = true}),
      rightSetup("rightSetup", {.left = false}),
      adjustmentControl("adjustmentControl", copyOf(axle.adjustable)),
      leftDamper("leftDamper", *this,
                 {axle.leftLinkage.rockerPushrod.rockerBody, r0RP_L, r0DT_L, r0DB_L, design.firstTable,
                  design.left.damper}),
      leftSpring("leftSpring", *this,
                 {leftDamper, r0DT_L, r0DB_L, r0ST_L, r0SB_L, leftSetup, springColour, design.firstTable + 2,
                  design.left.spring}),
      rightDamper("rightDamper", *this,
                  {axle.rightLinkage.rockerPushrod.rockerBody, r0RP_R, r0DT_R, r0DB_R, design.firstTable + 4,
                   design.right.damper}),
      rightSpring("rightSpring", *this,
                  {rightDamper, r0DT_R, r0DB_R, r0ST_R, r0SB_R, rightSetup, jointColour,
                   design.firstTable + 6, design.right.spring}),
      leftStrut{leftDamper, leftSpring, axle.leftLinkage, summary.left},
      rightStrut{rightDamper, rightSpring, axle.rightLinkage, summary.right} {
    for (Strut* strut : struts) strut->connectSummary();
}

// The springs copy their setup and mount points, so both must be filled in before the struts run.
void InboardSuspension::dependentParameters() {
    takeSetup();
    mountPoints();
    for (Strut* strut : struts) strut->dependentParameters();
}
void InboardSuspension::preload() {
    for (Strut* strut : struts) strut->spring.springModel.preload();
    if (bar) bar->spring.preload();
}

void InboardSuspension::takeSetup() {
    leftSetup = axle.setup.left;
    rightSetup = axle.setup.right;
    adjustmentControl = axle.adjustmentControl;
    manualOverride = axle.manualOverride;
}

// Mirrors a point across the plane y = 0: (0.1, 0.3, 0.2) becomes (0.1, -0.3, 0.2).
static Vector onTheRight(const RealVector& left) { return {left.x, -left.y, left.z}; }

void InboardSuspension::mountPoints() {
    // Each pivot comes from the linkage of its own side instead of being mirrored.
    r0RP_L = axle.leftLinkage.onItsSide(axle.leftLinkage.r0RP);
    r0RP_R = axle.rightLinkage.onItsSide(axle.rightLinkage.r0RP);
    r0DT_R = onTheRight(r0DT_L);
    r0DB_R = onTheRight(r0DB_L);

    // The springs stand on the mounts of the dampers.
    r0ST_L = r0DT_L;
    r0SB_L = r0DB_L;
    r0ST_R = onTheRight(r0ST_L);
    r0SB_R = onTheRight(r0SB_L);

    jointDiameter = diameter;
    damperColour = colour;
    // The left spring takes springColour and the right one jointColour; this line keeps them
    // alike.
    springColour = jointColour;
}

// ---- Motion ----

static Load<double> ifAny(const AntiRollBar* bar, const CutLoad AntiRollBar::*load) {
    return bar ? Load<double>(bar->*load) : Load<double>{};
}
void InboardSuspension::applyForces(double time, Branch choice) {
    // The bar twists first because the struts pass its loads on to their rockers.
    if (bar) bar->twist(time, choice);
    leftStrut.push(time, ifAny(bar, &AntiRollBar::leftRockerFrame));
    rightStrut.push(time, ifAny(bar, &AntiRollBar::rightRockerFrame));
    const Load<double> left = leftDamper.strutTop, right = rightDamper.strutTop;
    store(chassisFrame, ifAny(bar, &AntiRollBar::chassisFrame) + left + right);
}

void InboardSuspension::watch(const FrameAcceleration<double>& chassis) {
    for (Strut* strut : struts) strut->accelerate(chassis);
    if (!bar) return;
    bar->moveDropLinks();
    bar->accelerate(chassis);
}

void InboardSuspension::show() {
    for (Strut* strut : struts) strut->show();
    if (bar) bar->show();
}

// ---- Anti-roll bar ----

// A lever stands on the torsion bar, a drop link reaches from its end to the rocker.
void RearInboardSuspension::dependentParameters() {
    InboardSuspension::dependentParameters();
    // Each point builds on the one before: a drop link at (0, 0.3, 0.2) gives, with the default
    // vectors, a torsion bar end at (-0.15, 0.3, 0.2) and a lever end at (-0.15, 0.3, 0.15).
    r0ARBTB_L = r0ARBDL_L + toTorsionBar;
    r0ARBL_L = r0ARBTB_L + lever;
    r0ARBDL_R = onTheRight(r0ARBDL_L);
    r0ARBL_R = onTheRight(r0ARBL_L);
    r0ARBTB_R = onTheRight(r0ARBTB_L);
    antiRoll.dependentParameters();
}
