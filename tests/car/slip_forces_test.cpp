/*
 * Checks the slip forces of a tyre inside a whole car model. The fixture writes load, speeds and
 * deflection into a wheel, evaluates the forces and reads them back where the wheel applies them
 * or from the control bus. Some tests compare single working points with known numbers, others
 * feed the model's rates to an integrator and watch the motion that follows. The model keeps its
 * values between evaluations, so a result must be copied before the wheel rolls again, and tests
 * that alter the tyre data run model.parameters() before the next evaluation.
 */
#include "control_bus.h"
#include "road/road.h"
#include "wheels/wheel.h"
#include "whole_car.h"

// How the wheel stands and moves, and how its contact patch is deflected.
struct Rolling {
    // What a test does not name is zero: {.fz = 500, .v_y = 0.02} is an upright, undeflected wheel
    // that only slides sideways.
    double fz, gamma = 0, w = 0, v_x = 0, v_y = 0, u = 0, v = 0;
};

class SlipForcesOfTyres : public testing::Test {
protected:
    WholeCar model;
    // Both refer into model, which has to be declared before them because members are initialized
    // in the order of declaration.
    Wheel &left = model.car.vehicle.wheel_1, &right = model.car.vehicle.wheel_2;

    // The test framework builds a new fixture for each test, so parameters altered by one test do
    // not reach the next.
    SlipForcesOfTyres() { model.parameters(); }

    // The result is a reference into the model and changes with the next evaluation.
    static const RealVector& force(const Wheel& wheel) {
        return wheel.forceApplication.resolveForcesAndTorques.f_1;
    }
    static const RealVector& torque(const Wheel& wheel) {
        return wheel.forceApplication.resolveForcesAndTorques.t_1;
    }
    // Writes all inputs, also those left at zero, so nothing remains of the previous call, then
    // evaluates the forces once. Tests that read the rates of the deflection call changeStates()
    // afterwards.
    void roll(Wheel& wheel, const Rolling& rolling) {
        SlipForces& tyre = wheel.tyreForces.slipForces;
        // The load is an input, although it lies in the same vector as the resulting x and y
        // forces.
        wheel.forceApplication.resolveForcesAndTorques.f_1.z = rolling.fz;
        wheel.bus.contactPoint.v_x = rolling.v_x;
        wheel.bus.contactPoint.v_y = rolling.v_y;
        wheel.rim.mass.w = rolling.w;
        tyre.gamma = rolling.gamma;
        tyre.slipCalculation.u = rolling.u;
        tyre.slipCalculation.v = rolling.v;
        tyre.forces(model.car.road.mue);
    }
    // At 10 m/s, turning as fast as the road moves, with slip from the deflection alone.
    void rollFreely(Wheel& wheel, double fz, double kappa = 0, double alpha = 0) {
        // The first evaluation is there for the effective radius and the relaxation lengths at
        // this load, which the second one needs for its inputs.
        roll(wheel, {.fz = fz, .v_x = 10});
        const SlipCalculation& slip = wheel.tyreForces.slipForces.slipCalculation;
        // The deflection that belongs to a steady slip is the slip times the relaxation length. At
        // 500 N a kappa of 0.02 gives u = 0.02 * (0.1022615 + 1e-6) = 0.002045, and w = 10 /
        // 0.26248 = 38.1.
        roll(wheel, {.fz = fz,
                     .w = 10 / wheel.bus.tyreForces.effectiveRadius,
                     .v_x = 10,
                     .u = kappa * (slip.sigmaKappa + 1e-6),
                     .v = alpha * (slip.sigmaAlpha + 1e-6)});
    }
};

// The tolerance is relative, so an expected 500 may be off by 5e-7, while an expected 0 has to be
// met exactly.
static void expectForces(const Vector& value, const Vector& expected, const char* what) {
    for (const auto& [v, e] : {std::pair(value.x, expected.x), {value.y, expected.y}, {value.z, expected.z}})
        EXPECT_NEAR(v, e, 1e-9 * std::abs(e)) << what;
}

