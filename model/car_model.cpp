/*
 * Keeps the one car of the program and describes it to the simulation: its equations, variable
 * records, state effects and the values to be kept. theCar builds the model on first use, and the
 * functions here reach it through that call.
 */
#include "car_model.h"
#include "car_system.h"
#include "equations.h"

CarModel& theCar() {
    static CarModel model;
    return model;
}

static void equations(ModelCallArguments& call) {
    CarModel& model = theCar();
    model.vectors.run(call, [&] { equationsOfCar(model.car, call); });
}

static std::span<const std::span<std::byte>> keptValues() {
    // Gathered once, as spans into the model's own memory. Both systems must exist by then, and
    // none of the storage may move afterwards.
    static const std::vector<std::span<std::byte>> places = [] {
        CarModel& model = theCar();
        std::vector<std::span<std::byte>> places;
        for (const std::span<std::byte> values : model.vectors.keptBytes()) places.push_back(values);
        for (const auto& system : {&model.car.systemAtStart, &model.car.systemInMotion})
            for (const std::span<std::byte> values : (*system)->keptValues()) places.push_back(values);
        return places;
    }();
    return places;
}

const ModelDescription& carModel() {
    static const std::vector<std::vector<int>> effects = stateEffects(theCar());
    static const ModelDescription description = [] {
        ModelDescription car = describe<theCar>(equations, {.StopTime = 15, .nInterval = 500});
        car.variables = [] { return std::span<const ModelVariableRecord>(theCar().records); };
        car.stateEffects = effects;
        car.keptValues = keptValues;
        return car;
    }();
    return description;
}
