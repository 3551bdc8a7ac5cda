#pragma once
#include "road/road.h"
#include <cmath>

// The place on the road under a point of the car.
struct GroundCoordinates : Component {
    explicit GroundCoordinates(const Name& name, const char* s = "s", const char* n_z = "n_z")
        : Component(name),
          s(s, "Distance along the road's centre line [m]"),
          n_z(n_z, "Normal of the road, resolved in world frame [1]") {}
    Real s;
    RealVector n_z;

    void slope(const Road& road) { n_z.z = std::cos(road.banking); }    // the same at every place
    void start(const Road& road) { s = road.s_start; }
};
