/*
 * Joins block, crank, flywheel, burning, friction and starter into one engine, and turns unknown
 * accelerations into a torque balance and a load on the chassis. accelerate gives the flywheel's
 * acceleration from sa, torqueLeftOver tells how far the torques are from balance, and load sums
 * block and flywheel at the chassis' origin. These templates carry the unknowns as T and store
 * results on the way, while the torques from burn enter as plain numbers and must be set before.
 * Inside, loads are in powertrain axes with x along the crank; load returns them in chassis axes.
 */
#pragma once
#include "engine/engine_block.h"
#include "engine/engine_friction.h"
#include "engine/engine_maps.h"
#include "engine/starter_motor.h"
#include "mechanics/cut_load.h"
#include "mechanics/flange_transform.h"
#include "mechanics/powertrain_axes.h"
#include "mechanics/turning_shapes.h"

// Engine behind the driver. It lies across the car.
struct Engine : Component {
    using Component::Component;

    SystemMass systemMass{"systemMass"};
    RealVector offsetVehicle{"offsetVehicle", "Position of the engine, resolved in chassisFrame [m]",
                             parameter(-1.2, -0.05, 0.02)};
    RealVector localOffset{"localXYZ.offset", "Position of the engine, resolved in chassisFrame [m]"};
    Real w_idling{"w_idling", "Lowest initial speed of the running engine [rad/s|rev/min]",
                  parameter(78.53981633974483)};    // 750 rev/min
    Real w_start{"w_start", "Initial speed [rad/s|rev/min]"};
    Boolean startIgnition{"startIgnition", "=true if the engine runs at the start"};
    Frame crankEnd{"transform_2.bendAngle.frame_a"};    // it holds the flywheel

    // components
    StarterMotor starterMotor{"starterMotor"};
    EngineBlock engineBlock{"engineBlock"};
    struct Flywheel : Component {
        // The body's frame never takes part in the spin: its rotation is set once here, and the
        // turning is kept apart in phi and w.
        explicit Flywheel(const Name& name) : Component(name) { rotatingBody.internal.R = nullRotation(); }
        Real m{"m", "Mass [kg]", parameter(6)};
        Real I_xx{"I_xx", "Moment of inertia about the crank's axis [kg.m2]", parameter(0.06)};
        Real I_yy{"I_yy", "Moment of inertia across the crank's axis [kg.m2]", parameter(0.03)};
        Boolean include3D{"include3D", "=true if the flywheel acts in three dimensions", constant(true)};
        // Set by Engine::startSpeed and copied into the state w by startValues, so a change after
        // that has no effect on the running speed.
        Real w_start{"w_start", "Initial speed [rad/s]"};
        Real length{"length", "Length of flywheel [m]", parameter(0.02)};
        Real diameter{"diameter", "Diameter of flywheel [m]", parameter(0.25)};
        Colour color{"color", "Colour of flywheel", parameter(155, 155, 155)};
        Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", parameter(0.7)};
        SpinningBody rotatingBody{
            "rotatingBody", {.r_CM = parameter(0.0), .products = parameter(0.0), .include3D = computed()}};
        RealVector v_0{"rotatingBody.v_0", "Velocity of the flywheel, resolved in world frame [m/s]"};
        RealVector a_0{"rotatingBody.internal.a_0",
                       "Acceleration of the flywheel, resolved in world frame [m/s2]"};
        // Holds the full torque, with the part about the crank's axis that the load on the bearing
        // leaves out.
        RealVector cut{"rotatingBody.internal.bearingFrame.t", cutTorque};
        Real torque{"flange_a.flange.tau", "Torque of the crank on the flywheel [N.m]"};
        // Covers the chassis' own turning about the crank as well as the change of w.
        Real torqueOfInertia{"rotatingBody.flange_a.flange.tau", "Torque that accelerates it [N.m]"};
    } flywheel{"flywheel"};
    EngineFriction friction{"friction"};
    EngineMaps engineMaps{"engineMaps"};
    FuelUsage fuelUsage{"fuelUsage"};
    FlangeTransform transform_1{"transform_1"};    // to the accessory drive
    FlangeTransform transform_2{"transform_2"};    // to the transmission
    RealOrientation turned{"transform_3.R_rel", acrossTheCar};
    Bar transform_3{"transform_3"};    // from the chassis' origin
    RealVector gearsetTorque{"transform_2.fixedRotation.frame_a.t",
                             "Torque of the turning gearset on the block, resolved in chassisFrame [N.m]"};
    PointAcceleration origin{"systemMass.frame_resolve.r_0"};    // of the chassis, as the gearbox has it

