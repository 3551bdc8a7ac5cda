/*
 * Reads the body's sensors against the road and lets the driver act on the pedals. Connections are
 * summed first, then speed and acceleration are sensed. The lookups on the road are left out when
 * a call wants derivatives only.
 */
#include "body/body.h"
#include "body/vehicle_motion.h"
#include "connections.h"
#include "control_bus.h"
#include "driver/driver_environment.h"
#include "driving.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"

// No derivative depends on what the sensors find on the road.
void simulationBlock027(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        Vehicle& vehicle = car.vehicle;
        vehicle.connections.sum(vehicle);
        vehicle.body.sensors.speedAndAcceleration(
            {vehicle.driverEnvironment.absoluteSensor.a_0, vehicle.motion.z_a});
        if (!call.derivativesOnly) vehicle.body.sensors.angles(call, car.road);
    });
}

void simulationBlock028(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        if (!call.derivativesOnly) car.vehicle.body.sensors.heights(call, car.road);
    });
}

void simulationBlock029(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        // With derivatives only, yaw is not called and the block goes on. Otherwise a false result
        // ends it before the driver accelerates or brakes.
        if (!call.derivativesOnly && !car.vehicle.body.sensors.yaw(call, car.road)) return;
        accelerateAndBrake(car, call);
        car.controlBus.driverBus.steeringWheelTorque = car.vehicle.frontAxle.steering.handTorque(
            car.vehicle.driverEnvironment.steeringConverter.position);
    });
}
