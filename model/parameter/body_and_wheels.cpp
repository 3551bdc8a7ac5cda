/*
 * Runs the parameter blocks of the anti-roll torsion spring, the body, the four wheels and the
 * vehicle's motion. Block 069 works in sections, because the spring's tables are created between
 * its parameters; the others are plain equation blocks. The wheels share wheelParameters, so a
 * step added there reaches all four.
 */
#include "body/body.h"
#include "body/vehicle_motion.h"
#include "equation_blocks.h"
#include "parameter/inboard_units.h"
#include "suspension/rear_axle.h"
#include "wheels/wheel.h"

void parameterBlock069(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        torsionParameters(car.vehicle.rearAxle.inboardSuspension.antiRoll.spring, call);
        // torsionParameters opens further sections and may come back with the last one inactive;
        // the body's parameters belong to that last section and are skipped with it.
        if (!call.instance.sectionActiveFlag) return;

        Body& body = car.vehicle.body;
        body.systemMass.assignSystem();
        body.airForces();
        body.masses();
        body.sensors.velocitySensor.turn();
    });
}

// The vehicle is passed along for its v_start, which the rim takes as its own starting speed.
static void wheelParameters(Wheel& wheel, const Vehicle& vehicle) {
    wheel.systemMass.assignSystem();
    wheel.radii();
    wheel.rimParameters(vehicle.v_start);
    wheel.beltAndContact();
    wheel.tyre();
}

void parameterBlock070(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        BodySensors& sensors = car.vehicle.body.sensors;
        sensors.accelerationSensor.dependentParameters(car.world);
        sensors.places(car.world);
        wheelParameters(car.vehicle.wheel_1, car.vehicle);
    });
}
void parameterBlock075(Car& car, ModelCallArguments& call) {
    equations(call, [&] { wheelParameters(car.vehicle.wheel_2, car.vehicle); });
}
void parameterBlock080(Car& car, ModelCallArguments& call) {
    equations(call, [&] { wheelParameters(car.vehicle.wheel_3, car.vehicle); });
}
void parameterBlock084(Car& car, ModelCallArguments& call) {
    equations(call, [&] { wheelParameters(car.vehicle.wheel_4, car.vehicle); });
}
void parameterBlock088(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        VehicleMotion& motion = car.vehicle.motion;
        // The start values are copied from the vehicle, so they must already be settled there when
        // this block runs.
        motion.s_start = car.vehicle.s_start;
        motion.w_start = car.vehicle.w_start;
        motion.v_start = car.vehicle.v_start;
        motion.shapes(car.world);
    });
}
