#pragma once
#include "control_bus.h"
#include "mechanics/frame.h"
#include "mechanics/system_mass.h"
#include "wheels/contact.h"
#include "wheels/rim.h"
#include "wheels/tyre_belt.h"
#include "wheels/tyre_forces.h"
#include "wheels/wheel_aerodynamics.h"

// Wheel with tyre. Its carrier moves with the suspension; the x axis is the axle.
struct Wheel : Component {
    // Odd numbers are on the left.
    Wheel(const Name& name, const World& world, WheelBus& bus, int number);
    const World& world;
    WheelBus& bus;
    const bool left;

    // given
    RealVector tyreSize{"tyreSize", "Width [mm], height per width [%] and rim diameter [inch]",
                        parameter(180, 55, 13)};
    Real mRim{"mRim", "Mass of rim [kg]", parameter(3.5)};
    Real mTyre{"mTyre", "Mass of tyre [kg]", parameter(3)};
    Real mBelt{"mBelt", "Mass of tyre belt [kg]", parameter(2)};
    Real IRim_xx{"IRim_xx", "Moment of inertia of rim about the axis [kg.m2]", parameter(2)};
    Real IRim_yy{"IRim_yy", "Moment of inertia of rim across the axis [kg.m2]", parameter(1)};
    Real ITyre_xx{"ITyre_xx", "Moment of inertia of tyre about the axis [kg.m2]", parameter(0.736)};
    Real ITyre_yy{"ITyre_yy", "Moment of inertia of tyre across the axis [kg.m2]", parameter(0.391)};
    Real IBelt_xx{"IBelt_xx", "Moment of inertia of tyre belt about the axis [kg.m2]", parameter(0.5698)};
    Real IBelt_yy{"IBelt_yy", "Moment of inertia of tyre belt across the axis [kg.m2]", parameter(0.3519)};
    Boolean pureSlipCalculation{"pureSlipCalculation", "=true to neglect the effects of combined slip",
                                parameter(false)};
    Colour colour{"colour", "Colour of rim", parameter(155, 155, 155)};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", parameter(0.7)};

    // computed
    Real v_start{"v_start", "Initial velocity [m/s]"};
    Real width{"width", "Width of tyre [m]"};
    Real rRim{"rRim", "Radius of rim [m]"};
    Real rUnloaded{"rUnloaded", "Radius of unloaded tyre [m]"};
    Real rStart{"rStart", "Radius of tyre for the initial angular velocity [m]"};
    Kept reciprocalRadius;    // 1/rStart
    Real m{"m", "Mass of rim and tyre [kg]"};
    Real inflationPressure{"inflationPressure", "Inflation pressure [Pa]"};

    // components
    SystemMass systemMass{"systemMass"};
    Frame carrier{"systemMass.frame_resolve"};
    Rim rim{"rim", *this};
    struct ForceApplication : Component {
        using Component::Component;
        Real N_to_m{"forceAndTorque.N_to_m", "Scaling of force arrows [N/m]"};
        Real Nm_to_m{"forceAndTorque.Nm_to_m", "Scaling of torque arrows [N.m/m]"};
        struct ResolveForcesAndTorques : Component {
            using Component::Component;
            RealVector f_1{"f_1", "Force of the road on the tyre: forward, left and up [N]"};
            RealVector t_1{"t_1", "Torque of the road on the tyre, resolved alike [N.m]"};
        } resolveForcesAndTorques{"resolveForcesAndTorques"};
        ForceArrow forceXYZ{"forceXYZ", 0.03, parameter(1000)};
        Colour color{"forceXYZ.color", "Colour of arrows", parameter(0, 128, 0)};
    } forceApplication{"forceApplication"};
    TyreBelt tyreBelt{"tyreBelt", *this};
    Contact contact;
    TyreForces tyreForces;
    WheelAerodynamics aerodynamics{"aerodynamics"};

    void radii();
    void rimParameters(double velocity);
    void beltAndContact();
    void tyre();
    void displaySizes();
};

// The values of this car.
void designWheel(Wheel& wheel);
