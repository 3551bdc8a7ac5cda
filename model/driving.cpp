/*
 * Carries the driver's wishes to the car. He senses the road and the chassis, his steering goes to
 * the steering converter, and his pedals go to the driver bus and the brake pedal. startDriving
 * starts the position filters, and drive moves the steering filter on. Both steer first, then
 * compare the planned speeds, then press the pedals.
 */
#include "driving.h"
#include "control_bus.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "mechanics/frame.h"

static void steer(Car& car, ModelCallArguments& call) {
    car.driver.sense(call, car.road, car.vehicle.chassisFrame);
    car.driver.steer(car.road, car.vehicle.chassisFrame);
    car.vehicle.driverEnvironment.steeringConverter.steer(car.driver.summary.steering);
}

static void pressPedals(Car& car) {
    Driver& driver = car.driver;
    DriverEnvironment& environment = car.vehicle.driverEnvironment;
    DriverBus& bus = car.controlBus.driverBus;
    driver.accelerateAndBrake();
    bus.acceleratorPedalPosition =
        environment.AcceleratorByWireConverter.gainApplication * driver.summary.accelerator;
    // The bus gets the brake demand times its gain, the pedal converter below gets the demand
    // itself.
    bus.brakePedalPosition = environment.BrakeByWireConverter.gainApplication * driver.summary.brake;
    bus.handbrakeDemand = driver.longitudinalControl.accelBrakeDistribution.noHandbrake;
    environment.brakePedalConverter.press(driver.summary.brake);
}

void startDriving(Car& car, ModelCallArguments& call) {
    DriverEnvironment& environment = car.vehicle.driverEnvironment;
    car.driver.longitudinalControl.controller.startIntegrals();
    steer(car, call);
    environment.steeringConverter.position.start();
    environment.steeringConverter.position.changeStates();
    car.driver.comparePlannedSpeeds(car.road);
    pressPedals(car);
    // The pedal filters start after pressPedals, because only then is the brake demand of the
    // start known.
    environment.brakePedalConverter.position.start();
    environment.clutchPedalConverter.position.start();
}

void drive(Car& car, ModelCallArguments& call) {
    PositionFilter& hands = car.vehicle.driverEnvironment.steeringConverter.position;
    LongitudinalControl& control = car.driver.longitudinalControl;
    steer(car, call);
    hands.changeStates();
    // The bus reports the filter's position after its change of state, not the angle the driver
    // asks for.
    car.controlBus.driverBus.steeringWheelAngle = hands.position;
    car.driver.comparePlannedSpeeds(car.road);
    control.controller.rememberIntegrals(call);
    control.accelBrakeDistribution.throttleShare = control.accelBrakeDistribution.limIntegrator.output();
    pressPedals(car);
    control.controller.checkRanges(call);
}
