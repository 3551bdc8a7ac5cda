#pragma once
#include "body/vehicle_motion.h"
#include "car_model.h"
#include "driver/driver_pid.h"
#include "dsblock5/delay.h"
#include "equations.h"
#include "values.h"

// The whole car, for tests that call its steps themselves.
struct WholeCar {
    Declarations declarations;
    Car car;
    Values values{declarations};
    ModelInstance instance;

    WholeCar() {
        instance.nonlinearMemory.resize(declarations.last(Numbered::nonlinearSystem));
        instance.nonlinearTolerance = 1e-9;
        instance.relations.resize(declarations.last(Numbered::relation));
        instance.delays.resize(declarations.count(Numbered::delay));
        delayAllocate(instance.delays, 1000);
    }

    // As at the start of a run.
    void parameters() {
        instance.initCallWord = instance.newInitWord = 1;
        run(takeParameters);
    }
    void run(void (&phase)(Car&, ModelCallArguments&)) {
        ModelCallArguments call = arguments();
        sections(call, [&] { phase(car, call); });
    }

    // For steps that want a call. It evaluates the initialization unless its computedLevel says otherwise.
    ModelCallArguments arguments() {
        IUSER = {};
        return {.Z = Z.data(), .DUSER = &DUSER, .IUSER = &IUSER, .instance = instance};
    }

private:
    Duser DUSER;
    Iuser IUSER;
    std::vector<double> Z = std::vector<double>(2 * declarations.last(Numbered::relation));
};
