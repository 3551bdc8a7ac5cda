#include "corners.h"
#include "driver/driver_environment.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"

// front left: forces inside the linkage
void simulationBlock076(Car& car, ModelCallArguments& call) {
    equations(call, [&] { showForces(car, 1); });
}

// front right: forces inside the linkage
void simulationBlock078(Car& car, ModelCallArguments& call) {
    equations(call, [&] { showForces(car, 2); });
}

// steering, front dampers and springs
void simulationBlock080(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.frontAxle.inboardSuspension.outputs();
        car.vehicle.frontAxle.steering.outputs(car.vehicle.driverEnvironment.steeringConverter.position);
    });
}

// rear left: forces inside the linkage
void simulationBlock082(Car& car, ModelCallArguments& call) {
    equations(call, [&] { showForces(car, 3); });
}

// rear right: forces inside the linkage
void simulationBlock084(Car& car, ModelCallArguments& call) {
    equations(call, [&] { showForces(car, 4); });
}

// rear dampers and springs, anti-roll bar
void simulationBlock085(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.rearAxle.inboardSuspension.outputs(); });
}
