/*
 * Shows heat and bearings, then the driver's side of a lap: target speeds for the flywheel's
 * present speed, what is sensed at the chassis, and the lap count from the chassis position on the
 * road.
 */
#include "driver/driver.h"
#include "engine/engine.h"
#include "equation_blocks.h"
#include "mechanics/frame.h"
#include "powertrain.h"

void simulationBlock093(Car& car, ModelCallArguments& call) {
    equations(call, [&] { showHeatAndBearings(car); });
}

void simulationBlock095(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.driver.showTargetSpeeds(car.vehicle.engine.flywheel.rotatingBody.w);
        car.driver.senses.display(car.vehicle.chassisFrame);
        car.driver.senses.lap.count(call, car.road, car.vehicle.chassisFrame.r_0);
    });
}
