#include "car_model.h"
#include "car_system.h"
#include "driver/driver_pid.h"
#include "equations.h"

CarModel& theCar() {
    static CarModel model;
    return model;
}

static void equations(ModelCallArguments& call) {
    CarModel& model = theCar();
    model.vectors.run(call, [&] {
        if (initial(call)) model.vectors.startAnew();
        equationsOfCar(model.car, call);
    });
}

static std::span<const std::span<std::byte>> keptValues() {
    static const std::vector<std::span<std::byte>> places = [] {
        CarModel& model = theCar();
        std::vector<std::span<std::byte>> places;
        for (const std::span<double> values : model.vectors.keptValues())
            places.push_back(std::as_writable_bytes(values));
        for (const auto& system : {&model.car.systemAtStart, &model.car.systemInMotion})
            for (const std::span<std::byte> values : (*system)->keptValues()) places.push_back(values);
        return places;
    }();
    return places;
}

const ModelDescription& carModel() {
    static const std::vector<std::vector<int>> effects = stateEffects(theCar());
    static const Declarations& declared = theCar().declarations;
    static const ModelDescription description{
        .variables = [] { return std::span<const ModelVariableRecord>(theCar().records); },
        .equations = equations,
        .relations = declared.last(Numbered::relation),
        .whenClauses = declared.whenClauses,
        .delays = Delays::count,
        .nonlinearSystems = declared.last(Numbered::nonlinearSystem),
        .stateEffects = effects,
        .experiment = {.StopTime = 15, .nInterval = 500},
        .keptValues = keptValues};
    return description;
}
