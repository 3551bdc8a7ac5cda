#include "dsmodel/section_end.h"
#include "equation_blocks.h"

void parameterBlock152(Car&, ModelCallArguments& call) {
    sections(call, [&] {
        if (openInitialPass(call) && !call.instance.homotopyActive) modelStartValueStore(call);
        openAlways(call);
        modelPreUpdate(call, SectionEnd::parameters);
        openInitialEquations(call);
    });
}
