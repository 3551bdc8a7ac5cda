#include "instance/sim_instance.h"

static SimInstance* current = nullptr;

SimInstance& simInstance() {
    static SimInstance ofTheProgram;
    return current ? *current : ofTheProgram;
}

SimInstance& simSetInstance(SimInstance& instance) {
    current = &instance;
    return instance;
}

void simClearInstance() { current = nullptr; }

void simInstanceReset(int suppress) {
    simInstance() = {};
    simInstance().log.outputSuppressed = suppress != 0;
}

int* simIUSER() { return nullptr; }
double* simDUSER() { return nullptr; }
