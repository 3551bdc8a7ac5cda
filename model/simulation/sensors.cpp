#include "body/body.h"
#include "body/vehicle_motion.h"
#include "equation_blocks.h"

// sums at the connections; speed and acceleration sensors; pitch and roll (system 13)
void simulationBlock027(Car& car, ModelCallArguments& call) {
    equations(call, [&] {    // others to be written
        const VehicleMotion& motion = car.vehicle.motion;
        car.vehicle.body.sensors.speedAndAcceleration({motion.a_0, motion.z_a});
        car.vehicle.body.sensors.angles(call, car.road);
    });
}

// ride heights (14 to 17)
void simulationBlock028(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.body.sensors.heights(call, car.road); });
}

// yaw rate (18); driver: look along the road, accelerate and brake; column torques
void simulationBlock029(Car& car, ModelCallArguments& call) {
    equations(call, [&] {    // others to be written
        if (!car.vehicle.body.sensors.yaw(call, car.road)) return;
    });
}
