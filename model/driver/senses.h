/*
 * Turns the chassis, the road and a few switches into the signals that the driver perceives.
 * startValues hands the road to the ground path and the lap, and show measures the chassis against
 * that path. enterRoad, accuracy and gear each pass on one event or setting to the variables that
 * depend on it.
 */
#pragma once
#include "driver/lap.h"
#include "mechanics/frame.h"
#include "road/road_number.h"

// What the driver knows of the car.
struct Senses : Component {
    using Component::Component;

    Boolean wDriverHighAccuracy{"wDriverHighAccuracy", "=true to find the place on the road exactly"};
    Boolean highAccuracy{"drivingLineCoordinates.highAccuracy",
                         "=true to find the place on the road exactly"};
    struct GearEngaged : Component {
        using Component::Component;
        // With the parameters as declared, the output is 1 in gear and 0 otherwise. Other values
        // change the signal without a change to gear().
        Real realTrue{"booleanToReal.realTrue", "Signal of an engaged gear [1]", parameter(1)};
        Real realFalse{"booleanToReal.realFalse", "Signal while no gear is engaged [1]", parameter(0)};
        Real output{"gearEngagedOutput", "Signal of an engaged gear [1]"};
    } gearEngagedRouting{"gearEngagedRouting"};
    GroundPath groundCoordinates{"groundCoordinates", {1, 12}, {}, {0, 20, Demand::auxiliaries}, {0, 1, 2}};
    RealVector der_rG_0{Label("groundCoordinates.rG_0").der(1),
                        "Place on the road, resolved in world frame [m]"};
    // Reads groundCoordinates.n_z and so has to stay below groundCoordinates: members are
    // initialised in the order of their declaration.
    RealVector groundNormal{"headingVector.groundNormal", "Normal of the road, resolved in world frame [1]",
                            sameAs(groundCoordinates.n_z)};
    RealVector across{"headingVector.nNormalized_y",
                      "Direction across the car over the ground, resolved in world frame [1]"};
    Lap lap{"lap"};
    RoadNumber number{"groundCoordinates"}, lineNumber{"drivingLineCoordinates"},
        normalNumber{"groundNormal"}, lapNumber{"lap"};

    // displayed
    Real engineSpeed{"engineSpeed.y", "Speed of engine [rev/min]"};
    Real z{"groundCoordinates.z", "Distance of the chassis to the road's surface [m]"};
    RealVector e_spin{"groundCoordinates.e_spin", "Axis across the chassis, resolved in world frame [1]"};

    void startValues(const Road& road) {
        groundCoordinates.startValues(road);
        lap.startValues(road);
    }
    void show(const Frame& chassis) {
        z = groundCoordinates.distance(chassis.r_0);
        e_spin = axis(chassis.R.T.e_y);
    }
    void enterRoad() {
        // Pointers, because a braced list of the numbers themselves would hold copies, and
        // entering the road would change nothing here.
        for (RoadNumber* point : {&number, &lineNumber, &normalNumber, &lapNumber}) point->enterRoad();
    }
    void accuracy(bool high) {
        wDriverHighAccuracy = high;
        // Taken from the other switch, so that the two agree after a call.
        highAccuracy = wDriverHighAccuracy;
    }
    void gear(bool engaged) {
        GearEngaged& signal = gearEngagedRouting;
        signal.output = engaged ? signal.realTrue : signal.realFalse;
    }
};