    // forces that carry the flywheel with the crank, the block, and all of the engine
    Elements<2, 3> crankTorque{"engineMaps.crankShaft.shaftLength.fixedTranslation.frame_b.t", cutTorque};
    RealVector bearingForce{"engineMaps.bearing.position.frame_b.f", cutForce};
    Elements<2, 3> bearingTorque{"engineMaps.bearing.position.frame_b.t", cutTorque};
    Real constraintTorque{Label("engineMaps.bearing.constraint.frame_b.t").element(1), cutTorque};
    CutLoad blockCut{"engineBlock.body.frame_a"};
    RealVector torque_b{"transform_3.frame_b.t", cutTorque};
    CutLoad mountCut{"transform_3.frame_a"};

    // displayed
    MarkerLooks flywheelMarker{"flywheel"}, crankMarker{"engineMaps.crankShaft"};
    // The initializers name crankEnd, flywheel and the marker, which therefore stand above:
    // members are built in the order of their declaration.
    ShaftShapes flywheelShapes{"flywheel.rotatingBody.internal",
                               "shaft",
                               crankEnd,
                               {.type = "cylinder",
                                .r_shape = {computed(), 0, 0},
                                .length = sameAs(flywheel.length),
                                .width = sameAs(flywheel.diameter),
                                .height = sameAs(flywheel.diameter)},
                               {sameAs(flywheel.color), sameAs(flywheel.specularCoefficient)},
                               &flywheelMarker};
    ShaftShapes crankShapes{"engineMaps.crankShaft.shaftLength", engineBlock.body.frame_a,
                            engineMaps.crankShaft.shaftLength, &crankMarker};
    BearingShapes bearingShapes{"engineMaps.bearing", engineBlock.body.frame_a, engineBlock.body.frame_a,
                                engineMaps.bearing};

    Real fuelCutOff{"summary.fuelCutOff", "=1 while no fuel comes [1]"};
    Real BSFC{"summary.BSFC", "Fuel per energy [kg/kJ]"};

    void dependentParameters(const World& world);
    void startValues();
    // At least as fast as an idling engine, or at rest without ignition.
    void startSpeed(double clutch, bool ignitionOn);
    void start(bool engineStart, const RealMatrix& chassis);

    void move(const RealMatrix& chassis, const RealMatrix& der_chassis);    // its mounts
    void burn(double throttle, double fuelCut, double noFuel);
    double fuelFlow(double torque);
    void changeStates(bool engineStart);
    void show(const Frame& chassis, double fuelFlow, double coolant);
    void weigh() { flywheel.rotatingBody.addTo(systemMass, crankEnd); }
    // The crank runs along x in powertrain axes, which is y in the chassis. With the default
    // offset and a crank of 0.5 m the end lies at (-1.2, 0.45, 0.02).
    Vector crankEndOnChassis() const { return localOffset + inChassis(Vector{engineMaps.crankLength, 0, 0}); }

    // The flywheel accelerates with its bearing's mount and by the slip in the bearing, which follows from
    // sa.
    template <class T> T accelerate(const T& sa, const T& mount);
    // The torque that is left over on the flywheel and must be zero. chassis is the chassis' own acceleration
    // about the crank, and output the torque on the clutch.
    template <class T> T torqueLeftOver(const T& sa, const T& der_w, const T& chassis, double output);

    // What it needs at the chassis' origin, from the acceleration there. der_w is that of the flywheel.
    template <class T>
    Load<T> load(const Frame& chassis, const FrameAcceleration<T>& a, const T& der_w, double output);

private:
    template <class T>
    Load<T> loadOfFlywheel(const Frame& chassis, const FrameAcceleration<T>& block, const Vector3<T>& z_a);
    void flywheelBody(const World& world);
    void shapes();
    void place(const Frame& chassis);
    void heat(double fuelFlow, double coolant);
    void loadBearing();
    void turnShapes();
};

// A locked bearing adds no slip, so the flywheel accelerates just as its mount does. Sliding
// forward with sa 16 and tau0_max 15, the slip is 1, and a mount at 0.2 gives 1.2 rad/s2.
template <class T> T Engine::accelerate(const T& sa, const T& mount) {
    BearingFriction& bearing = friction.bearingFrictionVariableInput;
    store(bearing.sa, sa);
    return store(friction.mountAcceleration, mount) + bearing.accelerate(sa);
}

