/*
 * Selects the car model first, then leaves the command line and the exit code to the simulation.
 */
#include "car_model.h"
#include "driver/sim_main.h"
#include "platform/memory.h"

int main(int argc, char** argv) {
    useLargePages();
    useModel(carModel);
    return simMainEntry(argc, argv);
}
