#pragma once
#include "body/vehicle_motion.h"
#include "car_model.h"
#include "dsblock5/delay.h"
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
        instance.relations.resize(carModel.relations);
        instance.delays.resize(carModel.delays);
        delayAllocate(instance.delays, 1000);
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
        return {.Z = Z.data(), .IUSER = IUSER.data(), .instance = instance};
    }

private:
    std::array<int, 13> IUSER;
    std::vector<double> Z = std::vector<double>(2 * carModel.relations);
};
