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
    } flywheel{"flywheel"};
    EngineFriction friction{"friction"};
    EngineMaps engineMaps{"engineMaps"};
    FuelUsage fuelUsage{"fuelUsage"};

    void enter();
    void blockAndFlywheel(const World& world);
    void startValues();

private:
    void flywheelBody(const World& world);
};
void designEngine(Engine& engine);
