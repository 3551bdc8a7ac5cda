/*
 * Couples one damper and its spring to a rocker and the chassis. push() moves both parts, passes
 * the spring force through the damper and stores the reaction for the rocker; accelerate() relies
 * on that movement. Lengths reach the summary by connections made once, forces by assignment in
 * push().
 */
#include "inboard/strut.h"
#include "suspension/suspension_linkage.h"

void Strut::connectSummary() {
    connect(damper.motion.axisLength, summary.damperLength);
    connect(spring.motion.length, summary.springLength);
}

void Strut::dependentParameters() {
    damper.dependentParameters();
    spring.dependentParameters();
}

void Strut::move() {
    const Frame& rocker = linkage.rockerPushrod.rockerBody.frame_a;
    damper.place(linkage.chassisFrame, rocker);
    damper.move(linkage.chassisFrame, rocker);
    // The spring takes its ends from the damper's frames, so the damper moves first.
    spring.move(damper);
}

void Strut::push(double time, const Load<double>& dropLink) {
    move();
    const Vector force = spring.push(time);
    summary.springForce = spring.motion.f;
    // The spring force is resolved in world frame and is turned by R_ib.T for the damper's motion,
    // while damper.push() takes it unturned.
    damper.motion.push(damper.motion.R_ib.T * force, spring.fixedTranslation_SpringTop.r,
                       spring.fixedTranslation_SpringBase.r);
    damper.push(linkage.chassisFrame, linkage.rockerPushrod.rockerBody.frame_a, force, time);
    // Negated so that the summary is positive when the damper pushes.
    summary.damperForce = -damper.damperModel.f;
    store(linkage.rockerFrame, -(dropLink + Load<double>(damper.strutBase)));
}

void Strut::accelerate(const FrameAcceleration<double>& chassis) {
    const RigidBody& rocker = linkage.rockerPushrod.rockerBody;
    damper.accelerate(linkage.chassisFrame, chassis, rocker.frame_a, {rocker.a_0, rocker.z_a});
    // Reads the damper's accelerations, so it must follow the line above.
    spring.accelerate(damper);
}

void Strut::show() {
    damper.damperModel.lostPower();
    spring.springModel.currentRate();
}
