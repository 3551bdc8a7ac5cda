#pragma once
#include "car_model.h"
#include "driver/driver.h"
#include "dsmodel/model_with_vectors.h"
#include <stdexcept>

// A state or a parameter of the car in the vectors of a test.
inline double& valueIn(std::vector<double>& vector, const Real& variable) {
    for (const Declaration& d : theCar().declarations.variables) {
        if (d.variable == &variable) return vector.at(d.index);
    }
    throw std::logic_error("not declared");
}
inline double& stateOf(ModelWithVectors& model, const Real& variable) { return valueIn(model.X, variable); }

inline void letGoOfTheWheel(ModelWithVectors& model) {
    valueIn(model.DP, theCar().car.driver.driverProfile.latGain) = 0;
}
