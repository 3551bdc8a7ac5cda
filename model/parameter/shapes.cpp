/*
 * Sets the sizes of the shapes that display the car, from suspension and body to wheels, gearbox
 * housing and differential. It is a single block over all of these systems, and a shape added to
 * one of them needs its call here.
 */
#include "body/body.h"
#include "driveline/driveline.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"
#include "wheels/wheel.h"

void parameterBlock107(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        Vehicle& vehicle = car.vehicle;
        for (SuspensionLinkage* linkage : vehicle.linkages) linkage->shapeSizes();
        vehicle.frontAxle.inboardSuspension.shapeSizes();
        vehicle.rearAxle.inboardSuspension.shapeSizes();
        vehicle.frontAxle.steering.steeringLinkage.rackShapes.sizes();
        vehicle.body.displaySizes();
        vehicle.body.mass.bodyShapes.sizes();
        vehicle.body.mass.driverShapes.sizes();
        vehicle.body.aerodynamics.CoPShape.centre();
        for (Wheel* wheel : vehicle.wheels) wheel->shapeSizes();
        vehicle.transmission.housingShapes.sizes();
        vehicle.driveline.rearDifferential.torque.sizes();
        // Works on the car's shapes as a whole, so it stays behind the sizes of the single
        // systems.
        car.shapes.findAxes();
    });
}
