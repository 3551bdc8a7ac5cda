#pragma once
#include "model_call.h"

// The texts of the car's variables: types of shapes, names of tables and of components.
void setTexts(ModelCallArguments& call);
