#pragma once
#include "mechanics/fixed_translation.h"
#include "mechanics/rotating_body.h"

// The length of a shaft between its two flanges, shown as a pipe.
struct ShaftLength : Component, Settled {
    using Component::Component;

    RealVector r{"r", "Vector from flange_a to flange_b [m]", {computed(), 0, 0}};

    // displayed
    Displayed displayed;
    RealVector r_shape{"r_shape", "Position of shape [m]", parameter(0)};
    Real length{"length", "Length of shape [m]"};
    Real width{"width", "Width of shape [m]"};
    Real height{"height", "Height of shape [m]"};
    Real extra{"extra", "Inner diameter per outer diameter [1]"};
    Colour color{"color", "Colour of shape", parameter(155, 155, 155)};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", parameter(0.7)};
    static constexpr Settings unseen{.stored = Stored::never};
    RealVector lengthDirection{"lengthDirection", "Vector in length direction of shape [1]",
                               constant(1, 0, 0, unseen)};
    RealVector widthDirection{"widthDirection", "Vector in width direction of shape [1]",
                              constant(0, 1, 0, unseen)};
    Boolean animation{"animation", "=true if the shaft is shown", constant(true, unseen)};
    Bar fixedTranslation{"fixedTranslation", alongX, {sameAs(color), sameAs(specularCoefficient)}};
};

// What the car's data say of a shaft. The equations compute the rest.
struct ShaftGiven {
    Given include3D = 1;
    Given m = computed(), innerDiameter = parameter(0.0), r_CM = computed();
    Given I_xx = computed(), I_yy = computed();
    Given stateSelect = parameter(StateSelect::byDefault);
    bool inSystem = false;    // in the registry of masses
};

// Shaft with mass, such as a brake disc or a steering column. It turns about its x axis.
struct RigidShaft : Component {
    explicit RigidShaft(const Name& name, const ShaftGiven& data = {});

    Settled settled;
    Boolean include3D;
    Real m;
    Real m_Thermal{"m_Thermal", "Mass that takes up heat [kg]"};
    Real length{"length", "Length of shaft, negative against the x axis [m]"};
    Real outerDiameter{"outerDiameter", "Outer diameter [m]"};
    Real innerDiameter;
    Real r_CM;
    Real I_xx, I_yy;
    Enumeration<StateSelect> bodyStateSelect, rotationalStateSelect;

    ShaftLength shaftLength{"shaftLength"};
    RotatingBody body;

    // All but the entry of the body in its system: some shafts have none.
    void dependentParameters(const World& world);

private:
    void shape(const World& world);
    void massOfBody();
};
