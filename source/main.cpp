#include "driver/simulate.h"
#include "models/models.h"

int main(int, char** argv) { return simulate(pendulumModel, argv[0]); }
