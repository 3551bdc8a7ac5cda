#pragma once
#include "mechanics/system_mass.h"

// What the car's data say of a rotor. The equations compute the rest.
struct RotorGiven {
    GivenVector n = parameter(1, 0, 0), e = computed();
    Given motion = computed();    // state() where the rotor's own motion is integrated
};

// Inertia that turns about an axis on a moving body.
struct Rotor : Component {
    explicit Rotor(const Name& name, const RotorGiven& data = {})
        : Component(name),
          n("n", "Axis of rotation, resolved in frame_a [1]", data.n),
          e("e", "Unit vector of the axis, resolved in frame_a [1]", data.e),
          nJ("nJ", "Moment of inertia times e [kg.m2]",
             {alongAxis(data.e.x), alongAxis(data.e.y), alongAxis(data.e.z)}),
          phi("phi", "Absolute rotation angle [rad|deg]", data.motion),
          w("w", "Absolute angular velocity [rad/s]", data.motion) {}

    Real J{"J", "Moment of inertia about the axis [kg.m2]"};
    RealVector n, e, nJ;
    Integer ID{"addToTotal.ID", "Number of the rotor in its system"};
    RealWithDer phi;
    RealWithDer w;
    RealVector torque{"frame_a.t", "Torque that turns its axis, resolved in frame_a [N.m]"};
    Real cylinderDiameter{"cylinderDiameter", "Diameter of cylinder [m]"};

    void axis();
    void resist(const Vector& frame_a);    // when frame_a turns with an angular velocity
    void enter(const SystemMass& system) { ID = system.assignBody(); }

private:
    static constexpr Given alongAxis(const Given& e) { return e.isConstant && e.value == 0 ? e : computed(); }
};
