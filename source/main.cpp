#include "car_model.h"
#include "driver/sim_main.h"

int main(int argc, char** argv) {
    useModel(carModel);
    return simMainEntry(argc, argv);
}
