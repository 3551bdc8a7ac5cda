#pragma once
#include "controllers/lookup_table.h"
#include "mechanics/casing.h"
#include "mechanics/rotating_body.h"
#include "transmission/clutch.h"
#include "transmission/gearset.h"
#include "transmission/shift_lever.h"

// From the way of the clutch pedal to the force on the clutch.
struct ClutchActuator : Component {
    using Component::Component;

    TableRecord<2, 2> table{"table", givenTable};
    LookupTable<2, 2> clutchForceTable{"clutchForceTable", 56};

    void takeTable() { clutchForceTable.take(table); }
};

// Clutch and gearbox beside the engine.
struct Transmission : Component {
    using Component::Component;

    SystemMass systemMass{"systemMass"};
    RealVector offset{"offset", "Position of the input shaft, resolved in chassisFrame [m]",
                      parameter(-1.2, 0.2, 0.02)};
    RealVector localOffset{"localXYZ.offset", "Position of the input shaft, resolved in chassisFrame [m]"};
    Integer initialGear{"initialGear", "Initial gear"};
    Real wDriveline_start{"wDriveline_start", "Initial speed of the propshaft [rad/s]"};
    Real ratio_start{"ratio_start", "Initial ratio [1]"};
    Real w_start{"w_start", "Initial speed of the clutch [rad/s]"};
    struct Summary : Component {
        using Component::Component;
        Reals<8> gearRatios{"gearRatios", "Ratios of reverse, neutral and gears 1 to 6 [1]"};
        Real fClutch{"fClutch", "Force on the clutch, negative when it presses [N]"};
        Real tauClutch{"tauClutch", "Torque of the clutch, negative when the engine drives [N.m]"};
        Real tauOut{"tauOut", "Torque on the output shaft [N.m]"};
    } summary{"summary"};
    Boolean invertSign{"angularVelocity.invertSign", "=true if the shafts turn backwards", parameter(false)};
    Real shownAngle{"angularVelocity.phi_a", "Angle of the output shaft as it is shown [rad|deg]"};

    // components
    Casing housing{"housing", 10, constant(0)};
    Clutch clutch{"clutch"};
    Gearset gearset{"gearset"};
    GearboxShiftActuation shiftActuation{"shiftActuation"};
    ClutchActuator clutchActuator{"clutchActuator"};

    // The objects of the loss tables come between the two steps, that of the clutch force behind them.
    void housingAndClutch(int gear, const World& world);
    void shaftsAndShifting(const World& world);
    void startValues();

    void readTableLimits() { clutchActuator.clutchForceTable.readLimits(); }
    // Engine and driveline turn together. The ratio starts as it is selected.
    void startSpeed(int gear);

    // The clutch slips between the speeds of gearset and engine.
    void slip(double pedal, double engine);
    bool clutchLocked() const { return std::abs(clutch.clutchPlates.w_rel) < clutch.lockedThreshold; }
    double shown(double outputShaft) const { return invertSign ? -outputShaft : outputShaft; }
    void turnAngles(double propshaft, const SpinningBody& flywheel);

    // As the gearset accelerates, with the torque of the clutch.
    template <class T> GearsetTorques<T> accelerate(const GearsetAccelerations<T>& a, const T& mount) {
        const GearsetTorques<T> torques = gearset.accelerate(a, mount, clutch.torque);
        store(summary.tauOut, torques.output);
        return torques;
    }
};
void designTransmission(Transmission& transmission);