// Without slip only the load and a torque against the rolling remain. Eight times the load gives
// nearly ten times that torque, from 2.03 to 19.98.
TEST_F(SlipForcesOfTyres, RollFreelyWithoutSlip) {
    const struct {
        double fz, effectiveRadius, ty, sigmaKappa, sigmaAlpha;
    } cases[] = {{500, 0.2624822674, -2.028361176, 0.1022615, 0.1988518},
                 {4000, 0.2603863209, -19.97764424, 0.5282, 0.338048}};
    for (const auto& c : cases) {
        rollFreely(left, c.fz);
        EXPECT_NEAR(left.bus.tyreForces.effectiveRadius, c.effectiveRadius, 5e-11);
        expectNear(force(left), {0, 0, c.fz}, 1e-9, "f_1");
        expectNear(torque(left), {0, c.ty, 0}, 5e-9, "t_1");
        EXPECT_NEAR(left.tyreForces.slipForces.slipCalculation.sigmaKappa, c.sigmaKappa, 5e-8);
        EXPECT_NEAR(left.tyreForces.slipForces.slipCalculation.sigmaAlpha, c.sigmaAlpha, 5e-8);
    }
}

// The slopes are taken at zero slip and the peaks are found by a scan. In the table fy is the size
// of the peak, while fySlope keeps its sign: a positive alpha gives a negative force.
TEST_F(SlipForcesOfTyres, GrowWithSlipUpToTheFrictionOfTheRoad) {
    const struct {
        double fz, fxSlope, fySlope, tzSlope, fx, kappa, fy, alpha;
    } cases[] = {{500, 14294.95, -14117.65, 50.759, 984.375, 0.160, 937.5, 0.170},
                 {4000, 96000, -24000, 690.32, 4200, 0.101, 4000, 0.407}};
    for (const auto& c : cases) {
        // The force without slip is zero, so force / h is already the slope and needs no second
        // point.
        const double h = 1e-6;
        rollFreely(left, c.fz, h, 0);
        EXPECT_NEAR(force(left).x / h, c.fxSlope, 0.01);
        rollFreely(left, c.fz, 0, h);
        EXPECT_NEAR(force(left).y / h, c.fySlope, 0.01);
        EXPECT_NEAR(torque(left).z / h, c.tzSlope, 5e-3);

        double fx = 0, kappa = 0, fy = 0, alpha = 0;
        // The steps of 2e-4 are finer than the tolerance of 1e-3 for the slip at the peak, and the
        // end at 0.5 lies beyond the largest expected one, 0.407. Longitudinal and lateral slip
        // are scanned apart because together they would share the friction.
        for (double slip = 0; slip < 0.5; slip += 2e-4) {
            rollFreely(left, c.fz, slip, 0);
            if (force(left).x > fx) fx = force(left).x, kappa = slip;
            rollFreely(left, c.fz, 0, slip);
            if (-force(left).y > fy) fy = -force(left).y, alpha = slip;
        }
        EXPECT_NEAR(fx, c.fx, 5e-3);
        EXPECT_NEAR(kappa, c.kappa, 1e-3);
        EXPECT_NEAR(fy, c.fy, 5e-3);
        EXPECT_NEAR(alpha, c.alpha, 1e-3);
        // The reported slip is three times the peak force over the slope, not the place of the
        // peak: at 500 N it is 3 * 984.375 / 14294.95 = 0.2066, where the scan finds 0.160.
        EXPECT_NEAR(left.bus.tyreForces.kappaMax, 3 * c.fx / c.fxSlope, 1e-6);
        EXPECT_NEAR(left.bus.tyreForces.alphaMax, 3 * c.fy / -c.fySlope, 1e-6);
    }
}

