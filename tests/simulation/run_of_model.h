/*
 * Sets up a small model in the simulation instance, runs it and keeps its rows and messages for
 * the tests. The constructor resets the instance and binds the model, prepare readies the
 * integrator, and goOn calls aadsbs until it returns something other than an output point. The
 * members are references into the one shared instance, so a second object takes it away from the
 * first.
 */
#pragma once
#include "experiment/sim_input.h"
#include "instance/sim_instance.h"
#include "simulation/run_driver.h"
#include "simulation/run_setup.h"
#include <algorithm>
#include <stdexcept>

inline InitialVariable& find(SimInput& input, const char* name) {
    const auto place = std::ranges::find(input.names, name);
    if (place == input.names.end()) throw std::invalid_argument(name);
    return input.entries[place - input.names.begin()];
}

// A run of a small model from 0 to 1 in 10 intervals, with what it would store and say.
struct RunOfModel {
    explicit RunOfModel(const ModelDescription& model) {
        simInstanceReset();
        // The callback holds the address of this object, which therefore must not be copied or
        // moved while the instance may still send messages.
        instance.log.messageCallback = [this](int, const std::string& text) {
            messages += text;
            return 0;
        };
        useModel(model);
        integInit();
        experiment = {.StopTime = 1, .nInterval = 10, .Tolerance = 1e-8, .Algorithm = 4};
    }

    bool prepare() { return integModelStart() == 0 && integPrepare() == 0; }

    RunStatus goOn(const CoreFunction& core = callCore) {
        RunStatus status;
        while ((status = aadsbs(core)) == RunStatus::outputPoint) {
            // An event stores two rows, and the one from before it comes first.
            if (run.resultState == ResultState::rowsOfEvent) rows.push_back(run.before);
            if (run.resultState != ResultState::nothing) rows.push_back(run.row);
        }
        return status;
    }
    RunStatus simulate(const CoreFunction& core = callCore) {
        return prepare() ? goOn(core) : RunStatus::failed;
    }

    std::vector<double> times() {
        std::vector<double> times;
        for (SignalRow& row : rows) times.push_back(row.time());
        return times;
    }
    bool says(const std::string& text) const { return messages.find(text) != std::string::npos; }

    SimInstance& instance = simInstance();
    ExperimentValues& experiment = instance.experiment;
    MethodValues& method = instance.method;
    RunState& run = instance.run;
    std::vector<SignalRow> rows;
    std::string messages;
};
