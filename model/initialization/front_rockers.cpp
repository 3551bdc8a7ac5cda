/*
 * Initializes the front rockers in separate steps: one selects the solution on both sides, the
 * others place and move one rocker each. Within a side, place() runs before move().
 */
#include "equation_blocks.h"
#include "suspension/front_axle.h"

void initializationBlock068(Car& car, ModelCallArguments&) {
    car.vehicle.frontAxle.rightLinkage.rockerPushrod.selectSolution();
    car.vehicle.frontAxle.leftLinkage.rockerPushrod.selectSolution();
}
void initializationBlock094(Car& car, ModelCallArguments&) {
    car.vehicle.frontAxle.leftLinkage.rockerPushrod.place();
    car.vehicle.frontAxle.leftLinkage.rockerPushrod.move();
}
void initializationBlock095(Car& car, ModelCallArguments&) {
    car.vehicle.frontAxle.rightLinkage.rockerPushrod.place();
    car.vehicle.frontAxle.rightLinkage.rockerPushrod.move();
}
