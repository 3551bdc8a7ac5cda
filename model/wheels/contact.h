#pragma once
#include "mechanics/coordinate_frame.h"
#include "road/ground_coordinates.h"

// Where the wheel touches the road.
struct Contact : Component {
    using Component::Component;

    Real rUnloaded{"rUnloaded", "Radius of unloaded tyre [m]"};
    struct FindContactPoint : GroundCoordinates {
        using GroundCoordinates::GroundCoordinates;
        Real rUnloaded{"rUnloaded", "Radius of unloaded tyre [m]"};
        Integer wheelIdentifier{"wheelIdentifier", "Number of the wheel on the road, -1 for the next one",
                                parameter(-1)};
        Real distance{Label("swz").element(3), "Distance from wheel centre to contact point [m]"};
        RealVector nPlane{"linePlaneIntersection.nPlane", "Normal of the road, resolved in world frame [1]",
                          sameAs(n_z)};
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
    void start(const Road& road) {
        findContactPoint.start(road);
        findContactPoint.distance = findContactPoint.rUnloaded;
    }
};
