/*
 * Works out the force values that results show, in small blocks that each hand their work to
 * shown. The four corners go through showForces with the numbers 1 to 4. The inboard suspension of
 * either axle writes its own outputs, the front one together with the steering.
 */
#include "corners.h"
#include "driver/driver_environment.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"

void simulationBlock076(Car& car, ModelCallArguments& call) {
    shown(call, [&] { showForces(car, 1); });
}

void simulationBlock078(Car& car, ModelCallArguments& call) {
    shown(call, [&] { showForces(car, 2); });
}

void simulationBlock080(Car& car, ModelCallArguments& call) {
    shown(call, [&] {
        car.vehicle.frontAxle.inboardSuspension.outputs();
        // The steering is handed the converter's position filter here, as it is when it turns,
        // moves and accelerates.
        car.vehicle.frontAxle.steering.outputs(car.vehicle.driverEnvironment.steeringConverter.position);
    });
}

void simulationBlock082(Car& car, ModelCallArguments& call) {
    shown(call, [&] { showForces(car, 3); });
}

void simulationBlock084(Car& car, ModelCallArguments& call) {
    shown(call, [&] { showForces(car, 4); });
}

void simulationBlock085(Car& car, ModelCallArguments& call) {
    shown(call, [&] { car.vehicle.rearAxle.inboardSuspension.outputs(); });
}
