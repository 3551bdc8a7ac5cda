#pragma once
#include "model_description.h"

extern const ModelDescription ballModel;        // bounces on the floor
extern const ModelDescription pendulumModel;    // made of components
