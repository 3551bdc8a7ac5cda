#include "equation_blocks.h"

// wheel 1: checks and start
void initializationBlock031(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// driver: limits of the look-ahead points
void initializationBlock032(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// chassis: move; driver: where am I (system 1), steer
void initializationBlock033(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// steering: turn; front left: place (relations 4 to 6)
void initializationBlock034(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// wheel 2: checks and start; front right: place (7 to 9)
void initializationBlock038(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// wheel 3: checks and start; rear left: place (10 to 12)
void initializationBlock044(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// wheel 4: checks and start; rear right: place (13 to 15)
void initializationBlock050(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
