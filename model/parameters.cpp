/*
 * Computes all dependent parameters of the car in one pass, selects the first gear, reads the
 * tables and sets the start values. takeParameters does the first three and returns early if there
 * are no new parameters; takeStartValues follows and ends with the pre-update. The systems hand
 * results to each other through their members, so the order of the calls carries the dependencies:
 * wheels before driveline, driveline before gearbox, coolant before engine friction.
 */
#include "body/body.h"
#include "body/vehicle_motion.h"
#include "brakes/brakes.h"
#include "control_bus.h"
#include "controllers/engine_controller.h"
#include "controllers/engine_supplies.h"
#include "driveline/driveline.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "dsmodel/section_end.h"
#include "engine/accessory_drive.h"
#include "engine/engine.h"
#include "equations.h"
#include "functions/limits.h"
#include "masses.h"
#include "road/road.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "system/atmosphere.h"
#include "texts.h"
#include "transmission/engine_mounts.h"
#include "transmission/transmission.h"
#include "variables/declarations.h"
#include "wheels/wheel.h"

// The driveline comes first because the gearbox takes its w_start. The driveline in turn reads the
// reciprocal radius of wheel_3, so the wheels must have been computed before this is called.
static void ofPowertrain(Vehicle& vehicle, const World& world) {
    vehicle.driveline.dependentParameters(vehicle.v_start, vehicle.wheel_3.reciprocalRadius, world);
    vehicle.fead.place(vehicle.engine.offsetVehicle, world);
    vehicle.engine.dependentParameters(world);
    vehicle.mounts.dependentParameters(world);
    vehicle.transmission.dependentParameters(vehicle.initialGear, vehicle.driveline.w_start, world);
    vehicle.engineController.dependentParameters();
    vehicle.engineCoolantSystem.dependentParameters();
    // Stands behind the coolant system and not with the engine's other parameters, because it
    // passes on the coolant temperature T.
    vehicle.engine.friction.oilTemperature(vehicle.engineCoolantSystem.T);
    vehicle.fuelTank.dependentParameters(world);
}

// What follows from the given data, system by system. Some need what stands above them.
static void dependentParameters(Car& car) {
    Vehicle& vehicle = car.vehicle;
    car.road.dependentParameters(vehicle.s_start);
    car.atmosphere.density();
    car.world.sizes();
    car.world.arrows();
    registerSystems(car);
    vehicle.driverEnvironment.dependentParameters();
    vehicle.brakes.dependentParameters();
    vehicle.frontAxle.dependentParameters();
    vehicle.rearAxle.dependentParameters();
    vehicle.body.dependentParameters();
    // Must stay before ofPowertrain, which reads the radius of one of these wheels.
    for (Wheel* wheel : vehicle.wheels) wheel->dependentParameters(vehicle.v_start);
    vehicle.motion.dependentParameters(vehicle, car.road, car.world);
    ofPowertrain(vehicle, car.world);
    car.driver.dependentParameters(vehicle.initialGear, car.road);
    // Axes and paint concern the shapes of all systems, so they follow the last system that
    // computes any.
    car.shapes.findAxes();
    car.shapes.paint();
}

// From the driver's gear over the place of the lever to the ratio.
static void selectGear(Car& car, ModelCallArguments& call) {
    const Integer& initialGear = car.vehicle.initialGear;
    // Checked before anything is selected: -1 to 6 pass, 7 stops with the message. What is checked
    // is the initial gear, while the lever below follows the gear of the driver's control.
    modelAssert(initialGear >= -1 && initialGear <= 6, Expression("%1 >= -1 and %1 <= 6", initialGear),
                "There is no such gear");
    const GearClutchControl& control = car.driver.gearClutchControl;
    DriverEnvironment& environment = car.vehicle.driverEnvironment;
    environment.clutchPedalConverter.press(control.clutchPosition);
    environment.selectGear(call, control.gear);
    // The driver is told what the environment reports after the selection, not the gear he asked
    // for, so this call has to follow selectGear.
    car.driver.senses.gear(environment.inGear);

    const ShiftConnector& lever = environment.shiftConnector;
    Transmission& transmission = car.vehicle.transmission;
    // The gear on the bus is derived from the lever's two coordinates, and the gearset is given
    // that value. A wrong lever position therefore shows up in the ratio.
    car.controlBus.currentGear = transmission.shiftActuation.gearAt(lever.intoGear, lever.crossGate);
    transmission.gearset.select(car.controlBus.currentGear);
}

// All tables of the car, behind the data that fill them, and what follows from them. At a start they are made
// anew.
static void readTables(Car& car, bool anew) {
    Vehicle& vehicle = car.vehicle;
    // With anew false, the road and gear loss tables are kept and only the declared tables are
    // gone through, which get the same flag to decide for themselves.
    if (anew) {
        car.road.createTables();
        vehicle.transmission.gearset.gearLosses.createTables();
    }
    car.declarations.readTables(anew);
    // Preloads and coolant temperature are set behind the tables, because they follow from them.
    for (InboardSuspension* inboard : vehicle.inboardSuspensions) inboard->preload();
    vehicle.engineController.coolantTemperature(vehicle.engineCoolantSystem.T);
}

// The texts depend only on the initial pass and are set even if the function then returns. Past
// the return the order is fixed: the gear needs the dependent parameters, the tables need the data
// that fill them, and handOver comes last so that it passes on finished values.
void takeParameters(Car& car, ModelCallArguments& call) {
    if (openInitialPass(call)) setTexts();
    if (!openNewParameters(call)) return;
    dependentParameters(car);
    selectGear(car, call);
    // initCallWord is turned into a bool here: zero keeps the existing tables, any other value
    // creates them anew.
    readTables(car, call.instance.initCallWord);
    car.declarations.handOver();
}

// States, and first guesses of what the initialization finds.
static void startValues(Car& car) {
    Vehicle& vehicle = car.vehicle;
    startBodies(vehicle);
    for (SuspensionLinkage* linkage : vehicle.linkages) linkage->startValues();
    vehicle.frontAxle.steering.lowerColumn.startValues();
    vehicle.rearAxle.inboardSuspension.antiRoll.startValues();
    for (GroundCoordinates* point : vehicle.body.sensors.onRoad) point->startValues(car.road);
    for (Wheel* wheel : vehicle.wheels) wheel->startValues(car.road);
    vehicle.motion.startValues(car.road);
    // Taken from the driveline's parameters, so takeParameters must have run before the start
    // values are set.
    vehicle.driveline.rearPropshaft.w = vehicle.driveline.w_start;
    vehicle.engine.startValues();
    vehicle.transmission.gearset.startValues();
    vehicle.engineController.startValues();
    car.driver.startValues(car.road);
}

void takeStartValues(Car& car, ModelCallArguments& call) {
    if (openStartValues(call)) startValues(car);
    // Runs on each call, whether or not start values were opened.
    modelPreUpdate(call, SectionEnd::parameters);
}
