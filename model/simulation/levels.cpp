#include "body/vehicle_motion.h"
#include "controllers/engine_controller.h"
#include "driving.h"
#include "engine/engine.h"
#include "equation_blocks.h"
#include "powertrain.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"

// outputs of bus and wheels (78 to 81); engine start; limits of the driver (82 to 89); coolant warning
// (clause 3)
static void endOfOutputs(Car& car, ModelCallArguments& call) {    // others to be written
    checkDriver(car, call);
    powertrainOutputs(car);
}

// hub angles; starter; pedals, hand and speed control; engine control (2, 3); gear losses; spin of the wheels
static void firstDerivatives(Car& car) {
    for (Axle* axle : std::initializer_list<Axle*>{&car.vehicle.frontAxle, &car.vehicle.rearAxle}) {
        for (SuspensionLinkage* linkage : {&axle->leftLinkage, &axle->rightLinkage}) {
            linkage->lowerControlArmMounts.joint_1.turn();
            linkage->upright.upright.hubBearing_2.turn();
        }
    }
    moveClutchAndSpeedControl(car);
    controlEngine(car);
    driveAnglesAndLosses(car);
}

void simulationBlock030(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        if (call.instance.sectionActiveFlag) endOfOutputs(car, call);
        if (openLevel(call, 2)) firstDerivatives(car);
    });
}

// heading control; chassis; mounts; timers; limits of the idle control (90, 91)
static void otherDerivatives(Car& car) {    // others to be written
    moveBrakeAndHeadingControl(car);
    car.vehicle.motion.advance();
    turnMounts(car);
    car.vehicle.engineController.countTimes();
}

// toggles (92 to 95; clauses 4 to 7); idle integral (112); mode of the bearing (72, 76)
static void discreteStates(Car& car) {
    car.vehicle.engineController.decide();
    car.vehicle.engine.friction.bearingFrictionVariableInput.updateMode();
}

void simulationBlock031(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        if (call.instance.sectionActiveFlag) otherDerivatives(car);
        if (openLevel(call, 3)) discreteStates(car);
    });
}

// rods (96 to 101); wheels: second check of the plane (102 to 109); distances (110, 111)
void simulationBlock032(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// warnings of the distances (clauses 8 to 11); masses
void simulationBlock037(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
