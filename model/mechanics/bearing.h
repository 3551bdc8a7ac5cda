/*
 * Keeps the angle and loads of a shaft bearing and the looks of the pipes that show it. Bearing
 * takes the shaft angle through place and the force through load; BearingShapes reads its looks
 * from the Bearing it is built with, and sizes fills in what follows from them.
 */
#pragma once
#include "mechanics/shape.h"

// How a bearing is shown. The sizes are its own parameters or its holder's.
struct BearingLooks : Component, Settled {
    using Component::Component;

    // The defaults nest: bore 0.05, bearing 0.07 and housing 0.09, so that the diameters grow
    // outwards.
    Real bearingLength{"bearingLength", "Length of bearing [m]", given(0.02)};
    Real bearingInnerDiameter{"bearingInnerDiameter", "Inner diameter of bearing [m]", given(0.05)};
    Real bearingOuterDiameter{"bearingOuterDiameter", "Outer diameter of bearing [m]", given(0.07)};
    Real housingDiameter{"housingDiameter", "Outer diameter of housing [m]", given(0.09)};
    Colour bearingColour{"bearingColour", "Colour of bearing", given(128)};
    Colour housingColour{"housingColour", "Colour of housing", given(90)};
};

// Bearing of a shaft in its housing.
struct Bearing : Component {
    Bearing(const Name& name, const Given& looks, const Given& reflection)
        : Component(name),
          looks("", looks),
          specularCoefficient("specularCoefficient", "Reflection of ambient light", reflection) {}

    Settled settled;
    BearingLooks looks;
    Real specularCoefficient;
    Boolean initZeroDisp{"initZeroDisp", "=true to start without displacement", parameter(false)};
    struct Constraint : Component {
        using Component::Component;
        // Follows the switch of the same name in Bearing, and is current only after takeSwitch.
        Boolean initZeroDisp{"initZeroDisp", "=true to start without displacement"};
        // Floor for both loads in summary, which keeps them above zero with the default.
        Real f_min{"f_min", "Smallest force that counts [N]", parameter(0.001)};
    } constraint{"constraint"};
    Real phi0{"mounting1D.phi0", "Angle of the mount [rad|deg]", parameter(0)};
    Moving moving;
    Real phi{"frictionModel.phi", "Angle of the shaft in its bearing [rad|deg]"};
    struct Summary : Component {
        using Component::Component;
        Real f_axial{"f_axial", "Axial force on the bearing [N]"};
        Real f_normal{"f_normal", "Radial force on the bearing [N]"};
    } summary{"summary"};

    // Angle relative to the mount: a shaft at 1.2 rad with phi0 at 0.2 rad gives phi = 1.0 rad.
    void place(double shaft) { phi = shaft - phi0; }
    void load(const Vector& force);
    void takeSwitch() { constraint.initZeroDisp = initZeroDisp; }
};

// Two pipes around the shaft. The inner one belongs to it.
struct BearingShapes : Component {
    BearingShapes(const Name& name, const Carrier& shaft, const Carrier& block, const Bearing& of);
    // Refers to the looks inside the Bearing, which must therefore outlive these shapes. It stands
    // before the pipes because their initializers read it.
    const BearingLooks& looks;
    Shape bearing, housing;

    void sizes();
};
