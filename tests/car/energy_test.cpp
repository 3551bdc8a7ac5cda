/*
 * Balances the energy of the whole car over a run of one second. At every output point the power
 * of each source is computed from the model's forces and speeds and summed over time to joules.
 * Independently, the energy stored in motion, height and springs is taken at the start and at the
 * end. Both must agree, so a force that acts on one body but not on its counterpart shows up as a
 * difference.
 */
#include "body/body.h"
#include "brakes/brakes.h"
#include "car_drive.h"
#include "control_bus.h"
#include "driveline/driveline.h"
#include "driver/driver_environment.h"
#include "engine/engine.h"
#include "mechanics_checks.h"
#include "suspension/corner_mechanics.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "system/total_mass.h"
#include "transmission/transmission.h"
#include <numeric>

// What the car has in energy changes by the work that is done on it, in a run that brakes and steers hard.
class EnergyOfTheCar : public testing::Test {
protected:
    Car& car = theCar().car;
    Vehicle& vehicle = car.vehicle;
    const Gearset& gearset = vehicle.transmission.gearset;
    const double& crankSpeed = *placeOf(vehicle.engine.flywheel.rotatingBody.w);

    std::array<Strut*, 4> struts() {
        InboardSuspension &front = vehicle.frontAxle.inboardSuspension,
                          &rear = vehicle.rearAxle.inboardSuspension;
        return {&front.leftStrut, &front.rightStrut, &rear.leftStrut, &rear.rightStrut};
    }

    // A rotor moves with the car already; this is what its own speed adds.
    static double spinning(double inertia, double speed, double carrierSpeed = 0) {
        return inertia * speed * (speed / 2 + carrierSpeed);
    }
    double energyOfRotors() {
        double energy = 0;
        for (const CornerMechanics& corner : cornersOf(vehicle)) {
            const Wheel& wheel = corner.wheel;
            // Disc, rim and belt turn together with the rim's speed, so their inertias can be
            // added. The axis is the x axis of the carrier, hence R.w.x.
            const double inertia = corner.brake.disc.body.internal.inertia.I_11 +
                                   wheel.rim.mass.internal.inertia.I_11 +
                                   wheel.tyreBelt.beltMass.internal.inertia.I_11;
            energy += spinning(inertia, wheel.rim.mass.w, wheel.carrier.R.w.x);
        }
        // The crank turns about the y axis of the chassis, so a pitching car adds to its speed.
        // The shafts below are counted with their own speed alone.
        energy += spinning(vehicle.engine.flywheel.rotatingBody.internal.inertia.I_11, crankSpeed,
                           vehicle.chassisFrame.R.w.y);
        for (const Rotor* shaft : {&gearset.inputShaft, &gearset.outputShaft})
            energy += spinning(shaft->J, shaft->w);
        const Driveline& driveline = vehicle.driveline;
        for (const Driveline::Shaft* shaft :
             {&driveline.rearPropshaft, &driveline.rearLeftShaft, &driveline.rearRightShaft})
            energy += spinning(shaft->J, shaft->w);
        return energy;
    }
    // The suspension stands nearly still at both ends of the run.
    double energy() {
        const TotalMass& total = car.totalMass;
        const Frame& chassis = vehicle.chassisFrame;
        const Vector centre(total.r_cm), v = velocity(chassis, centre), w(chassis.R.w);
        // Motion of the centre of mass, its height, the turning about it and the rotors. r_cm and
        // I_cm are used in the axes of the chassis, which is why w is taken from the same frame.
        double energy = total.m * (dot(v, v) / 2 + 9.80665 * position(chassis, centre).z) +
                        dot(w, Matrix(total.I_cm) * w) / 2 + energyOfRotors();
        // With force = rate * x the stored energy rate * x^2 / 2 becomes force^2 / rate / 2: 2000
        // at a rate of 20,000 is 100 J. It holds for the torque of the anti-roll bar as well.
        const auto inSpring = [](double force, double rate) { return force * force / rate / 2; };
        for (const Strut* strut : struts())
            energy += inSpring(strut->summary.springForce, strut->spring.springModel.c);
        const TorsionSpring& bar = vehicle.rearAxle.inboardSuspension.antiRoll.spring;
        return energy + inSpring(bar.torque, bar.c);
    }

