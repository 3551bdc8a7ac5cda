/*
 * Writes inputs of the engine in a complete car, calls model.parameters() and checks what that
 * derives from them: inertias of the crank, place and shape of the block, heat capacity, tables
 * and numbers in the registry. Inputs have to be written before the call, as the derived values
 * come from it. The last test makes the same call fail on purpose and reads the message.
 */
#include "controllers/engine_supplies.h"
#include "engine/accessory_drive.h"
#include "engine/engine.h"
#include "functions/tables.h"
#include "suspension/subframe.h"
#include "whole_car.h"

class EngineOfTheCar : public testing::Test {
protected:
    WholeCar model;
    Engine& engine = model.car.vehicle.engine;
};

TEST_F(EngineOfTheCar, TurnsAHollowCrank) {
    RigidShaft& crank = engine.engineMaps.crankShaft;
    model.parameters();
    // A solid cylinder of 1 kg, radius 0.025 and length 0.2: 0.5 * 0.025² = 0.0003125 about its
    // axis, and half of that plus 0.2² / 12, together 0.00348958, across it.
    EXPECT_NEAR(crank.I_xx, 0.0003125, 1e-18);
    EXPECT_NEAR(crank.I_yy, 0.003489583333333333, 1e-17);
    EXPECT_EQ(crank.shaftLength.extra, 1e-15);
    EXPECT_NEAR(crank.body.length, 0.2, 1e-16);
    EXPECT_NEAR(engine.crankShapes.marker.height, 0.001, 1e-18);

    crank.innerDiameter = 0.03;
    model.parameters();
    EXPECT_NEAR(crank.I_xx, 0.5 * (0.025 * 0.025 + 0.015 * 0.015), 1e-17);
    // The ratio of inner to outer diameter, 0.03 / 0.05. The solid crank above has 1e-15 here
    // instead of zero.
    EXPECT_NEAR(crank.shaftLength.extra, 0.6, 1e-15);
}

TEST_F(EngineOfTheCar, LiesInItsBlock) {
    engine.offsetVehicle = {-1, 0.1, 0.2};
    engine.engineMaps.crankLength = 0.3;
    engine.engineBlock.body.mass.n_x = {0, 1, 0};
    engine.engineBlock.body.mass.n_y = {-1, 0, 0};
    engine.engineBlock.engineBlockVis.angle = 0.1;
    engine.engineBlock.engineBlockVis.zBack = 0.5;
    model.parameters();

    const EngineBlock& block = engine.engineBlock;
    // Half the crank length along n_x, which points in y here: 0.3 / 2 = 0.15.
    expectNear(block.body.r_CM_a, {0, 0.15, 0}, 1e-16, "centre of mass");
    EXPECT_EQ(block.body.I.e_x.x, 0.6);
    EXPECT_EQ(block.heatCapacity, 120'000);
    expectNear(model.car.vehicle.fead.localOffset, {-1, 0.1, 0.2}, 0, "accessory drive");

    const EngineBlockVisualiser& shape = block.engineBlockVis;
    EXPECT_NEAR(shape.data.H0, 0.1938, 1e-15);
    EXPECT_NEAR(shape.data.Table(0, 0), 0.3 * std::sqrt(0.5) - 0.1, 1e-15);
    EXPECT_NEAR(shape.data.Table(3, 3), 0.13566, 1e-15);
    EXPECT_EQ(shape.cylinder_positions[3], 0.4);
    EXPECT_NEAR(shape.fixedRotation.R_rel.T.e_y.z, std::sin(0.1), 1e-16);
    EXPECT_NEAR(shape.fixedRotation.R_rel_inv.e_z.y, std::sin(0.1), 1e-16);
    EXPECT_NEAR(shape.cylinders[3].extra, 1 / 1.1, 1e-15);
    EXPECT_NEAR(shape.cylinders[3].r_shape.z, 0.1148, 1e-15);
}

// Light blocks have at least the heat capacity of one kilogram.
TEST_F(EngineOfTheCar, TakesUpHeat) {
    engine.engineBlock.m = 0.5;
    model.parameters();
    // With 4000 for one kilogram, half a kilogram would give 2000; the lower limit keeps it at
    // 4000.
    EXPECT_EQ(engine.engineBlock.heatCapacity, 4000);
}

TEST_F(EngineOfTheCar, KnowsItsMaps) {
    model.parameters();
    // Reads by tableID, so the result shows what is registered under that number and not just what
    // the object holds.
    const auto between = [](const Lookup2D& map, double u1, double u2) {
        return interpolateTable2D(map.tableID, u1, u2, 1);
    };
    EXPECT_EQ(engine.friction.lookup2D.tableID, 21);
    EXPECT_EQ(between(engine.friction.lookup2D, 500, 15), 5.25);
    EXPECT_EQ(between(engine.engineMaps.lookup2D_map, 0.75, 4500), 51.5);
    EXPECT_EQ(between(engine.fuelUsage.lookup2D_EfficiencyTable, 37.5, 3500), 325);
    EXPECT_EQ(engine.fuelUsage.lookup2D_EfficiencyTable.yK, 0.001);
    EXPECT_EQ(engine.friction.lookup2D.u2s, 15);

    // A new value reaches the object through all records.
    engine.fuelUsage.BSFCTable.data(12, 14) = 1000;
    model.parameters();
    EXPECT_EQ(between(engine.fuelUsage.lookup2D_EfficiencyTable, 300, 6500), 1000);
}

TEST_F(EngineOfTheCar, EntersTheRegistryWithItsNeighbours) {
    const Vehicle& vehicle = model.car.vehicle;
    model.parameters();
    const SystemMass* systems[] = {&vehicle.frontSubframe.systemMass, &vehicle.rearSubframe.systemMass,
                                   &vehicle.fead.systemMass, &engine.systemMass};
    // The order of the list matters: the systems are expected to get 9, 10, 11 and 12. Bodies are
    // counted apart from systems, starting at 0.
    for (int i = 0; i < 4; i++) EXPECT_EQ(systems[i]->systemID, 9 + i);
    EXPECT_EQ(engine.engineBlock.body.ID, 0);
    EXPECT_EQ(engine.flywheel.rotatingBody.ID, 1);
    EXPECT_EQ(vehicle.engineCoolantSystem.systemMass.systemID, 14);
    EXPECT_EQ(vehicle.fuelTank.systemMass.systemID, 15);
}

TEST_F(EngineOfTheCar, ReportsSizesOfZero) {
    // The pairs hold references, so the loop writes to the model itself. The zero in crankDiameter
    // is reported under crankShaft.outerDiameter, where it ends up as a divisor.
    const std::pair<Real&, const char*> cases[] = {
        {engine.engineMaps.crankDiameter, "(1.0) / (vehicle.engine.engineMaps.crankShaft.outerDiameter)"},
        {engine.engineBlock.engineBlockVis.data.bore,
         "(vehicle.engine.engineBlock.engineBlockVis.data.bore) / "
         "(vehicle.engine.engineBlock.engineBlockVis.data.bore*1.1) = (0) / (0)"},
        {engine.engineMaps.bearingLooks.housingDiameter,
         "(1.0) / (vehicle.engine.engineMaps.bearing.housingDiameter)"}};
    for (const auto& [size, text] : cases) {
        const double before = size;
        size = 0;
        const std::string report = reportOf([&] { model.parameters(); });
        EXPECT_NE(report.find(text), std::string::npos) << text << ": " << report;
        // Put back, so that the next report has a single cause.
        size = before;
    }
}
