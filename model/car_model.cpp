#include "car_model.h"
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
};

const ModelDescription carModel{
    .variables = [] { return std::span<const ModelVariableRecord>(theCar().records); },
    .equations = equations,
    .relations = 117,
    .predictedRelations = 112,
    .whenClauses = 19,
    .delays = 11,
    .nonlinearSystems = 20,
    .solutionHistory = solutionHistory,
    .experiment = {.StopTime = 15, .nInterval = 500}};
