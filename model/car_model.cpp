#include "car_model.h"

CarModel::CarModel() {
    std::array<double*, 7> addresses;
    for (size_t kind = 0; kind < vectors.size(); kind++) {
        vectors[kind] = declarations.startValues(Kind(kind));
        addresses[kind] = vectors[kind].data();
    }
    declarations.bind(addresses);
}

static void run(Car& car, std::initializer_list<EquationBlock*> blocks) {
    ModelInstance instance;
    instance.sectionActiveFlag = 1;
    ModelCallArguments call{.instance = instance};
    for (EquationBlock* block : blocks) {
        if (instance.sectionActiveFlag) block(car, call);
    }
}
void CarModel::parameters() {
    run(car, {parameterBlock034, parameterBlock037, parameterBlock038, parameterBlock039, parameterBlock040,
              parameterBlock041, parameterBlock042, parameterBlock043, parameterBlock044, parameterBlock045,
              parameterBlock046, parameterBlock047, parameterBlock048, parameterBlock049, parameterBlock100,
              parameterBlock101, parameterBlock109, parameterBlock110});
}
void CarModel::initialization() {
    run(car, {initializationBlock068, initializationBlock094, initializationBlock095});
}
void CarModel::simulation(const std::vector<double>& X, std::vector<double>& F) {
    std::copy(X.begin(), X.end(), values(Kind::state).begin());
    run(car, {simulationBlock018, simulationBlock019, simulationBlock030, simulationBlock031});
    F = values(Kind::derivative);
}
