#pragma once
#include "controllers/lookup_table.h"
#include "mechanics/casing.h"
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
    Reals<8> gearRatios{"summary.gearRatios", "Ratios of reverse, neutral and gears 1 to 6 [1]"};
    Boolean invertSign{"angularVelocity.invertSign", "=true if the shafts turn backwards", parameter(false)};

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
};
void designTransmission(Transmission& transmission);
