#include "control_bus.h"
#include "driver/driver_environment.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"

// sums at the connections; acceleration sensor; pitch (system 13)
void simulationBlock027(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// ride heights (14 to 17)
void simulationBlock028(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// yaw rate (18); roll; driver: look along the road, accelerate and brake; column torques
void simulationBlock029(Car& car, ModelCallArguments& call) {
    equations(call, [&] {    // others to be written
        car.controlBus.driverBus.steeringWheelTorque = car.vehicle.frontAxle.steering.handTorque(
            car.vehicle.driverEnvironment.steeringConverter.position);
    });
}