    // The last entry is no source but their number, and it sizes the arrays. The table of expected
    // joules further down follows this order.
    enum Source { road, air, brakes, engine, friction, dampers, hand, sources };
    using Powers = std::array<double, sources>;
    void powersAtWheels(Powers& power) {
        const Brakes::Summary& torques = vehicle.brakes.summary;
        // Listed in the order in which cornersOf gives the corners, because both are read with the
        // same index.
        const double braking[] = {torques.brakeTorque1, torques.brakeTorque2, torques.brakeTorque3,
                                  torques.brakeTorque4};
        const std::array<CornerMechanics, 4> corners = cornersOf(vehicle);
        for (int i = 0; i < 4; i++) {
            const Wheel& wheel = corners[i].wheel;
            const Frame& carrier = wheel.carrier;
            const double spin = wheel.rim.mass.w;
            // The tyre's force works on the carrier, its torque on the belt, which turns with the
            // sum of the carrier's and the rim's speed.
            power[road] += Action{carrier, -1 * wheel.rim.offset.fixedTranslation.r,
                                  -Load<double>(wheel.forceApplication.forceAndTorque.frame_b)}
                               .power() -
                           wheel.beltFlangeTorque * (carrier.R.w.x + spin);
            power[air] += Action{carrier,
                                 {0, 0, 0},
                                 {{wheel.summary.fDrag, wheel.summary.fLat, wheel.summary.fLift},
                                  -1 * wheel.aerodynamics.torque}}
                              .power();
            // A brake acts between carrier and disc, so the relative speed alone counts and the
            // loss has no carrier part.
            power[brakes] -= braking[i] * spin;
        }
    }
    Powers powers() {
        Powers power{};
        // This adds to the zeros of power and has to come before the line below, which takes the
        // body's share from the air of the wheels.
        powersAtWheels(power);
        power[air] -= Action{vehicle.chassisFrame, {0, 0, 0}, vehicle.body.airCut}.power();
        power[engine] = vehicle.engine.friction.torqueOnShaft * crankSpeed;
        const BearingFriction& bearing = vehicle.engine.friction.bearingFrictionVariableInput;
        // Three losses: the bearings of the engine, the gears, and the slip between crank and
        // input shaft. The last one vanishes when both turn equally fast.
        power[friction] = -bearing.torque(double(bearing.sa)) * bearing.w -
                          gearset.gearLosses.tauLoss * gearset.inputShaft.w -
                          car.controlBus.engineBus.torque * (crankSpeed - gearset.inputShaft.w);
        for (const Strut* strut : struts()) {
            const DamperModel& damper = strut->damper.damperModel;
            power[dampers] -= damper.f * damper.v_rel;
        }
        const PositionFilter& hands = vehicle.driverEnvironment.steeringConverter.position;
        power[hand] = vehicle.frontAxle.steering.handTorque(hands) * hands.speed;
        return power;
    }

    struct Run {
        double change = 0;
        Powers work{};
    };
    Run drive(double interval) {
        CarDrive drive({.stopTime = 1, .tolerance = 1e-7, .interval = interval});
        EXPECT_TRUE(drive.next());
        const double atStart = energy();
        Run run;
        Powers before = powers();
        // Trapezoidal rule: the mean of the powers at both ends times the length of the step. time
        // still holds the previous point in the body, and before is kept as a copy because next()
        // overwrites the state of the car.
        for (double time = 0; drive.next(); time = drive.time()) {
            const Powers now = powers();
            for (int i = 0; i < sources; i++) run.work[i] += (drive.time() - time) * (before[i] + now[i]) / 2;
            before = now;
        }
        run.change = energy() - atStart;
        return run;
    }
};

// The balance holds for every car.
TEST_F(EnergyOfTheCar, ChangesByTheWorkDoneOnIt) {
    const Run run = drive(2e-4);
    const auto add = [](double sum, double work) { return sum + std::fabs(work); };
    // The sum of the amounts without their signs is the scale for the tolerance. With this car it
    // is about 11,226 J, which allows an error of 0.34 J. The lower bound makes sure that the run
    // does real work.
    const double turnover = std::accumulate(run.work.begin(), run.work.end(), 0.0, add);
    EXPECT_GT(turnover, 1000) << "J that flow";
    EXPECT_NEAR(std::accumulate(run.work.begin(), run.work.end(), 0.0), run.change, 3e-5 * turnover);
}

// Whoever gives the car other data gives these joules anew. The test above must hold without a change.
TEST_F(EnergyOfTheCar, GoesWhereThisCarLosesIt) {
    const Run run = drive(1e-3);
    // The works below add up to the same number: -1466.9 - 219.3 - 7333.1 - 2187.2 - 11.6 + 7.9 =
    // -11210.2. Points five times as far apart suffice for a tolerance of 2 J.
    EXPECT_NEAR(run.change, -11210.2, 2);
    const std::pair<const char*, double> expected[sources] = {
        {"road", -1466.9},     {"air", -219.3},    {"brakes", -7333.1}, {"engine", 0},
        {"friction", -2187.2}, {"dampers", -11.6}, {"hand", 7.9}};
    for (int i = 0; i < sources; i++) EXPECT_NEAR(run.work[i], expected[i].second, 2) << expected[i].first;
}
