#include "equation_blocks.h"

// sums at the connections; acceleration sensor; pitch (system 13)
void simulationBlock027(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// ride heights (14 to 17)
void simulationBlock028(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// yaw rate (18); roll; driver: look along the road, accelerate and brake; column torques
void simulationBlock029(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
