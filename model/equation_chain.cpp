#include "equation_blocks.h"
#include "parameter/texts.h"

void parameterSection(Car& car, ModelCallArguments& call) {
    setTexts(call);

    // surroundings, brakes, front axle with steering, dampers and springs
    parameterBlock034(car, call);
    parameterBlock035(car, call);
    parameterBlock036(car, call);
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
    parameterBlock049(car, call);
    parameterBlock050(car, call);
    parameterBlock051(car, call);
    parameterBlock052(car, call);
    parameterBlock053(car, call);

    // rear axle with dampers, springs and anti-roll bar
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
    parameterBlock066(car, call);
    parameterBlock067(car, call);
    parameterBlock068(car, call);
    parameterBlock069(car, call);

    // body, wheels, powertrain, driver
    parameterBlock070(car, call);
    parameterBlock075(car, call);
    parameterBlock080(car, call);
    parameterBlock084(car, call);
    parameterBlock088(car, call);
    parameterBlock089(car, call);
    parameterBlock090(car, call);
    parameterBlock093(car, call);
    parameterBlock094(car, call);
    parameterBlock095(car, call);
    parameterBlock096(car, call);
    parameterBlock098(car, call);

    // axes and rods of the linkages, shapes, display
    parameterBlock099(car, call);
    parameterBlock100(car, call);
    parameterBlock101(car, call);
    parameterBlock102(car, call);
    parameterBlock103(car, call);
    parameterBlock107(car, call);
    parameterBlock143(car, call);
    parameterBlock146(car, call);
    parameterBlock147(car, call);
    parameterBlock149(car, call);
    parameterBlock150(car, call);
    parameterBlock151(car, call);
}

void equationChainHead(Car& car, ModelCallArguments& call) {
    if (passGoesOn(call)) {
        parameterSection(car, call);
        parameterBlock152(car, call);

        // initialization: start values, places
        initializationBlock001(car, call);
        initializationBlock015(car, call);
        initializationBlock016(car, call);
        initializationBlock031(car, call);
        initializationBlock032(car, call);
        initializationBlock033(car, call);
        initializationBlock034(car, call);
        initializationBlock038(car, call);
        initializationBlock044(car, call);
        initializationBlock050(car, call);
        initializationBlock055(car, call);
        initializationBlock056(car, call);

        equationChainTail(car, call);
    }
    takeErrorCode(call);
}

void equationChainTail(Car& car, ModelCallArguments& call) {
    if (passGoesOn(call)) {
        // initialization: speeds, forces, accelerations
        initializationBlock068(car, call);
        initializationBlock069(car, call);
        initializationBlock081(car, call);
        initializationBlock090(car, call);
        initializationBlock091(car, call);
        initializationBlock092(car, call);
        initializationBlock093(car, call);
        initializationBlock094(car, call);
        initializationBlock095(car, call);
        initializationBlock096(car, call);
        initializationBlock097(car, call);
        initializationBlock098(car, call);
        initializationBlock099(car, call);
        initializationBlock100(car, call);
        initializationBlock101(car, call);
        initializationBlock102(car, call);
        initializationBlock103(car, call);
        initializationBlock104(car, call);
        initializationBlock105(car, call);
        mechanicsMixedSystemInit(car, call);
        initializationBlock106(car, call);

        // simulation: places, speeds and forces, then accelerations
        simulationBlock001(car, call);
        simulationBlock002(car, call);
        simulationBlock003(car, call);
        simulationBlock005(car, call);
        simulationBlock007(car, call);
        simulationBlock009(car, call);
        simulationBlock011(car, call);
        simulationBlock013(car, call);
        simulationBlock015(car, call);
        simulationBlock016(car, call);
        simulationBlock017(car, call);
        simulationBlock018(car, call);
        simulationBlock019(car, call);
        simulationBlock020(car, call);
        simulationBlock021(car, call);
        simulationBlock022(car, call);
        simulationBlock023(car, call);
        simulationBlock024(car, call);
        simulationBlock025(car, call);
        simulationBlock026(car, call);
        mechanicsMixedSystemSim(car, call);

        // derivatives and what is only shown
        simulationBlock027(car, call);
        simulationBlock028(car, call);
        simulationBlock029(car, call);
        simulationBlock030(car, call);
        simulationBlock031(car, call);
        simulationBlock032(car, call);
        simulationBlock037(car, call);
        simulationBlock053(car, call);
        simulationBlock067(car, call);
        simulationBlock068(car, call);
        simulationBlock069(car, call);
        simulationBlock072(car, call);
        simulationBlock075(car, call);
        simulationBlock076(car, call);
        simulationBlock078(car, call);
        simulationBlock080(car, call);
        simulationBlock082(car, call);
        simulationBlock084(car, call);
        simulationBlock085(car, call);
        simulationBlock093(car, call);
        simulationBlock095(car, call);
        simulationBlock096(car, call);
    }
    takeErrorCode(call);
}
