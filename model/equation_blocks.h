#pragma once
#include "car.h"
#include "model_call.h"

using EquationBlock = void(Car& car, ModelCallArguments& call);

EquationBlock parameterBlock034, parameterBlock037, parameterBlock038, parameterBlock039, parameterBlock040,
    parameterBlock041, parameterBlock042, parameterBlock043, parameterBlock044, parameterBlock045,
    parameterBlock046, parameterBlock047, parameterBlock048, parameterBlock049, parameterBlock100,
    parameterBlock101, parameterBlock109, parameterBlock110;
EquationBlock initializationBlock068, initializationBlock094, initializationBlock095;
EquationBlock simulationBlock018, simulationBlock019, simulationBlock030, simulationBlock031;
