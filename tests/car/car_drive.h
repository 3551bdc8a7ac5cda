/*
 * Runs the whole car through the integrator and stops at each output point. The constructor resets
 * the shared simulation instance, chooses the model and starts it. After that next() moves on, and
 * time() and stateEvents() read the same instance, so a second CarDrive takes the run away from
 * the first.
 */
#pragma once
#include "car_model.h"
#include "instance/sim_instance.h"
#include "simulation/run_driver.h"
#include "simulation/run_setup.h"
#include <gtest/gtest.h>
#include <map>

// A run of the car, with its values at each output point.
class CarDrive {
public:
    struct Settings {
        int algorithm = 4;
        double stopTime = 1, tolerance = 1e-5, interval = 0.5;
        std::map<std::string, double> parameters = {};
    };
    explicit CarDrive(const Settings& settings) {
        simInstanceReset();
        useModel(carModel);
        integInit();
        instance.experiment = {.StopTime = settings.stopTime,
                               .nInterval = int(settings.stopTime / settings.interval + 0.5),
                               .Tolerance = settings.tolerance,
                               .Algorithm = settings.algorithm};
        // Parameters and scales must be in place before integModelStart(). A nominal value of 0
        // leaves the scale as it was, and a name that no variable has changes nothing.
        for (const ModelVariableRecord& r : carModel().variables()) {
            const auto parameter = settings.parameters.find(std::string(r.name));
            if (parameter != settings.parameters.end()) blockVectors().DP[r.index] = parameter->second;
            if ((r.flags & 7) == int(Kind::state) && r.nominal != 0) instance.run.xScale[r.index] = r.nominal;
        }
        EXPECT_EQ(integModelStart(), 0);
        EXPECT_EQ(integPrepare(), 0);
    }

    // Goes on to the next output point. False: the run is over.
    bool next() { return aadsbs() == RunStatus::outputPoint; }
    double time() const { return instance.run.core.T; }
    int stateEvents() const { return instance.run.counters.nStateEvents; }

private:
    SimInstance& instance = simInstance();
};
