#include "driver/driver.h"
#include "engine/engine.h"
#include "equation_blocks.h"
#include "mechanics/frame.h"
#include "powertrain.h"

// engine: heat, bearing, starter; bends of the shafts
void simulationBlock093(Car& car, ModelCallArguments& call) {
    equations(call, [&] { showHeatAndBearings(car); });
}

// driver: speeds that he aims at; laps (system 20; 117)
void simulationBlock095(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.driver.showTargetSpeeds(car.vehicle.engine.flywheel.rotatingBody.w);
        car.driver.senses.display(car.vehicle.chassisFrame);
        car.driver.senses.lap.count(call, car.road, car.vehicle.chassisFrame.r_0);
    });
}
