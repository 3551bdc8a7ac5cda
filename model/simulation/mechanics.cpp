#include "equation_blocks.h"

// accelerations and constraint forces of the whole car (69 to 77)
void mechanicsMixedSystemSim(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
