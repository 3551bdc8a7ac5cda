#pragma once
#include "mechanics/columns.h"
#include "mechanics/system_mass.h"

// What the car's data say of a rotor. The equations compute the rest.
struct RotorGiven {
    GivenVector n = parameter(1, 0, 0), e = computed();
    Given phi = computed(), w = computed();    // states where the rotor's own motion is integrated
};

// Inertia that turns about an axis on a moving body.
struct Rotor : Component {
    explicit Rotor(const Name& name, const RotorGiven& data = {})
        : Component(name),
          n("n", "Axis of rotation, resolved in frame_a [1]", data.n),
          e("e", "Unit vector of the axis, resolved in frame_a [1]", data.e),
          nJ("nJ", "Moment of inertia times e [kg.m2]",
             {alongAxis(data.e.x), alongAxis(data.e.y), alongAxis(data.e.z)}),
          phi("phi", "Absolute rotation angle [rad|deg]", data.phi),
          w("w", "Absolute angular velocity [rad/s]", data.w) {}

    Settled settled;
    Real J{"J", "Moment of inertia about the axis [kg.m2]"};
    RealVector n, e, nJ;
    Moving moving;
    Real r_center{Label("r_center").element(1), "Middle of the rotor, from frame_a along the axis [m]"};
    Integer ID{"addToTotal.ID", "Number of the rotor in its system"};
    MassContribution addToTotal{"addToTotal"};
    RealWithDer phi;
    RealWithDer w;
    RealVector torque{"frame_a.t", "Torque that turns its axis, resolved in frame_a [N.m]"};
    Real cylinderDiameter{"cylinderDiameter", "Diameter of cylinder [m]"};

    void axis();
    void addTo(const SystemMass& system, const Frame& frame_a);    // it has inertia, but no mass
    void resist(const Vector& frame_a);    // when frame_a turns with an angular velocity
    // The same on a body that accelerates. The rotor does not turn with the body about its own axis.
    template <class T> Vector3<T> load(const Vector& frame_a, const Vector3<T>& z_a) {
        return store(torque, cross(frame_a, w * nJ) - dot(nJ, z_a) * e);
    }
    void enter(const SystemMass& system) { ID = system.assignBody(); }

private:
    static constexpr Given alongAxis(const Given& e) { return e.isConstant && e.value == 0 ? e : computed(); }
};
