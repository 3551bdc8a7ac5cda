#pragma once
#include "car.h"
#include "dsmodel/sections.h"

// The equations of the car, cut into blocks. Each lists the steps that it runs, in their order.
using EquationBlock = void(Car& car, ModelCallArguments& call);

EquationBlock parameterBlock034, parameterBlock037, parameterBlock038, parameterBlock039, parameterBlock040,
    parameterBlock041, parameterBlock042, parameterBlock043, parameterBlock044, parameterBlock045,
    parameterBlock046, parameterBlock047, parameterBlock048, parameterBlock054, parameterBlock055,
    parameterBlock056, parameterBlock058, parameterBlock059, parameterBlock060, parameterBlock061,
    parameterBlock062, parameterBlock063, parameterBlock065, parameterBlock099, parameterBlock100,
    parameterBlock101, parameterBlock107, parameterBlock152;
EquationBlock initializationBlock106;
EquationBlock simulationBlock030, simulationBlock031, simulationBlock096;

// One pass over the car. Its sections open and close while it runs.
EquationBlock parameterSection, equationChainHead, equationChainTail;
