#include "equation_blocks.h"
#include "parameter/inboard_units.h"
#include "suspension/rear_axle.h"

void parameterBlock069(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        AntiRollBar& bar = car.vehicle.rearAxle.inboardSuspension.antiRoll;
        if (call.instance.sectionActiveFlag) {
            bar.rightJoint();
            bar.pivot();
        }
        torsionParameters(bar.spring, call);
    });
}