// With 140 N.m on the shaft, 20 lost and 60 going to the clutch, 60 remain for the flywheel. An
// inertia of 0.06 kg.m2 at 1000 rad/s2 takes up just that, so the result is 0.06 * 1000 - (120 -
// 60) = 0.
template <class T> T Engine::torqueLeftOver(const T& sa, const T& der_w, const T& chassis, double output) {
    const T lost = friction.bearingFrictionVariableInput.torque(sa);
    // The friction's other side feels the opposite torque.
    store(friction.reaction, -1 * lost);
    const double given = friction.torqueOnShaft, inertia = flywheel.rotatingBody.internal.inertia.I_11;
    const T driving = store(flywheel.torque, given - lost);
    // w is measured against the chassis, so der_w alone goes into w.der, while the inertia resists
    // the sum of both accelerations.
    const T accelerating =
        store(flywheel.torqueOfInertia, inertia * (store(flywheel.rotatingBody.w.der, der_w) + chassis));
    return accelerating - (driving - output);
}

// It turns on its own: the crank gives it no torque about the axis.
template <class T> Load<T> Engine::loadOfFlywheel(const Frame& chassis, const FrameAcceleration<T>& block,
                                                  const Vector3<T>& z_a) {
    const Vector crank = engineMaps.crankShaft.shaftLength.fixedTranslation.r;
    // block is the acceleration at the block's frame, so the arm is the crank alone, without
    // localOffset. It is turned because the rotation in block is in chassis axes.
    const Vector3<T> a_0 = store(flywheel.a_0, acceleration(chassis, block, inChassis(crank)));
    Load<T> load = loadOf(flywheel.rotatingBody, flywheel.rotatingBody.w, inPowertrain(chassis.R),
                          FrameAcceleration<T>{a_0, z_a});
    // Must come before the next step, since loadBearing needs the x that is cleared there.
    store(flywheel.cut, load.t);
    load.t.x = 0;
    // Turns the gearset's torque from chassis into powertrain axes: (3, 7, 2) adds (0, 3, -2). The
    // 7 about the crank's axis does not pass through the bearing here; loadBearing puts it into
    // constraintTorque.
    load.t = load.t + Vector{0, gearsetTorque.x, -gearsetTorque.z};
    store(crankTorque, -1 * load.t);
    // Moves the load from the flywheel to the block's frame, so that load can add it to that of
    // the block.
    const Load<T> onBearing = load.at(crank);
    // Stored with the opposite sign, as the force that the bearing gives and not the one it needs.
    store(bearingForce, -1 * onBearing.f);
    store(bearingTorque, -1 * onBearing.t);
    return onBearing;
}

template <class T>
Load<T> Engine::load(const Frame& chassis, const FrameAcceleration<T>& a, const T& der_w, double output) {
    const Vector3<T> z_a = store(engineBlock.body.z_a, inPowertrain(a.z_a));
    const Vector3<T> a_0 = store(engineBlock.body.a_0, acceleration(chassis, a, localOffset));
    const Load<T> ofBlock =
        store(blockCut, loadOf(engineBlock.body, inPowertrain(chassis.R), FrameAcceleration<T>{a_0, z_a}));
    // The rotation goes in twice: a.z_a in chassis axes to find the acceleration at the crank's
    // end, and z_a in powertrain axes for the load itself.
    Load<T> load = ofBlock + loadOfFlywheel(chassis, FrameAcceleration<T>{a_0, a.z_a}, z_a);

    // Burning and starter push against the block, and the flywheel takes up or gives what the clutch leaves.
    const double inertia = flywheel.rotatingBody.internal.inertia.I_11;
    // By the sum in burn this is the starter's torqueOnCrank plus the output. Burning at 100 with
    // 140 on the shaft and an output of 60 gives 20.
    const double push = engineMaps.torque - friction.torqueOnShaft + output;
    load.t = load.t + Vector(starterMotor.torqueOnBlock);
    // loadOfFlywheel cleared the torque about the axis, so the flywheel's inertia enters here, and
    // only once. When torqueLeftOver is 0, both terms come to burning less friction: with 60 for
    // the inertia and 20 for push, 80 = 100 - 20.
    load.t.x = load.t.x + inertia * (der_w + z_a.x) + push;
    store(torque_b, -1 * load.t);
    // Turned into chassis axes before it is moved, because localOffset is in those axes. The other
    // order would mix the two.
    return store(mountCut, inChassis(load).at(localOffset));
}

void designEngine(Engine& engine);
