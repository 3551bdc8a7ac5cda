#pragma once
#include "mechanics/fixed_translation.h"
#include "mechanics/force_element.h"

struct InboardSuspension;

// The laws of a damper, and the gas force in parallel.
struct DamperModel : ForceLaws {
    DamperModel(const Name& name, int firstTable);

    // given
    Boolean initialDamping{"initialDamping", "=true to damp the start", parameter(false)};
    Real d{"d", "Damping rate [N.s/m]", parameter(7000)};
    Reals<2, 2> dampingTable{"dampingTable", "Damping rate over velocity [N.s/m]", parameters({0, 1, 1, 1})};
    Reals<3, 2> forceTable{"forceTable", "Force over velocity [N]", parameters({-1, -1, 0, 0, 1, 1})};
    Real fFriction{"fFriction", "Maximum friction force [N]", parameter(1)};
    Boolean includeStiffness{"includeStiffness", "=true to include the gas force", parameter(false)};
    Real f0{"f0", "Gas force at the design length [N]", parameter(0)};
    Real stiffness{"stiffness", "Stiffness of the gas [N/m]", parameter(1)};

    // computed
    Real cFriction{"cFriction", "Stiffness of the friction [N/m]"};
    Real dFriction{"dFriction", "Damping of the friction [N.s/m]"};
    struct LinearDamper : ForceElement {
        using ForceElement::ForceElement;
        Real damping{"damping", "Damping rate [N.s/m]"};
    } linearDamper{"linearDamper", alongLine};
    ForceTable<2> nonLinearDamperTable;
    ForceTable<3> forceCurveDamper;
    struct GasSpring : Component {
        using Component::Component;
        Integer Characteristic{"Characteristic", "Law that is used", constant(1)};
        Real f0{"f0", "Force at the design length [N]"};
        Real stiffness{"stiffness", "Stiffness [N/m]"};
        Real T{"T", "Temperature [K|degC]"};
    } linearSpring{"linearSpring"};

    void rates();
    void forceCurve();
    void gasForce();
};

// The line from the damper's top on the chassis to its base on the rocker.
struct DamperLine : Component {
    using Component::Component;

    RealVector nAxis_ia{"nAxis_ia", "Vector from top to base [m]"};
    RealVector eAxis_ia{"eAxis_ia", "Unit vector from top to base [1]"};
    RealVector n1_a{"n1_a", "Axis 1 of universal joint [1]"};
    RealVector e2_ia{"e2_ia", "Axis 2 of universal joint [1]"};
    RealVector e3_ia{"e3_ia", "Unit vector orthogonal to the line and e2_ia [1]"};
    Real s_offset{"s_offset", "Length in the design position [m]"};

    // displayed
    Real sphereDiameter{"sphereDiameter", "Diameter of joint spheres [m]"};
    Real cylinderLength{"cylinderLength", "Length of universal joint cylinders [m]"};
    Real cylinderDiameter{"cylinderDiameter", "Diameter of universal joint cylinders [m]"};
};

// What the suspension hands to one of its two dampers.
struct DamperDesign {
    const RealVector &rockerPivot, &top, &base;
    Given frameTop;    // a parameter on the left, 0 on the right
    int firstTable;
};

struct Damper : Component {
    Damper(const Name& name, const InboardSuspension& suspension, const DamperDesign& design);
    const InboardSuspension& suspension;
    const DamperDesign design;

    // points, resolved in chassisFrame
    RealVector r0FT;
    RealVector r0FB{"r0FB", "Frame at the base [m]"};
    RealVector r0DT{"r0DT", "Damper top mount [m]"};
    RealVector r0DB{"r0DB", "Damper base mount [m]"};

    // displayed
    Real diameter{"diameter", "Diameter of damper [m]"};
    Colour colour{"colour", "Colour of damper"};
    Real translationDiameter{"translationDiameter", "Diameter of the bars to the mounts [m]"};
    Colour translationColour{"translationColour", "Colour of the bars to the mounts"};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light"};
    Real baseLength{"damperBaseVisualiser.length", "Length of the damper's thin part [m]"};
    Real baseWidth{"damperBaseVisualiser.width", "Width of the damper's thin part [m]"};
    Real baseHeight{"damperBaseVisualiser.height", "Height of the damper's thin part [m]"};
    Real topLength{"damperTopVisualiser.length", "Length of the damper's thick part [m]"};

    // components
    DamperModel damperModel;
    Real bumpStopT{"bumpStopModel.T", "Temperature of bump stop [K|degC]", parameter(20)};
    Real bumpStopFixedT{"bumpStopModel.fixedTemperature.T", "Temperature of bump stop [K|degC]"};
    Real inerterT{"inerter.T", "Temperature of inerter [K|degC]", parameter(293.15)};
    Real inerterFixedT{"inerter.fixedTemperature.T", "Temperature of inerter [K|degC]"};
    Bar fixedTranslation_DamperTop{"fixedTranslation_DamperTop"};
    FixedTranslation fixedTranslation_DamperBase{"fixedTranslation_DamperBase"};
    RealVector nAxis{"nAxis", "Auxiliary axis, not along the damper [1]", {0, computed(), computed()}};
    DamperLine motion{"motion"};

    // A table object comes after each of the first two steps.
    void mountsAndRates();
    void forceCurve();
    void gasForceAndLine();

    void displaySizes();

private:
    void line();
};
