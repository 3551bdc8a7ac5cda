#include "dsmodel/section_end.h"
#include "equation_blocks.h"

// planning arrows; all shapes: place
static void shapes(Car&) {}    // to be written

// idle integral restarts (clause 18)
static void restarts(Car&, ModelCallArguments&) {}    // to be written

void simulationBlock096(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        if (call.instance.sectionActiveFlag) shapes(car);
        if (openLevel(call, 4)) restarts(car, call);
        openAlways(call);
        modelPreUpdate(call, SectionEnd::simulation);
    });
}
