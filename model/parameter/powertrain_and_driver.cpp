/*
 * Computes the parameters of engine, gearbox, engine controller and driver in numbered blocks,
 * each a lambda run through sections(). Inside a block, steps that compute values alternate with
 * steps that create lookup objects, and each step is guarded by an open call or by the section
 * flag. The steps form one sequence that is cut where their kind changes, so check what a step
 * reads before moving it past its neighbours. Block 098 ends with a part under a guard of its own,
 * which carries the driver's gear through to the gearset.
 */
#include "control_bus.h"
#include "controllers/engine_controller.h"
#include "controllers/engine_supplies.h"
#include "driveline/driveline.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "engine/accessory_drive.h"
#include "engine/engine.h"
#include "equation_blocks.h"
#include "road/road.h"
#include "suspension/subframe.h"
#include "transmission/engine_mounts.h"
#include "transmission/transmission.h"

// The object of a table is created behind the equations that fill the table.

static void engineAndSubframes(Vehicle& vehicle, const World& world) {
    vehicle.frontSubframe.systemMass.assignSystem();
    vehicle.rearSubframe.systemMass.assignSystem();
    vehicle.fead.systemMass.assignSystem();
    vehicle.fead.place(vehicle.engine.offsetVehicle, world);
    vehicle.engine.enter(world);
    // The gearbox takes its start speed from the driveline by assignment, so driveline.w_start
    // must hold its final value before this runs; a later change would not reach the gearbox by
    // itself.
    vehicle.transmission.wDriveline_start = vehicle.driveline.w_start;
    vehicle.engine.starterMotor.dependentParameters(world);
    vehicle.engine.blockAndFlywheel(world);
}

void parameterBlock089(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        Engine& engine = car.vehicle.engine;
        // There is no open call in front of this step: it takes sectionActiveFlag as it finds it,
        // so whether it runs was settled before this line. The two steps below ask through open
        // calls instead.
        if (call.instance.sectionActiveFlag) engineAndSubframes(car.vehicle, car.world);
        if (openExternalObjects(call)) engine.friction.lookup2D.create();
        if (openNewParameters(call)) engine.engineMaps.crank(car.world);
    });
}

void parameterBlock090(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        Engine& engine = car.vehicle.engine;
        if (call.instance.sectionActiveFlag) engine.engineMaps.bearingAndTorque();
        if (openExternalObjects(call)) engine.engineMaps.lookup2D_map.create();
        if (openNewParameters(call)) {
            engine.engineMaps.fuel();
            engine.fuelUsage.consumption();
        }
    });
}

void parameterBlock093(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        Vehicle& vehicle = car.vehicle;
        if (openExternalObjects(call)) vehicle.engine.fuelUsage.lookup2D_EfficiencyTable.create();
        if (openNewParameters(call)) {
            vehicle.engine.fuelUsage.powerUnit();
            vehicle.mounts.dependentParameters(car.world);
            // The initial gear goes in as given; its range of -1 to 6 is asserted in
            // parameterBlock034, not here.
            vehicle.transmission.housingAndClutch(vehicle.initialGear, car.world);
        }
        // The loss tables are created between the two halves of the gearbox parameters,
        // housingAndClutch before them and shaftsAndShifting after them. That is why this block
        // opens each kind of step twice.
        if (openExternalObjects(call)) vehicle.transmission.gearset.gearLosses.createTables();
        if (openNewParameters(call)) vehicle.transmission.shaftsAndShifting(car.world);
    });
}

void parameterBlock094(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        IdleSpeedControl& idle = car.vehicle.engineController.idleSpeedControl;
        if (openExternalObjects(call)) car.vehicle.transmission.clutchActuator.clutchForceTable.create();
        if (openNewParameters(call)) idle.targetSpeed();
        if (openExternalObjects(call)) idle.looku1Ds_IdleSpeed.create();
        if (openNewParameters(call)) idle.boost();
    });
}

