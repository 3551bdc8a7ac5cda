/*
 * Checks what the parameter pass of a whole car makes of the sizes and coefficients of its four
 * wheels: radii, masses, stiffness, signs, drawn shapes and error reports. Tests change a wheel,
 * run the pass and read derived values; report() does the same but returns the text of a failure.
 * Changes stay in the model within a test, and several tests build on those made before.
 */
#include "driveline/driveline.h"
#include "wheels/wheel.h"
#include "whole_car.h"

class Wheels : public testing::Test {
protected:
    WholeCar model;
    Vehicle& car = model.car.vehicle;

    std::string report() {
        return reportOf([&] { model.parameters(); });
    }
};

TEST_F(Wheels, HaveRadiiMassesAndStartSpeeds) {
    car.v_start = 20;
    model.parameters();
    for (Wheel* wheel : car.wheels) {
        EXPECT_NEAR(wheel->rUnloaded, 0.2641, 1e-15);
        // 20 / 77.9104 is about 0.2567, less than the unloaded radius of 0.2641, so the wheel
        // starts with a smaller radius than the unloaded one.
        EXPECT_NEAR(wheel->rim.w_start, 77.91038124665958, 1e-12);
        // The wheel's mass is the sum of 4.5 for the rim and 2 for the belt.
        EXPECT_EQ(wheel->m, 6.5);
        EXPECT_EQ(wheel->rim.m, 4.5);
        EXPECT_NEAR(wheel->rim.I_xx, 2.1662, 1e-15);
        EXPECT_EQ(wheel->rim.mass.internal.I.e_z.z, wheel->rim.I_yy);
        EXPECT_EQ(wheel->tyreBelt.beltMass.internal.m, 2);
        EXPECT_EQ(wheel->contact.penetrationDepth.uMax, wheel->rUnloaded);
    }
    // The driveline starts three times as fast as the wheels.
    EXPECT_NEAR(car.driveline.w_start, 3 * 77.91038124665958, 1e-12);
}

TEST_F(Wheels, EnterTheRegistryBehindTheBody) {
    // The second pass must hand out the same numbers again instead of going on from where the
    // first one ended.
    for (int pass = 0; pass < 2; pass++) {
        model.parameters();
        for (int i = 0; i < 4; i++) {
            EXPECT_EQ(car.wheels[i]->systemMass.systemID, 5 + i);
            EXPECT_EQ(car.wheels[i]->rim.mass.ID, 0);
            EXPECT_EQ(car.wheels[i]->tyreBelt.beltMass.ID, 1);
        }
    }
}

// At the nominal load the stiffness follows from the slope of the load, but the spring keeps its own.
TEST_F(Wheels, AreStifferWithoutTheKelvinModel) {
    TyreForces& tyre = car.wheel_3.tyreForces;
    model.parameters();
    EXPECT_EQ(tyre.slipForces.cz_0, 209651);

    // This size gives a round radius: 10 inches are 0.127 to the rim, and 60 % of 0.205 adds
    // 0.123, together 0.25. With a nominal load of 4000 and the coefficients below, the stiffness
    // is 4000 / 0.25 * sqrt(10^2 + 4 * 0) = 160000.
    car.wheel_3.tyreSize = {205, 60, 10};
    tyre.verticalDynamics.kelvinModel = false;
    tyre.data.QFZ1 = 10;
    tyre.data.QFZ2 = 0;
    model.parameters();
    EXPECT_NEAR(tyre.slipForces.cz_0, 160000, 1.6e-4);
    EXPECT_EQ(tyre.slipForces.effectiveRadius.cz_0, tyre.slipForces.cz_0);
    EXPECT_EQ(tyre.slipForces.verticalDynamics.cz_0, tyre.slipForces.cz_0);
    EXPECT_EQ(tyre.verticalDynamics.cz_0, 209651);

    // Now the root is taken of 1^2 + 4 * (-1) = -3.
    tyre.data.QFZ1 = 1;
    tyre.data.QFZ2 = -1;
    EXPECT_EQ(report(), "\nModel error - sqrt (vehicle.wheel_3.tyreForces.data.QFZ1^2+4.0*"
                        "vehicle.wheel_3.tyreForces.data.QFZ2) = sqrt (-3)\n");
    // With the Kelvin model on, the same coefficients pass, as no root is taken of them.
    tyre.verticalDynamics.kelvinModel = true;
    EXPECT_EQ(report(), "none");
}

