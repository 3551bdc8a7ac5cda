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

    WholeCar() {
        instance.nonlinearMemory.resize(20);
        instance.nonlinearTolerance = 1e-9;
    }

    // The parameter section, as at the start of a run.
    void parameters() {
        instance.initCallWord = instance.newInitWord = instance.sectionActiveFlag = 1;
        run(parameterSection);
    }
    void run(EquationBlock& block) {
        ModelCallArguments call = arguments();
        block(car, call);
    }

    // For steps that want a call. It evaluates the initialization unless its computedLevel says otherwise.
    ModelCallArguments arguments() {
        IUSER = {};
        return {.IUSER = IUSER.data(), .instance = instance};
    }

private:
    std::array<int, 13> IUSER;
};
