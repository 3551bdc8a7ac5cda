/*
 * Checks the masses before the driver is started.
 */
#include "driving.h"
#include "equation_blocks.h"
#include "masses.h"

void initializationBlock001(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        checkMasses(car);
        startDriver(car);
    });
}
