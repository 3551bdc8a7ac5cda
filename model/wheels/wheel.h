/*
 * Holds the data, state and results of one wheel and joins rim, belt, contact, tyre and
 * aerodynamics to it. The given values lead to the computed ones through dependentParameters,
 * after which startValues sets the first angular velocity. In motion, move, applyForces and spin
 * build on each other: contact, then forces, then rotation. beltOn and load connect the wheel with
 * its carrier, one taking the carrier's acceleration to the belt and the other returning the force
 * and torque that the wheel needs there. Many results are members with full names of their own, so
 * that wheel_names.cpp can give them further names.
 */
#pragma once
#include "control_bus.h"
#include "mechanics/frame.h"
#include "mechanics/orientation_rates.h"
#include "mechanics/system_mass.h"
#include "wheels/contact.h"
#include "wheels/rim.h"
#include "wheels/tyre_belt.h"
#include "wheels/tyre_forces.h"
#include "wheels/wheel_aerodynamics.h"

struct Atmosphere;
struct Brake;

// Wheel with tyre. Its carrier moves with the suspension; the x axis is the axle.
struct Wheel : Component {
    // Odd numbers are on the left.
    Wheel(const Name& name, const World& world, WheelBus& bus, int number);
    // World and bus are held by reference and have to outlive the wheel.
    const World& world;
    WheelBus& bus;
    const bool left;

    // given
    Settled settled;
    // Other sizes follow from these three numbers in radii, so a change takes effect with the next
    // dependentParameters.
    RealVector tyreSize{"tyreSize", "Width [mm], height per width [%] and rim diameter [inch]",
                        parameter(180, 55, 13)};
    Real mRim{"mRim", "Mass of rim [kg]", parameter(3.5)};
    Real mTyre{"mTyre", "Mass of tyre [kg]", parameter(3)};
    Real mBelt{"mBelt", "Mass of tyre belt [kg]", parameter(2)};
    Real IRim_xx{"IRim_xx", "Moment of inertia of rim about the axis [kg.m2]", parameter(2)};
    Real IRim_yy{"IRim_yy", "Moment of inertia of rim across the axis [kg.m2]", parameter(1)};
    Real ITyre_xx{"ITyre_xx", "Moment of inertia of tyre about the axis [kg.m2]", parameter(0.736)};
    Real ITyre_yy{"ITyre_yy", "Moment of inertia of tyre across the axis [kg.m2]", parameter(0.391)};
    Real IBelt_xx{"IBelt_xx", "Moment of inertia of tyre belt about the axis [kg.m2]", parameter(0.5698)};
    Real IBelt_yy{"IBelt_yy", "Moment of inertia of tyre belt across the axis [kg.m2]", parameter(0.3519)};
    // Below 1 because a loaded tyre rolls on a smaller radius than its unloaded one; 0.972 *
    // 0.2641 m gives 0.2567 m.
    Real rollingRadius{"rollingRadius", "Radius per unloaded radius for the initial angular velocity [1]",
                       parameter(0.972)};
    Boolean pureSlipCalculation{"pureSlipCalculation", "=true to neglect the effects of combined slip",
                                parameter(false)};
    Colour colour{"colour", "Colour of rim", parameter(155, 155, 155)};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", parameter(0.7)};

    // computed
    Real v_start{"v_start", "Initial velocity [m/s]"};
    Real width{"width", "Width of tyre [m]"};
    Real rRim{"rRim", "Radius of rim [m]"};
    Real rUnloaded{"rUnloaded", "Radius of unloaded tyre [m]"};
    // At 0.2567 m a car with 20 m/s starts with about 77.9 rad/s.
    Real rStart{"rStart", "Radius of tyre for the initial angular velocity [m]"};
    Kept reciprocalRadius;    // 1/rStart
    // With the default values 3.5 + 3 = 6.5 kg.
    Real m{"m", "Mass of rim and tyre [kg]"};
    // Taken from the tyre data in tyre(); a value set here before is overwritten.
    Real inflationPressure{"inflationPressure", "Inflation pressure [Pa]"};

