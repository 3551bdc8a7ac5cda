#include "body/body.h"
#include "equation_blocks.h"
#include "wheels/wheel.h"

// front left and right linkages
void parameterBlock143(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// steering, front dampers and springs
void parameterBlock146(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// rear left and right linkages
void parameterBlock147(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// rear dampers and springs, anti-roll bar
void parameterBlock149(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

void parameterBlock150(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        Vehicle& vehicle = car.vehicle;
        vehicle.body.displaySizes();
        for (Wheel* wheel : {&vehicle.wheel_1, &vehicle.wheel_2, &vehicle.wheel_3, &vehicle.wheel_4})
            wheel->displaySizes();
    });
}

// engine, transmission, markers of the masses
void parameterBlock151(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
