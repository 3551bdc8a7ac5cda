#pragma once
#include "mechanics/aerodynamics.h"
#include "mechanics/cut_load.h"

// The air's forces on a wheel. Its frame lies along the axle, so drag and side force change places.
struct WheelAerodynamics : Component {
    using Component::Component;

    Real Cd{"Cd", "Drag coefficient [1]", parameter(0.47)};
    Real Cy{"Cy", "Side force coefficient [1]", parameter(1)};
    Real Cl{"Cl", "Lift coefficient [1]"};
    RealVector tyreSize{"tyreSize", "Width [mm], height per width [%] and rim diameter [inch]"};
    Real width{"width", "Width of tyre [m]"};
    Real radius{"radius", "Radius of tyre [m]"};
    PressureCentre centre{"", parameter()};
    Aerodynamics ideal3D{"ideal3D"};
    RealVector v_rel_0{"ideal3D.v_rel_0", "Velocity through the air, resolved in world frame [m/s]"};
    RealVector v_rel{"ideal3D.v_rel", "Velocity through the air, resolved in the wheel's frame [m/s]"};
    RealVector torque{"ideal3D.chassisFrame.t", cutTorque};

    void dependentParameters(const RealVector& itsTyreSize);
};
