#include "equation_blocks.h"

// signal of the gear with its delay (1)
void initializationBlock081(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
