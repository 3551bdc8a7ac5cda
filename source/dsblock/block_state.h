#pragma once
#include "dsblock/block_calls.h"
#include "dsblock/definitions.h"
#include "dsblock/description_print.h"
#include "dsmodel/model_in_use.h"
#include "visit_fields.h"

// The model as the block layer knows it, with all that is kept between calls.
struct BlockState {
    bool isSetUp = false;
    ModelInUse model;
    BlockDescription description;
    SignalDefinitions signalDefinitions;
    ParameterDefinitions parameterDefinitions;

    BlockVectors vectors;
    std::vector<double> jacobian;    // the whole of it, for those who want elements
    RunSettings settings;
    double gridIncrement = 0;    // asked for by the model, if it did
    int gridIncrementSet = 0;
    int restartMode = 0;    // 2 after an event on an equidistant grid in which nothing happened
    BlockCallbacks callbacks;
};
void visitFields(RunSettings& s, auto&& visitor) {
    visitEach(s, visitor, s.timeTolerance, s.minimumDelay, s.StopTime, s.eventEpsilon, s.Tolerance,
              s.resultPrecision, s.trace, s.eventIterationLimit, s.fixedStep);
}
// What a run changes.
void visitFields(BlockState& b, auto&& visitor) {
    visitEach(b, visitor, b.vectors, b.settings, b.gridIncrement, b.gridIncrementSet, b.restartMode,
              leftOut(b.isSetUp, b.model, b.description, b.signalDefinitions, b.parameterDefinitions,
                      b.jacobian, b.callbacks));
}
