#include "dsmodel/section_end.h"
#include "controllers/engine_controller.h"
#include "driver/driver.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"

static void placeShapes(Car& car) {
    for (Axle* axle : std::initializer_list<Axle*>{&car.vehicle.frontAxle, &car.vehicle.rearAxle}) {
        axle->leftLinkage.placeRodShapes();
        axle->rightLinkage.placeRodShapes();
    }
    car.shapes.place();
}

void simulationBlock096(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        if (call.instance.sectionActiveFlag) placeShapes(car);
        if (openLevel(call, 4)) car.vehicle.engineController.restartIdleIntegral();    // clause 18
        openAlways(call);
        car.driver.longitudinalControl.controller.checkContinuity(call);
        modelPreUpdate(call, SectionEnd::simulation);
    });
}
