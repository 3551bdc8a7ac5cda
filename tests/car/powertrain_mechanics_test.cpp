/*
 * Compares the forces and accelerations that the powertrain computes with differences in time of
 * its motion and momentum. at(t) moves the chassis to its place at t and gives the shafts speeds
 * that are linear in t, so change() can differentiate whatever a lambda reads around time. load()
 * turns such differences into the chassis' acceleration, lets the gearset accelerate and hands
 * both to loadOfPowertrain. masses() describes the same bodies a second time for the balance of
 * momentum. The constructor ends with at(time), so a test begins at the point where the
 * differences are taken.
 */
#include "engine/engine.h"
#include "mechanics_checks.h"
#include "moving_linkages.h"
#include "powertrain.h"
#include "powertrain_mechanics.h"
#include "transmission/engine_mounts.h"
#include "transmission/transmission.h"

// Engine and gearbox at work on a chassis that swings, with the starter's torque as one from outside.
class PowertrainMechanics : public testing::Test {
protected:
    MovingLinkages model;
    Vehicle& vehicle = model.car.vehicle;
    const Frame& chassis = vehicle.chassisFrame;
    Engine& engine = vehicle.engine;
    Transmission& transmission = vehicle.transmission;
    Gearset& gearset = transmission.gearset;
    // Here flywheel is an acceleration and clutch a torque: at() gives the flywheel 300 + 50 * (t
    // - 0.4), so 305 at t = 0.5.
    static constexpr double time = 0.4, flywheel = 50, clutch = 40;
    static constexpr GearsetAccelerations<double> shafts{70, 30, 0};

    PowertrainMechanics() {
        // Unequal moments and a product of inertia make the tensor change when it is turned, so a
        // wrong turn would show in the balance.
        for (Casing* casing : std::initializer_list<Casing*>{&engine.engineBlock, &transmission.housing}) {
            casing->inertia.I_11 = 0.5;
            casing->inertia.I_22 = 0.7;
            casing->inertia.I_33 = 0.9;
            casing->inertia.I_21 = 0.1;
        }
        vehicle.mounts.offset = {-1.1, 0.1, 0.3};
        // Inertias and offset are written before this call, so that parameters derived from them
        // follow.
        model.parameters();
        engine.engineMaps.torque = 35;
        engine.friction.torqueOnShaft = 35;
        engine.starterMotor.torqueOnBlock = {1, 2, 3};
        transmission.clutch.torque = -clutch;
        gearset.gearLosses.tauLoss = 3;
        gearset.variator.ratio_i = 2.3;
        gearset.variator.ratio_i.der = 0;
        gearset.variator.w_b = 0;
        at(time);
    }
    void at(double t) {
        model.rideTo(t);
        engine.flywheel.rotatingBody.w = 300 + flywheel * (t - time);
        gearset.inputShaft.w = 280 + shafts.inputShaft * (t - time);
        gearset.outputShaft.w = 120 + shafts.outputShaft * (t - time);
        // Comes last, because it needs the chassis' turning and the shafts' speeds of this t.
        resistTurning(vehicle);
    }
    Vector change(auto vector) {
        return ::change([&](double t) { at(t); }, vector, time);
    }
    // A template, because expectColumns passes its own number type through it while load() passes
    // doubles. The gearset accelerates first, as its torques are an input of loadOfPowertrain.
    template <class T> Load<T> load(const FrameAcceleration<T>& a, const Vector3<T>& housing, const T& der_w,
                                    const GearsetAccelerations<T>& accelerations) {
        const GearsetTorques<T> torques = transmission.accelerate(accelerations, T(0));
        return loadOfPowertrain(vehicle, a, housing, der_w, torques, clutch);
    }
    Load<double> load() {
        const FrameAcceleration<double> a{change([&]() -> Vector { return chassis.r_0.der; }),
                                          change([&]() -> Vector { return chassis.R.w; })};
        return load<double>(a, acceleration(chassis, a, transmission.localOffset), flywheel, shafts);
    }

    // The crank points to the left.
    static constexpr Matrix quarterTurn{{0, 1, 0}, {-1, 0, 0}, {0, 0, 1}};
    static Vector turned(const Vector& v) { return transpose(quarterTurn) * v; }
    static Vector alongCrank(double x) { return turned(Vector{x, 0, 0}); }
    // A tensor needs the turn on both sides, a vector on one.
    static Matrix turned(const Matrix& inertia) { return transpose(quarterTurn) * inertia * quarterTurn; }