// The factor 3 between reported slip and peak force over slope is slipOfPeak, so 4.5 raises both
// reported values by 4.5 / 3 = 1.5.
TEST_F(SlipForcesOfTyres, TellTheDriverTheSlipOfTheirPeak) {
    const WheelBus::TyreForces& bus = left.bus.tyreForces;
    rollFreely(left, 2000, 0.02, 0.02);
    // Copies, since bus is a reference and shows the new values after the second evaluation.
    const double alphaMax = bus.alphaMax, kappaMax = bus.kappaMax;
    left.tyreForces.slipForces.slipOfPeak = 4.5;
    rollFreely(left, 2000, 0.02, 0.02);
    EXPECT_NEAR(bus.alphaMax, 1.5 * alphaMax, 1e-12);
    EXPECT_NEAR(bus.kappaMax, 1.5 * kappaMax, 1e-12);
}

// Mirroring turns the signs of fy, tx, tz and alpha, while fx, fz and ty stay. The left wheel is
// read where its forces are applied and the right one from the bus, which covers both outlets.
TEST_F(SlipForcesOfTyres, AreMirroredOnTheRight) {
    Rolling rolling{.fz = 500, .gamma = 0.03, .w = 40, .v_x = 10, .v_y = 0.3, .u = 0.004, .v = 0.006};
    roll(left, rolling);
    expectForces(force(left), {473.4152368, -371.6967951, 500}, "f_1");
    expectForces(torque(left), {-3.207814045, -2.028361176, 0.7295242102}, "t_1");
    EXPECT_NEAR(left.bus.tyreForces.alpha, 0.03063256425, 5e-12);
    EXPECT_NEAR(left.bus.tyreForces.kappa, 0.03911501478, 5e-12);

    // Only gamma and v_y are turned. The deflection v keeps its sign, because the tyre model
    // counts it in the same sense on both sides.
    rolling.gamma *= -1, rolling.v_y *= -1;
    roll(right, rolling);
    const WheelBus::TyreForces& bus = right.bus.tyreForces;
    expectForces({bus.fx, bus.fy, bus.fz}, {473.4152368, 371.6967951, 500}, "f_1");
    expectForces({bus.tx, bus.ty, bus.tz}, {3.207814045, -2.028361176, -0.7295242102}, "t_1");
    EXPECT_NEAR(bus.alpha, -0.03063256425, 5e-12);

    // The parts of both tyres know the same values, under whatever name.
    std::map<std::string, double> values;
    for (size_t i = 0; i < model.declarations.variables.size(); i++)
        values[std::string(model.declarations.record(i).name)] = model.declarations.value(i);
    const std::string ofLeft = "vehicle.wheel_1.tyreForces.slipForces.";
    int compared = 0;
    for (const auto& [name, value] : values) {
        // substr() throws if it starts behind the end, so a name shorter than the prefix of 38
        // characters is cut at its own length and gives an empty part.
        const std::string part = name.substr(std::min(ofLeft.size(), name.size()));
        // Values directly in slipForces, with no further dot in the name, are passed over, as
        // gamma there differs in sign. NaN is passed over because it does not equal itself.
        if (!name.starts_with(ofLeft) || part.find('.') == std::string::npos || std::isnan(value)) continue;
        if (part.starts_with("mirror") || part.starts_with("convertAxes")) continue;
        // Looking up an absent name inserts it with the value 0. The loop survives that, since
        // std::map keeps its iterators valid and names of wheel_2 are skipped.
        EXPECT_EQ(value, values["vehicle.wheel_2.tyreForces.slipForces." + part]) << part;
        compared++;
    }
    // Without this count the test would also pass if no name matched the prefix.
    EXPECT_GT(compared, 900);
}

