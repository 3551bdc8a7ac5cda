#pragma once
#include "road/ground_coordinates.h"

// Counts the laps, by the place on the road right under the chassis.
struct Lap : GroundCoordinates {
    explicit Lap(const Name& name) : GroundCoordinates(name, {0, 20, Demand::auxiliaries}, {.z = "z"}) {}

    Integer startLapNumber{"startLapNumber", "Number of the first lap", parameter(1)};
    Integer nLap{"nLap", "Number of the lap"};
    Real sLap{"sLap", "Distance from the start of the lap [m]"};

    void count(ModelCallArguments& call, const Road& road, RealVector& chassis);

private:
    const OwnRelation nextLap = 117;
};
