#include "dsmodel/section_end.h"
#include "equation_blocks.h"

void simulationBlock096(Car&, ModelCallArguments& call) {
    sections(call, [&] {
        openLevel(call, 4);
        openAlways(call);
        modelPreUpdate(call, SectionEnd::simulation);
    });
}
