/*
 * Lets tests drive a run from output point to output point, copy its state there and compare two
 * copies bit for bit.
 */
#pragma once
#include "instance/snapshot.h"
#include "simulation/run_of_model.h"
#include <gtest/gtest.h>

// A run that stops at output points, and the state that it has there.
struct StoppingRun : RunOfModel {
    StoppingRun(const ModelDescription& model, int algorithm) : RunOfModel(model) {
        experiment.Algorithm = algorithm;
    }
    bool reach(double time) {
        // Steps at least once after a start, even for time 0. The 1e-9 absorbs rounding in times
        // such as 0.1 * step.
        while (run.core.T < time - 1e-9 || run.ACTION == RunAction::start)
            if (aadsbs() != RunStatus::outputPoint) return false;
        return true;
    }
    FmuStateSlot state() {
        FmuStateSlot slot;
        EXPECT_EQ(getFMUState(&instance, slot), 0);
        return slot;
    }
    std::string takeMessages() { return std::exchange(messages, {}); }
};

inline bool sameBits(const FmuStateSlot& a, const FmuStateSlot& b) {
    const StoredState &x = a->state, &y = b->state;
    // The sizes must agree before memcmp reads the length of x from both. Comparing bits tells
    // -0.0 from 0.0 and lets a NaN match itself.
    return x.integers == y.integers && x.bytes == y.bytes && x.reals.size() == y.reals.size() &&
           std::memcmp(x.reals.data(), y.reals.data(), std::span(x.reals).size_bytes()) == 0;
}