void parameterBlock095(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        Vehicle& vehicle = car.vehicle;
        EngineController& controller = vehicle.engineController;
        if (openExternalObjects(call)) controller.idleSpeedControl.lookup1Ds_HighAccel.create();
        if (openNewParameters(call)) {
            controller.idleSpeedControl.gains();
            controller.revLimiter.highestSpeed();
        }
        if (openExternalObjects(call)) controller.revLimiter.table_TempMaxSpeed.create();
        if (openNewParameters(call)) {
            controller.revLimiter.thresholds();
            controller.fuelling.takeTable();
        }
        if (openExternalObjects(call)) controller.fuelling.lookup1Ds_OverHeatFuelOffMap.create();
        // No object has to be created between these calls, so controller, coolant system, fuel
        // tank and driver share one opening although they belong to different systems.
        if (openNewParameters(call)) {
            controller.fuelling.thresholds();
            controller.throttleDemand.gains();
            vehicle.engineCoolantSystem.dependentParameters();
            vehicle.fuelTank.dependentParameters(car.world);
            car.driver.gearsAndSpeed(vehicle.initialGear);
        }
        if (openExternalObjects(call))
            car.driver.longitudinalControl.controller.table_SpeedWeighting.create();
        if (openNewParameters(call)) car.driver.pedalsAndPlanning();
    });
}

void parameterBlock096(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        if (openExternalObjects(call)) car.driver.lateralControl.weightingTable.create();
        if (openNewParameters(call)) {
            car.driver.steeringControllers();
            car.road.road.draw();
            car.road.road.drawPoints(car.road.radius);
        }
    });
}

// From the driver's gear over the place of the lever to the ratio.
static void shiftChain(Car& car) {
    // Each step feeds the next: the driver's gear places the lever, the lever's two coordinates
    // give a gear, and that gear selects both the ratio and the losses. The lever must be placed
    // before it is read, or gearAt would work on the position from before.
    const GearClutchControl& control = car.driver.gearClutchControl;
    DriverEnvironment& environment = car.vehicle.driverEnvironment;
    environment.clutchPedalConverter.press(control.clutchPosition);
    environment.placeLever(control.gear);

    Transmission& transmission = car.vehicle.transmission;
    const ShiftConnector& lever = environment.shiftConnector;
    // The bus gets the gear found from the lever, not control.gear directly, and the two calls
    // below use this same value. Ratio and losses therefore belong to one gear.
    car.controlBus.currentGear = transmission.shiftActuation.gearAt(lever.intoGear, lever.crossGate);
    transmission.gearset.select(car.controlBus.currentGear);
    transmission.gearset.gearLosses.selectGear(car.controlBus.currentGear);
}

void parameterBlock098(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        Driver& driver = car.driver;
        if (call.instance.sectionActiveFlag) {
            car.vehicle.transmission.gearset.gearRatios();
            car.vehicle.engineController.idleSpeedControl.PID_IdleThrottleDemand.gains();
            driver.controllers();
        }
        // This road is a part of the driver's planning, not the car.road that planHeights gets
        // further down.
        LongitudinalPlanning::FollowRoadProfile& road =
            driver.planning.longitudinalPlanning.followRoadProfile;
        if (openExternalObjects(call)) road.distanceAhead.lookupTable.create();
        if (openNewParameters(call)) driver.planning.gearPlanning.takeGear();

        // What follows runs in a homotopy too.
        call.instance.sectionActiveFlag = call.instance.newInitWord;
        // The flag was just overwritten with newInitWord, so what the open calls above left in it
        // no longer counts. The return leaves only the lambda; sections() itself still gets to
        // finish.
        if (!call.instance.sectionActiveFlag) return;
        driver.longitudinalControl.accelBrakeDistribution.switches();
        driver.planHeights(car.road);
        shiftChain(car);
        car.vehicle.engineController.fuelling.allowFuelCut();
        // The engine's friction takes the coolant temperature as its oil temperature, so the
        // coolant system's parameters, computed in parameterBlock095, have to be there first.
        car.vehicle.engine.friction.oilTemperature(car.vehicle.engineCoolantSystem.T);
    });
}
