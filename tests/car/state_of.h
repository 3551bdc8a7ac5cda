#pragma once
#include "car_model.h"
#include "dsmodel/model_with_vectors.h"
#include <stdexcept>

// A state of the car in the vectors of a test.
inline double& stateOf(ModelWithVectors& model, const Real& variable) {
    for (const Declaration& d : theCar().declarations.variables) {
        if (d.variable == &variable) return model.X.at(d.index);
    }
    throw std::logic_error("not declared");
}
