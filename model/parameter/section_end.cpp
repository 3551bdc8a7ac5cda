#include "dsmodel/section_end.h"
#include "equation_blocks.h"

// start values of the states, first guesses of speeds and forces
static void startValues(Car&) {}    // to be written

void parameterBlock152(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        if (openStartValues(call)) startValues(car);
        if (openInitialPass(call) && !call.instance.homotopyActive) modelStartValueStore(call);
        openAlways(call);
        modelPreUpdate(call, SectionEnd::parameters);
        openInitialEquations(call);    // for the blocks that follow
    });
}
