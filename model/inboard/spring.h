#pragma once
#include "dsmodel/guards.h"
#include "inboard/strut_part.h"
#include "mechanics/fixed_translation.h"
#include "mechanics/force_element.h"
#include "mechanics/kinematics.h"
#include "suspension/suspension_setup.h"

struct Damper;
struct InboardSuspension;

// What all laws of a spring know of its length and preload.
struct SpringLength : Component, Settled {
    using Component::Component;

    Boolean useNaturalLength{"useNaturalLength", "=true if s0 is used, else f0", given()};
    Real s0{"s0", "Natural length [m]", given()};
    Real f0{"f0", "Force preload [N]"};

    double preload() const { return useNaturalLength ? 0.0 : f0; }
    double rest() const { return useNaturalLength ? s0 : 0.0; }
};

struct LinearSpring : ForceElement {
    explicit LinearSpring(const Name& name) : ForceElement(name, 1, springAlongLine) {}

    SpringLength length{""};
    Settled settled;
    Real stiffness{"stiffness", "Spring rate [N/m]"};
    Moving moving;
    Real s_rel{"s_rel", "Deflection, positive when pulled [m]"};
};
struct SpringTable : ForceTable<3> {
    SpringTable(const Name& name, int law, const Table& table)
        : ForceTable(name, law, springAlongLine, table) {}

    SpringLength length{""};
    Moving moving;
    Real s_rel{"s_rel", "Deflection, positive when pulled [m]"};
    Real c{"c", "Current spring rate [N/m]"};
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
    LinearSpring linearSpring{"linearSpring"};
    SpringTable nonLinearSpring;
    SpringTable forceCurveSpring;
    Boolean ignoreF0{"forceCurveSpring.ignoreF0", "=true to ignore the preload", parameter(false)};
    Settled settled;
    Real sPreload{"forceCurveSpring.sPreload", "Deflection that gives the preload [m]"};
    Moving moving;
    RealWithDer v_rel{"v_rel", "Speed of lengthening [m/s]"};

    void dependentParameters();
    void preload();    // for the force curve, behind its table
    double push(double s_rel, double time);
    void currentRate();

private:
    void handOver(ForceElement& element, SpringLength& itsLength) const;
};

// The relations that watch whether the ends of a spring have come together.
struct SpringRelations {
    int shorter, longer, accelerating;
};

// The line between the spring's ends. Both are carried by the damper.
struct SpringLine : Component {
    SpringLine(const Name& name, const SpringRelations& relations)
        : Component(name),
          shorter(relations.shorter),
          longer(relations.longer),
          accelerating(relations.accelerating) {}
    const OwnRelation shorter, longer, accelerating;

    // given
    Settled settled;
    Real s0{"s0", "Length in the design position, 0 with a natural length [m]"};
    Boolean zeroProtect{
        "zeroProtect",
        "=true enables a minimum length of the line force as modelica small constant, force is zero below threshold",
        parameter(false)};

    // computed
    Moving moving;
    VectorWithDer2 top{"frame_a.r_0", "Position of frame_a, resolved in world frame [m]"};
    VectorWithDer2 base{"frame_b.r_0", "Position of frame_b, resolved in world frame [m]"};
    VectorWithDer2 r_rel{"r_rel", "Vector between frame_a and frame_b, resolved in world orientation [m]"};
    RealVector e_rel_0{"e_rel_0", "Unit vector from frame_a to frame_b, resolved in world frame [1]"};
    Real length{"length", "Distance between the ends [m]"};
    Real s{"flange_b.s", "Length against the design position [m]"};
    Real f{"flange_b.f", "Force that pushes the ends apart [N]"};

    double move();                // between its ends; returns their speed
    Vector push(double force);    // the force on the base, resolved in world frame
    double accelerate(double speed);

private:
    double distance() const { return norm(r_rel); }
};

// What the suspension hands to one of its two springs.
struct SpringDesign {
    const Damper& damper;
    const RealVector &frameTop, &frameBase, &top, &base;
    const SuspensionSetup& setup;
    const Colour& colour;
    int firstTable;
    SpringRelations relations;
};

// Coil spring beside a damper, with an adjuster for its preload.
struct Spring : Component {
    Spring(const Name& name, const InboardSuspension& suspension, const SpringDesign& design);
    const InboardSuspension& suspension;
    const SpringDesign design;

    // points, resolved in chassisFrame
    Settled settled;
    RealVector r0FT{"r0FT", "Frame at the top [m]"};
    RealVector r0FB{"r0FB", "Frame at the base [m]"};
    RealVector r0ST{"r0ST", "Spring top mount [m]"};
    RealVector r0SB{"r0SB", "Spring base mount [m]"};

    // preload
    Real springPreload{"springPreload", "Force preload [N]"};
    Real offset{"offset", "Preload displacement [m]"};
    Real f_crit{"f_crit", "Critical frequency of the adjustment filter [Hz]"};

    // displayed
    Displayed displayed;
    Real diameter{"diameter", "Diameter of spring [m]"};
    Real wireDiameter{"wireDiameter", "Diameter of the wire [m]"};
    Colour springColour{"springColour", "Spring colour"};
    Real translationDiameter{"translationDiameter", "Diameter of the bars to the mounts [m]",
                             parameter(0.03)};
    Colour colour{"colour", "Colour of spring mounts"};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light"};

    Real windings{"motion.numberOfWindings", "Number of windings [1]", parameter(5)};

    // components
    Moving moving;
    SpringModel springModel;
    SpringLine motion;
    StrutPart topPlate, bottomPlate;    // behind the ends
    FreeShape lineShape;
    Bar fixedTranslation_SpringTop{"fixedTranslation_SpringTop"};
    Bar fixedTranslation_SpringBase{"fixedTranslation_SpringBase"};
    Settled looks;
    Real adjusterOffset{"adjuster.offset", "Preload displacement [m]"};
    Real adjusterFrequency{"adjuster.f_crit", "Critical frequency of the adjustment filter [Hz]"};
    Real adjusterDisplacement{"adjuster.const.k", "Constant output value"};

    void dependentParameters();

    // Its ends move with the damper.
    void move(const Damper& damper);
    Vector push(double time);    // the force on its base, resolved in world frame
    void accelerate(const Damper& damper);

    void nameJoints();

private:
    void shapes();
    void nameFlanges() const;
};
