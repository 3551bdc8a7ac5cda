#include "car_model.h"
#include "equation_blocks.h"

CarModel& theCar() {
    static CarModel model;
    return model;
}

static void equations(ModelCallArguments& call) {
    theCar().vectors.run(call, [&] { equationChainHead(theCar().car, call); });
}

const ModelDescription carModel{
    .variables = [] { return std::span<const ModelVariableRecord>(theCar().records); },
    .equations = equations,
    .relations = 117,
    .predictedRelations = 112,
    .whenClauses = 19,
    .delays = 11,
    .nonlinearSystems = 20,
    .discreteVariables = discreteVariables,
    .experiment = {.StopTime = 15, .nInterval = 500}};
