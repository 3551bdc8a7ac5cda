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
        for (Axle* axle : std::initializer_list<Axle*>{&vehicle.frontAxle, &vehicle.rearAxle}) {
            axle->leftLinkage.shapeSizes();
            axle->rightLinkage.shapeSizes();
        }
        vehicle.frontAxle.inboardSuspension.shapeSizes();
        vehicle.rearAxle.inboardSuspension.shapeSizes();
        vehicle.frontAxle.steering.steeringLinkage.rackShapes.sizes();
        vehicle.rearAxle.inboardSuspension.antiRoll.shapeSizes();
        vehicle.body.displaySizes();
        vehicle.body.mass.bodyShapes.sizes();
        vehicle.body.mass.driverShapes.sizes();
        vehicle.body.aerodynamics.CoPShape.centre();
        for (Wheel* wheel : {&vehicle.wheel_1, &vehicle.wheel_2, &vehicle.wheel_3, &vehicle.wheel_4})
            wheel->shapeSizes();
        vehicle.transmission.housingShapes.sizes();
        vehicle.driveline.rearDifferential.torque.sizes();
        car.shapes.findAxes();
    });
}