TEST_F(Wheels, TurnSignsForTheAxesOfTheirTyres) {
    const struct {
        bool iso;
        Wheel& wheel;
        // In each row the signs of Fy and of the aligning torque are opposite to that of Vy, while
        // Ty follows the iso flag alone. Each flag is tried with two wheels of opposite signs.
        int Vy, Fy, Ty, aligningTorque;
    } cases[] = {{true, car.wheel_1, -1, 1, 1, 1},
                 {true, car.wheel_2, 1, -1, 1, -1},
                 {false, car.wheel_3, 1, -1, -1, -1},
                 {false, car.wheel_4, -1, 1, -1, 1}};
    // The wheel is a reference, so it can be changed through a const case.
    for (const auto& c : cases) c.wheel.tyreForces.data.coefficientsInISO = c.iso;
    model.parameters();
    for (const auto& c : cases) {
        const SlipForces& slip = c.wheel.tyreForces.slipForces;
        EXPECT_EQ(slip.mirrorVy, c.Vy);
        EXPECT_EQ(slip.convertAxesFy, c.Fy);
        EXPECT_EQ(slip.convertAxesTy, c.Ty);
        EXPECT_EQ(slip.mirrorAligningTorque, c.aligningTorque);
    }
}

// Every part of a tyre holds the value of each coefficient that it declares, and no other wheel does.
TEST_F(Wheels, HandTheirCoefficientsToAllPartsOfTheTyre) {
    const std::string tyre = "vehicle.wheel_2.tyreForces.", data = tyre + "data.";
    std::map<std::string, double> coefficients;
    for (size_t i = 0; i < model.declarations.variables.size(); i++) {
        const Declaration& d = model.declarations.variables[i];
        const std::string name(model.declarations.record(i).name);
        if (d.kind != Kind::parameter || !name.starts_with(data)) continue;
        // The size of the map serves as a counter, so the values run from 1 to 1.207 in steps of
        // 0.001 and each tells which coefficient it belongs to.
        const double value = 1 + 0.001 * double(coefficients.size());
        // Written straight into the vector that the declarations are bound to, so the components
        // see it; the pass below then has to carry it on to the parts.
        model.values[d.kind][d.index] = coefficients[name.substr(data.size())] = value;
    }
    EXPECT_EQ(coefficients.size(), 208u);
    model.parameters();

    size_t copies = 0;
    for (size_t i = 0; i < model.declarations.variables.size(); i++) {
        const std::string name(model.declarations.record(i).name);
        // A copy is matched by the last part of its name, however deep the part that holds it lies
        // in the slip model.
        const size_t part = name.find(".tyreForces.slipForces."), last = name.rfind('.') + 1;
        if (part == std::string::npos || !coefficients.contains(name.substr(last))) continue;
        const double value = coefficients.at(name.substr(last));
        if (!name.starts_with(tyre)) {
            EXPECT_NE(model.declarations.value(i), value) << name;
            continue;
        }
        EXPECT_EQ(model.declarations.value(i), value) << name;
        copies++;
    }
    // 204 and the stiffness in the slip model itself; eight of its parts also know the unloaded radius.
    EXPECT_EQ(copies, 205u + 730 - 8);
}

TEST_F(Wheels, KnowTheConstantsOfTheirTyres) {
    Wheel& wheel = car.wheel_4;
    wheel.tyreForces.data.LFZ0 = 0.5;
    // This factor and the next are negative on purpose: Cy and Ct are expected to stop at 0
    // instead of going below.
    wheel.tyreForces.data.LCY = -1;
    wheel.tyreForces.data.QCZ1 = -0.1;
    model.parameters();
    const SlipForces& slip = wheel.tyreForces.slipForces;
    EXPECT_EQ(slip.dpi, 0);
    EXPECT_EQ(slip.effectiveRadius.cz, 209651);
    // Half of the nominal load of 4000, by the factor 0.5 above.
    EXPECT_EQ(slip.slipCalculation.vert.fz0Prime, 2000);
    EXPECT_EQ(slip.slipCalculation.pureLat.Cy, 0);
    EXPECT_EQ(slip.pureLongitudinal.Cx, 1.6);
    EXPECT_EQ(slip.aligningTorque.Ct, 0);

    wheel.tyreForces.inflationPressure = 210'000;
    // The constants alone are enough after a change of pressure; the rest of the pass is not
    // repeated.
    wheel.tyreForces.constants();
    // 210000 lies 5 % above the nominal 200000. The stiffness grows by 0.7 of that, 1 + 0.7 * 0.05
    // = 1.035.
    EXPECT_NEAR(slip.dpi, 0.05, 1e-15);
    EXPECT_NEAR(slip.effectiveRadius.cz, 209651 * 1.035, 1e-9);
}

