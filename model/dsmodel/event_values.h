#pragma once
#include "dsmodel/relation_indicators.h"
#include "model_call.h"
#include "variables/own_number.h"

// Further values that change at events only. Each indicator says whether its value changed, which is an event
// unless the model is being initialized.

using Rounding = double (*)(double);    // std::floor or std::ceil
bool eventRoundedChange(double& rounded, double x, Rounding rounding, const RelationTest& test);

// The sign of a value: -1, 0 or 1. A zero lasts until the value is farther away than 0.9 epsilon.
bool eventSignIndicator(int& sign, double value, const RelationTest& test);
// The same with an epsilon that becomes ten times as large whenever the sign changes within it.
bool eventSignIndicatorAdaptive(int& sign, double value, double& epsilon, const RelationTest& test);

// A relation that does not know whether it was evaluated before. It switches at a distance of epsilon from
// zero, or from a value that the caller remembers.
bool eventRelationSimple(Relation& relation, const RelationTest& test, double lastValue = 0);

bool eventBooleanChange(bool& last, bool value, const RelationTest& test);

// floor(x) or ceil(x) with the crossing functions of a relation, which keeps the value.
double modelCheckRounding(ModelCallArguments& call, int number, double x, Rounding rounding, LateText text);
// For components, in the call that runs just now. Outside of calls it only rounds.
double modelCheckRounding(RelationNumber number, double x, Rounding rounding, LateText text);

// An expression that was differentiated must not jump when its conditions change, so its values in the
// iterations of one event are compared.
struct ContinuousValue {
    double value = 0, time = -1e33;
};
double modelCheckContinuity(bool enabled, LateText text, ContinuousValue& last, double value);
