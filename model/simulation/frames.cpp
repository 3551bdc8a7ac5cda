#include "body/body.h"
#include "equation_blocks.h"

// rods: move; displayed frames, angles and arrows
void simulationBlock053(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.body.sensors.display(); });    // others to be written
}
