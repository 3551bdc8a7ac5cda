/*
 * Picks the settled variables out of the car's declarations and checks in two ways that they stay
 * as the initialization left them. The first test changes them slightly behind the model's back
 * and runs one later pass, which must leave the changed values alone. The second drives the car
 * through different manoeuvres and compares them with the start after each step.
 */
#include "car_drive.h"
#include "dsmodel/model_with_vectors.h"
#include "values.h"

// A result file holds parameters and settled variables once, with their values at the start. No later
// equation may write them.
class SettledVariables : public testing::Test {
protected:
    const Declarations& declarations = theCar().declarations;

    // Returns positions in declarations.variables, not in W; the index of each declaration leads
    // from one to the other. Constants are left out.
    std::vector<size_t> settled() const {
        std::vector<size_t> settled;
        for (size_t i = 0; i < declarations.variables.size(); i++) {
            const Declaration& d = declarations.variables[i];
            if (d.kind == Kind::auxiliary && d.isSettled && !d.isConstant) settled.push_back(i);
        }
        return settled;
    }
};

// Each pass runs all equations behind the initialization; one that writes a variable takes the nudge back.
TEST_F(SettledVariables, AreWrittenByNoEquationInMotion) {
    // The local name hides the method, so the call needs this->.
    const std::vector<size_t> settled = this->settled();
    // Without a lower bound a selection that finds nothing would let the loops below pass.
    EXPECT_GT(settled.size(), 20'000u);
    ModelWithVectors model{carModel()};
    const std::map<std::string, double> starts[] = {
        {{"vehicle.v_start", 0}, {"vehicle.initialGear", 0}, {"driver.ignition.startTime", 1}},
        {{"vehicle.v_start", 20}, {"vehicle.initialGear", 4}, {"vehicle.motion.h_start", 0.24}},
        {{"vehicle.v_start", 5}, {"vehicle.initialGear", -1}, {"vehicle.motion.h_start", 0.6}},
    };
    for (const auto& parameters : starts) {
        for (const ModelVariableRecord& r : carModel().variables()) {
            if (const auto p = parameters.find(std::string(r.name)); p != parameters.end())
                model.DP[r.index] = p->second;
        }
        for (const int demand : {Demand::event, Demand::auxiliaries}) {
            // Each demand starts from a new initialization, because the pass before it leaves
            // changed values in W.
            ASSERT_EQ(model.evaluate(Demand::initialization), 0);
            const auto value = [&](size_t i) -> double& { return model.W[declarations.variables[i].index]; };
            for (const size_t i : settled) value(i) = nudged(value(i));
            const std::vector<double> given = model.DP;
            for (double& parameter : model.DP) parameter = nudged(parameter);
            const std::vector<double> before = model.W;
            model.evaluateAnew(demand, 0.001);
            for (const ModelVariableRecord& r : carModel().variables()) {
                // The low three bits of the flags hold the kind.
                if ((r.flags & 7) != int(Kind::parameter)) continue;
                EXPECT_TRUE(isSame(model.DP[r.index], nudged(given[r.index]))) << r.name;
            }
            // The next initialization must start from the given parameters, or it would settle
            // other values.
            model.DP = given;
            for (const size_t i : settled) {
                EXPECT_TRUE(isSame(value(i), before[declarations.variables[i].index]))
                    << declarations.record(i).name;
            }
        }
    }
}

TEST_F(SettledVariables, KeepTheirValuesWhateverTheCarDoes) {
    const std::vector<size_t> settled = this->settled();
    const CarDrive::Settings drives[] = {
        // it starts its engine, brakes and changes down, falls on its wheels, lifts the inner ones
        {.stopTime = 1,
         .parameters = {{"vehicle.v_start", 0},
                        {"vehicle.initialGear", 0},
                        {"driver.ignition.startTime", 0.5}}},
        {.stopTime = 1,
         .parameters = {{"vehicle.v_start", 15}, {"vehicle.initialGear", 3}, {"road.v_start", 2}}},
        {.stopTime = 0.5,
         .parameters = {{"vehicle.motion.h_start", 0.5}, {"vehicle.motion.roll_start", 0.03}}},
        {.stopTime = 0.5, .parameters = {{"road.v_start", 15}}},
    };
    for (const CarDrive::Settings& settings : drives) {
        CarDrive drive(settings);
        ASSERT_TRUE(drive.next());
        // This has to be a copy, as the following steps write into the same vectors.
        const std::vector<double> start = blockVectors().W;
        while (drive.next()) {
            for (const size_t i : settled) {
                const int k = declarations.variables[i].index;
                EXPECT_TRUE(isSame(blockVectors().W[k], start[k])) << declarations.record(i).name;
            }
        }
        // A drive that broke off early would also end the loop, so the time shows that it ran to
        // its end.
        EXPECT_EQ(drive.time(), settings.stopTime);
    }
}
