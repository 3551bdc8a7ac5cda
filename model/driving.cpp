#include "driving.h"
#include "control_bus.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "functions/limits.h"
#include "mechanics/frame.h"

static bool turnWheel(Car& car, ModelCallArguments& call) {
    if (!car.driver.sense(call, car.road, car.vehicle.chassisFrame)) return false;
    car.driver.steer(car.road, car.vehicle.chassisFrame);
    car.vehicle.driverEnvironment.steeringConverter.turn(car.driver.summary.steering);
    return true;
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

void readDriverTables(Car& car) {
    Driver& driver = car.driver;
    driver.lateralControl.weightingTable.readLimits();
    driver.longitudinalControl.controller.table_SpeedWeighting.readLimits();
    driver.planning.longitudinalPlanning.followRoadProfile.distanceAhead.lookupTable.readLimits();
}

// Initialization

void startDriver(Car& car) {
    const DriverEnvironment& environment = car.vehicle.driverEnvironment;
    for (const PedalConverter* pedal : {&environment.brakePedalConverter, &environment.clutchPedalConverter})
        checkLimits(pedal->uMax, pedal->uMin);
    const AccelBrakeDistribution& pedals = car.driver.longitudinalControl.accelBrakeDistribution;
    for (const AccelBrakeDistribution::Limiter* pedal : {&pedals.accelerator, &pedals.brake})
        checkLimits(pedal->uMax, pedal->uMin);
    car.driver.longitudinalControl.controller.startIntegrals();
}

bool startSteering(Car& car, ModelCallArguments& call) {
    if (!turnWheel(car, call)) return false;
    PositionFilter& hands = car.vehicle.driverEnvironment.steeringConverter.position;
    hands.start();
    hands.follow();
    return true;
}

void startPedals(Car& car) {
    DriverEnvironment& environment = car.vehicle.driverEnvironment;
    car.driver.comparePlannedSpeeds(car.road);
    pressPedals(car);
    environment.brakePedalConverter.position.start();
    environment.clutchPedalConverter.position.start();
}

bool startThrottleShare(Car& car, ModelCallArguments& call) {
    return car.driver.longitudinalControl.accelBrakeDistribution.limIntegrator.start(call);
}

// Simulation

bool steer(Car& car, ModelCallArguments& call) {
    if (!turnWheel(car, call)) return false;
    car.vehicle.driverEnvironment.steeringConverter.position.follow();
    return true;
}

void accelerateAndBrake(Car& car, ModelCallArguments& call) {
    LongitudinalControl& control = car.driver.longitudinalControl;
    car.driver.comparePlannedSpeeds(car.road);
    control.controller.rememberIntegrals(call);
    control.accelBrakeDistribution.throttleShare = control.accelBrakeDistribution.limIntegrator.output();
    pressPedals(car);
    car.controlBus.driverBus.steeringWheelAngle =
        car.vehicle.driverEnvironment.steeringConverter.position.position;
}

void checkDriver(Car& car, ModelCallArguments& call) {
    car.driver.longitudinalControl.controller.checkRanges(call);
}

// Rates

void moveClutchAndSpeedControl(Car& car) {
    car.driver.longitudinalControl.accelBrakeDistribution.limIntegrator.follow();
    car.vehicle.driverEnvironment.clutchPedalConverter.position.follow();
    car.driver.longitudinalControl.controller.follow();
}
void moveBrakeAndHeadingControl(Car& car) {
    car.driver.lateralControl.follow(car.driver.summary.headingError);
    car.vehicle.driverEnvironment.brakePedalConverter.position.follow();
}

// Displayed

bool followRoad(Car& car, ModelCallArguments& call) {
    car.driver.longitudinalControl.controller.rememberRates(call);
    return car.driver.followRoad(call, car.road, car.vehicle.chassisFrame,
                                 car.vehicle.driverEnvironment.absoluteSensor.v.der.x);
}

void engageGear(Car& car, ModelCallArguments& call) {
    car.vehicle.driverEnvironment.engage(call, car.driver.gearClutchControl.gear);
    car.driver.senses.gear(car.vehicle.driverEnvironment.inGear);
}
