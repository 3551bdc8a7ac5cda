/*
 * Checks the given data, then computes the parameters of road, atmosphere, world and brakes and
 * begins with those of driveline and front axle. Block 034 alternates between computing and
 * creating tables, while the brake blocks are plain equations. Later blocks build on the wheel
 * radius, the start speed and the brake gains from here, so the blocks are to run in the order of
 * their numbers.
 */
#include "brakes/brakes.h"
#include "controllers/engine_controller.h"
#include "driveline/driveline.h"
#include "driver/driver_environment.h"
#include "dsmodel/section_end.h"
#include "equation_blocks.h"
#include "parameter/linkage.h"
#include "road/road.h"
#include "suspension/front_axle.h"
#include "system/atmosphere.h"
#include "system/total_mass.h"
#include "wheels/wheel.h"

// Covers both corners of one axle, with upper and lower arm mounts each. The linkages are only
// read.
static void checkMounts(const Axle& axle) {
    for (const SuspensionLinkage* corner : {&axle.leftLinkage, &axle.rightLinkage}) {
        corner->upperControlArmMounts.checkFrames();
        corner->lowerControlArmMounts.checkFrames();
    }
}

// Both ends are allowed: -1 and 6 pass, while 7 fails the second comparison and stops with the
// message.
static void checkGear(const Integer& gear) {
    modelAssert(gear >= -1 && gear <= 6, Expression("%1 >= -1 and %1 <= 6", gear), "There is no such gear");
}

static void vehicleStart(Car& car) {
    Vehicle& vehicle = car.vehicle;
    // The registry is emptied before systems are assigned below, so nothing from an earlier start
    // is left in it.
    car.totalMass.emptyRegistry();
    vehicle.driveline.systemMass.assignSystem();
    vehicle.wheel_3.radii();
    // Reads the reciprocal radius of wheel_3, so radii() has to stay in front of it.
    vehicle.driveline.startSpeed(vehicle.v_start, vehicle.wheel_3.reciprocalRadius);
    vehicle.driveline.rearDifferential.dependentParameters(car.world);
    vehicle.driveline.differentialPlace(car.world);
    vehicle.driverEnvironment.converters();
    vehicle.brakes.systemMass.assignSystem();
    vehicle.brakes.gains();
}

void parameterBlock034(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        const ModelInstance& m = call.instance;
        // In a homotopy the start values are not stored again.
        if (m.sectionActiveFlag && !m.homotopyActive) modelStartValueStore(call);

        if (openNewParameters(call)) {
            // The checks come first in the block, before road or driveline use any of the data.
            checkMounts(car.vehicle.frontAxle);
            car.vehicle.engineController.checkWaitTimes();
            checkGear(car.vehicle.initialGear);
            car.road.friction();
        }
        if (openExternalObjects(call)) car.road.createFrictionTable();
        if (openNewParameters(call)) {
            car.road.dimensions(car.vehicle.s_start);
            car.road.gridPoints();
            car.road.visualiser();
            car.road.speedProfile();
        }
        if (openExternalObjects(call)) car.road.createVelocityTable();
        if (openNewParameters(call)) {
            car.atmosphere.density();
            car.world.sizes();
            car.world.arrows();
        }
        if (openExternalObjects(call)) car.totalMass.createRegistry();
        if (openNewParameters(call)) vehicleStart(car);
    });
}

// Runs the four steps for one brake, so that all brakes are treated alike and differ only in the
// maximum torque handed in.
static void discAndCaliper(Brake& brake, double maximumTorque) {
    brake.friction(maximumTorque);
    brake.discShaft();
    brake.caliperPlace();
    brake.caliperBody();
}
void parameterBlock035(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        Brakes& brakes = car.vehicle.brakes;
        // The member forceToBrake1 goes in as the maximum torque, whatever its name says. Brake
        // and member carry the same number; keep them paired.
        discAndCaliper(brakes.brake_1, brakes.forceToBrake1);
        discAndCaliper(brakes.brake_2, brakes.forceToBrake2);
    });
}
void parameterBlock036(Car& car, ModelCallArguments& call) {
    equations(call, [&] { discAndCaliper(car.vehicle.brakes.brake_3, car.vehicle.brakes.forceToBrake3); });
}
void parameterBlock037(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        discAndCaliper(car.vehicle.brakes.brake_4, car.vehicle.brakes.forceToBrake4);

        FrontAxle& axle = car.vehicle.frontAxle;
        axle.systemMass.assignSystem();
        // The right side takes over the left side's shared setup, so whatever was set in the right
        // one is lost. Change shared data on the left.
        axle.setup.right.shared = axle.setup.left.shared;
        constructionAxes(axle.leftLinkage);
    });
}
