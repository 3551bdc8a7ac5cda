#pragma once
#include "instance/instance_api.h"
#include "instance/sim_instance.h"
#include "models/models.h"
#include "signals/signal_queries.h"
#include <gtest/gtest.h>

// An instance of a small model with its host. The run goes from 0 to 1 unless the host says otherwise.
struct HostedModel {
    explicit HostedModel(const ModelDescription& model, int Algorithm = 4, int suppress = 0,
                         const char* resultPath = nullptr, int runControl = 0) {
        useModel(model);
        instance = simApiCreate(
            nullptr, nullptr, resultPath, nullptr, nullptr, nullptr,
            [this](int type, const std::string& text) {
                (type == 2 ? errors : messages) += text;
                return 0;
            },
            runControl, nullptr, suppress);
        setExperiment({.StopTime = 1, .nInterval = 10, .Tolerance = 1e-8, .Algorithm = Algorithm});
    }
    ~HostedModel() { simApiFree(instance, 1); }
    HostedModel(const HostedModel&) = delete;

    void setExperiment(const ExperimentValues& values) { simApiSetExperiment(instance, values); }
    void set(const char* name, double value) {
        SignalInfo info;
        ASSERT_TRUE(sigFindInStore(instance->signals, name, info)) << name;
        ASSERT_TRUE(sigSetValue(instance->signals, info.category, info.index, value)) << name;
    }
    double get(const char* name) {
        SignalInfo info;
        EXPECT_TRUE(sigFindInStore(instance->signals, name, info)) << name;
        return sigGetValue(instance->signals, info.category, info.index);
    }
    void stepTo(double end, double stepSize = 0.1) {
        while (simApiTime(instance) < end - stepSize / 2)
            ASSERT_EQ(simApiDoStep(instance, stepSize), StepAnswer::reached)
                << simApiTime(instance) << errors;
    }

    SimInstance* instance;
    std::string messages, errors;
};