// Every coefficient that is 0 in this tyre takes a hundredth of the number in its name.
TEST_F(SlipForcesOfTyres, DependOnAllCoefficients) {
    for (size_t i = 0; i < model.declarations.variables.size(); i++) {
        const Declaration& d = model.declarations.variables[i];
        // Without a dot rfind() gives npos, and npos + 1 is 0, so last is then the whole name.
        const std::string name(model.declarations.record(i).name), last = name.substr(name.rfind('.') + 1);
        if (d.kind != Kind::parameter || name.find(".tyreForces.data.") == std::string::npos) continue;
        // A reference into the storage of the model, so the assignments below change the parameter
        // itself.
        double& value = model.values[d.kind][d.index];
        const size_t digits = last.find_first_of("0123456789");
        // Names with L are set whatever they held, and zeta with the number 3 becomes 0.93. Others
        // change only if they are 0 and have a number: a QSY7 of 0 becomes 0.07.
        if (last[0] == 'L')
            value = last == "LMUV" ? 0.1 : last == "LMR" ? 0.5 : 0.95;
        else if (last.starts_with("zeta"))
            value = 0.9 + 0.01 * std::stoi(last.substr(4));
        else if (value == 0 && digits != std::string::npos)
            value = 0.01 * std::stoi(last.substr(digits));
    }
    model.car.road.mue = 0.9;
    model.parameters();
    // Both wheels get the same gamma and v_y, not mirrored ones. The lean therefore acts
    // differently on the two sides, and fy differs in size too: 1074.3 on the left, -1084.8 on the
    // right.
    const struct {
        Wheel& wheel;
        Vector f_1, t_1;
        double alpha;
    } cases[] = {{left,
                  {557.212318872, 1074.32469087, 900},
                  {3.75659799843, -4.1582259219, -2.99706357642},
                  -0.0276645097474},
                 {right,
                  {557.212318872, -1084.75035383, 900},
                  {-12.7570771751, -4.1582259219, 1.57627294577},
                  0.0276645097474}};
    for (const auto& c : cases) {
        c.wheel.tyreForces.inflationPressure = 210'000;
        // The pressure is set after model.parameters() has run, so the constants are worked out
        // again before the forces are evaluated.
        c.wheel.tyreForces.constants();
        roll(c.wheel, {.fz = 900, .gamma = 0.04, .w = 41, .v_x = 10, .v_y = 0.4, .u = 0.005, .v = -0.008});
        expectForces(force(c.wheel), c.f_1, "f_1");
        expectForces(torque(c.wheel), c.t_1, "t_1");
        EXPECT_NEAR(c.wheel.bus.tyreForces.alpha, c.alpha, 5e-14);
    }
}

// Lean, deflection and sideways speed are all present, so a term that does not fade with the load
// would show. The tolerance of 0 asks for exact zeros, standing as well as rolling.
TEST_F(SlipForcesOfTyres, VanishInTheAir) {
    for (double QSY7 : {0.1, 0.0, -1.0}) {
        left.tyreForces.data.QSY7 = QSY7;
        model.parameters();
        for (double v_x : {0, 10}) {
            roll(left, {.fz = 0, .gamma = 0.1, .w = 30, .v_x = v_x, .v_y = 1, .u = 0.01, .v = 0.02});
            expectNear(force(left), {0, 0, 0}, 0, "f_1");
            expectNear(torque(left), {0, 0, 0}, 0, "t_1");
        }
    }
}

// There is no deflection here, so the force comes from the sideways speed alone and acts against
// it. A wheel that does not turn has no rolling resistance, hence the exact 0.
TEST_F(SlipForcesOfTyres, DampAWheelThatStands) {
    roll(left, {.fz = 500, .v_y = 0.02});
    EXPECT_NEAR(force(left).y, -15.3988189, 5e-8);
    EXPECT_EQ(torque(left).y, 0);
}

// One step of the Runge-Kutta method of order 4.
template <size_t n> static void advance(std::array<double, n>& x, double h, auto rates) {
    // k starts at zero and the first stage has at = 0, so that stage evaluates the rates at x
    // itself.
    std::array<double, n> sum{}, k{};
    for (const auto& [at, weight] : {std::pair(0.0, 1.0), {0.5, 2.0}, {0.5, 2.0}, {1.0, 1.0}}) {
        std::array<double, n> point = x;
        for (size_t i = 0; i < n; i++) point[i] += at * h * k[i];
        // The last stage leaves the model at a trial point, not at the new x. Who wants forces at
        // the new state has to evaluate it once more.
        k = rates(point);
        for (size_t i = 0; i < n; i++) sum[i] += weight * k[i];
    }
    // The weights 1, 2, 2 and 1 add up to 6, hence the division.
    for (size_t i = 0; i < n; i++) x[i] += h / 6 * sum[i];
}

