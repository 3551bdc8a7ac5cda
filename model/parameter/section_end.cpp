/*
 * Closes the parameter part of the model: it works out road slopes, tables and spring preloads,
 * sets the start values of the states and then runs the pre-update. Each step has its own guard,
 * so a call may pass through some and skip others. Start values read results such as w_start, and
 * therefore come after the parameters.
 */
#include "dsmodel/section_end.h"
#include "body/body.h"
#include "body/vehicle_motion.h"
#include "brakes/brakes.h"
#include "controllers/engine_controller.h"
#include "driveline/driveline.h"
#include "driver/driver.h"
#include "driving.h"
#include "engine/engine.h"
#include "equation_blocks.h"
#include "powertrain.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"
#include "wheels/wheel.h"

static void roadNormals(Car& car) {
    // Whatever touches or observes the road gets its slope here: wheel contacts, sensor points,
    // the vehicle's own ground point and the driver's senses. A new point on the road needs its
    // call here and its start value in startValues.
    for (Wheel* wheel : car.vehicle.wheels) wheel->contact.findContactPoint.slope(car.road);
    for (GroundCoordinates* point : car.vehicle.body.sensors.onRoad) point->slope(car.road);
    car.vehicle.motion.groundCoordinates.slope(car.road);
    car.driver.senses.slope(car.road);
}

// States, and first guesses of what the initialization finds.
static void startValues(Car& car) {
    Vehicle& vehicle = car.vehicle;
    // Propshaft and rims start from separate fields, driveline.w_start here and each rim's own
    // w_start in the loop below. Changing one of them does not move the other.
    vehicle.driveline.rearPropshaft.w = vehicle.driveline.w_start;
    Brakes& brakes = vehicle.brakes;
    for (Brake* brake : brakes.all) brake->caliper.body.startMotion();
    vehicle.frontAxle.leftLinkage.start();
    vehicle.frontAxle.rightLinkage.start();
    vehicle.frontAxle.steering.steeringLinkage.rack.body.startMotion();
    vehicle.frontAxle.steering.lowerColumn.start();
    vehicle.rearAxle.leftLinkage.start();
    vehicle.rearAxle.rightLinkage.start();
    vehicle.rearAxle.inboardSuspension.antiRoll.start();
    vehicle.body.mass.body.body.startMotion();
    vehicle.body.mass.driver.startMotion();
    for (GroundCoordinates* point : vehicle.body.sensors.onRoad) point->start(car.road);
    for (Wheel* wheel : vehicle.wheels) {
        wheel->contact.start(car.road);
        wheel->rim.mass.w = wheel->rim.w_start;
    }
    vehicle.motion.groundCoordinates.start(car.road);
    vehicle.motion.start();
    vehicle.engine.startValues();
    vehicle.transmission.startValues();
    vehicle.engineController.startValues();
    car.driver.startValues(car.road);
}

void parameterBlock152(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        if (call.instance.sectionActiveFlag) {    // a run from known values needs them too
            roadNormals(car);
            car.vehicle.motion.placeStart(car.road);
            readDriverTables(car);
            powertrainTables(car);
            car.vehicle.frontAxle.inboardSuspension.preload();
            car.vehicle.rearAxle.inboardSuspension.preload();
        }
        if (openStartValues(call)) startValues(car);
        // The open call stands first in the condition, so it is made even in a homotopy; only the
        // storing of start values is left out then. Swapping the operands would skip the call.
        if (openInitialPass(call) && !call.instance.homotopyActive) modelStartValueStore(call);
        // Called for its effect on the call alone, hence no condition around it.
        openAlways(call);
        modelPreUpdate(call, SectionEnd::parameters);
        if (openInitialEquations(call))    // also for the blocks that follow
            car.vehicle.transmission.gearset.kinematicClutch_ZeroGearDisconnect.rest();
    });
}
