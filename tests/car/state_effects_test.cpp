/*
 * Checks the car's list of which derivatives each state may change. The fixture starts a fresh
 * model for a set of parameters, and expectNoOthers() then nudges one state at a time and compares
 * all rates with those of the unchanged model. This happens at the start and again after a short
 * integration, when the states have left their start values.
 */
#include "car_model.h"
#include "dsmodel/model_with_vectors.h"
#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <map>
#include <memory>

// A state that changes more derivatives than the car says costs steps, hundreds of them.
class EffectsOfStates : public testing::Test {
protected:
    const std::span<const std::vector<int>> effects = carModel().stateEffects;
    std::vector<std::string> states;
    std::unique_ptr<ModelWithVectors> model;

    EffectsOfStates() {
        // The position in this list also serves as the index into X and F, so the records must
        // come in that order.
        for (const ModelVariableRecord& r : carModel().variables())
            if ((r.flags & 7) == int(Kind::state)) states.emplace_back(r.name);
    }
    void start(const std::map<std::string, double>& parameters) {
        model = std::make_unique<ModelWithVectors>(carModel());
        for (const ModelVariableRecord& r : carModel().variables())
            if (parameters.contains(std::string(r.name)))
                model->DP[r.index] = parameters.at(std::string(r.name));
        ASSERT_EQ(model->evaluate(Demand::initialization), 0);
    }
    void moveOn(double time) {
        constexpr double step = 2e-5;
        for (double t = 0; t < time; t += step) {
            ASSERT_EQ(model->evaluateAnew(Demand::derivatives), 0);
            for (size_t i = 0; i < states.size(); i++) model->X[i] += step * model->F[i];
        }
    }
    void expectNoOthers() {
        ASSERT_EQ(model->evaluateAnew(Demand::derivatives), 0);
        const std::vector<double> F = model->F;
        model->IUSER.perturbed = 1;
        for (size_t j = 0; j < states.size(); j++) {
            if (effects[j].empty()) continue;
            const double before = model->X[j];
            // The nudge grows with the state: 1e-6 at 0, but 5e-5 at 50, so that it isn't lost in
            // rounding.
            model->X[j] += 1e-6 * std::max(1.0, std::abs(before));
            ASSERT_EQ(model->evaluateAnew(Demand::derivatives), 0);
            // The comparison is exact, since a rate that doesn't depend on the state must repeat
            // to the last bit.
            for (size_t i = 0; i < states.size(); i++)
                EXPECT_TRUE(model->F[i] == F[i] || std::ranges::count(effects[j], int(i)))
                    << states[j] << " changes the rate of " << states[i];
            model->X[j] = before;
        }
        model->IUSER.perturbed = 0;
    }
};

TEST_F(EffectsOfStates, AreAllKnown) {
    const std::map<std::string, double> moments[] = {
        {},
        {{"vehicle.v_start", 2}},
        {{"vehicle.v_start", 4.99}},    // the accelerator is between its limits
        {{"vehicle.v_start", 0}, {"vehicle.initialGear", 0}, {"driver.driverProfile.latGain", 0}}};
    for (const auto& parameters : moments) {
        SCOPED_TRACE(testing::PrintToString(parameters));
        start(parameters);
        expectNoOthers();
        // About 500 explicit Euler steps.
        moveOn(0.01);
        expectNoOthers();
    }
}
