#pragma once
#include "model_description.h"

extern const ModelDescription ballModel;        // bounces on the floor
extern const ModelDescription echoModel;        // follows its own past
extern const ModelDescription edgeModel;        // cannot be evaluated beyond a point
extern const ModelDescription gateModel;        // made of components, with an event that sets a state
extern const ModelDescription homotopyModel;    // starts with a homotopy, runs with a nonlinear equation
extern const ModelDescription inputsModel;      // has inputs and a time event, with its Jacobian
extern const ModelDescription relayModel;       // switches at a point, but has its equilibrium beyond it
extern const ModelDescription stiffModel;       // a fast and a slow movement, with its Jacobian

// A model made of components, which come into being when it is first asked for.
const ModelDescription& pendulumModel();