    // components
    Moving moving;
    SystemMass systemMass{"systemMass"};
    // Another name for the frame inside systemMass, which therefore has to be declared above it.
    Frame& carrier = systemMass.frame_resolve;
    // The rim gets the wheel while this is still being built: members above this line exist by
    // then, those below do not.
    Rim rim{"rim", *this};
    struct ForceApplication : Component {
        using Component::Component;
        struct ForceAndTorque : Component {
            using Component::Component;
            // Force and torque are stored with the sign opposite to f_1 and t_1 once these are
            // turned into the carrier's axes. The torque about the axle is 0 here and goes into
            // beltFlangeTorque.
            CutLoad frame_b{"frame_b"};    // what the road does to the tyre
            Real N_to_m{"N_to_m", "Scaling of force arrows [N/m]"};
            Real Nm_to_m{"Nm_to_m", "Scaling of torque arrows [N.m/m]"};
            RealVector f_in_m{"f_in_m", "Lengths of the arrows that show the force [m]"};
            // The first element stays 0, as frame_b has no torque about the axle; arrows sets the
            // other two.
            RealVector t_in_m{
                "t_in_m", "Lengths of the arrows that show the torque [m]", {0, computed(), computed()}};

            void arrows();
        } forceAndTorque{"forceAndTorque"};
        struct ResolveForcesAndTorques : Component {
            using Component::Component;
            // press sets the upward element before it asks for the slip forces.
            RealVector f_1{"f_1", "Force of the road on the tyre: forward, left and up [N]"};
            RealVector t_1{"t_1", "Torque of the road on the tyre, resolved alike [N.m]"};
            // The same vector as r_0 in other axes. handOn computes this one, because the torque
            // needs it, and show computes r_0.
            RealVector r{"r",
                         "Vector from the contact point to the wheel's centre, resolved in its carrier [m]"};
            RealVector r_0{
                "r_0", "Vector from the contact point to the wheel's centre, resolved in world frame [m]"};
            RealOrientation R{"R"};    // of the carrier against the road
        } resolveForcesAndTorques{"resolveForcesAndTorques"};
        Colour color{"forceXYZ.color", "Colour of arrows", parameter(0, 128, 0)};
        ForceArrow forceXYZ{"forceXYZ", 0.03, {color, color, color}, parameter(1000)};
    } forceApplication{"forceApplication"};
    TyreBelt tyreBelt{"tyreBelt", *this};
    Contact contact;
    TyreForces tyreForces;
    WheelAerodynamics aerodynamics{"aerodynamics"};
    // Set by Wheel::air and read by load and show, so air has to run before both.
    struct Summary : Component {    // forces of the air along the axes of the carrier
        using Component::Component;
        Real fDrag{"fDrag", "Force of the air along the axle [N]"};
        Real fLat{"fLat", "Force of the air along the wheel [N]"};
        Real fLift{"fLift", "Force of the air upwards [N]"};
    } summary{"summary"};

    // motion and forces
    RealVector beltAcceleration{"tyreBelt.beltMass.internal.a_0",
                                "Acceleration of the belt's frame, resolved in world frame [m/s2]"};
    RealVector beltForce{"tyreBelt.beltMass.internal.bearingFrame.f", cutForce};
    RealVector beltTorque{"tyreBelt.beltMass.internal.bearingFrame.t", cutTorque};
    // What the belt and the road's force ask of the offset, with the sign reversed; load stores
    // it.
    CutLoad offset_a{"rim.offset.fixedTranslation.frame_a"};
    // The force needs no second variable, since it is the same at both ends of the offset but for
    // its sign.
    RealVector offset_b{"rim.offset.fixedTranslation.frame_b.t", cutTorque};
    CutLoad rimCut{"rim.mass.internal.bearingFrame"};