TEST_F(SlipForcesOfTyres, BuildUpOverTheRelaxationLength) {
    SlipForces& tyre = left.tyreForces.slipForces;
    rollFreely(left, 500);
    // The time to roll one relaxation length at 10 m/s, 0.1988518 / 10 = 0.0199 s. After it a
    // first-order lag has reached 1 - 1/e = 0.632 of its final value.
    const double w = left.rim.mass.w, time = tyre.slipCalculation.sigmaAlpha / 10;
    std::array<double, 1> v{};
    const auto drift = [&](const std::array<double, 1>& v) {
        roll(left, {.fz = 500, .w = w, .v_x = 10, .v_y = 0.01, .v = v[0]});
        tyre.changeStates();
        return std::array{double(tyre.slipCalculation.v.der)};
    };
    for (int i = 0; i < 100; i++) advance(v, time / 100, drift);
    // Brings the model from the last trial point to the state reached, so that the force belongs
    // to it.
    drift(v);
    const double early = force(left).y;
    // Twenty more relaxation lengths leave less than 1e-8 of the lag, so this force serves as the
    // final value.
    for (int i = 0; i < 2000; i++) advance(v, time / 100, drift);
    drift(v);
    EXPECT_NEAR(early / force(left).y, 0.632, 5e-4);
    // The steady slip is 0.01 / 10 = 0.001, which gives -14.1 N with the slope at 500 N.
    EXPECT_NEAR(force(left).y, -14117.65 * 0.001, 0.01) << "the car drifts to the left";
}

TEST_F(SlipForcesOfTyres, DeflectTheContactPatchOnlySoFast) {
    SlipCalculation& slip = left.tyreForces.slipForces.slipCalculation;
    // Without deflection or rotation u follows -v_x and v follows v_y, both limited to 50 m/s
    // either way: 60 becomes -50, while -20 passes as 20.
    const struct {
        double v_x, v_y, u, v;
    } cases[] = {{0, 0, 0, 0}, {60, -70, -50, -50}, {-60, 70, 50, 50}, {-20, 3, 20, 3}};
    for (const auto& c : cases) {
        roll(left, {.fz = 500, .v_x = c.v_x, .v_y = c.v_y});
        left.tyreForces.slipForces.changeStates();
        EXPECT_EQ(slip.u.der, c.u);
        EXPECT_EQ(slip.v.der, c.v);
    }
    // at rest the deflection fades as if the wheel rolled at 1 m/s
    roll(left, {.fz = 500, .u = 0.01});
    left.tyreForces.slipForces.changeStates();
    // The divisor is the relaxation length at 500 N plus the same 1e-6 that rollFreely() adds.
    EXPECT_NEAR(slip.u.der, -0.01 / 0.1022625, 1e-7);
}

// A quarter of the car without brake: the rolling resistance slows it down, whichever way it rolls.
TEST_F(SlipForcesOfTyres, LetACarComeToRest) {
    // The load is the weight of the mass, 57.5 * 9.807 = 563.9.
    const double mass = 57.5, fz = 563.9, inertia = 2.786, arm = 0.26141;
    SlipForces& tyre = left.tyreForces.slipForces;
    const auto velocityAfterTenSeconds = [&](double velocity) {
        // Needed before the state is set up, as it yields the effective radius at this load, with
        // which the wheel starts without slip.
        roll(left, {.fz = fz});
        std::array<double, 3> state{velocity, velocity / left.bus.tyreForces.effectiveRadius, 0};
        const auto rates = [&](const std::array<double, 3>& s) {
            roll(left, {.fz = fz, .w = s[1], .v_x = s[0], .u = s[2]});
            tyre.changeStates();
            // The force that speeds up the car turns the wheel the other way through arm, and the
            // rolling resistance acts in the torque.
            return std::array{force(left).x / mass, (torque(left).y - arm * force(left).x) / inertia,
                              double(tyre.slipCalculation.u.der)};
        };
        // 5000 steps of 2 ms make the ten seconds.
        for (int i = 0; i < 5000; i++) advance(state, 2e-3, rates);
        return state[0];
    };
    // Exactly 0: a car at rest must not creep, not even by rounding.
    EXPECT_EQ(velocityAfterTenSeconds(0), 0);
    EXPECT_NEAR(velocityAfterTenSeconds(-3), -2.1301, 5e-5);
}

