/*
 * Declares the steps of one pass over the car, which share a single signature and work on the same
 * Car and call arguments. equationChainHead runs parameterSection, then places and first speeds,
 * and calls equationChainTail for forces, accelerations and outputs. Head and tail each ask
 * passGoesOn before their steps and call takeErrorCode afterwards, even when the steps are
 * skipped. Later blocks use what earlier ones have left in the car, so the order of calls matters.
 */
#pragma once
#include "car.h"
#include "dsmodel/sections.h"

// The equations of the car, cut into blocks. Each lists the steps that it runs, in their order.
using EquationBlock = void(Car& car, ModelCallArguments& call);

// EquationBlock is a function type, so these lines declare functions and not variables. The order
// here has no effect; the calls decide it. Block 152 runs after parameterSection has returned,
// called by equationChainHead.
EquationBlock parameterBlock034, parameterBlock035, parameterBlock036, parameterBlock037, parameterBlock038,
    parameterBlock039, parameterBlock040, parameterBlock041, parameterBlock042, parameterBlock043,
    parameterBlock044, parameterBlock045, parameterBlock046, parameterBlock047, parameterBlock048,
    parameterBlock049, parameterBlock050, parameterBlock051, parameterBlock052, parameterBlock053,
    parameterBlock054, parameterBlock055, parameterBlock056, parameterBlock058, parameterBlock059,
    parameterBlock060, parameterBlock061, parameterBlock062, parameterBlock063, parameterBlock065,
    parameterBlock066, parameterBlock067, parameterBlock068, parameterBlock069, parameterBlock070,
    parameterBlock075, parameterBlock080, parameterBlock084, parameterBlock088, parameterBlock089,
    parameterBlock090, parameterBlock093, parameterBlock094, parameterBlock095, parameterBlock096,
    parameterBlock098, parameterBlock099, parameterBlock100, parameterBlock101, parameterBlock102,
    parameterBlock103, parameterBlock107, parameterBlock143, parameterBlock146, parameterBlock147,
    parameterBlock149, parameterBlock150, parameterBlock151, parameterBlock152;
// Blocks 001 to 056 run in equationChainHead, the rest in equationChainTail.
// mechanicsMixedSystemInit stands last here but runs between blocks 105 and 106, once the forces
// that it needs are known.
EquationBlock initializationBlock001, initializationBlock015, initializationBlock016, initializationBlock031,
    initializationBlock032, initializationBlock033, initializationBlock034, initializationBlock038,
    initializationBlock044, initializationBlock050, initializationBlock055, initializationBlock056,
    initializationBlock068, initializationBlock069, initializationBlock081, initializationBlock090,
    initializationBlock091, initializationBlock092, initializationBlock093, initializationBlock094,
    initializationBlock095, initializationBlock096, initializationBlock097, initializationBlock098,
    initializationBlock099, initializationBlock100, initializationBlock101, initializationBlock102,
    initializationBlock103, initializationBlock104, initializationBlock105, initializationBlock106,
    mechanicsMixedSystemInit;
// mechanicsMixedSystemSim runs between blocks 026 and 027: the blocks before it give places,
// speeds and forces, and those after it use the accelerations.
EquationBlock simulationBlock001, simulationBlock002, simulationBlock003, simulationBlock005,
    simulationBlock007, simulationBlock009, simulationBlock011, simulationBlock013, simulationBlock015,
    simulationBlock016, simulationBlock017, simulationBlock018, simulationBlock019, simulationBlock020,
    simulationBlock021, simulationBlock022, simulationBlock023, simulationBlock024, simulationBlock025,
    simulationBlock026, simulationBlock027, simulationBlock028, simulationBlock029, simulationBlock030,
    simulationBlock031, simulationBlock032, simulationBlock037, simulationBlock053, simulationBlock067,
    simulationBlock068, simulationBlock069, simulationBlock072, simulationBlock075, simulationBlock076,
    simulationBlock078, simulationBlock080, simulationBlock082, simulationBlock084, simulationBlock085,
    simulationBlock093, simulationBlock095, simulationBlock096, mechanicsMixedSystemSim;

// One pass over the car. Its sections open and close while it runs.
EquationBlock parameterSection, equationChainHead, equationChainTail;
