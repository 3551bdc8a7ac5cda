#pragma once
#include "integrators/input_checks.h"

// Why a call cannot be carried out.
InputFault bdfFault(const CoreCall& call);
