#pragma once
#include "car_model.h"
#include "control_bus.h"
#include "drive_mechanics.h"
#include "driver/driver.h"
#include "simulation/run_of_model.h"

// What is set for a run on the bench.
struct BenchSettings {
    int gear = 1;
    double speed = 0;     // of the car [m/s]
    double engine = 0;    // speed [rev/min]; 0: as the gear has it
    double pedal = 0;     // 0 to 1
    int key = 2, keyAfter = 2;
    double keyTime = 0;
};

// Powertrain and engine control of the car while the chassis rests.
ModelDescription driveBench();
ModelDescription carWith(void (*equations)(ModelCallArguments&));    // in place of its own

void setBench(const BenchSettings& settings);

struct BenchRun : RunOfModel {
    BenchRun(const BenchSettings& settings, double stopTime, int intervals);
    BenchRun(const ModelDescription& model, double stopTime, int intervals);
    ~BenchRun() { simInstanceReset(); }

    double& value(SignalRow& row, const std::string& name) const;    // of an output, a state or an auxiliary
    double at(double time, const std::string& name);
    std::vector<double> changes(const std::string& name);    // times of the events at which it changes
    double lowest(const std::string&name), highest(const std::string&name);
};
