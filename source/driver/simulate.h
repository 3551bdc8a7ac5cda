#pragma once
#include "model_description.h"

// Simulates the model: its default experiment, or that of "dsin.txt". Returns the exit code of the program.
int simulate(const ModelDescription& model, const char* program);
