/*
 * Leads the motion of the driver's hands down the column to the rack and both trackrods, and
 * brings the rack's force back as the torque at the wheel. dependentParameters() comes first, as
 * all else uses its points and axes. handTorque() needs the accelerations and the slide's load of
 * the same step.
 */
#include "steering/steering.h"
#include "driver/driver_environment.h"
#include "dsmodel/guards.h"
#include "mechanics/kinematics.h"
#include "suspension/front_axle.h"

Steering::Steering(const Name& name, FrontAxle& axle) : Component(name), axle(axle) {
    // Stands in the constructor's body because lowerMount is declared after lowerColumn and exists
    // only by then.
    connect(lowerColumn.shaft.shaft.cut_a.f, lowerMount.f);
}

void Steering::dependentParameters() {
    // The order matters: the points feed span(), the rack's width feeds cylinder(), and the
    // linkage takes over rackMass once inertia and axes are complete.
    rackPoints();
    steeringLinkage.span();
    rackMass.cylinder(steeringLinkage.rack.width,
                      shapeLength(r0TIJ_R, r0TIJ_L));    // as thick as it is drawn
    rackAxes();
    steeringLinkage.dependentParameters();
    steeringWheelModel.dependentParameters();
    wheelPlace();
    lowerColumn.dependentParameters();
}

void Steering::rackPoints() {
    r0TIJ_L = axle.leftLinkage.onItsSide(axle.leftLinkage.r0TIJ);
    r0TIJ_R = axle.rightLinkage.onItsSide(axle.rightLinkage.r0TIJ);
    r0SCLJ = (r0TIJ_L + r0TIJ_R) * 0.5;
    r0SCM = r0SCLJ;
    // Counted from the left joint: with the joints at y = 0.3 and -0.3 it is -0.3, which ends in
    // the middle.
    rackMass.r0CMR = (r0TIJ_R - r0TIJ_L) * 0.5;
}

void Steering::rackAxes() {
    RealVector &x = rackMass.n_XR, &y = rackMass.n_YR;
    x = direction(r0TIJ_L, r0TIJ_R);
    // Square to x within the x-y plane: x = (0, -1, 0) gives y = (-1, 0, 0).
    y.x = x.y;
    y.y = -x.x;
}

void Steering::wheelPlace() {
    FixedRotationInDegrees& rotation = fixedTranslation.rotation;
    fixedTranslation.span(r0SWC, axle.world);
    // The default points give (0.13, 0, -0.09), from the wheel's centre down to the upper joint,
    // and n_y = (0, -0.13, 0).
    rotation.n_x = r0SCUJ - r0SWC;
    rotation.n_y.x = rotation.n_x.y;
    rotation.n_y.y = -rotation.n_x.x;
    rotation.rotate();
}

// Motion

void Steering::move(const PositionFilter& hands) {
    lowerColumn.place(hands.position);
    lowerColumn.move(hands.speed);
    steeringLinkage.place(lowerColumn.phi_a);
    steeringLinkage.move(lowerColumn.w_a);
    const Vector travel = steeringLinkage.s * steeringLinkage.prismatic.e;
    const Vector speed = steeringLinkage.v * steeringLinkage.prismatic.e;
    axle.leftLinkage.moveRack(travel, speed);
    axle.rightLinkage.moveRack(travel, speed);

    placeWheel();
    lowerColumn.placeShaft();
    ::move(steeringWheelModel.bearing, axle.leftLinkage.chassisFrame, fixedTranslation.r,
           fixedTranslation.rotation.R_rel);
    lowerColumn.moveShaft();
}
void Steering::accelerate(const PositionFilter& hands) {
    lowerColumn.accelerate(hands.speed.der);
    steeringLinkage.accelerate(lowerColumn.w_a.der);
}

void Steering::placeWheel() {
    place(steeringWheelModel.bearing, axle.leftLinkage.chassisFrame, fixedTranslation.r,
          fixedTranslation.rotation.R_rel.T);
}
void Steering::findTurns() {
    placeWheel();
    lowerColumn.findTurns();
}

void Steering::show(const PositionFilter& hands) {
    steeringWheelModel.turnShapes(hands.position, hands.speed);
    steeringLinkage.show(axle.leftLinkage.chassisFrame);
    lowerColumn.show(hands.position, hands.speed, hands.speed.der);
}

void Steering::weigh() {
    steeringWheelModel.wheelCentre.addTo(axle.systemMass, steeringWheelModel.bearing);

    PlungingShaft& shaft = lowerColumn.shaft;
    // The middles of two equal halves: 0.4 m between the ends gives 0.1 m and 0.3 m.
    shaft.shaft_a.r_center = shaft.rod1Length * 0.25;
    shaft.shaft_b.r_center = shaft.rod1Length * 0.75;
    for (Rotor* half : {&shaft.shaft_a, &shaft.shaft_b}) half->addTo(axle.systemMass, shaft.body.frame_a);
}

double Steering::handTorque(const PositionFilter& hands) {
    axle.fRack = -dot(steeringLinkage.prismatic.e, steeringLinkage.slideCut.f);
    steeringLinkage.twistPinion(axle.fRack);
    SteeringWheel& wheel = steeringWheelModel;
    wheel.columnTorque = lowerColumn.twist(hands.position, steeringLinkage.pinionTorque);
    // The hands' acceleration is relative to the bearing, so the bearing's own is added: 0.02
    // kg.m2 at 10 rad/s2 in all takes 0.2 N.m.
    wheel.inertiaTorque = wheel.wheelCentre.internal.inertia.I_11 * (hands.speed.der + wheel.z_a.x);
    return wheel.inertiaTorque - wheel.columnTorque;
}
