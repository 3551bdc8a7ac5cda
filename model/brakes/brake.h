#pragma once
#include "mechanics/body_shape.h"
#include "mechanics/cut_load.h"
#include "mechanics/orientation_rates.h"
#include "mechanics/turning_shapes.h"

struct Brakes;
struct SuspensionLinkage;
struct Wheel;

// Friction between disc and pads. It sticks elastically up to the deflection z_max.
struct BrakeFriction : Component {
    using Component::Component;

    // given
    Real mue{"mue", "Friction coefficient [1]", parameter(1)};
    Real cgeo{"cgeo", "Geometry and clamping factor [m]", parameter(1)};
    Real c{"c", "Contact stiffness [N.m/rad]", parameter(100'000)};
    Real d{"d", "Damping in the elastic region [N.m.s/rad]", parameter(10'000)};
    Real d_viscous{"d_viscous", "Viscous friction coefficient [N.m.s/rad]", parameter(0)};
    Real tau_max{"tau_max", "Maximum torque [N.m]"};

    // the friction element
    struct Element : Component {
        using Component::Component;
        Settled settled;
        Real mue{"mue", "Friction coefficient [1]"};
        Real cgeo{"cgeo", "Geometry and clamping factor [m]"};
        Real c{"c", "Contact stiffness [N.m/rad]"};
        Real d{"d", "Damping in the elastic region [N.m.s/rad]"};
        Real d_viscous{"d_viscous", "Viscous friction coefficient [N.m.s/rad]"};
        Real z_max{"z_max", "Maximum elastic deflection [rad]"};
        Moving moving;
        RealWithDer z{"z", "Elastic deflection [rad]", state()};
        Real phi_rel{"phi_rel", "Angle of the caliper's mount against the disc [rad|deg]"};
        Real w_rel{"w_rel", "Angular velocity of the caliper's mount against the disc [rad/s]"};
        Real tau_max{"tau_max", "Torque at which the brake slips [N.m]"};
        Real slipAngle{"w", "Angle without the elastic deflection [rad|deg]"};

        void start(const Real& force, const OwnRelations<3>& relations);
        double torque(double force);
    } friction{"friction"};
    Real lossPower{"lossPower", "Power that turns into heat [W]"};

    void dependentParameters(double maximumTorque);
};

// Disc that takes up the heat of braking.
struct BrakeDisc : RigidShaft {
    explicit BrakeDisc(const Name& name)
        : RigidShaft(name, {.innerDiameter = computed(),
                            .stateSelect = constant(StateSelect::byDefault),
                            .inSystem = true}) {}

    Settled settled;
    Real T{"T", "Initial temperature [K|degC]"};
    Real SpecificHeat{"SpecificHeat", "Specific heat capacity [J/(kg.K)]"};
};

// Caliper on the wheel carrier, shown as a block that clasps the disc.
struct BrakeCaliper : BodyShape {
    BrakeCaliper(const Name& name, const Colour& colour, const Real& reflection);

    // displayed
    Boolean animateInertia{"animateInertia", "=true to show the inertia frame", parameter(false)};
    Boolean bodyAnimateInertia{"body.animateInertia", "=true to show the inertia frame"};
};

// What the hub of a wheel takes from its brake, in the axes of the carrier.
struct BrakeHub : Component {
    using Component::Component;
    CutLoad bearingFrame{"bearingFrame"};
    Real torque{"flange.tau", "Torque from the hub to the brake about the axle [N.m]"};
};

// Which wheel a brake belongs to, the first of three relations that tell how it starts, its line with the
// gain from there to its force, and what its wheel and its hub know of it.
struct BrakeConnection {
    bool left;
    int relation;
    const Real &line, &gain;
    Real& force;
    Real& torque;
    BrakeHub& hub;
};

// Disc brake of one wheel. Its data are in the axes of the hub: x along the spin axis, away from the car.
struct Brake : Component {
    Brake(const Name& name, const Brakes& brakes, const BrakeConnection& connection);
    const Brakes& brakes;
    const BrakeConnection connection;
    const OwnRelations<3> relation = connection.relation;

    // given
    Boolean leftWheel;
    Real thickness{"thickness", "Thickness of disc [m]", parameter(0.012)};
    Real outerDiameter{"outerDiameter", "Usable outer diameter of disc [m]", parameter(0.25)};
    Real innerDiameter{"innerDiameter", "Usable inner diameter of disc [m]", parameter(0.15)};
    Real mDisc{"mDisc", "Mass of disc [kg]", parameter(0.5)};
    Real rCM{"rCM", "Centre of mass of disc, from its middle along the spin axis [m]", parameter(0)};
    Real IDisc_xx{"IDisc_xx", "Moment of inertia of disc about the spin axis [kg.m2]", parameter(0.1)};
    Real DiscSpecificHeat{"DiscSpecificHeat", "Specific heat capacity of disc [J/(kg.K)]", parameter(440)};
    Real T_start{"T_start", "Initial temperature of disc [K|degC]", parameter(293.15, {.nominal = 300})};
    RealVector rCaliper{"rCaliper", "Vector from wheel centre to the caliper's force reaction point [m]",
                        parameter(0)};
    Real mCaliper{"mCaliper", "Mass of caliper [kg]", parameter(1)};
    Real ICaliper_11{"ICaliper_11", "(1,1) element of caliper's inertia tensor [kg.m2]", parameter(0.001)};
    Real ICaliper_22{"ICaliper_22", "(2,2) element of caliper's inertia tensor [kg.m2]", parameter(0.001)};
    Real ICaliper_33{"ICaliper_33", "(3,3) element of caliper's inertia tensor [kg.m2]", parameter(0.001)};
    Real ICaliper_21{"ICaliper_21", "(2,1) element of caliper's inertia tensor [kg.m2]", parameter(0)};
    Real ICaliper_31{"ICaliper_31", "(3,1) element of caliper's inertia tensor [kg.m2]", parameter(0)};
    Real ICaliper_32{"ICaliper_32", "(3,2) element of caliper's inertia tensor [kg.m2]", parameter(0)};
    RealVector n_x{"n_x", "x axis of the caliper's principal moments of inertia [1]", parameter(1, 0, 0)};
    RealVector n_y{"n_y", "y axis of the caliper's principal moments of inertia [1]", parameter(0, 1, 0)};
    Real IDisc_yyShare{"IDisc_yyShare",
                       "Moment of inertia of disc across the spin axis per that about it [1]",
                       parameter(0.5)};

    // displayed
    Colour colourCaliper{"colourCaliper", "Colour of caliper", parameter(255, 0, 0)};
    Real reflectionCaliper{"reflectionCaliper", "Reflection of ambient light by the caliper", parameter(0.7)};
    Real lengthCaliper{"lengthCaliper", "Length of caliper per diameter of disc [1]", parameter(0.3)};
    Real widthCaliper{"widthCaliper", "Width of caliper per thickness of disc [1]", parameter(1.5)};
    Real heightCaliper{"heightCaliper", "Height of caliper per diameter of disc [1]", parameter(0.9)};
    Real besideDisc{"besideDisc", "Place of caliper along the axle per thickness of disc [1]",
                    parameter(0.55)};
    Real aroundDisc{"aroundDisc", "Place of caliper off the axle per diameter of disc [1]", parameter(0.55)};

    // computed
    Real IDisc_yy{"IDisc_yy", "Moment of inertia of disc across the spin axis [kg.m2]"};
    RealVector rCaliper_CM{"rCaliper_CM", "Vector from wheel centre to the caliper's centre of mass [m]"};

    // components
    BrakeFriction brake{"brake"};
    RealWithDer phi_b{"torqueReaction.flange_b.phi", "Angle of the caliper's mount [rad|deg]", state()};
    Real phi_frame{"torqueReaction.phi_frame", "Angle of the wheel carrier [rad|deg]"};
    VectorWithDer reactionPoint{"torqueReaction.frame_a.r_0",
                                "Force reaction point of the caliper, resolved in world frame [m]"};
    VectorWithDer discEnd{"disc.shaftLength.fixedTranslation.frame_b.r_0",
                          "End of the disc, resolved in world frame [m]"};
    BrakeDisc disc{"disc"};
    BrakeCaliper caliper{"caliper", colourCaliper, reflectionCaliper};
    ShaftShapes discShapes{"disc.shaftLength", caliper.body.frame_a, disc.shaftLength};

    // motion and forces
    Real discTurns{"disc.flange_a.flange.tau", "Torque that turns the disc [N.m]"};
    CutLoad discCut{"disc.body.internal.bearingFrame"};
    RealVector caliperForce{"caliper.frame_a.f", cutForce};
    RealVector caliperTorque{"caliper.body.frame_a.t", cutTorque};
    Real caliperTorque_x{Label("caliper.frame_a.t").element(1), cutTorque};    // with that of braking
    BrakeHub& hub = connection.hub;

    // once the brake is on its carrier
    void nameJoints(const Wheel& wheel, const SuspensionLinkage& linkage);

    void dependentParameters();

    // Between the wheel carrier and the wheel.
    void start(const SuspensionLinkage& linkage, const Wheel& wheel);
    void applyForces(const SuspensionLinkage& linkage, const Wheel& wheel);
    void show(const Wheel& wheel);

    // What caliper and disc need at the carrier. The disc turns with the wheel.
    template <class T> Load<T> load(const FrameAcceleration<T>& carrier, double spin);

private:
    void discShaft();
    void caliperBody();
    void slide(const SuspensionLinkage& linkage, const Wheel& wheel);

    // From the axes of the hub to those of the car.
    double onItsSide(double x) const { return leftWheel ? x : -x; }
    Vector onItsSide(const RealVector& v) const { return {onItsSide(v.x), v.y, v.z}; }
};

template <class T> Load<T> Brake::load(const FrameAcceleration<T>& carrier, double spin) {
    const Load<T> ofCaliper = loadOf(caliper.body, carrier);
    store(caliperForce, ofCaliper.f);
    store(caliperTorque, ofCaliper.t);
    const Load<T> ofDisc = store(discCut, loadOf(disc.body, spin, caliper.body.frame_a.R, carrier));
    return ofCaliper + ofDisc - Load<double>{{0, 0, 0}, {connection.torque, 0, 0}};
}
