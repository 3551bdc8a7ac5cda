#pragma once
#include "mechanics/fixed_translation.h"
#include "mechanics/force_element.h"
#include "suspension/suspension_setup.h"

struct InboardSuspension;

// What all laws of a spring know of its length and preload.
struct SpringLength : Component {
    using Component::Component;

    Boolean useNaturalLength{"useNaturalLength", "=true if s0 is used, else f0", given()};
    Real s0{"s0", "Natural length [m]", given()};
    Real f0{"f0", "Force preload [N]"};
};
struct SpringTable : ForceTable<3> {
    SpringTable(const Name& name, const char* quantity, const char* description, int slot)
        : ForceTable(name, alongLine, {quantity, description, "id_1", slot}) {}
    SpringLength length{""};
};

// The laws of a spring. Only the one that is used takes the preload.
struct SpringModel : ForceLaws {
    SpringModel(const Name& name, int firstTable);

    // given
    SpringLength length{"", parameter()};
    Boolean initialDamping{"initialDamping", "=true to damp the start", parameter(false)};
    Real c{"c", "Spring rate [N/m]", parameter(70'000)};
    Reals<3, 2> stiffnessTable{"stiffnessTable", "Spring rate over deflection [N/m]",
                               parameters({-1, 1, 0, 1, 1, 1})};
    Reals<3, 2> forceTable{"forceTable", "Force over deflection [N]", parameters({-1, -1, 0, 0, 1, 1})};

    // computed
    struct LinearSpring : ForceElement {
        using ForceElement::ForceElement;
        SpringLength length{""};
        Real stiffness{"stiffness", "Spring rate [N/m]"};
    } linearSpring{"linearSpring", alongLine};
    SpringTable nonLinearSpring;
    SpringTable forceCurveSpring;
    Boolean ignoreF0{"forceCurveSpring.ignoreF0", "=true to ignore the preload", parameter(false)};

    void rates();
    void forceCurve();

private:
    void handOver(ForceElement& element, SpringLength& itsLength, int law) const;
};

// What the suspension hands to one of its two springs.
struct SpringDesign {
    const RealVector &frameTop, &frameBase, &top, &base;
    const SuspensionSetup& setup;
    const Colour& colour;
    int firstTable;
};

// Coil spring beside a damper, with an adjuster for its preload.
struct Spring : Component {
    Spring(const Name& name, const InboardSuspension& suspension, const SpringDesign& design);
    const InboardSuspension& suspension;
    const SpringDesign design;

    // points, resolved in chassisFrame
    RealVector r0FT{"r0FT", "Frame at the top [m]"};
    RealVector r0FB{"r0FB", "Frame at the base [m]"};
    RealVector r0ST{"r0ST", "Spring top mount [m]"};
    RealVector r0SB{"r0SB", "Spring base mount [m]"};

    // preload
    Real springPreload{"springPreload", "Force preload [N]"};
    Real offset{"offset", "Preload displacement [m]"};
    Real f_crit{"f_crit", "Critical frequency of the adjustment filter [Hz]"};

    // displayed
    Real diameter{"diameter", "Diameter of spring [m]"};
    Real wireDiameter{"wireDiameter", "Diameter of spring wire [m]"};
    Colour springColour{"springColour", "Colour of spring"};
    Real translationDiameter{"translationDiameter", "Diameter of the bars to the mounts [m]",
                             parameter(0.03)};
    Colour colour{"colour", "Colour of the bars to the mounts"};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light"};

    struct Plate : Component {
        using Component::Component;
        Real length{"length", "Thickness of the spring's plate [m]"};
        Real width{"width", "Width of the spring's plate [m]"};
        Real height{"height", "Height of the spring's plate [m]"};
    } topPlate{"springTopVisualiser"}, bottomPlate{"springBottomVisualiser"};

    // components
    SpringModel springModel;
    Real designLength{"motion.s0", "Length in the design position, 0 with a natural length [m]"};
    Boolean zeroProtect{"motion.zeroProtect", "=true to guard against a length of 0", parameter(false)};
    Bar fixedTranslation_SpringTop{"fixedTranslation_SpringTop"};
    Bar fixedTranslation_SpringBase{"fixedTranslation_SpringBase"};
    Real adjusterOffset{"adjuster.offset", "Preload displacement [m]"};
    Real adjusterFrequency{"adjuster.f_crit", "Critical frequency of the adjustment filter [Hz]"};
    Real adjusterDisplacement{"adjuster.const.k", "Constant output value"};

    // A table object comes after each of the first two steps.
    void mountsAndRates();
    void forceCurve();
    void barsAndAdjuster();

    void displaySizes();
};
