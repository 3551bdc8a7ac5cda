#include "equation_blocks.h"

// engine block, flywheel, friction map (slot 21); crank shaft
void parameterBlock089(Car&, ModelCallArguments& call) {
    sections(call, [] {});    // to be written
}

// torque map (22); fuel map
void parameterBlock090(Car&, ModelCallArguments& call) {
    sections(call, [] {});    // to be written
}

// fuel map (23); mounts; transmission, clutch, losses of the gears (24 to 55), shafts
void parameterBlock093(Car&, ModelCallArguments& call) {
    sections(call, [] {});    // to be written
}

// clutch force (56); idle speed (57)
void parameterBlock094(Car&, ModelCallArguments& call) {
    sections(call, [] {});    // to be written
}

// boost, maximum speed, over-heat (58 to 60); driver: speed weights (61)
void parameterBlock095(Car&, ModelCallArguments& call) {
    sections(call, [] {});    // to be written
}

// driver: lateral weights (62); chassis mounts
void parameterBlock096(Car&, ModelCallArguments& call) {
    sections(call, [] {});    // to be written
}

// ratios and controllers; look-ahead distance (63); shift chain; steering pivots
void parameterBlock098(Car&, ModelCallArguments& call) {
    sections(call, [] {});    // to be written
}
