#pragma once
#include "mechanics/force_element.h"
#include "mechanics/joint_shapes.h"

struct Joint;
struct RearInboardSuspension;
struct RigidBody;

// The preload of a law. Only the one that is used takes it.
struct TorsionPreload : Component, Settled {
    using Component::Component;

    Boolean useNaturalAngle{"useNaturalAngle", "=true if phi0 is used, else tau0", parameter(false)};
    Real tau0{"tau0", "Torque preload [N.m]"};

    operator double() const { return useNaturalAngle ? 0.0 : tau0; }
};
struct TorsionTable : ForceTable<3> {
    TorsionTable(const Name& name, int law, const Table& table)
        : ForceTable(name, law, springAboutAxis, table) {}
    TorsionPreload preload{""};
};

// The laws of the bar's torsion.
struct TorsionSpring : ForceLaws {
    explicit TorsionSpring(const Name& name)
        : ForceLaws(name, springAboutAxis,
                    {.characteristic = {.min = 1, .max = 4},
                     .derivativeMethod = {.min = 1, .max = 5},
                     .extrapolationMethod = {.min = 1, .max = 4}}) {}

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
        explicit LinearSpring(const Name& name) : ForceElement(name, 1, springAboutAxis) {}
        TorsionPreload preload{""};
        Settled settled;
        Real phi0{"phi0", "Angle at rest [rad|deg]"};
        Real stiffness{"stiffness", "Torsional rate [N.m/rad]"};
    } linearSpring{"linearSpring"};
    TorsionTable nonLinearSpring{
        "nonLinearSpring", 2, {"stiffness", "Torsional rate over angle [N.m/rad]", "id_1", 19}};
    TorsionTable torqueCurveSpring{"torqueCurveSpring", 3, {"torque", "Torque over angle [N.m]", "id_1", 20}};
    Settled settled;
    Real torqueCurvePhi0{"torqueCurveSpring.phi0", "Angle at rest [rad|deg]"};
    Boolean ignoreTau0{"torqueCurveSpring.ignoreTau0", "=true to ignore the preload", parameter(false)};
    Real phiPreload{"torqueCurveSpring.phiPreload", "Twist that gives the preload [rad|deg]"};
    Moving moving;
    Real currentRate{"nonLinearSpring.c", "Current torsional rate [N.m/rad]"};
    Real curveRate{"torqueCurveSpring.c", "Current torsional rate [N.m/rad]"};
    Real torque{"flange_a.tau", "Torque of all laws [N.m]"};
    Real reaction{"flange_b.tau", "Torque on flange_b [N.m]"};
    Real tau{"tau", "Torque between both flanges, counted at each [N.m]"};

    void dependentParameters();
    void preload();    // for the torque curve, behind its table
    double twist(const Real& phi, double w, double time);
    void show(const Real& phi);

private:
    void handOver(ForceElement& element, TorsionPreload& preload);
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
    Real startTorque{"tauInit", "Torque of the damping at the start [N.m]"};
    Real torque{"flange_a.tau", "Torque on flange_a [N.m]"};

    double twist(double w, double time);
};

// Loop of a drop link, rod 1, and a lever of the bar, rod 2.
struct DropLink : TwoRodLoop {
    DropLink(const Name& name, const LoopRelations& relations, const Given& shim);

    Settled settled;
    RealVector nAdjust_1{"nAdjust_1", "Direction in which the drop link is adjusted [1]"};

    // motion
    Moving moving;
    VectorWithDer leverEnd{"rod2.frame_b.r_0",
                           "End of the lever without its shim, resolved in world frame [m]"};
    PointAcceleration onRocker{"relativeSensor.relativePosition.frame_b.r_0"};
    Elements<2, 3> shimTorque{"rod2.frame_b.t", cutTorque};

    // displayed
    Displayed displayed;
    Colour cylinderColour{"rod1.cylinderColour", "Colour of universal joint cylinders"};

    // From a point on the rocker, which carries it, to the end of the lever. The lever turns with half a bar.
    void aim(const Frame& rocker, const Vector& start, const Frame& half);
    void move(const Frame& rocker, const Frame& half);    // the link's own frame
    void accelerate(const RigidBody& rocker, const Frame& half, const FrameAcceleration<double>& ofHalf);
    // The force along the rod is positive when it is pressed. Returns what it does to the half of the bar.
    Load<double> push(double force, const Frame& rocker, const Frame& half);
};

// Torsion bar across the car with a lever at each end. A drop link joins each lever to the rocker of its
// side.
struct AntiRollBar : Component {
    AntiRollBar(const Name& name, const RearInboardSuspension& suspension);
    const RearInboardSuspension& suspension;
    const Frame& chassis;
    const RigidBody &leftRocker, &rightRocker;

    // points, resolved in chassisFrame
    Settled settled;
    RealVector r0RP_L{"r0RP_L", "Left rocker pivot [m]"};
    RealVector r0RP_R{"r0RP_R", "Right rocker pivot [m]"};
    RealVector r0ARBDL_L{"r0ARBDL_L", "Left drop link on its rocker [m]"};
    RealVector r0ARBDL_R{"r0ARBDL_R", "Right drop link on its rocker [m]"};
    RealVector r0ARBL_L{"r0ARBL_L", "Left drop link on its lever [m]"};
    RealVector r0ARBL_R{"r0ARBL_R", "Right drop link on its lever [m]"};
    RealVector r0ARBTB_L{"r0ARBTB_L", "Left end of the torsion bar [m]"};
    RealVector r0ARBTB_R{"r0ARBTB_R", "Right end of the torsion bar [m]"};

