/*
 * Checks what the parameter pass of a whole car leaves in its transmission: ratios, lever place,
 * clutch data, loss tables, body numbers and error reports. A test writes parameters into the car,
 * calls model.parameters() and then reads the derived values, so nothing derived may be read
 * between a change and the next pass.
 */
#include "control_bus.h"
#include "driver/driver_environment.h"
#include "functions/tables.h"
#include "transmission/transmission.h"
#include "whole_car.h"

// The references lead into the model, which is declared first so that it exists when they are
// bound. GoogleTest builds a new fixture for each test, so changed parameters do not carry over.
class TransmissionOfTheCar : public testing::Test {
protected:
    WholeCar model;
    Transmission& transmission = model.car.vehicle.transmission;
    Gearset& gearset = transmission.gearset;
    ShiftActuation& lever = model.car.vehicle.driverEnvironment.shiftActuation;
};

TEST_F(TransmissionOfTheCar, StartsInTheGearThatTheDriverSelects) {
    // Indexed by gear + 1: reverse (-1) finds -3.2, neutral (0) finds 1, and gear 6 finds 1.2.
    const double ratios[] = {-3.2, 1, 3, 2.3, 1.85, 1.55, 1.35, 1.2};
    for (const bool reverseOnLeft : {true, false}) {
        // The lever and the transmission hold a flag each, so both are changed together; the gear
        // must come out the same on either side.
        lever.reverseOnLeft = reverseOnLeft;
        transmission.shiftActuation.reverseOnLeft = reverseOnLeft;
        for (int gear = -1; gear <= 6; gear++) {
            model.car.vehicle.initialGear = gear;
            model.parameters();
            EXPECT_EQ(model.car.controlBus.currentGear, gear) << reverseOnLeft;
            EXPECT_EQ(gearset.variator.ratio, ratios[gear + 1]) << gear;
            EXPECT_EQ(gearset.kinematicClutch_ZeroGearDisconnect.command, gear == 0 ? 0 : 1) << gear;
            // The losses are numbered from 1: forward gears keep their number, reverse takes 8,
            // and neutral shares 1 with the first gear.
            EXPECT_EQ(gearset.gearLosses.currentGear, gear == -1 ? 8 : gear == 0 ? 1 : gear);
        }
    }
}

TEST_F(TransmissionOfTheCar, PutsTheLeverIntoItsPlace) {
    lever.crossGateDisplacement = 0.07;
    lever.intoGearDisplacement = 0.04;
    lever.reverseOnLeft = false;
    const ShiftConnector& place = model.car.vehicle.driverEnvironment.shiftConnector;
    // Odd gears and reverse lie at +0.04 and gear 2 at -0.04. Across the gates, gear 5 lies two
    // steps from gear 1, 2 * 0.07 = 0.14, and reverse, being on the right here, three steps, 0.21.
    for (const auto& [gear, intoGear, crossGate] :
         {std::tuple{-1, 0.04, 0.21}, {0, 0.0, 0.0}, {1, 0.04, 0.0}, {2, -0.04, 0.0}, {5, 0.04, 0.14}}) {
        model.car.vehicle.initialGear = gear;
        model.parameters();
        EXPECT_EQ(place.intoGear, intoGear) << gear;
        EXPECT_NEAR(place.crossGate, crossGate, 1e-16) << gear;
    }
}

// Parameters stay as the begin of a homotopy found them.
TEST_F(TransmissionOfTheCar, StaysInGearDuringAHomotopy) {
    model.parameters();
    model.instance.homotopyActive = 1;
    model.instance.homotopyLambda = 0.5;
    model.car.vehicle.initialGear = 2;
    gearset.J_I = 7;
    // Outside a homotopy this pass would take ratio 2.3 for gear 2. The ratio 3 and the inertia
    // 0.003 are those of the first pass.
    model.parameters();
    EXPECT_EQ(gearset.variator.ratio, 3);
    EXPECT_EQ(gearset.inputShaft.J, 0.003);
}

