#pragma once
#include "dsmodel/model_in_use.h"

// The state of the model that runs. There is one; who has several models exchanges it.
ModelInstance& modelInstance();

// The state before the first call, with room for all that the model has.
void modelReset(const ModelInUse& model);
