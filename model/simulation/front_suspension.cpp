/*
 * Places and then moves the rocker and pushrod of both front linkages, one side per block, and
 * turns the first joint of the lower control arm mounts, again with a block for either side.
 */
#include "equation_blocks.h"
#include "suspension/front_axle.h"

void simulationBlock018(Car& car, ModelCallArguments&) {
    car.vehicle.frontAxle.leftLinkage.rockerPushrod.place();
    car.vehicle.frontAxle.leftLinkage.rockerPushrod.move();
}
void simulationBlock019(Car& car, ModelCallArguments&) {
    car.vehicle.frontAxle.rightLinkage.rockerPushrod.place();
    car.vehicle.frontAxle.rightLinkage.rockerPushrod.move();
}
void simulationBlock030(Car& car, ModelCallArguments&) {
    car.vehicle.frontAxle.leftLinkage.lowerControlArmMounts.joint_1.turn();
}
void simulationBlock031(Car& car, ModelCallArguments&) {
    car.vehicle.frontAxle.rightLinkage.lowerControlArmMounts.joint_1.turn();
}
