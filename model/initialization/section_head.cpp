#include "driving.h"
#include "equation_blocks.h"
#include "masses.h"

// masses on shafts: checks; start values of friction modes, toggles and distance checks; integral parts of
// driver and idle control (relations 2, 3); neutral
void initializationBlock001(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        checkMasses(car);
        startDriver(car);
    });
}
