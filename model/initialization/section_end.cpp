/*
 * Closes the initialization: starts the remaining integrals, runs the model's pre-update, checks
 * the controller table and gravity, and computes first outputs. The kind of call decides which of
 * these steps open.
 */
#include "dsmodel/section_end.h"
#include "body/vehicle_motion.h"
#include "brakes/brakes.h"
#include "driver/driver.h"
#include "driving.h"
#include "equation_blocks.h"
#include "mechanics/world.h"
#include "powertrain.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"

static bool integrals(Car& car, ModelCallArguments& call) {
    // A false here skips the starts below and makes block 106 return before its later steps.
    if (!startThrottleShare(car, call)) return false;
    for (SuspensionLinkage* linkage : car.vehicle.linkages) linkage->upright.upright.hubBearing_2.start();
    startMountsAndIdleControl(car);
    Brakes& brakes = car.vehicle.brakes;
    for (Brake* brake : brakes.all) brake->startMount();
    return true;
}

static void firstOutputs(Car& car) {
    slipClutch(car);
    useFuel(car);
    car.vehicle.motion.place();
}

void initializationBlock106(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        // For calls that openInitialEquations turns away, && stops early, so integrals is not run
        // and the block goes on.
        if (openInitialEquations(call) && !integrals(car, call)) return;
        if (openInitialPass(call)) modelPreUpdate(call, SectionEnd::initialization);
        if (openInitialEquations(call)) {
            car.driver.longitudinalControl.controller.table_SpeedWeighting.checkPeriod();
            car.world.checkGravity();
            if (!endOfInitialization(call)) return;
        }
        if (openLevel(call, 1)) firstOutputs(car);
    });
}
