#pragma once
#include "dsmodel/model_in_use.h"
#include "variables/variables.h"

// What a model remembers of the variables in its lists, for components: in the call that runs just now.

// The value before the event, of a discrete variable. Outside of calls it is the present one.
double preValue(const Variable& variable);
template <class Value> Value pre(const Scalar<Value>& variable) { return Value(preValue(variable)); }

// Where the last solutions of a variable stand in history.solutions. One that the model does not list there
// is an error of the model.
int solutionIndex(const Variable& variable);
