#pragma once
#include "inboard/strut_part.h"
#include "mechanics/cut_load.h"
#include "mechanics/fixed_translation.h"
#include "mechanics/force_element.h"
#include "mechanics/joint_shapes.h"
#include "mechanics/universal_axes.h"

struct InboardSuspension;
struct Joint;

// The laws of a damper, and the gas force in parallel.
struct DamperModel : ForceLaws {
    DamperModel(const Name& name, int firstTable);

    // given
    Settled settled;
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
        explicit LinearDamper(const Name& name) : ForceElement(name, 1, damperAlongLine) {}
        Settled settled;
        Real damping{"damping", "Damping rate [N.s/m]"};
    } linearDamper{"linearDamper"};
    ForceTable<2> nonLinearDamperTable;
    ForceTable<3> forceCurveDamper;
    struct GasSpring : Component {
        using Component::Component;
        Settled settled;
        Integer Characteristic{"Characteristic", "Law that is used: 1 stiffness, else none", parameter(1)};
        Real f0{"f0", "Force at the design length [N]"};
        Real stiffness{"stiffness", "Stiffness [N/m]"};
        Real T{"T", "Temperature [K|degC]"};
        Moving moving;
        Real lawForce{springAlongLine.law.name, springAlongLine.law.description};
        Real force{springAlongLine.flange.name, springAlongLine.flange.description};
    } linearSpring{"linearSpring"};
    Moving moving;
    Real currentRate{"nonLinearDamperTable.d", "Current damping rate [N.s/m]"};

    // motion
    RealWithDer v_rel{"v_rel", "Speed of lengthening [m/s]"};
    Real s_rel{"s_rel", "Length against the design position [m]"};
    Real f{"flange_b.f", "Force that pulls the ends together [N]"};

    // lost power
    Real linearLoss{"linearDamper.lossPower", "Power that the law takes [W]"};
    Real tableLoss{"nonLinearDamperTable.lossPower", "Power that the law takes [W]"};
    Real curveLoss{"forceCurveDamper.lossPower", "Power that the law takes [W]"};

    void dependentParameters();

    double pull(double time);
    void lostPower();

private:
    void nameJoints();
};

// The line from the damper's top on the chassis to its base on the rocker. At the top is a universal joint,
// whose axis 1 is fixed in the chassis, at the base a spherical one. frame_ib turns with the line.
struct DamperLine : UniversalAxes {
    DamperLine(const Name& name, int relation) : UniversalAxes(name), relation(relation) {}
    const OwnRelation relation;    // tells when the ends have come together

    // the line and its axes as they were built
    Settled settled;
    RealVector nAxis_ia{"nAxis_ia", "Vector from top to base [m]"};
    RealVector eAxis_ia{"eAxis_ia", "Unit vector from top to base [1]"};
    RealVector e2_ia{"e2_ia", "Axis 2 of universal joint [1]"};
    RealVector e3_ia{"e3_ia", "Unit vector orthogonal to the line and e2_ia [1]"};
    Real s_offset{"s_offset", "Length in the design position [m]"};

    // as they move
    Moving moving;
    VectorWithDer2 rAxis_0{
        "rAxis_0", "Position vector from origin of frame_a to origin of frame_b resolved in world frame [m]"};
    Real axisLength{"axisLength", "Length of damper [m]"};
    VectorWithDer rAxis_a{"rAxis_a", "Vector from top to base, resolved in the chassis frame [m]"};
    VectorWithDer eAxis_a{"eAxis_a", "Unit vector from top to base, resolved in the chassis frame [1]"};
    VectorWithDer der_rAxis_a_L{"der_rAxis_a_L", "= der(rAxis_a)/axisLength [1/s]"};
    RealOrientation R_ia_a{"R_ia_a"};
    RealVector z_ia_a{Label("R_ia_a.w").der(1), frameTurning};
    RealOrientation R_ib{"frame_ib.R"};

    // What pushes its ends aside, and what the base then needs, resolved in the chassis frame
    CutLoad top{"frame_ia"}, base{"frame_ib"};
    RealVector f_c_a{"f_c_a", "Force beside the line on the top [N]"};
    RealVector t_cd_a{"t_cd_a", "Torque of the forces beside the line [N.m]"};
    RealVector f_bd_a{"f_bd_a", "Force on the base [N]"};

    // displayed
    Displayed displayed;
    Real axisDiameter{"axisDiameter", "Diameter of axis cylinder [m]", parameter(0.01)};
    Real sphereDiameter{"sphereDiameter", "Diameter of joint spheres [m]"};
    Real cylinderLength{"cylinderLength", "Length of universal joint cylinders [m]"};
    Real cylinderDiameter{"cylinderDiameter", "Diameter of universal joint cylinders [m]"};

