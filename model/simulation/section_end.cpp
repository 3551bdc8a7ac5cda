/*
 * Closes a simulation call: places the shapes for display, then runs the last sections. The engine
 * turns its shapes before the transmission, which reads the crank end and the flywheel. The
 * general shapes and the declarations follow.
 */
#include "dsmodel/section_end.h"
#include "body/body.h"
#include "controllers/engine_controller.h"
#include "driveline/driveline.h"
#include "driver/driver.h"
#include "engine/engine.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"
#include "variables/declarations.h"

static void placeShapes(Car& car) {
    for (SuspensionLinkage* linkage : car.vehicle.linkages) linkage->placeRodShapes();
    Vehicle& vehicle = car.vehicle;
    vehicle.body.visualiser.carLineCoordinate.placeLetters();
    vehicle.driveline.showTorque(vehicle.chassisFrame);
    vehicle.engine.turnShapes();
    vehicle.transmission.turnShapes(vehicle.engine.crankEnd, vehicle.engine.flywheel.rotatingBody);
    car.shapes.place();
    car.declarations.move();
}

void simulationBlock096(Car& car, ModelCallArguments& call) {
    shown(call, [&] { placeShapes(car); });
    sections(call, [&] {
        // The idle integral restarts only if level 4 opens. What stands after openAlways does not
        // depend on that, and the update of the model comes last.
        if (openLevel(call, 4)) car.vehicle.engineController.restartIdleIntegral();
        openAlways(call);
        car.driver.longitudinalControl.controller.checkContinuity(call);
        modelPreUpdate(call, SectionEnd::simulation);
    });
}
