/*
 * Keeps track of the current instance, on which calls without an instance argument act, and falls
 * back to the program's own one if none is set.
 */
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
        // Only the current instance is cleared: the model stays with the one just used until
        // another instance is placed.
        simClearInstance();
    }
}

void simInstanceReset(int suppress) {
    simInstance() = {};
    simInstance().log.outputSuppressed = suppress != 0;
}

Iuser& simIUSER() { return simInstance().block.vectors.IUSER; }
Duser& simDUSER() { return simInstance().block.vectors.DUSER; }
bool simTraces(int bits) { return simIUSER().trace & bits; }
