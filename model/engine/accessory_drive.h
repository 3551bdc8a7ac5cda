#pragma once
#include "mechanics/flange_transform.h"
#include "mechanics/system_mass.h"

// Frame between chassis and suspension or engine.
struct Subframe : Component {
    using Component::Component;
    SystemMass systemMass{"systemMass"};
};

// What the engine drives by a belt. It takes no torque here.
struct AccessoryDrive : Component {
    using Component::Component;

    SystemMass systemMass{"systemMass"};
    RealVector engineOffsetVehicle{"engineOffsetVehicle",
                                   "Position of the engine, resolved in chassisFrame [m]"};
    FlangeTransform engineFlangeTransform{"engineFlangeTransform"};
    RealVector localOffset{"localXYZ.offset", "Position of the drive, resolved in chassisFrame [m]"};

    void place(const RealVector& engine) {
        engineOffsetVehicle = engine;
        localOffset = engineOffsetVehicle;
    }
};
