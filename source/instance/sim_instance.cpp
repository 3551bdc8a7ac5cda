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

int* simIUSER() {
    std::vector<int>& words = simInstance().block.vectors.IUSER;
    return words.empty() ? nullptr : words.data();
}
bool simTraces(int bits) {
    const int* const IUSER = simIUSER();
    return IUSER && IUSER[Iuser::trace] & bits;
}
double* simDUSER() {
    std::vector<double>& values = simInstance().block.vectors.DUSER;
    return values.empty() ? nullptr : values.data();
}
