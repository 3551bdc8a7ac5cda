#pragma once
#include "mechanics/force_element.h"
#include "mechanics/two_rod_loop.h"

struct RearInboardSuspension;

// The preload of a law. Only the one that is used takes it.
struct TorsionPreload : Component {
    using Component::Component;

    Boolean useNaturalAngle{"useNaturalAngle", "=true if phi0 is used, else tau0", parameter(false)};
    Real tau0{"tau0", "Torque preload [N.m]"};
};
struct TorsionTable : ForceTable<3> {
    TorsionTable(const Name& name, const char* quantity, const char* description, int slot)
        : ForceTable(name, aboutAxis, {quantity, description, "id_1", slot}) {}
    TorsionPreload preload{""};
};

// The laws of the bar's torsion.
struct TorsionSpring : ForceLaws {
    explicit TorsionSpring(const Name& name) : ForceLaws(name, aboutAxis) {}

    // given
    Real phi0{"phi0", "Angle at rest [rad|deg]", parameter(0)};
    Real tau0{"tau0", "Torque preload [N.m]", parameter(0)};
    Real c{"c", "Torsional rate [N.m/rad]", parameter(100)};
    Reals<3, 2> stiffnessTable{"stiffnessTable", "Torsional rate over angle [N.m/rad]",
                               parameters({-1, 1, 0, 1, 1, 1})};
    Reals<3, 2> torqueTable{"torqueTable", "Torque over angle [N.m]", parameters({-1, -1, 0, 0, 1, 1})};
    Real z_rel_start{"z_rel_start", "Initial relative angular acceleration [rad/s2]", parameter(0)};

    // computed
    struct LinearSpring : ForceElement {
        using ForceElement::ForceElement;
        TorsionPreload preload{""};
        Real phi0{"phi0", "Angle at rest [rad|deg]"};
        Real stiffness{"stiffness", "Torsional rate [N.m/rad]"};
    } linearSpring{"linearSpring", aboutAxis};
    TorsionTable nonLinearSpring{"nonLinearSpring", "stiffness", "Torsional rate over angle [N.m/rad]", 19};
    TorsionTable torqueCurveSpring{"torqueCurveSpring", "torque", "Torque over angle [N.m]", 20};
    Real torqueCurvePhi0{"torqueCurveSpring.phi0", "Angle at rest [rad|deg]"};
    Boolean ignoreTau0{"torqueCurveSpring.ignoreTau0", "=true to ignore the preload", parameter(false)};

    void rateTable();
    void torqueCurve();
    void rate();

private:
    double preloadOf(int law) const { return uses(law) ? tau0 : 0.0; }
};

// Damper of the bar. It has a preload and damping at the start only.
struct TorsionDamper : Component {
    using Component::Component;

    Boolean useNaturalAngle{"useNaturalAngle", "=true if the angle at rest is used, else tau0",
                            parameter(false)};
    Real tau0{"tau0", "Torque preload [N.m]", parameter(0)};
    Boolean initialDamping{"initialDamping", "=true to damp the start", parameter(false)};
    Real damping_start{"damping_start", "Damping at the start [N.m.s/rad]", parameter(0)};
    Real decayTime{"decayTime", "Time until the damping at the start has faded [s]", parameter(1)};
};

// Loop of a drop link, rod 1, and a lever of the bar, rod 2.
struct DropLink : TwoRodLoop {
    DropLink(const Name& name, const LoopRelations& relations, const Given& shim);

    RealVector nAdjust_1{"nAdjust_1", "Direction in which the drop link is adjusted [1]"};

    // displayed
    Colour cylinderColour{"rod1.cylinderColour", "Colour of universal joint cylinders"};
};

// Torsion bar across the car with a lever at each end. A drop link joins each lever to the rocker of its
// side.
struct AntiRollBar : Component {
    AntiRollBar(const Name& name, const RearInboardSuspension& suspension);
    const RearInboardSuspension& suspension;

    // points, resolved in chassisFrame
    RealVector r0RP_L{"r0RP_L", "Left rocker pivot [m]"};
    RealVector r0RP_R{"r0RP_R", "Right rocker pivot [m]"};
    RealVector r0ARBDL_L{"r0ARBDL_L", "Left drop link on its rocker [m]"};
    RealVector r0ARBDL_R{"r0ARBDL_R", "Right drop link on its rocker [m]"};
    RealVector r0ARBL_L{"r0ARBL_L", "Left drop link on its lever [m]"};
    RealVector r0ARBL_R{"r0ARBL_R", "Right drop link on its lever [m]"};
    RealVector r0ARBTB_L{"r0ARBTB_L", "Left end of the torsion bar [m]"};
    RealVector r0ARBTB_R{"r0ARBTB_R", "Right end of the torsion bar [m]"};

    // given
    Real shim_12{"shim_12", "Shim of the drop link length [m]", parameter(0)};
    Real fAntiRoll_L{"fAntiRoll_L", "Initial estimate of the left arm's force [N]"};
    Real fAntiRoll_R{"fAntiRoll_R", "Initial estimate of the right arm's force [N]"};
    Boolean manualOverride{"manualOverride", "=true overrides the selection of the solution"};

    // displayed
    Real diameter{"diameter", "Diameter of links [m]"};
    Colour colour{"colour", "Colour of links"};
    Colour jointColour{"jointColour", "Colour of joints"};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light"};

    // components
    FixedTranslation toDropLink_L{"toDropLink_L"};
    FixedTranslation toDropLink_R{"toDropLink_R"};
    FixedTranslation lever1{"lever1"};
    FixedTranslation lever2{"lever2"};
    FixedTranslation lever3{"lever3"};
    FixedTranslation lever4{"lever4"};
    DropLink jointUPSPR;     // left: lever against the other lever
    DropLink jointUPSPR1;    // right: lever against the chassis
    Bar toARBPivot{"toARBPivot"};
    TorsionSpring spring{"springDamperWithDisconnect.spring"};
    TorsionDamper damper{"springDamperWithDisconnect.damper"};

    void pointsAndLooks();
    void levers();
    void leftJoint();
    void rightJoint();
    void pivot();
    void dropLinks();    // their lengths and axes
    void displaySizes();

    void start() {    // first guesses
        jointUPSPR.revolute.w.der = -spring.z_rel_start;
        jointUPSPR.rod1.f_rod = fAntiRoll_L;
        jointUPSPR1.rod1.f_rod = fAntiRoll_R;
    }

private:
    void joint(DropLink& link, const RealVector& rocker, const RealVector& onRocker,
               const RealVector& onLever) const;
    void dropLink(DropLink& link, const RealVector& onRocker, const RealVector& onLever) const;
};