// ~ stands for the slip forces of the wheel, # for its load.
TEST_F(SlipForcesOfTyres, ReportTheCoefficientThatCannotBeZero) {
    // One coefficient at a time becomes 0. The report quotes both sides of the division and then
    // their values, and 0 / 0 is reported as well.
    const struct {
        Real TyreData::*coefficient;
        const char* report;
    } cases[] = {
        {&TyreData::LFZ0,
         "(#-~slipCalculation.vert.fz0Prime) / (~slipCalculation.vert.fz0Prime) = (500) / (0)"},
        {&TyreData::V0,
         "(~effectiveRadiusCalc.rUnloaded*vehicle.wheel_2.rim.mass.w) / (~effectiveRadiusCalc.V0) = "
         "(0.2641) / (0)"},
        {&TyreData::PKY2,
         "(#) / (~slipCalculation.vert.fz0Prime*(~pureLateral.PKY2+~pureLateral.PKY5*sin( -~gamma)^2)*"
         "(1+~pureLateral.PPY2*~dpi)) = (500) / (0)"},
        {&TyreData::PTY2, "(#) / (~slipCalculation.PTY2*~slipCalculation.fz0*~slipCalculation.LFZ0) = "
                          "(500) / (0)"},
        {&TyreData::Vlow, "(3.141592653589793*abs(controlBus.wheel_2.contactPoint.v_x)) / "
                          "(~slipCalculation.Vlow) = (0) / (0)"},
        {&TyreData::fzMin, "(#) / (~slipCalculation.fzMin) = (500) / (0)"},
        {&TyreData::PKY1, "(~slipCalculation.kVlow*~slipCalculation.v_y) / "
                          "(~slipCalculation.pureLat.kyAlphaGamma0) = (0) / (0)"},
        {&TyreData::aMue, "(~slipCalculation.aMue*~slipCalculation.slip.lmuyV) / "
                          "(1+(~slipCalculation.aMue-1)*~slipCalculation.slip.lmuyV) = (0) / (0)"},
        {&TyreData::epsilonV, "(controlBus.wheel_2.contactPoint.v_x) / "
                              "(~slipCalculation.Vc+~slipCalculation.epsilonV) = (0) / (0)"},
    };
    for (const auto& c : cases) {
        Real& coefficient = right.tyreForces.data.*c.coefficient;
        // The value is put back at the end of the pass, so that the next report stems from its own
        // coefficient alone.
        const double value = coefficient;
        coefficient = 0;
        model.parameters();
        std::string expected = "\nModel error - division by zero: ";
        // Replaces the two marks by the full names of the right wheel and copies all other
        // characters.
        for (const char* p = c.report; *p; p++) {
            if (*p == '~')
                expected += "vehicle.wheel_2.tyreForces.slipForces.";
            else if (*p == '#')
                expected += "vehicle.wheel_2.forceApplication.resolveForcesAndTorques.f_1[3]";
            else
                expected += *p;
        }
        EXPECT_EQ(reportOf([&] { roll(right, {.fz = 500, .w = 1}); }), expected + "\n");
        coefficient = value;
    }
    // With all coefficients restored the same rolling reports nothing, so the reports above came
    // from the zeros.
    model.parameters();
    EXPECT_EQ(reportOf([&] { roll(right, {.fz = 500, .w = 1}); }), "none");
}
