#include "dsmodel/section_end.h"
#include "equation_blocks.h"
#include "mechanics/world.h"

// pedal integral (system 7); idle integral; mounts
static void integrals(Car&, ModelCallArguments&) {}    // to be written

// clutch slips; fuel use; chassis: place
static void firstOutputs(Car&) {}    // to be written

void initializationBlock106(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        if (openInitialEquations(call)) integrals(car, call);
        if (openInitialPass(call)) modelPreUpdate(call, SectionEnd::initialization);
        if (openInitialEquations(call)) {
            car.world.checkGravity();
            if (!endOfInitialization(call)) return;
        }
        if (openLevel(call, 1)) firstOutputs(car);
    });
}
