#include "equation_blocks.h"

// accelerations and constraint forces of the whole car (69 to 76)
void mechanicsMixedSystemInit(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