    // The line is the vector from top to base, resolved in world frame.
    void place(const Frame& chassis, const Vector& line);
    double move(const Frame& chassis, const Vector& der_line);    // returns the speed of lengthening
    double accelerate(const Frame& chassis, const Vector& z_a, const Vector& der2_line);

    // A spring pushes the base by a force that is resolved in frame_ib, and the top by the opposite one.
    // Their places are seen from the damper's ends.
    void push(const Vector& force, const Vector& springTop, const Vector& springBase);
    void support(double pull);

private:
    Matrix asBuilt() const { return transpose({eAxis_ia, e2_ia, e3_ia}); }
};

// What the suspension hands to one of its two dampers.
struct DamperDesign {
    const RigidBody& rocker;
    const RealVector &rockerPivot, &top, &base;
    int firstTable, relation;
};

struct Damper : Component {
    Damper(const Name& name, const InboardSuspension& suspension, const DamperDesign& design);
    const InboardSuspension& suspension;
    const DamperDesign design;

    // points, resolved in chassisFrame
    Settled settled;
    RealVector r0FT{"r0FT", "Frame at the top [m]", parameter(0)};
    RealVector r0FB{"r0FB", "Frame at the base [m]"};
    RealVector r0DT{"r0DT",
                    "Position of top of damper relative to chassisFrame and resolved in frame_DamperTop [m]"};
    RealVector r0DB{
        "r0DB", "Position of base of damper relative to chassisFrame and resolved in frame_DamperTop [m]"};

    // displayed
    Displayed displayed;
    Real diameter{"diameter", "Diameter of damper [m]"};
    Colour colour{"colour", "Colour of damper"};
    Real translationDiameter{"translationDiameter", "Diameter of the bars to the mounts [m]"};
    Colour translationColour{"translationColour", "Translation colour"};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light"};

    // components
    Moving moving;
    DamperModel damperModel;
    Settled looks;
    Real bumpStopT{"bumpStopModel.T", "Temperature of bump stop [K|degC]", parameter(20)};
    Real bumpStopFixedT{"bumpStopModel.fixedTemperature.T", "Temperature of bump stop [K|degC]"};
    Real inerterT{"inerter.T", "Temperature of inerter [K|degC]", parameter(293.15)};
    Real inerterFixedT{"inerter.fixedTemperature.T", "Temperature of inerter [K|degC]"};
    Bar fixedTranslation_DamperTop{"fixedTranslation_DamperTop"};
    FixedTranslation fixedTranslation_DamperBase{"fixedTranslation_DamperBase",
                                                 design.rocker.frame_a,
                                                 {sameAs(translationColour), sameAs(specularCoefficient)},
                                                 {.r_shape = parameter(0)}};
    RealVector nAxis{"nAxis", "Auxiliary axis, not along the damper [1]", {0, computed(), computed()}};
    Moving movingToo;
    DamperLine motion;
    Frame damperTop{"damperTop"}, damperBase{"damperBase"};
    const Paint paint{sameAs(colour), sameAs(specularCoefficient)};
    StrutPart basePart{"damperBaseVisualiser", damperBase, {0.75, 0.5}, paint},
        topPart{"damperTopVisualiser", damperTop, {0.5}, paint};
    FreeShape axisCylinder;
    Ball sphericalShape_b, sphericalShape_a;
    PointAcceleration topAcceleration{"damperTop.r_0"}, baseAcceleration{"damperBase.r_0"};
    RealVector z_ib{Label("damperTop.R.w").der(1), frameTurning};

    // what chassis and rocker feel with the opposite sign, resolved in their frames
    CutLoad strutTop{"strutTop"}, strutBase{"strutBase"};
    RealVector topTorque{"fixedTranslation_DamperTop.frame_b.t", cutTorque};

    void dependentParameters();

    void place(const Frame& chassis, const Frame& rocker);
    void move(const Frame& chassis, const Frame& rocker);
    // springForce is that on the base, resolved in world frame.
    void push(const Frame& chassis, const Frame& rocker, const Vector& springForce, double time);
    void accelerate(const Frame& chassis, const FrameAcceleration<double>& ofChassis, const Frame& rocker,
                    const FrameAcceleration<double>& ofRocker);

    struct Ends {
        FrameAcceleration<double> top, base;
    };
    Ends accelerations() const { return {{topAcceleration, z_ib}, {baseAcceleration, z_ib}}; }

    void nameJoints(const Joint& chassis);

private:
    void line();
    void shapes();
    void nameLineLooks();
};
