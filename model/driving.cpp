#include "driving.h"
#include "control_bus.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "functions/limits.h"
#include "mechanics/frame.h"
#include "transmission/transmission.h"

void selectGear(Car& car, ModelCallArguments& call) {
    const Integer& initialGear = car.vehicle.initialGear;
    modelAssert(initialGear >= -1 && initialGear <= 6, Expression("%1 >= -1 and %1 <= 6", initialGear),
                "There is no such gear");
    const GearClutchControl& control = car.driver.gearClutchControl;
    DriverEnvironment& environment = car.vehicle.driverEnvironment;
    environment.clutchPedalConverter.press(control.clutchPosition);
    environment.placeLever(control.gear);
    environment.engage(call, control.gear);
    car.driver.senses.gear(environment.inGear);

    Transmission& transmission = car.vehicle.transmission;
    const ShiftConnector& lever = environment.shiftConnector;
    car.controlBus.currentGear = transmission.shiftActuation.gearAt(lever.intoGear, lever.crossGate);
    transmission.gearset.select(car.controlBus.currentGear);
    transmission.gearset.gearLosses.selectGear(car.controlBus.currentGear);
}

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
    environment.brakePedalConverter.position.start();
    environment.clutchPedalConverter.position.start();
}
void startThrottleShare(Car& car, ModelCallArguments& call) {
    car.driver.longitudinalControl.accelBrakeDistribution.limIntegrator.start(call);
}

void drive(Car& car, ModelCallArguments& call) {
    PositionFilter& hands = car.vehicle.driverEnvironment.steeringConverter.position;
    LongitudinalControl& control = car.driver.longitudinalControl;
    steer(car, call);
    hands.changeStates();
    car.controlBus.driverBus.steeringWheelAngle = hands.position;
    car.driver.comparePlannedSpeeds(car.road);
    control.controller.rememberIntegrals(call);
    control.accelBrakeDistribution.throttleShare = control.accelBrakeDistribution.limIntegrator.output();
    pressPedals(car);
    control.controller.checkRanges(call);
}

void moveHandsAndFeet(Car& car) {
    DriverEnvironment& environment = car.vehicle.driverEnvironment;
    environment.clutchPedalConverter.position.changeStates();
    environment.brakePedalConverter.position.changeStates();
    car.driver.longitudinalControl.accelBrakeDistribution.limIntegrator.changeStates();
    car.driver.longitudinalControl.controller.changeStates();
    car.driver.lateralControl.changeStates(car.driver.summary.headingError);
}

void followRoad(Car& car, ModelCallArguments& call) {
    car.driver.longitudinalControl.controller.rememberRates(call);
    car.driver.followRoad(call, car.road, car.vehicle.chassisFrame,
                          car.vehicle.driverEnvironment.absoluteSensor.v.der.x);
}
