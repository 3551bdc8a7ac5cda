#pragma once
#include "mechanics_checks.h"
#include "moving_linkages.h"
#include "suspension/corner_mechanics.h"

// What acts on a corner from outside. All but the first acts on the wheel, in the axes of its carrier.
struct OutsideForces {
    Load<double> rocker, tyre, air;
    double brakeTorque;
};

// The force along the upright's rod that keeps the upper arm's balance.
inline double balancedRod(CornerMechanics& corner, const CornerAccelerations<double>& a) {
    const double none = corner.load(a, 0.0).rod;
    return none / (none - corner.load(a, 1.0).rod);
}

// The four corners on a chassis and a rack that the tests move.
struct CornersInMotion : MovingLinkages {
    std::array<CornerMechanics, 4> mechanics = cornersOf(car.vehicle);

    CornersInMotion() {
        for (int i = 0; i < 4; i++) {
            mechanics[i].wheel.rim.mass.w = 0;
            setForces(i, {});
        }
    }

    // The frames of tyre and air name the reaction, but the forces of the air themselves.
    void setForces(int i, const OutsideForces& forces) {
        CornerMechanics& corner = mechanics[i];
        store(corner.linkage.rockerFrame, forces.rocker);
        const Vector acrossAxle{0, -forces.tyre.t.y, -forces.tyre.t.z};
        store(corner.wheel.forceApplication.forceAndTorque.frame_b, Load{-1 * forces.tyre.f, acrossAxle});
        corner.wheel.summary.fDrag = forces.air.f.x;
        corner.wheel.summary.fLat = forces.air.f.y;
        corner.wheel.summary.fLift = forces.air.f.z;
        corner.wheel.aerodynamics.torque = -1 * forces.air.t;
        Brakes::Summary& torques = car.vehicle.brakes.summary;
        Real* const torque[] = {&torques.brakeTorque1, &torques.brakeTorque2, &torques.brakeTorque3,
                                &torques.brakeTorque4};
        *torque[i] = forces.brakeTorque;
    }

    static std::array<MovingMass, 10> masses(const CornerMechanics& corner) {
        const SuspensionLinkage& l = corner.linkage;
        const Wheel& wheel = corner.wheel;
        const auto turning = [&](const RotatingBody& body, const Vector& r) {
            return MovingMass::of(body, wheel.carrier, r, wheel.rim.mass.w);
        };
        const Vector toBelt = -1 * wheel.rim.offset.fixedTranslation.r;
        return {{MovingMass::of(l.lowerControlArm.body.body), MovingMass::of(l.upperControlArm.body.body),
                 MovingMass::of(l.upright.upright.bodyFrame), MovingMass::of(l.upright.upright.bodyHub),
                 MovingMass::of(l.rockerPushrod.rockerBody), MovingMass::of(l.rockerPushrod.pushrodBody),
                 MovingMass::of(corner.brake.caliper.body), turning(corner.brake.disc.body, {0, 0, 0}),
                 turning(wheel.rim.mass, {0, 0, 0}), turning(wheel.tyreBelt.beltMass, toBelt)}};
    }

    // Weights and outside forces. The tyre's torque about the axle turns the wheel instead.
    static std::vector<Action> actions(const CornerMechanics& corner, const OutsideForces& forces) {
        const Frame& carrier = corner.wheel.carrier;
        const Load<double> tyre{forces.tyre.f, {0, forces.tyre.t.y, forces.tyre.t.z}};
        std::vector<Action> actions{
            {corner.linkage.rockerPushrod.rockerBody.frame_a, {0, 0, 0}, forces.rocker},
            {carrier, -1 * corner.wheel.rim.offset.fixedTranslation.r, tyre},
            {carrier, {0, 0, 0}, forces.air + Load<double>{{}, {forces.brakeTorque, 0, 0}}}};
        for (const MovingMass& mass : masses(corner)) actions.push_back(mass.weight());
        return actions;
    }
};
