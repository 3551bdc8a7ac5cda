/*
 * Checks where drawn shapes end up when the parts that carry them turn. The first test turns a
 * lone part by hand, with numbers that can be followed on paper; the second drives the whole car
 * for a tenth of a second and compares shapes with the frames they belong to.
 */
#include "car_drive.h"
#include "driveline/driveline.h"
#include "driver/driver.h"
#include "engine/engine.h"
#include "mechanics/turning_shapes.h"
#include "transmission/transmission.h"
#include "whole_car.h"
#include <numbers>

TEST(TurningPart, HasAxesOfItsOwn) {
    Declarations declarations;
    Frame bearing{"bearing"};
    TurningPart part{"part", {.r_shape = parameter(0, 0, 1)}};
    Values values{declarations};
    bearing.R = nullRotation();
    part.r_0 = {10, 0, 0};
    part.phiOffset = 0.3;
    part.phi_shape = {0, 0, std::numbers::pi / 2};
    // Angle and offset add up to a quarter turn, (pi/2 - 0.3) + 0.3, which brings the part's y
    // axis to the world's z axis.
    part.turn(bearing.R, std::numbers::pi / 2 - 0.3, 2);
    part.shape.place();
    expectNear(part.R.T.e_y, {0, 0, 1}, 1e-15, "turned by the shaft");
    expectNear(part.shape.rxvisobj, {0, 0, 1}, 1e-15, "and about its own z axis");
    expectNear(part.shape.ryvisobj, {-1, 0, 0}, 1e-15, "width");
    // The shape sits 1 along the part's z axis, which now points to -y: {10, 0, 0} + {0, -1, 0}.
    expectNear(part.shape.rvisobj, {10, -1, 0}, 1e-15, "place");
    // The speed of 2 about the part's x axis is seen in the axes of the drawn shape, a further
    // quarter turn about z, and so becomes -2 about y.
    expectNear(part.drawn.w, {0, -2, 0}, 1e-15, "angular velocity");
}

TEST(TurningShapes, FollowShaftsAndTorque) {
    CarDrive drive({.stopTime = 0.1,
                    .interval = 0.1,
                    .parameters = {{"vehicle.transmission.clutch.fixedTranslation.r[1]", 0.2}}});
    while (drive.time() < 0.1 - 1e-9) ASSERT_TRUE(drive.next());
    Vehicle& vehicle = theCar().car.vehicle;

    const Engine& engine = vehicle.engine;
    const double phi = engine.flywheel.rotatingBody.phi;
    // Seen in the axes of crankEnd, the motion of the car drops out and the marker just circles
    // the x axis with radius 0.125.
    const Vector marker = engine.crankEnd.R.T * (engine.flywheelShapes.marker.rvisobj - engine.crankEnd.r_0);
    expectNear(marker, {-0.01, 0.125 * std::cos(phi), 0.125 * std::sin(phi)}, 1e-12, "flywheel's marker");

    // The inner ring of a bearing is on its shaft, wherever the housing is.
    const Transmission& transmission = vehicle.transmission;
    EXPECT_NEAR(length(transmission.bearingShapes.bearing.rvisobj - transmission.gearset.inputFrame.r_0),
                0.01, 1e-12);

    for (HeadingArrow& arrow : theCar().car.driver.planning.lateralPlanning.arrow) {
        EXPECT_NEAR(arrow.lineLength, 0.75, 1e-12);
        expectNear(arrow.arrowHead.rvisobj + arrow.headLength * arrow.arrowHead.rxvisobj,
                   arrow.r_0 + Vector(arrow.r), 1e-12, "heading");
    }

    // Whatever its sign, the arrow of a torque ends at the mount.
    RearDifferential& differential = vehicle.driveline.rearDifferential;
    // Either sign must give a line that starts 2 away from the mount; what tells the signs apart
    // is not the length.
    for (double torque : {2000., -2000.}) {
        differential.torque.point(torque);
        Shape &line = differential.torque.arrowLine, &head = differential.torque.arrowHead2;
        line.place();
        head.place();
        EXPECT_NEAR(length(line.rvisobj - differential.differentialMount.r_0), 2, 1e-12);
        expectNear(head.rvisobj + head.length * head.rxvisobj, differential.differentialMount.r_0, 1e-12,
                   "tip");
    }
}
