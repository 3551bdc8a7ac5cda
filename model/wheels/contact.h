#pragma once
#include "mechanics/coordinate_frame.h"
#include "mechanics/frame.h"
#include "road/ground_coordinates.h"

struct Wheel;

// The model numbers its systems of equations and its relations through. These belong to one wheel.
struct WheelNumbers {
    SystemNumbers place, rates;
    int intersection, contact, secondIntersection;
};

// The place on the road under the wheel's centre, seen across the axle. Its distance is the tyre's radius.
struct FindContactPoint : GroundPath {
    FindContactPoint(const Name& name, const WheelNumbers& numbers)
        : GroundPath(name, numbers.place, {.z = "tyreRadius"}, numbers.rates, {2, 0, 1}) {}

    Real rUnloaded{"rUnloaded", "Radius of unloaded tyre [m]"};
    Integer wheelIdentifier{"wheelIdentifier", "Number of the wheel on the road, -1 for the next one",
                            parameter(-1)};
    Integer wheelID{"wheelID", "Number by which the road knows the wheel"};
    RealVector r0{"r0", "Position of the wheel's centre, resolved in world frame [m]"};
    Real height{Label("swz").element(3), "Height of the wheel's centre above the road [m]"};
    RealWithDer dr{"dr", "Penetration depth at contact point [m]"};
    RealOrientation contactFrame{"contactFrame.R"};
    struct LinePlaneIntersection : Component {
        using Component::Component;
        RealVector nLine{"nLine", "Direction of the line, resolved in world frame [1]"};
        RealVector nPlane{"nPlane", "Normal of the road, resolved in world frame [1]"};
        RealVector r0{"r0", "Point where the line meets the road, resolved in world frame [m]"};
    } linePlaneIntersection{"linePlaneIntersection"};

    // Where the line from the wheel's centre meets the plane of the road, and how high the centre is above
    // it.
    void meetRoad(const RealVector& centre, double camber);
};

// Where the wheel touches the road.
struct Contact : Component {
    Contact(const Name& name, Wheel& wheel, int number);
    Wheel& wheel;
    const int number;
    const WheelNumbers& numbers;
    const OwnRelations<2> intersection = numbers.intersection,
                          secondIntersection = numbers.secondIntersection;
    const OwnRelation touches = numbers.contact;

    Real rUnloaded{"rUnloaded", "Radius of unloaded tyre [m]"};
    FindContactPoint findContactPoint;
    struct PenetrationDepth : Component {
        using Component::Component;
        Real uMax{"uMax", "Highest compression of tyre [m]"};
        Real uMin{"uMin", "Lowest compression of tyre [m]", parameter(0)};
    } penetrationDepth{"penetrationDepth"};
    Real threshold{"inContact.threshold", "Compression above which the tyre touches the road [m]",
                   parameter(0)};
    Integer wheelIdentifier{"frictionCoefficient.wheelIdentifier",
                            "Number by which the road knows the wheel"};
    RealVector velocity{"resolveInContactFrame.r_1",
                        "Velocity of the contact point, resolved in world frame [m/s]"};
    Real verticalVelocity{Label("resolveInContactFrame.r_2").element(3),
                          "Velocity of the contact point along the road's normal [m/s]"};
    Real axisLength{"axisLength", "Length of the axes that show the contact frame [m]", parameter(0.5)};
    CoordinateFrame contactPointVis{"contactPointVis", axisLength};

    void radii(double unloadedRadius);
    void startValues(const Road& road);
    void enterRoad();

    void place(ModelCallArguments& call, const Road& road);
    void move(ModelCallArguments& call, const Road& road);

    void penetration();    // its rate, and whether the tyre touches the road
    void watch();

private:
    void camber();
    void compression();
};
