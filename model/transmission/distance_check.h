/*
 * Watches one point against a place given in another frame. The frame is referred to, not owned,
 * and the second point is passed in at each check; the outcome is latched in a discrete condition
 * from which the warning is raised.
 */
#pragma once
#include "mechanics/frame.h"

// Reports when two points of the car are not where they belong.
struct DistanceCheck : Component {
    DistanceCheck(const Name& name, const Frame& first, int relation, double tolerance,
                  const GivenVector& place)
        : Component(name),
          first(first),
          isTooFar(relation),
          tol("tol", "Distance that is allowed [m]", parameter(tolerance)),
          offset("offset", "Place of the second point, resolved in the frame of the first [m]", place),
          R("frame_a.R", first.R) {}
    // Must outlive this check, which reads its position anew at each call.
    const Frame& first;
    const OwnRelation isTooFar;
    const OwnClause warns;

    Real tol;
    RealVector offset;
    RealOrientation R;
    RealVector gap{"gap", "Vector from the second point to its place, resolved in world frame [m]"};
    Real distance{"distance", "Distance of the second point from its place [m]"};
    // Discrete, because the check needs its value from before the current event.
    Boolean condition{"condition", "=true if the points were too far apart", discrete(Change::state)};

    void check(const RealVector& second);
    void warn(const char* component) const;    // once
};
