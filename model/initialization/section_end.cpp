#include "dsmodel/section_end.h"
#include "equation_blocks.h"
#include "mechanics/world.h"

void initializationBlock106(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        if (openInitialPass(call)) modelPreUpdate(call, SectionEnd::initialization);
        if (openInitialEquations(call)) {
            car.world.checkGravity();
            if (!endOfInitialization(call)) return;
        }
        openLevel(call, 1);
    });
}
