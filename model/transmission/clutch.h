/*
 * Holds the clutch's parameters, the state of its lining and the shapes that display it. The
 * parameters are turned into stiffness, damping and friction radius once, and the slip calculation
 * then uses these with the force and the speeds of both sides to set the torque on the gearset.
 * The twist of the lining is a continuous state: its derivative is computed here and its value
 * follows by integration.
 */
#pragma once
#include "mechanics/rotor.h"
#include "mechanics/turning_shapes.h"

// Friction clutch between engine and gearset. Its lining is a stiff spring that slips under a high torque.
struct Clutch : Component {
    using Component::Component;

    // given
    Real tau_max{"tau_max", "Highest torque [N.m]", parameter(600)};
    Integer n{"n", "Number of friction faces", parameter(2)};
    Real outerDiameter{"outerDiameter", "Outer diameter of lining [m]", parameter(0.25)};
    Real innerDiameter{"innerDiameter", "Inner diameter of lining [m]", parameter(0.2)};
    Real mue_pos{"mue_pos", "Friction coefficient of lining [1]", parameter(0.3)};
    Real w_locked{"w_locked", "Slip below which the clutch counts as locked [rad/s]", parameter(1)};
    // Multiplied by the stiffness to give the damping: 0.01 * 1375 = 13.75 N.m.s/rad with the
    // defaults.
    Real dampingOfLining{"dampingOfLining", "Damping per stiffness of lining [s]", parameter(0.01)};
    // Above 1, so that the plates stand out beyond the lining: 1.05 * 0.25 = 0.2625 m.
    Real plateDiameter{"plateDiameter", "Diameter of plates per outer diameter of lining [1]",
                       parameter(1.05)};
    Real shaftDiameter{"shaftDiameter", "Diameter of shafts [m]", parameter(0.025)};

    // computed
    struct Plates : Component {
        using Component::Component;
        // One relation for each comparison in startLining, in the order in which they are tested.
        const OwnRelations<3> relations = 36;    // how the lining starts
        // This is 25 degrees. It must not be 0, as both the stiffness and the derivative of the
        // twist divide by it.
        Real z_max{"z_max", "Highest twist of lining [rad]", parameter(0.43633231299858)};
        Real d_viscous{"d_viscous", "Viscous friction [N.m.s/rad]", parameter(0)};
        Real mue{"mue", "Friction coefficient of lining [1]"};
        // Times mue and the force it gives the torque that can be held: 0.45 * 0.3 * 4000 = 540
        // N.m.
        Real cgeo{"cgeo", "Friction torque per force and friction coefficient [m]"};
        Real c{"c", "Stiffness of lining [N.m/rad]"};
        Real d{"d", "Damping of lining [N.m.s/rad]"};
        RealWithDer z{"z", "Twist of lining [rad]", state()};
        Real fn{"fn", "Force on the lining [N]"};
        Real tau_max{"tau_max", "Torque that the lining can hold [N.m]"};
        // Taken before the limit, so it may exceed tau_max in size.
        Real ofLining{"tau_lining", "Torque of the twisted lining, if it did not slip [N.m]"};
        Real phi_rel{"phi_rel", "Angle of the gearset against the engine [rad|deg]"};
        Real slipped{"w", "Angle by which the lining has slipped [rad|deg]"};
        // Speed of the gearset minus that of the engine, so an engine that runs ahead makes it
        // negative, and with it the torque on the gearset.
        RealWithDer w_rel{"w_rel", "Slip, positive when the gearset is faster [rad/s]"};
    } clutchPlates{"clutchPlates"};
    Real torque{"flange_b.flange.tau", "Torque on the gearset, negative when the engine drives [N.m]"};
    Real slipSpeed{"clutchLocked.y", "Speed of slip in either direction [rad/s]"};
    Real lockedThreshold{"lessThreshold.threshold", "Slip below which the clutch counts as locked [rad/s]"};

    // displayed
    Bar fixedTranslation{"fixedTranslation", {.r = parameter(0.05, 0, 0)}};
    TurningPart shaft_a{"shaft_a", drawnAt(0)};
    TurningPart plate_a{"plate_a", drawnAt(0.01)};
    TurningPart shaft_b{"shaft_b", drawnAt(-0.01)};
    TurningPart plate_b{"plate_b", drawnAt(-0.02)};
    TurningPart frictionMaterial{"frictionMaterial", drawnAt(-0.03, parameter(90, 60, 30))};

    void lining();
    void startLining();                                        // twisted to its end where the clutch slips
    void slip(double force, double gearset, double engine);    // speeds of both sides
    void shapes(const World& world);
    // The first two parts turn with the engine, the others with the gearset.
    void turnShapes(const Frame& engine, const SpinningBody& flywheel, const Frame& gearset,
                    const Rotor& inputShaft);

private:
    // The parts differ just in place, colour and diameter. Their length of 0.01 equals the step
    // between neighbouring places, so a new length needs new places too.
    static TurningPart::Looks drawnAt(double x, const GivenVector& color = parameter(155, 155, 155)) {
        return {.r_shape = parameter(x, 0, 0),
                .length = parameter(0.01),
                .extra = parameter(0.0),
                .color = color};
    }
};
