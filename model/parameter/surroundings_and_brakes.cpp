#include "dsmodel/section_end.h"
#include "equation_blocks.h"
#include "mechanics/world.h"
#include "parameter/linkage.h"
#include "suspension/front_axle.h"

void parameterBlock034(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        const ModelInstance& m = call.instance;
        if (m.sectionActiveFlag && !m.homotopyActive) modelStartValueStore(call);

        if (openNewParameters(call)) {
            for (const SuspensionLinkage* corner :
                 {&car.vehicle.frontAxle.leftLinkage, &car.vehicle.frontAxle.rightLinkage}) {
                corner->upperControlArmMounts.checkFrames();
                corner->lowerControlArmMounts.checkFrames();
            }
            car.world.sizes();
            car.world.arrows();
        }
    });
}

void parameterBlock037(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        FrontAxle& axle = car.vehicle.frontAxle;
        axle.systemMass.assignSystem();
        axle.setup.right.shared = axle.setup.left.shared;
        constructionAxes(axle.leftLinkage);
    });
}