TEST_F(Wheels, FaceTheAirWithTheirSide) {
    car.wheel_1.tyreSize = {205, 55, 16};
    model.parameters();
    const Aerodynamics& air = car.wheel_1.aerodynamics.ideal3D;
    EXPECT_EQ(air.Cd, 1);
    EXPECT_EQ(air.Cy, 0.47);
    EXPECT_EQ(air.Cl, 0.47);
    EXPECT_NEAR(air.Ad, 1.9851723978, 1e-10);
    // The radius is 0.2032 for half of 16 inches plus 0.55 * 0.205 = 0.11275, together 0.31595.
    // Twice that times the width is 0.6319 * 0.205 = 0.1295395.
    EXPECT_NEAR(air.Ay, 0.1295395, 1e-15);
    EXPECT_EQ(air.Al, air.Ay);
    EXPECT_EQ(air.centre.sphereDiameter, 0.05);
    EXPECT_EQ(air.aeroForceXYZ.scale, 1000);
}

TEST_F(Wheels, AreDrawnAroundTheirAxes) {
    // n_x is n crossed with the z axis and normalized, and n_z is n_x crossed with n, so n_z keeps
    // the length of n, as {0, 2, 0} shows. An n along z leaves both at zero. Very short vectors
    // are divided by 1e-13 instead of their length: {3e-14, -4e-14, 0} becomes {0.3, -0.4, 0}, not
    // {0.6, -0.8, 0}.
    const std::pair<Vector, std::pair<Vector, Vector>> axes[] = {
        {{1, 0, 0}, {{0, -1, 0}, {0, 0, 1}}},
        {{0, 2, 0}, {{1, 0, 0}, {0, 0, 2}}},
        {{0, 0, 1}, {{0, 0, 0}, {0, 0, 0}}},
        {{4e-14, 3e-14, 0}, {{0.3, -0.4, 0}, {0, 0, 2.5e-14}}}};
    RimVisualiser& rim = car.wheel_4.rim.visualiser;
    for (const auto& [n, expected] : axes) {
        rim.n = n;
        model.parameters();
        expectNear(rim.n_x, expected.first, 1e-15, "n_x");
        expectNear(rim.n_z, expected.second, 1e-15, "n_z");
    }
    EXPECT_NEAR(rim.rimWidth, 0.3302, 1e-15);
    EXPECT_NEAR(rim.rimExtra, 0.9, 1e-15);
    EXPECT_NEAR(rim.spokes[4].width, 0.09, 1e-15);
    // The radius of the rim, half of the 0.3302 above, over the unloaded radius of the tyre.
    EXPECT_NEAR(car.wheel_4.tyreBelt.beltVisualiser.tyre.extra, 0.1651 / 0.2641, 1e-15);
    EXPECT_EQ(car.wheel_4.contact.contactPointVis.lineLength, 0.4375);
}

// The first failure ends the pass.
TEST_F(Wheels, ReportWhatCannotBe) {
    const auto byZero = [](const std::string& name) {
        return "\nModel error - division by zero: (1.0) / (vehicle." + name + ") = (1) / (0)\n";
    };
    // Failures are added from the last wheel to the first and none is taken back, so each new
    // report shows that its wheel is computed before those already failing. Here just the rim is
    // zero, and the start radius still holds.
    car.wheel_4.tyreSize.z = 0;
    EXPECT_EQ(report(), byZero("wheel_4.rim.visualiser.radiusRim"));
    // Now rim and start radius are both zero, and the report names the start radius, which is
    // divided by first.
    car.wheel_3.tyreSize = {0, 0, 0};
    EXPECT_EQ(report(), byZero("wheel_3.rStart"));
    car.wheel_2.tyreForces.data.pi0 = 0;
    EXPECT_EQ(report(), byZero("wheel_2.tyreForces.slipForces.verticalDynamics.pi0"));
    car.wheel_1.tyreSize = {0, 0, 0};
    EXPECT_EQ(report(), byZero("wheel_1.rStart"));
}
