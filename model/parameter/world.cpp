/*
 * Sizes the world first and then its arrows.
 */
#include "mechanics/world.h"
#include "equation_blocks.h"

void parameterBlock034(Car& car, ModelCallArguments&) {
    car.world.sizes();
    car.world.arrows();
}
