#include "driver/sim_main.h"
#include "models/models.h"

int main(int argc, char** argv) {
    useModel(pendulumModel);
    return simMainEntry(argc, argv);
}