    Vector placeOfFlywheel() const { return engine.localOffset + alongCrank(engine.engineMaps.crankLength); }
    std::array<MovingMass, 4> masses() const {
        const auto casing = [&](const Casing& c, const Vector& place) {
            return MovingMass{chassis, c.m, place + turned(Vector(c.body.r_CM_a)),
                              turned(c.inertia.tensor())};
        };
        const RotatingBody::Internal& wheel = engine.flywheel.rotatingBody.internal;
        const double spin = wheel.inertia.I_11 * engine.flywheel.rotatingBody.w;
        // Both shafts turn about the crank's direction, so their spins add up to one angular
        // momentum, carried by a fourth body without mass.
        const double shafts = gearset.J_I * gearset.inputShaft.w + gearset.J_O * gearset.outputShaft.w;
        return {casing(engine.engineBlock, engine.localOffset),
                casing(transmission.housing, transmission.localOffset),
                MovingMass{chassis, wheel.m, placeOfFlywheel(), turned(Matrix(wheel.I)), alongCrank(spin)},
                MovingMass{chassis, 0, {}, {}, alongCrank(shafts)}};
    }
};

TEST_F(PowertrainMechanics, NeedsWhatChangesItsMomentum) {
    const Load<double> needed = load();
    // Read after load(), so that it belongs to the accelerations used there.
    const double ofPropshaft = transmission.summary.tauOut;
    // The starter's torque of {1, 2, 3} on the block enters turned and with the opposite sign. The
    // weights follow below.
    std::vector<Action> actions{{chassis, {}, needed},
                                {chassis, {}, {{}, alongCrank(ofPropshaft)}},
                                {chassis, {}, {{}, turned(Vector{-1, -2, -3})}}};
    for (const MovingMass& mass : masses()) actions.push_back(mass.weight());
    expectMomentum([&](double t) { at(t); }, [&] { return masses(); }, actions, time);
}

TEST_F(PowertrainMechanics, AcceleratesWithTheGearbox) {
    // Called for the accelerations that it stores in the bodies; its sum is not needed.
    load();
    const std::tuple<const char*, Vector, Vector> points[] = {
        {"chassis", engine.origin, {}},
        {"engine block", engine.engineBlock.body.a_0, engine.localOffset},
        {"flywheel", engine.flywheel.a_0, placeOfFlywheel()},
        {"mounts", vehicle.mounts.jointF.acceleration, vehicle.mounts.offset}};
    for (const auto& [name, acceleration, place] : points)
        expectNear(acceleration, change([&] { return velocity(chassis, place); }), 1e-6, name);
    const Vector turning = change([&]() -> Vector { return chassis.R.w; });
    expectNear(turned(Vector(engine.engineBlock.body.z_a)), turning, 1e-6, "turning block");
}

TEST_F(PowertrainMechanics, HasAColumnForEachUnknown) {
    // The unknowns are six accelerations of the chassis, three of the housing, and those of
    // flywheel, input and output shaft. The gearset's third acceleration is held at 0 and has no
    // column.
    expectColumns<12>([&]<class T>(const std::array<T, 12>& x) {
        const FrameAcceleration<T> a{{x[0], x[1], x[2]}, {x[3], x[4], x[5]}};
        const Load<T> sum = load<T>(a, {x[6], x[7], x[8]}, x[9], {x[10], x[11], 0});
        return std::vector<T>{sum.f.x, sum.f.y, sum.f.z, sum.t.x, sum.t.y, sum.t.z};
    });
}

TEST_F(PowertrainMechanics, NamesItsForces) {
    load();
    expectBalances(
        model.declarations, {"vehicle."},
        {{"+mounts.frame_b.t", "+engine.transform_3.frame_a.t", "+transmission.transform_3.frame_a.t"},
         {"+mounts.frame_b.t", "+mounts.frame_a.t"},
         {"+engine.transform_3.frame_b.t", "+engine.engineBlock.body.frame_a.t",
          "-engine.engineMaps.bearing.position.frame_b.t", "+engine.starterMotor.frame.t"}});
}

TEST_F(PowertrainMechanics, StoresItsAccelerationsAndForces) {
    const GearsetTorques<double> torques = transmission.accelerate(shafts, 0.0);
    // The gearset has accelerated before, outside work, so what it stores is not counted. The
    // expected number changes when loadOfPowertrain stores more or fewer values.
    const auto work = [&] { loadOfPowertrain<double>(vehicle, {}, {}, flywheel, torques, clutch); };
    EXPECT_EQ(storedBy(model.values, work), 68);
}
