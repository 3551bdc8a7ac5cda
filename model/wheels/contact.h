#pragma once
#include "mechanics/coordinate_frame.h"
#include "road/ground_coordinates.h"

// The model numbers its systems of equations and its relations through. These belong to one wheel.
struct WheelNumbers {
    SystemNumbers place, rates;
    int linePlaneIntersection, inContact, secondIntersection;
};
const WheelNumbers& numbersOfWheel(int wheel);

// Where the wheel touches the road.
struct Contact : Component {
    Contact(const Name& name, int wheel)
        : Component(name), numbers(numbersOfWheel(wheel)), findContactPoint("findContactPoint", numbers) {}
    const WheelNumbers& numbers;

    Real rUnloaded{"rUnloaded", "Radius of unloaded tyre [m]"};
    struct FindContactPoint : GroundPath {
        FindContactPoint(const Name& name, const WheelNumbers& numbers)
            : GroundPath(name, numbers.place, {.z = "tyreRadius"}, numbers.rates, {2, 0, 1}) {}
        Real rUnloaded{"rUnloaded", "Radius of unloaded tyre [m]"};
        Integer wheelIdentifier{"wheelIdentifier", "Number of the wheel on the road, -1 for the next one",
                                parameter(-1)};
        Real distance{Label("swz").element(3), "Distance from wheel centre to contact point [m]"};
        RealVector nPlane{"linePlaneIntersection.nPlane", "Normal of the road, resolved in world frame [1]",
                          sameAs(n_z)};
    } findContactPoint;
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
        findContactPoint.z = findContactPoint.distance = findContactPoint.rUnloaded;
    }
};
