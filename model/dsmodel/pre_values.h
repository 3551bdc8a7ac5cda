#pragma once
#include "dsmodel/model_in_use.h"
#include "variables/variables.h"

// What the runtime remembers of a variable, for components: in the call that runs just now.

// The value before the event, of a discrete variable that says what a change does. Outside of calls it is the
// present one.
double preValue(const Variable& variable);
template <class Value> Value pre(const Scalar<Value>& variable) { return Value(preValue(variable)); }

// Where history.solutions has its last solutions. This stays the same.
int solutionIndex(const Variable& variable);
