#pragma once
#include "dsblock/block_calls.h"

// Defines all variables of a model, in the order of its records, and gives parameters and states their start
// values. A record whose index is not its position among its kind is refused by name: 1.
int modelDeclareVariables(std::span<const ModelVariableRecord>, BlockVectors&, std::vector<double>& X);

// The start values of everything else, once the tables of start values exist.
void modelStoreStartValues(std::span<const ModelVariableRecord>, BlockVectors&);
