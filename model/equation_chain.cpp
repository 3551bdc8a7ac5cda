#include "equation_blocks.h"
#include "parameter/texts.h"

void parameterSection(Car& car, ModelCallArguments& call) {
    setTexts(call);

    // surroundings, brakes, front axle
    parameterBlock034(car, call);
    parameterBlock037(car, call);
    parameterBlock038(car, call);
    parameterBlock039(car, call);
    parameterBlock040(car, call);
    parameterBlock041(car, call);
    parameterBlock042(car, call);
    parameterBlock043(car, call);
    parameterBlock044(car, call);
    parameterBlock045(car, call);
    parameterBlock046(car, call);
    parameterBlock047(car, call);
    parameterBlock048(car, call);

    // rear axle
    parameterBlock054(car, call);
    parameterBlock055(car, call);
    parameterBlock056(car, call);
    parameterBlock058(car, call);
    parameterBlock059(car, call);
    parameterBlock060(car, call);
    parameterBlock061(car, call);
    parameterBlock062(car, call);
    parameterBlock063(car, call);
    parameterBlock065(car, call);

    // axes and rods, shapes
    parameterBlock099(car, call);
    parameterBlock100(car, call);
    parameterBlock101(car, call);
    parameterBlock107(car, call);
}

void equationChainHead(Car& car, ModelCallArguments& call) {
    if (passGoesOn(call)) {
        parameterSection(car, call);
        parameterBlock152(car, call);
        equationChainTail(car, call);
    }
    takeErrorCode(call);
}

void equationChainTail(Car& car, ModelCallArguments& call) {
    if (passGoesOn(call)) {
        initializationBlock106(car, call);

        simulationBlock030(car, call);
        simulationBlock031(car, call);
        simulationBlock096(car, call);
    }
    takeErrorCode(call);
}
