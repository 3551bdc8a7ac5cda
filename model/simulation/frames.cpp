#include "equation_blocks.h"

// rods: move; displayed frames, angles and arrows
void simulationBlock053(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
