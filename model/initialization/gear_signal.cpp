#include "driving.h"
#include "equation_blocks.h"

// signal of the gear with its delay (1)
void initializationBlock081(Car& car, ModelCallArguments& call) {
    equations(call, [&] { engageGear(car, call); });
}