    // The negative of the road's torque about the axle. handOn sets it and spin uses it.
    Real beltFlangeTorque{"forceApplication.beltFlange.flange.tau",
                          "Torque about the axle that the wheel needs against the road [N.m]"};
    static constexpr const char* flangeTorque = "Torque that turns the part about the axle [N.m]";
    Real beltTurns{"tyreBelt.beltMass.flange_a.flange.tau", flangeTorque};
    Real rimTurns{"rim.mass.flange_a.flange.tau", flangeTorque};
    // Contains the brake's torque and what disc and rim take for their own acceleration, but not
    // the belt's share.
    Real rimFlangeTorque{"rim.rimFlange.flange.tau", "Torque from hub and brake to the rim [N.m]"};
    Real hubFlangeTorque{"hubFlange.flange.tau", "Torque from the hub to the wheel [N.m]"};
    CutLoad hubCut{"hubFlange.bearingFrame"};
    CutLoad rimHubCut{"rim.hubFlange.bearingFrame"};

    // The accelerations at the hub are taken from the brake's caliper, and the signals of the tyre
    // are named at the end.
    void nameJoints(const Brake& brake, const FrameRates& ofCarrier);    // once the wheel is on its carrier

    // Has to run before startValues, which uses the angular velocity computed here.
    void dependentParameters(double velocity);
    void startValues(const Road& road);

    // motion
    void check() const;
    void move(ModelCallArguments& call, const Road& road);    // the place and speed of its contact
    // Needs the contact from move and runs press, handOn and air in this order.
    void applyForces(const Road& road, const Atmosphere& atmosphere);
    void press(const Road& road);    // load and slip forces
    void handOn();                   // to the carrier
    void air(const Atmosphere& atmosphere);
    void changeStates();
    // Needs beltFlangeTorque from applyForces and the brake's torque; calls turnHub itself.
    void spin(Brake& brake);    // of a wheel without drive
    // Whoever sets the acceleration of the wheel without spin has to set rimTurns, rimFlangeTorque
    // and discTurns before this call.
    void turnHub(Brake& brake);
    void publish(const Road& road);
    // Uses the angular acceleration of the rim, so this has to be known by then.
    void show(const Vector& der_w);    // behind its carrier's
    void weigh();

    // The belt's acceleration from that of the carrier.
    template <class T> Vector3<T> beltOn(const FrameAcceleration<T>& itsCarrier) const {
        return acceleration(carrier, itsCarrier, -1 * rim.offset.fixedTranslation.r);
    }
    // What belt, tyre, rim and air need at the carrier.
    template <class T> Load<T> load(const FrameAcceleration<T>& itsCarrier, const Vector3<T>& belt);

private:
    // Has to run before tyre(), which passes the radii and the width on.
    void radii();
    void tyre();
};

// Adds up from the outside inwards: the belt with the road's load, moved along the offset to the
// carrier, then the rim, then the air. The belt's acceleration has to be the one that beltOn gives
// for the same carrier. On the way the loads at the cuts are stored for the names.
template <class T> Load<T> Wheel::load(const FrameAcceleration<T>& itsCarrier, const Vector3<T>& belt) {
    const double spin = rim.mass.w;
    const Load<T> ofBelt =
        loadOf(tyreBelt.beltMass, spin, carrier.R, FrameAcceleration<T>{belt, itsCarrier.z_a});
    store(beltForce, ofBelt.f);
    store(beltTorque, ofBelt.t);

    // The torque about the axle turns the wheel.
    const CutLoad& road = forceApplication.forceAndTorque.frame_b;
    // The torque's first element is left out explicitly, since spin already accounts for what acts
    // about the axle.
    const Load<T> tyre = ofBelt + Load<double>{road.f, {0, road.t.y, road.t.z}};
    store(offset_a, -tyre);
    // Moving the load to the carrier changes its torque but not its force.
    const Load<T> ring = tyre.at(-1 * rim.offset.fixedTranslation.r);
    store(offset_b, ring.t);
    // The sums above are what the parts need, while this is what the air gives, so it is
    // subtracted. The torque was stored as a reaction and gets its sign back first.
    const Load<double> air{{summary.fDrag, summary.fLat, summary.fLift}, -1 * aerodynamics.torque};
    return ring + store(rimCut, loadOf(rim.mass, spin, carrier.R, itsCarrier)) - air;
}

// The values of this car.
void designWheel(Wheel& wheel);
