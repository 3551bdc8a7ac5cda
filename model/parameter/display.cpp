/*
 * Sets the sizes of the displayed parts, from the axles through the wheels to the engine and
 * transmission. An axle takes two blocks, its linkages first and its inboard suspension in a later
 * one: 143 and 146 at the front, 147 and 149 at the rear. The steering's shapes go with the front
 * inboard suspension.
 */
#include "driver/driver.h"
#include "driving.h"
#include "engine/engine.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"
#include "variables/declarations.h"
#include "wheels/wheel.h"

void parameterBlock143(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.frontAxle.leftLinkage.displaySizes();
        car.vehicle.frontAxle.rightLinkage.displaySizes();
        car.shapes.paint();
    });
}

void parameterBlock146(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.frontAxle.steering.steeringWheelModel.columnShapes.sizes();
        car.vehicle.frontAxle.steering.lowerColumn.displaySizes();
        car.vehicle.frontAxle.inboardSuspension.displaySizes();
    });
}

void parameterBlock147(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.leftLinkage.displaySizes();
        car.vehicle.rearAxle.rightLinkage.displaySizes();
    });
}

void parameterBlock149(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.rearAxle.inboardSuspension.displaySizes(); });
}

void parameterBlock150(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        Vehicle& vehicle = car.vehicle;
        for (Wheel* wheel : vehicle.wheels) wheel->displaySizes();
    });
}

// Besides the last sizes this block engages the gear, which needs the call as well as the car, and
// then lets the declarations hand over as its final step.
void parameterBlock151(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.engine.displaySizes();
        car.vehicle.transmission.displaySizes();
        engageGear(car, call);
        car.declarations.handOver();
    });
}
