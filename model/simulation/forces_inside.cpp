#include "driver/driver_environment.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "wheels/wheel.h"

static void linkageOutputs(SuspensionLinkage& linkage, const Wheel& wheel) {
    linkage.outputs();
    linkage.upright.upright.hubBearing_2.roll(wheel.rim.mass);
}

// front left: forces inside the linkage
void simulationBlock076(Car& car, ModelCallArguments& call) {
    shown(call, [&] { linkageOutputs(car.vehicle.frontAxle.leftLinkage, car.vehicle.wheel_1); });
}

// front right: forces inside the linkage
void simulationBlock078(Car& car, ModelCallArguments& call) {
    shown(call, [&] { linkageOutputs(car.vehicle.frontAxle.rightLinkage, car.vehicle.wheel_2); });
}

// steering, front dampers and springs
void simulationBlock080(Car& car, ModelCallArguments& call) {
    shown(call, [&] {
        car.vehicle.frontAxle.inboardSuspension.leftStrut.outputs();
        car.vehicle.frontAxle.inboardSuspension.rightStrut.outputs();
        car.vehicle.frontAxle.steering.outputs(car.vehicle.driverEnvironment.steeringConverter.position);
    });
}

// rear left: forces inside the linkage
void simulationBlock082(Car& car, ModelCallArguments& call) {
    shown(call, [&] { linkageOutputs(car.vehicle.rearAxle.leftLinkage, car.vehicle.wheel_3); });
}

// rear right: forces inside the linkage
void simulationBlock084(Car& car, ModelCallArguments& call) {
    shown(call, [&] { linkageOutputs(car.vehicle.rearAxle.rightLinkage, car.vehicle.wheel_4); });
}

// rear dampers and springs, anti-roll bar
void simulationBlock085(Car& car, ModelCallArguments& call) {
    shown(call, [&] {
        RearInboardSuspension& suspension = car.vehicle.rearAxle.inboardSuspension;
        suspension.leftStrut.outputs();
        suspension.rightStrut.outputs();
        suspension.antiRoll.outputs();
    });
}