TEST_F(TransmissionOfTheCar, HasAClutchWithAStiffLining) {
    const Clutch& clutch = transmission.clutch;
    model.parameters();
    EXPECT_NEAR(clutch.clutchPlates.c, 1375.0987083139833, 1e-12);
    // The expected d is a hundredth of c, so a change of the stiffness moves both numbers.
    EXPECT_NEAR(clutch.clutchPlates.d, 13.750987083139833, 1e-14);
    EXPECT_NEAR(clutch.clutchPlates.cgeo, 0.45, 1e-16);
    EXPECT_EQ(clutch.clutchPlates.mue, 0.3);
    EXPECT_EQ(clutch.plate_b.height, 0.25 * 1.05);
    EXPECT_EQ(clutch.frictionMaterial.width, 0.25);
    EXPECT_EQ(clutch.shaft_a.width, 0.025);
    EXPECT_EQ(interpolateTable1D(transmission.clutchActuator.clutchForceTable.tableID, 1, 0.05, 1), 750);
}

TEST_F(TransmissionOfTheCar, LosesWhatTheTablesOfEachGearSay) {
    // The numbers differ by gear and by kind, 1 to 8, 0.50 to 0.57, 11 to 18 and 0.70 to 0.77, so
    // a table handed to the wrong place shows.
    for (int i = 0; i < 8; i++) {
        GearLossData& data = gearset.lossData[i];
        data.parasiticDriving = {0, 1.0 + i};
        data.efficiencyDriving(1, 1) = 0.5 + i / 100.0;
        data.parasiticDriven = {0, 11.0 + i};
        data.efficiencyDriven(1, 1) = 0.7 + i / 100.0;
    }
    model.parameters();
    const GearLosses& losses = gearset.gearLosses;
    for (int i = 0; i < 8; i++) {
        // IDs run kind by kind, not gear by gear: i = 2 has 26, 34, 42 and 50. The lookups go by
        // these numbers, not by the stored IDs, which shows that the tables really stand there.
        EXPECT_EQ(losses.parasiticDrivingID[i].id, 24 + i);
        EXPECT_EQ(interpolateTable1D(24 + i, 1, 0, 1), 1 + i);
        EXPECT_EQ(losses.efficiencyDrivingID[i].id, 32 + i);
        EXPECT_EQ(interpolateTable2D(32 + i, 0, 0, 1), 0.5 + i / 100.0);
        EXPECT_EQ(losses.parasiticDrivenID[i].id, 40 + i);
        EXPECT_EQ(interpolateTable1D(40 + i, 1, 0, 1), 11 + i);
        EXPECT_EQ(losses.efficiencyDrivenID[i].id, 48 + i);
        EXPECT_EQ(interpolateTable2D(48 + i, 0, 0, 1), 0.7 + i / 100.0);
    }
}

TEST_F(TransmissionOfTheCar, EntersTheRegistryWithItsShafts) {
    gearset.bearing.constraint.f_min = -5;
    model.parameters();
    EXPECT_EQ(transmission.systemMass.systemID, 13);
    // Bodies are numbered from 0 within their system: housing, input shaft, output shaft.
    EXPECT_EQ(transmission.housing.body.ID, 0);
    EXPECT_EQ(gearset.inputShaft.ID, 1);
    EXPECT_EQ(gearset.outputShaft.ID, 2);
    EXPECT_EQ(gearset.outputShaft.nJ.x, 0.002);
    EXPECT_EQ(transmission.housing.body.I.e_y.y, 0.1);
    EXPECT_NEAR(gearset.fixedTranslation_InputToOutput.length, std::hypot(0.25, 0.1), 1e-16);
    EXPECT_EQ(gearset.bearing.summary.f_normal, 0);
    EXPECT_NEAR(model.car.vehicle.transmission.bearingShapes.bearing.extra, 0.75, 1e-15);
}

TEST_F(TransmissionOfTheCar, ReportsWhatItCannotDivideBy) {
    // The text is the name in the model, which can differ from the C++ path: the second passes
    // through shiftOutput, and the third leaves out looks.
    const std::pair<Real&, const char*> cases[] = {
        {transmission.clutch.clutchPlates.z_max, "vehicle.transmission.clutch.clutchPlates.z_max"},
        {transmission.shiftActuation.crossGateDisplacement,
         "vehicle.transmission.shiftActuation.shiftOutput.crossGateDisplacement"},
        {gearset.bearing.looks.bearingOuterDiameter,
         "vehicle.transmission.gearset.bearing.bearingOuterDiameter"}};
    // Although the pair is const, value refers to the parameter itself and can be written. It is
    // put back after each case, so that the next report comes from its own divisor.
    for (const auto& [value, text] : cases) {
        const double before = value;
        value = 0;
        const std::string report = reportOf([&] { model.parameters(); });
        EXPECT_NE(report.find(std::string("(1.0) / (") + text + ") = (1) / (0)"), std::string::npos)
            << report;
        value = before;
    }
}