    // given
    Real shim_12{"shim_12", "Shim of the left drop link's length [m]", parameter(0)};
    Real fAntiRoll_L{"fAntiRoll_L", "Initial estimate of the left arm's force [N]"};
    Real fAntiRoll_R{"fAntiRoll_R", "Initial estimate of the right arm's force [N]"};
    Boolean manualOverride{"manualOverride", "=true overrides the selection of the solution"};

    // displayed
    Displayed displayed;
    Real diameter{"diameter", "Diameter of links [m]"};
    Real relativeJointSize{"relativeJointSize", "Size of joints against the diameter of links [1]",
                           parameter(1.1)};
    Colour colour{"colour", "Colour of links"};
    Colour jointColour{"jointColour", "Colour of joints"};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light"};

    // components
    Moving moving;
    const Paint paint{sameAs(colour), sameAs(specularCoefficient)};
    static constexpr BarGiven shifted{.r_shape = parameter(0)};
    FixedTranslation toDropLink_L{"toDropLink_L", leftRocker.frame_a, paint, shifted};
    FixedTranslation toDropLink_R{"toDropLink_R", rightRocker.frame_a, paint, shifted};
    DropLink jointUPSPR;     // left: lever against the other lever
    DropLink jointUPSPR1;    // right: lever against the chassis
    Bar toARBPivot{"toARBPivot"};
    TorsionSpring spring{"springDamperWithDisconnect.spring"};
    TorsionDamper damper{"springDamperWithDisconnect.damper"};

    // Both halves turn about the middle, the right one against the chassis and the left one against the
    // right.
    VectorWithDer2 middle{"jointUPSPR.relativeSensor.relativePosition.frame_a.r_0",
                          "Middle of the bar, resolved in world frame [m]"};
    RealOrientation rightLever{"lever3.frame_a.R"}, leftLever{"lever1.frame_a.R"};
    Frame rightHalf{"jointUPSPR1.frame_ib"}, leftHalf{"jointUPSPR.frame_ib"};
    RealVector rightAcceleration{Label("lever3.frame_b.R.w").der(1), frameTurning},
        leftAcceleration{Label("lever1.frame_b.R.w").der(1), frameTurning};

    // forces; rockers and chassis feel the opposite
    Real arbTorque{"springDamperWithDisconnect.flange_a.tau", "Torque of the bar [N.m]"};
    Real bearing{"jointUPSPR.bearing.tau", "Torque on the joint between both halves [N.m]"};
    CutLoad leftRockerFrame{"leftRockerFrame"}, rightRockerFrame{"rightRockerFrame"};
    CutLoad chassisFrame{"chassisFrame"};
    CutLoad pivotCut{"jointUPSPR1.frame_b"}, betweenHalves{"jointUPSPR1.frame_ib"};
    RealVector rightLeverTorque{"jointUPSPR1.rod2.frame_a.t", cutTorque};
    Real barTorque{"springDamperWithDisconnect.tau", "Torque between both flanges, counted at each [N.m]"};

    // ends of the levers
    static constexpr const char* leverEnd = "Position of frame_b, resolved in world frame [m]";
    RealVector lever1End{"lever1.frame_b.r_0", leverEnd}, lever2End{"lever2.frame_b.r_0", leverEnd};
    RealVector lever3End{"lever3.frame_b.r_0", leverEnd}, lever4End{"lever4.frame_b.r_0", leverEnd};

    FixedTranslation lever1{"lever1", {jointUPSPR.rod1.r0_b, leftLever}, paint, shifted};
    FixedTranslation lever2{"lever2", {lever1End, leftLever}, paint, shifted};
    FixedTranslation lever3{"lever3", {jointUPSPR1.rod1.r0_b, rightLever}, paint, shifted};
    FixedTranslation lever4{"lever4", {lever3End, rightLever}, paint, shifted};
    LoopShapes leftShapes{"jointUPSPR",
                          jointUPSPR,
                          {leftRocker.frame_a.R, leftHalf, rightHalf.R, jointUPSPR.leverEnd},
                          jointUPSPR.nAdjust_1};
    LoopShapes rightShapes{"jointUPSPR1",
                           jointUPSPR1,
                           {rightRocker.frame_a.R, rightHalf, chassis.R, jointUPSPR1.leverEnd},
                           jointUPSPR1.nAdjust_1};

    void dependentParameters();

    void startValues() {    // first guesses
        jointUPSPR.revolute.w.der = -spring.z_rel_start;
        jointUPSPR.rod1.f_rod = fAntiRoll_L;
        jointUPSPR1.rod1.f_rod = fAntiRoll_R;
    }

    // The right half carries the left one, whose place gives the twist and all forces.
    void twist(double time, Branch choice = Branch::known);
    void moveDropLinks();    // and checks their directions
    void accelerate(const FrameAcceleration<double>& ofChassis);
    void show();

    void nameJoints(const Joint& chassis);

private:
    void pointsAndLooks();
    void leversAndJoints();
    void dropLinks();    // their lengths and axes
    void placeRight(Branch choice);
    void placeLeft(Branch choice);
    void move();
    void push();
    void joint(DropLink& link, const RealVector& rocker, const RealVector& onRocker,
               const RealVector& onLever) const;
    void dropLink(DropLink& link, const RealVector& onRocker, const RealVector& onLever) const;
    void nameLevers();
    void nameTorsion();
};
