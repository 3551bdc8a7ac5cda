#include "equation_blocks.h"
#include "road/road.h"
#include "wheels/wheel.h"

// rear left rocker: move; anti-roll bar: move, torque; rear right damper (59)
void initializationBlock101(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// rear right spring (60, 61); wheel 4: force application; brake 4; wheel 3: contact (system 6; 62, 63)
void initializationBlock102(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// wheel 3: forces; brake 3; rear left damper (64)
void initializationBlock103(Car& car, ModelCallArguments& call) {
    equations(call, [&] {    // others to be written
        car.vehicle.wheel_3.tyreForces.slipForces.forces(car.road.mue);
    });
}

// rear left spring (65, 66); throttle; engine burns
void initializationBlock104(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// clutch slips; gearset shifts (67, 68)
void initializationBlock105(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
