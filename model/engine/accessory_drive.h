/*
 * Puts the belt-driven accessories at the engine's own position and joins them to the chassis'
 * origin with a bar, all in one call of place.
 */
#pragma once
#include "mechanics/fixed_translation.h"
#include "mechanics/flange_transform.h"
#include "mechanics/system_mass.h"

// What the engine drives by a belt. It takes no torque here.
struct AccessoryDrive : Component {
    using Component::Component;

    SystemMass systemMass{"systemMass"};
    RealVector engineOffsetVehicle{"engineOffsetVehicle",
                                   "Position of the engine, resolved in chassisFrame [m]"};
    FlangeTransform engineFlangeTransform{"engineFlangeTransform"};
    RealVector localOffset{"localXYZ.offset", "Position of the drive, resolved in chassisFrame [m]"};
    Bar transform_1{"transform_1"};    // from the chassis' origin

    void place(const RealVector& engine, const World& world) {
        engineOffsetVehicle = engine;
        // The drive has no offset of its own and takes the engine's. It must be set before span
        // reads it.
        localOffset = engineOffsetVehicle;
        transform_1.span(localOffset, world);
        engineFlangeTransform.rotate();
    }
};
