#pragma once
#include "engine/engine_block.h"
#include "engine/engine_friction.h"
#include "engine/engine_maps.h"
#include "engine/starter_motor.h"

// Engine behind the driver. It lies across the car.
struct Engine : Component {
    using Component::Component;

    SystemMass systemMass{"systemMass"};
    RealVector offsetVehicle{"offsetVehicle", "Position of the engine, resolved in chassisFrame [m]",
                             parameter(-1.2, -0.05, 0.02)};
    RealVector localOffset{"localXYZ.offset", "Position of the engine, resolved in chassisFrame [m]"};
    Real w_start{"w_start", "Initial speed [rad/s|rev/min]"};

    // components
    StarterMotor starterMotor{"starterMotor"};
    EngineBlock engineBlock{"engineBlock"};
    struct Flywheel : Component {
        using Component::Component;
        Real m{"m", "Mass [kg]", parameter(6)};
        Real I_xx{"I_xx", "Moment of inertia about the crank's axis [kg.m2]", parameter(0.06)};
        Real I_yy{"I_yy", "Moment of inertia across the crank's axis [kg.m2]", parameter(0.03)};
        Boolean include3D{"include3D", "=true if the flywheel acts in three dimensions", constant(true)};
        Real w_start{"w_start", "Initial speed [rad/s]"};
        SpinningBody rotatingBody{"rotatingBody", {.r_CM = constant(0), .include3D = computed()}};
        RealVector v_0{"rotatingBody.v_0", "Velocity of the flywheel, resolved in world frame [m/s]"};
        Real torque{"flange_a.flange.tau", "Torque of the crank on the flywheel [N.m]"};
        Real torqueOfInertia{"rotatingBody.flange_a.flange.tau", "Torque that accelerates it [N.m]"};
    } flywheel{"flywheel"};
    EngineFriction friction{"friction"};
    EngineMaps engineMaps{"engineMaps"};
    FuelUsage fuelUsage{"fuelUsage"};
    RealVector gearsetTorque{"transform_2.fixedRotation.frame_a.t",
                             "Torque of the turning gearset on the block, resolved in chassisFrame [N.m]",
                             {computed(), 0, computed()}};
    Real fuelCutOff{"summary.fuelCutOff", "=1 while no fuel comes [1]"};
    Real BSFC{"summary.BSFC", "Fuel per energy [g/kJ]"};

    void enter();
    void blockAndFlywheel(const World& world);
    void startValues();
    void readTableLimits();
    // At least as fast as an idling engine, or at rest without ignition.
    void startSpeed(double clutch, bool ignitionOn);

    void burn(double throttle, double fuelCut, double noFuel);
    double fuelFlow(double torque);
    void turnAngles();

    // The flywheel accelerates with its bearing's mount and by the slip in the bearing, which follows from
    // sa.
    template <class T> T accelerate(const T& sa, const T& mount);
    // The torque that is left over on the flywheel and must be zero. chassis is the chassis' own acceleration
    // about the crank, and output the torque on the clutch.
    template <class T> T torqueLeftOver(const T& sa, const T& der_w, const T& chassis, double output);

private:
    void flywheelBody(const World& world);
};

template <class T> T Engine::accelerate(const T& sa, const T& mount) {
    BearingFriction& bearing = friction.bearingFrictionVariableInput;
    store(bearing.sa, sa);
    return store(friction.mountAcceleration, mount) + bearing.accelerate(sa);
}

template <class T> T Engine::torqueLeftOver(const T& sa, const T& der_w, const T& chassis, double output) {
    const T lost = friction.bearingFrictionVariableInput.torque(sa);
    store(friction.reaction, -1 * lost);
    const double given = friction.torqueOnShaft, inertia = flywheel.rotatingBody.internal.inertia.I_11;
    const T driving = store(flywheel.torque, given - lost);
    const T accelerating =
        store(flywheel.torqueOfInertia, inertia * (store(flywheel.rotatingBody.w.der, der_w) + chassis));
    return accelerating - (driving - output);
}

void designEngine(Engine& engine);
