#include "dsmodel/section_end.h"
#include "controllers/engine_controller.h"
#include "driver/driver.h"
#include "equation_blocks.h"

// planning arrows; all shapes: place
static void shapes(Car&) {}    // to be written

void simulationBlock096(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        if (call.instance.sectionActiveFlag) shapes(car);
        if (openLevel(call, 4)) car.vehicle.engineController.restartIdleIntegral();    // clause 18
        openAlways(call);
        car.driver.longitudinalControl.controller.checkContinuity(call);
        modelPreUpdate(call, SectionEnd::simulation);
    });
}
