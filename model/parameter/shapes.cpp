#include "body/body.h"
#include "driveline/driveline.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"

void parameterBlock107(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        Vehicle& vehicle = car.vehicle;
        for (Axle* axle : std::initializer_list<Axle*>{&vehicle.frontAxle, &vehicle.rearAxle}) {
            axle->leftLinkage.shapeSizes();
            axle->rightLinkage.shapeSizes();
        }
        vehicle.frontAxle.steering.steeringLinkage.rackShapes.sizes();
        vehicle.rearAxle.inboardSuspension.antiRoll.shapeSizes();
        vehicle.body.displaySizes();
        vehicle.body.mass.bodyShapes.sizes();
        vehicle.body.mass.driverShapes.sizes();
        vehicle.transmission.housingShapes.sizes();
        vehicle.driveline.rearDifferential.torque.sizes();
        car.shapes.findAxes();
    });
}
