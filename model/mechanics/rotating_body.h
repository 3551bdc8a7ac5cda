#pragma once
#include "mechanics/frame.h"
#include "mechanics/mass.h"
#include "mechanics/system_mass.h"
#include "mechanics/world.h"

enum class StateSelect { never = 1, avoid, byDefault, prefer, always };

// What the car's data say of a rotating body. The equations compute the rest.
struct RotatingBodyGiven {
    GivenVector r_CM = {computed(), 0, 0};
    Given across = computed();    // moments of inertia about y and z
    Given products = 0;           // of inertia
    Given include3D = 1;
    Given stateSelect = constant(StateSelect::byDefault);
    bool inSystem = true;    // in the registry of masses
};

// The data that a rotating body shares with its inner copy.
struct RotatingMass : Component, Settled {
    RotatingMass(const Name& name, const RotatingBodyGiven& data, const Given& own);

    Boolean usedAsLinearisationState{"usedAsLinearisationState", "=true to use the body's states", given()};
    Boolean include3D;
    RealVector r_CM;
    Real m{"m", "Mass [kg]"};
    Inertia inertia;
    RealVector n_x{"n_x", "x axis of the mass orientation [1]", {given(1), given(0), given(0)}};
    RealVector n_y{
        "n_y", "Vector in the x-y plane of the mass orientation [1]", {given(0), given(1), given(0)}};
    Enumeration<StateSelect> bodyStateSelect;

    // displayed
    Displayed displayed;
    RealVector r_shape{"r_shape", "Position of shape [m]", given()};
    RealVector phi_shape{"phi_shape", "Orientation of shape [rad]", given()};
    Real length{"length", "Length of shape [m]"};
    Real width{"width", "Width of shape [m]"};
    Real height{"height", "Height of shape [m]"};
    Real extra{"extra", "Additional parameter depending on shapeType", given()};
};

// Body that turns with a flange. Its inner copy has the inertia in the axes of the flange.
struct RotatingBody : RotatingMass {
    explicit RotatingBody(const Name& name, const RotatingBodyGiven& data = {});

    Enumeration<StateSelect> rotationalStateSelect;
    struct Internal : RotatingMass {
        using RotatingMass::RotatingMass, RotatingMass::operator=;
        RealOrientation R{"R"};
        RealMatrix I{"I", "inertia tensor [kg.m2]"};
        RealVector g_0{"g_0", "Gravity acceleration, resolved in world frame [m/s2]", {0, 0, computed()}};
    } internal;
    Integer ID;
    MassContribution addToTotal;

    void setMass(double mass, double aboutAxis, double across);
    void checkMass() const;
    void shapeSizes();    // so long that its middle is the centre of mass
    void innerCopy(const World& world);
    void enter(const SystemMass& system) { ID = system.assignBody(); }

    // It has the axes of its bearing.
    void addTo(const SystemMass& system, const Vector& r_0, const Matrix& T) {
        addToTotal.add(system, ID, {m, r_CM, internal.I}, r_0, T);
    }
    void addTo(const SystemMass& system, const Frame& bearing) { addTo(system, bearing.r_0, bearing.R.T); }
};

// Rotating body whose angle and speed are states.
struct SpinningBody : RotatingBody {
    using RotatingBody::RotatingBody;
    RealWithDer phi{"phi", "Absolute rotation angle [rad|deg]", state(0)};
    RealWithDer w{"w", "Absolute angular velocity [rad/s]", state()};
};
