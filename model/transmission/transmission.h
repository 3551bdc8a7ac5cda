/*
 * Declares the complete transmission: pedal table, clutch, gearset, lever, housing, shapes and the
 * loads on the chassis. Pedal and engine speed enter through slip, which leaves the clutch torque
 * for accelerate. That passes it with the given accelerations through the gearset and gives back
 * the torques, and load adds their housing part to what the housing needs itself. Members are
 * built in the order of declaration, and the shapes refer to frames, shafts and colours, so these
 * must stay above them.
 */
#pragma once
#include "controllers/lookup_table.h"
#include "mechanics/casing.h"
#include "mechanics/cut_load.h"
#include "mechanics/flange_transform.h"
#include "mechanics/joint_shapes.h"
#include "mechanics/powertrain_axes.h"
#include "mechanics/rotating_body.h"
#include "mechanics/shaft_sensor.h"
#include "transmission/clutch.h"
#include "transmission/gearset.h"
#include "transmission/shift_lever.h"

// From the way of the clutch pedal to the force on the clutch.
struct ClutchActuator : Component {
    using Component::Component;

    TableRecord<2, 2> table{"table", tableWithEnds};
    LookupTable<2, 2> clutchForceTable{"clutchForceTable", 56};
};

// A declaration is enough here, since show takes the engine by reference; the .cpp includes the
// full type.
struct Engine;

// Clutch and gearbox beside the engine.
struct Transmission : Component {
    using Component::Component;

    SystemMass systemMass{"systemMass"};
    RealVector offset{"offset", "Position of the input shaft, resolved in chassisFrame [m]",
                      parameter(-1.2, 0.2, 0.02)};
    RealVector localOffset{"localXYZ.offset", "Position of the input shaft, resolved in chassisFrame [m]"};
    Integer initialGear{"initialGear", "Initial gear"};
    Real wDriveline_start{"wDriveline_start", "Initial speed of the propshaft [rad/s]"};
    // Copy of gearset.ratio_start, so 0 in neutral.
    Real ratio_start{"ratio_start", "Initial ratio [1]"};
    Real w_start{"w_start", "Initial speed of the clutch [rad/s]"};
    struct Summary : Component {
        using Component::Component;
        Reals<8> gearRatios{"gearRatios", "Ratios of reverse, neutral and gears 1 to 6 [1]"};
        Real fClutch{"fClutch", "Force on the clutch, negative when it presses [N]"};
        // The sign is that of clutch.torque, copied by slip: at -100 N.m the engine drives the
        // gearset with 100.
        Real tauClutch{"tauClutch", "Torque of the clutch, negative when the engine drives [N.m]"};
        Real tauOut{"tauOut", "Torque on the output shaft [N.m]"};
    } summary{"summary"};
    ShaftSensor angularVelocity{"angularVelocity"};        // of the output shaft
    Frame outputFrame{"transform_2.bendAngle.frame_a"};    // of the output shaft
    PointAcceleration outputAcceleration{"transform_2.bendAngle.frame_a.r_0"};

    // components
    Casing housing{"housing", 10, parameter(0.0)};
    Clutch clutch{"clutch"};
    Gearset gearset{"gearset"};
    GearboxShiftActuation shiftActuation{"shiftActuation"};
    ClutchActuator clutchActuator{"clutchActuator"};
    FlangeTransform transform_1{"transform_1"};    // from the engine
    FlangeTransform transform_2{"transform_2"};    // to the driveline
    RealOrientation turned{"transform_3.R_rel", acrossTheCar};
    Bar transform_3{"transform_3"};    // from the chassis' origin

