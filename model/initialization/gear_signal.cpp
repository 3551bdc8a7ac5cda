/*
 * Engages the gear as one block of the initialization equations.
 */
#include "driving.h"
#include "equation_blocks.h"

void initializationBlock081(Car& car, ModelCallArguments& call) {
    equations(call, [&] { engageGear(car, call); });
}
