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

// body sensors; wheel 1
void parameterBlock070(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// wheel 2
void parameterBlock075(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// wheel 3
void parameterBlock080(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// wheel 4
void parameterBlock084(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// the vehicle's motion
void parameterBlock088(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
