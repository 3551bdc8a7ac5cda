#pragma once
#include "mechanics/coordinate_frame.h"

// Where the wheel touches the road.
struct Contact : Component {
    using Component::Component;

    Real rUnloaded{"rUnloaded", "Radius of unloaded tyre [m]"};
    struct FindContactPoint : Component {
        using Component::Component;
        Real rUnloaded{"rUnloaded", "Radius of unloaded tyre [m]"};
        Integer wheelIdentifier{"wheelIdentifier", "Number of the wheel on the road, -1 for the next one",
                                parameter(-1)};
    } findContactPoint{"findContactPoint"};
    struct PenetrationDepth : Component {
        using Component::Component;
        Real uMax{"uMax", "Highest compression of tyre [m]"};
        Real uMin{"uMin", "Lowest compression of tyre [m]", parameter(0)};
    } penetrationDepth{"penetrationDepth"};
    Real threshold{"inContact.threshold", "Compression above which the tyre touches the road [m]",
                   parameter(0)};
    CoordinateFrame contactPointVis{"contactPointVis"};

    void radii(double unloadedRadius) {
        rUnloaded = unloadedRadius;
        findContactPoint.rUnloaded = rUnloaded;
        penetrationDepth.uMax = rUnloaded;
    }
};
