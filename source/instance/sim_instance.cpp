#include "instance/sim_instance.h"

static SimInstance* current = nullptr;

SimInstance& simInstanceOfProgram() {
    static SimInstance instance;
    return instance;
}
SimInstance& simInstance() { return current ? *current : simInstanceOfProgram(); }

SimInstance& simSetInstance(SimInstance& instance) {
    current = &instance;
    return instance;
}

void simClearInstance() { current = nullptr; }

InstanceInUse::InstanceInUse(SimInstance& instance) : before(current) {
    simSetInstance(instance);
    simPlaceModelState(instance);
}
InstanceInUse::~InstanceInUse() {
    if (before) {
        simSetInstance(*before);
        simPlaceModelState(*before);
    } else {
        simClearInstance();
    }
}

void simInstanceReset(int suppress) {
    simInstance() = {};
    simInstance().log.outputSuppressed = suppress != 0;
}

ModelWords& modelWords() { return simInstance().block.vectors.words; }
bool simTraces(int bits) { return modelWords().trace & bits; }
