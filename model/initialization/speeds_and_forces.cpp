#include "equation_blocks.h"

// start values of the states; driver: accelerate and brake; chassis, rack, front right: move
void initializationBlock090(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// brake 2: start (22 to 24); front left: move
void initializationBlock091(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// brake 1: start (25 to 27); rear left: move
void initializationBlock092(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// rear right: move; brakes 3 and 4: start (28 to 33); gearset shifts (34, 35); driveline; clutch; idle
// control
void initializationBlock093(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// clutch lining (36 to 38); starter; front left rocker, damper, spring (39 to 42)
void initializationBlock094(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// rack: acceleration; front right rocker, pushrod, damper (43 to 45)
void initializationBlock095(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
