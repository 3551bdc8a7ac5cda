#include "dsmodel/section_end.h"
#include "body/vehicle_motion.h"
#include "control_bus.h"
#include "equation_blocks.h"
#include "wheels/wheel.h"

static void startWheel(Wheel& wheel, WheelBus& bus) {
    wheel.rim.mass.w = wheel.rim.w_start;
    bus.contactPoint.tyreRadius = wheel.contact.findContactPoint.rUnloaded;
}

// to be written: linkages, powertrain, driver; first guesses of speeds and forces
static void startValues(Car& car) {
    Vehicle& vehicle = car.vehicle;
    startWheel(vehicle.wheel_1, car.controlBus.wheel_1);
    startWheel(vehicle.wheel_2, car.controlBus.wheel_2);
    startWheel(vehicle.wheel_3, car.controlBus.wheel_3);
    startWheel(vehicle.wheel_4, car.controlBus.wheel_4);
    vehicle.motion.start();
}

void parameterBlock152(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        if (openStartValues(call)) startValues(car);
        if (openInitialPass(call) && !call.instance.homotopyActive) modelStartValueStore(call);
        openAlways(call);
        modelPreUpdate(call, SectionEnd::parameters);
        openInitialEquations(call);    // for the blocks that follow
    });
}