    // displayed
    Colour colour{"colour", "Colour of housing", parameter(155, 155, 155)};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", parameter(0.7)};
    BodyShapes housingShapes{"housing.body", housing.body, {sameAs(colour), sameAs(specularCoefficient)}};
    struct ShaftLooks : MarkerLooks {
        using MarkerLooks::MarkerLooks;
        Colour shaft{"color", "Colour of shaft", parameter(155, 155, 155)};
        Real reflection{"specularCoefficient", "Reflection of ambient light", parameter(0.7)};
        Paint paint() const { return {sameAs(shaft), sameAs(reflection)}; }
    } inputLooks{"gearset.inputShaft"}, outputLooks{"gearset.outputShaft"};
    ShaftShapes inputShapes{"gearset.inputShaft", "shaft",
                            gearset.inputFrame,   shaftShape(gearset.inputShaft, gearset.inputShaftLength),
                            inputLooks.paint(),   &inputLooks};
    ShaftShapes outputShapes{
        "gearset.outputShaft", "shaft",
        outputFrame,           shaftShape(gearset.outputShaft, gearset.outputShaftLength),
        outputLooks.paint(),   &outputLooks};
    BearingShapes bearingShapes{"gearset.bearing", gearset.inputFrame, housing.body.frame_a, gearset.bearing};

    // forces that carry the housing, then with the gearset's torque, and that torque at the chassis' origin
    Elements<1> bodyTorque{"housing.body.frame_a.t", cutTorque};
    CutLoad housingCut{"housing.frame_a"};
    RealVector mountTorque{"transform_3.frame_a.t", cutTorque};

    void dependentParameters(int gear, double wDriveline, const World& world);

    // Engine and driveline turn together. The ratio starts as it is selected.
    void startSpeed();

    // The clutch slips between the speeds of gearset and engine.
    void slip(double pedal, double engine);
    bool clutchLocked() {
        // w_rel has a sign, so its size is compared; a slip exactly at lockedThreshold still
        // counts as slipping.
        clutch.slipSpeed = std::abs(clutch.clutchPlates.w_rel);
        return clutch.slipSpeed < clutch.lockedThreshold;
    }
    void watch(const Frame& chassis, const Vector& crankEnd);    // whether its parts are where they belong
    void weigh() {                                               // the shafts
        // The frames must have been placed by watch first, since each shaft is added with its own
        // frame.
        gearset.inputShaft.addTo(systemMass, gearset.inputFrame);
        gearset.outputShaft.addTo(systemMass, outputFrame);
    }
    void show(const Frame& chassis, const FrameAcceleration<double>& ofChassis, double propshaft,
              const Engine& engine);

    // As the gearset accelerates, with the torque of the clutch.
    template <class T> GearsetTorques<T> accelerate(const GearsetAccelerations<T>& a, const T& mount) {
        // clutch.torque is the value the last slip left, so slip must run before this for the
        // current pedal and speeds.
        const GearsetTorques<T> torques = gearset.accelerate(a, mount, clutch.torque);
        store(summary.tauOut, torques.output);
        return torques;
    }
    // What it needs at the chassis' origin, from the acceleration of its own.
    template <class T>
    Load<T> load(const Frame& chassis, const FrameAcceleration<T>& own, const GearsetTorques<T>& torques);

private:
    void place(const Frame& chassis, const Vector& crankEnd);
    void shapes();
    void turnShapes(const Frame& crankEnd, const SpinningBody& flywheel);
    static ShapeGiven shaftShape(const Rotor& shaft, const Real& length);
};

template <class T> Load<T> Transmission::load(const Frame& chassis, const FrameAcceleration<T>& own,
                                              const GearsetTorques<T>& torques) {
    // z_a is turned into powertrain axes because loadOf gets the body's orientation in these axes
    // too; a_0 is passed on unchanged.
    const FrameAcceleration<T> body{store(housing.body.a_0, own.a_0),
                                    store(housing.body.z_a, inPowertrain(own.z_a))};
    Load<T> load = loadOf(housing.body, inPowertrain(chassis.R), body);
    // Stored before the next line adds the gearset's torque, so bodyTorque holds the housing's own
    // share alone.
    store(bodyTorque, load.t);
    // Only the x axis, along the shafts: an input of 100 N.m, no loss and ratio 3 make
    // torques.housing 100 - 300 = -200.
    load.t.x = load.t.x + torques.housing;
    // The order matters: housingCut keeps the load in powertrain axes at the housing, and only
    // then is it turned into chassis axes and taken to the chassis' origin by localOffset.
    const Load<T> onChassis = inChassis(store(housingCut, load)).at(localOffset);
    store(mountTorque, onChassis.t);
    return onChassis;
}

// Gives the housing's inertia, the bearing's looks and the pedal table. It must come before
// dependentParameters, which hands that table to the clutch force lookup.
void designTransmission(Transmission& transmission);
