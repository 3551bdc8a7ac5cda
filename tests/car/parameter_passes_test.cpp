/*
 * Runs the parameter pass of a whole car several times and checks that repeating it changes
 * nothing, and that a homotopy keeps the road's friction table as it was.
 */
#include "functions/mass_properties.h"
#include "functions/tables.h"
#include "road/road.h"
#include "whole_car.h"

class ParameterPasses : public testing::Test {
protected:
    WholeCar model;

    // Bit by bit: a value that no pass computes is NaN.
    std::vector<uint64_t> values() const {
        // NaN is unequal even to itself, so the values are compared as integers made from their
        // bits.
        std::vector<uint64_t> values;
        for (size_t i = 0; i < model.declarations.variables.size(); i++)
            values.push_back(std::bit_cast<uint64_t>(model.declarations.value(i)));
        return values;
    }
};

// Registry numbers and table slots included.
TEST_F(ParameterPasses, AllGiveTheSameValues) {
    model.parameters();
    const std::vector<uint64_t> first = values();
    const int systems = assignSystemID(massRegistry, -1);
    for (int pass = 2; pass <= 3; pass++) {
        model.parameters();
        const std::vector<uint64_t> again = values();
        for (size_t i = 0; i < first.size(); i++)
            ASSERT_EQ(again[i], first[i]) << model.declarations.record(i).name << " in pass " << pass;
        EXPECT_EQ(assignSystemID(massRegistry, -1), systems);
    }
}

TEST_F(ParameterPasses, BuildNoTablesDuringAHomotopy) {
    Road& road = model.car.road;
    // Each call depends on the table that the one before left. At lambda 0 the table is built with
    // 0.9, at 0.5 it stays so although mue is 0.7, and back at 0 it takes 0.7. Without a homotopy
    // lambda has no say.
    const auto friction = [&](double mue, double lambda) {
        road.mue = mue;
        model.instance.homotopyLambda = lambda;
        model.parameters();
        return interpolateTable2D(road.frictionTable, 0.5, 0, 1);
    };
    model.instance.homotopyActive = 1;
    EXPECT_EQ(friction(0.9, 0), 0.9);
    EXPECT_EQ(friction(0.7, 0.5), 0.9);
    EXPECT_EQ(friction(0.7, 0), 0.7);
    model.instance.homotopyActive = 0;
    EXPECT_EQ(friction(0.6, 0.5), 0.6);
}
