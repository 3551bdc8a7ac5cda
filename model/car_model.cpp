#include "car_model.h"
#include "driver/driver_pid.h"
#include "equation_blocks.h"

CarModel& theCar() {
    static CarModel model;
    return model;
}

static void equations(ModelCallArguments& call) {
    theCar().vectors.run(call, [&] { equationChainHead(theCar().car, call); });
}

// Unknowns of systems of equations, and the level at which they are solved.
static constexpr HistoryVariable solutionHistory[] = {
    {"vehicle.wheel_1.contact.findContactPoint.w", nullptr, 1},
    {"controlBus.wheel_1.contactPoint.tyreRadius", nullptr, 1},
    {"vehicle.wheel_1.contact.findContactPoint.s", nullptr, 1},
    {"vehicle.wheel_1.contact.findContactPoint.der(w)", nullptr, 1},
    {"vehicle.wheel_1.contact.findContactPoint.der(tyreRadius)", nullptr, 1},
    {"vehicle.wheel_1.contact.findContactPoint.der(s)", nullptr, 1},
    {"vehicle.wheel_2.contact.findContactPoint.w", nullptr, 1},
    {"controlBus.wheel_2.contactPoint.tyreRadius", nullptr, 1},
    {"vehicle.wheel_2.contact.findContactPoint.s", nullptr, 1},
    {"vehicle.wheel_2.contact.findContactPoint.der(w)", nullptr, 1},
    {"vehicle.wheel_2.contact.findContactPoint.der(tyreRadius)", nullptr, 1},
    {"vehicle.wheel_2.contact.findContactPoint.der(s)", nullptr, 1},
    {"vehicle.wheel_3.contact.findContactPoint.w", nullptr, 1},
    {"controlBus.wheel_3.contactPoint.tyreRadius", nullptr, 1},
    {"vehicle.wheel_3.contact.findContactPoint.s", nullptr, 1},
    {"vehicle.wheel_3.contact.findContactPoint.der(w)", nullptr, 1},
    {"vehicle.wheel_3.contact.findContactPoint.der(tyreRadius)", nullptr, 1},
    {"vehicle.wheel_3.contact.findContactPoint.der(s)", nullptr, 1},
    {"vehicle.wheel_4.contact.findContactPoint.w", nullptr, 1},
    {"controlBus.wheel_4.contactPoint.tyreRadius", nullptr, 1},
    {"vehicle.wheel_4.contact.findContactPoint.s", nullptr, 1},
    {"vehicle.wheel_4.contact.findContactPoint.der(w)", nullptr, 1},
    {"vehicle.wheel_4.contact.findContactPoint.der(tyreRadius)", nullptr, 1},
    {"vehicle.wheel_4.contact.findContactPoint.der(s)", nullptr, 1},
    {"driver.gearClutchControl.sensedState.w", nullptr, 1},
    {"driver.senses.groundCoordinates.z_int", nullptr, 1},
    {"driver.summary.sDriver", nullptr, 1},
    {"driver.gearClutchControl.sensedState.der(w)", nullptr, 3},
    {"driver.senses.groundCoordinates.der(z_int)", nullptr, 3},
    {"driver.summary.der(sDriver)", nullptr, 3},
    {"vehicle.body.sensors.bodyAngles.groundCoordinates.w", nullptr, 1},
    {"vehicle.body.sensors.bodyAngles.groundCoordinates.z_int", nullptr, 1},
    {"vehicle.body.sensors.bodyAngles.groundCoordinates.s", nullptr, 1},
    {"vehicle.body.sensors.rideHeight1.groundCoordinates.w", nullptr, 1},
    {"vehicle.body.sensors.rideHeight1.groundCoordinates.z_int", nullptr, 1},
    {"vehicle.body.sensors.rideHeight1.groundCoordinates.s", nullptr, 1},
    {"vehicle.body.sensors.rideHeight2.groundCoordinates.w", nullptr, 1},
    {"vehicle.body.sensors.rideHeight2.groundCoordinates.z_int", nullptr, 1},
    {"vehicle.body.sensors.rideHeight2.groundCoordinates.s", nullptr, 1},
    {"vehicle.body.sensors.rideHeight3.groundCoordinates.w", nullptr, 1},
    {"vehicle.body.sensors.rideHeight3.groundCoordinates.z_int", nullptr, 1},
    {"vehicle.body.sensors.rideHeight3.groundCoordinates.s", nullptr, 1},
    {"vehicle.body.sensors.rideHeight4.groundCoordinates.w", nullptr, 1},
    {"vehicle.body.sensors.rideHeight4.groundCoordinates.z_int", nullptr, 1},
    {"vehicle.body.sensors.rideHeight4.groundCoordinates.s", nullptr, 1},
    {"vehicle.body.sensors.yawRate.groundCoordinates.w", nullptr, 1},
    {"vehicle.body.sensors.yawRate.groundCoordinates.z_int", nullptr, 1},
    {"vehicle.body.sensors.yawRate.groundCoordinates.s", nullptr, 1},
    {"vehicle.motion.groundCoordinates.normal.w", nullptr, 3},
    {"vehicle.motion.groundCoordinates.groundCoordinates.z_int", nullptr, 3},
    {"vehicle.motion.groundCoordinates.normal.s", nullptr, 3},
    {"driver.senses.lap.w", nullptr, 3},
    {"driver.senses.lap.z", nullptr, 3},
    {"driver.senses.lap.s", nullptr, 3},
};

const ModelDescription carModel{
    .variables = [] { return std::span<const ModelVariableRecord>(theCar().records); },
    .equations = equations,
    .relations = 117,
    .predictedRelations = 112,
    .whenClauses = 19,
    .delays = Delays::count,
    .nonlinearSystems = 20,
    .discreteVariables = discreteVariables,
    .solutionHistory = solutionHistory,
    .experiment = {.StopTime = 15, .nInterval = 500}};
