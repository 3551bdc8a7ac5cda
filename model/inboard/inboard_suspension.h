/*
 * Holds the geometry, setup, looks and moving parts of the suspension between chassis and rockers,
 * for an axle with or without an anti-roll bar. Only left mount points are given; the right ones
 * are mirrored from them. Parameters are settled by dependentParameters(), then preload() runs,
 * and in motion applyForces() comes before watch(), which reuses its positions and speeds. The
 * rear variant adds a bar and hooks it in through a pointer that the shared code tests.
 */
#pragma once
#include "inboard/anti_roll_bar.h"
#include "inboard/damper.h"
#include "inboard/strut.h"
#include "suspension/axle.h"

// What differs between the axles: the first of their tables, and relations.
struct InboardDesign {
    // Dampers and springs of both sides number their tables from here, so the tables of two axles
    // must not overlap.
    int firstTable;
    struct StrutRelations {
        int damper;
        SpringRelations spring;
    } left, right;
};

// Dampers and springs between the chassis and the rockers of an axle. The right side mirrors the left one.
struct InboardSuspension : Component {
    InboardSuspension(const Name& name, Axle& axle, InboardSummary& summary, const InboardDesign& design);
    // Read-only here; the struts get their writable linkages from the constructor's parameter of
    // the same name.
    const Axle& axle;
    const World& world;

    // given, points resolved in chassisFrame
    Settled settled;
    RealVector r0DT_L{"r0DT_L", "Left damper top, on the chassis [m]", parameter()};
    RealVector r0DB_L{"r0DB_L", "Left damper base, on the rocker [m]", parameter()};
    Real f_crit{"f_crit", "Critical frequency of the adjustment filters [Hz]", parameter(20)};

    // computed
    RealVector r0RP_L{"r0RP_L", "Left rocker pivot [m]"};
    // Taken from the right linkage, unlike the other right points, which mirror the left ones.
    RealVector r0RP_R{"r0RP_R", "Right rocker pivot [m]"};
    RealVector r0DT_R{"r0DT_R", "Right damper top [m]"};
    RealVector r0DB_R{"r0DB_R", "Right damper base [m]"};
    RealVector r0ST_L{"r0ST_L", "Left spring top [m]"};
    RealVector r0SB_L{"r0SB_L", "Left spring base [m]"};
    RealVector r0ST_R{"r0ST_R", "Right spring top [m]"};
    RealVector r0SB_R{"r0SB_R", "Right spring base [m]"};
    SuspensionSetup leftSetup;
    SuspensionSetup rightSetup;
    AdjustmentControl adjustmentControl;
    Boolean manualOverride{"manualOverride", "=true overrides the selection of the solutions"};

    // displayed
    Displayed displayed;
    Real diameter{"diameter", "Diameter of links [m]", parameter(0.02)};
    Real jointDiameter{"jointDiameter", "Diameter of joints [m]"};
    Real damperDiameter{"damperDiameter", "Diameter of dampers [m]", parameter(0.04)};
    Real damperTranslationDiameter{"damperTranslationDiameter", "Diameter of the dampers' bars [m]",
                                   parameter(0.02)};
    Real springDiameter{"springDiameter", "Diameter of springs [m]", parameter(0.07)};
    Real springWireDiameter{"springWireDiameter", "Diameter of spring wire [m]", parameter(0.01)};
    Colour colour{"colour", "Colour of links", parameter(155, 155, 155)};
    Colour jointColour{"jointColour", "Colour of joints", parameter(0, 0, 255)};
    Colour damperColour{"damperColour", "Colour of dampers"};
    Colour springColour{"springColour", "Colour of springs"};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", parameter(0.7)};

    // components
    Moving moving;
    // Each damper must stay declared before its spring: members are built in this order, and the
    // spring's constructor binds its shapes to the damper's base frame.
    Damper leftDamper;
    Spring leftSpring;
    Damper rightDamper;
    Spring rightSpring;
    Strut leftStrut, rightStrut;
    // Points into this object, so a memberwise copy would still refer to the struts of the
    // original.
    const std::array<Strut*, 2> struts{&leftStrut, &rightStrut};
    // Null means no bar: its steps are skipped and the struts get an empty drop link load.
    AntiRollBar* bar = nullptr;                 // of the rear axle
    CutLoad chassisFrame{"chassisFrame[1]"};    // the chassis feels the opposite

    void dependentParameters();
    // Finds the shift of a force curve from its table, so the table must be ready and the preload
    // handed over.
    void preload();    // behind the tables
    void nameJoints(const Joint& chassis);

    // Motion, once both rockers have their places.
    void applyForces(double time, Branch choice = Branch::known);
    // Needs applyForces() first, because the spring accelerations use the line and speed found
    // there.
    void watch(const FrameAcceleration<double>& chassis);
    void show();

private:
    void takeSetup();
    void mountPoints();
};

// The rear axle has an anti-roll bar as well.
struct RearInboardSuspension : InboardSuspension {
    RearInboardSuspension(const Name& name, Axle& axle, InboardSummary& summary, const InboardDesign& design)
        : InboardSuspension(name, axle, summary, design) {
        // Set in the constructor body, so bar is still null while the base class is being built.
        bar = &antiRoll;
    }

    Settled settled;
    RealVector r0ARBDL_L{"r0ARBDL_L", "Left drop link on its rocker [m]", parameter()};
    // Added to r0ARBDL_L; lever is then added to that sum, so changing this vector moves the
    // lever's end as well.
    RealVector toTorsionBar{"toTorsionBar", "Vector from there to the left end of the torsion bar [m]",
                            parameter(-0.15, 0, 0)};
    RealVector lever{"lever", "Vector from there along the left lever to its drop link [m]",
                     parameter(0, 0, -0.05)};
    RealVector r0ARBDL_R{"r0ARBDL_R", "Right drop link on its rocker [m]"};
    RealVector r0ARBL_L{"r0ARBL_L", "Left drop link on its lever [m]"};
    RealVector r0ARBL_R{"r0ARBL_R", "Right drop link on its lever [m]"};
    RealVector r0ARBTB_L{"r0ARBTB_L", "Left end of the torsion bar [m]"};
    RealVector r0ARBTB_R{"r0ARBTB_R", "Right end of the torsion bar [m]"};
    Moving moving;
    AntiRollBar antiRoll{"antiRoll", *this};

    void dependentParameters();
};

// The values of this car.
void designFrontInboardSuspension(InboardSuspension& suspension);
// Takes the derived type because the points of the anti-roll bar exist only there.
void designRearInboardSuspension(RearInboardSuspension& suspension);
