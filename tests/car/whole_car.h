#pragma once
#include "body/vehicle_motion.h"
#include "equation_blocks.h"
#include "values.h"

// The whole car, for tests that call its steps themselves.
struct WholeCar {
    Declarations declarations;
    Car car;
    Values values{declarations};
    ModelInstance instance;

    // The parameter section, as at the start of a run.
    void parameters() {
        instance.initCallWord = instance.newInitWord = instance.sectionActiveFlag = 1;
        run(parameterSection);
    }
    void run(EquationBlock& block) {
        std::array<int, 13> IUSER{};
        ModelCallArguments call{.IUSER = IUSER.data(), .instance = instance};
        block(car, call);
    }
};
