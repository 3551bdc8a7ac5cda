#pragma once
#include "controllers/signals.h"
#include "mechanics/fixed_rotation.h"
#include "mechanics/world.h"

// Turns the crank through a gear while the key is in its start position.
struct StarterMotor : Component {
    using Component::Component;

    // given
    Real motorTorqueOn{"motorTorqueOn", "Torque of the motor [N.m]", parameter(3)};
    FixedRotation fixedRotation{"fixedRotation", parameter(0)};
    Real length{"fixedRotation.length", "Length of shape [m]", constant(0.6264982043070835)};
    RealVector r{"fixedRotation.r", "Vector from frame_a to frame_b [m]", constant(0, 0.3, 0.55)};

    // computed
    FirstOrderFilter filters{"filters"};
    Real torqueOn{"booleanToReal.realTrue", "Torque of the motor [N.m]"};
    RealWithDer phi{"mounting1D.flange_b.phi", "Angle of the motor's mount [rad|deg]", state()};

    void dependentParameters(const World& world);
};
