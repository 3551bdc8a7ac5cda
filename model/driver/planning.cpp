/*
 * Places points ahead of the car on the road and derives target speeds and drawn headings from
 * them. Settings are copied from the profile through Planning into its parts, which then fill
 * their own elements. The look methods turn the car's place and speed into places along the road;
 * follow adds the rates of the target speeds, and showPoints converts the places into world
 * coordinates. Both of the latter read what look stored, so look has to run first.
 */
#include "driver/planning.h"
#include "dsmodel/guards.h"
#include "functions/limits.h"
#include "functions/vectors.h"

void Planning::dependentParameters(const DriverProfile& profile) {
    lateral = profile.lateral;
    curvature = profile.curvature;
    speeds = profile.speeds;
    lookAheadTime = profile.lookAheadTime;
    longitudinal = profile.longitudinal;
    longitudinal.distance.wholeColumns();
    pullAway = profile.pullAway;
    shifts = profile.shifts;

    lateralPlanning.lookAhead = lateral;
    lateralPlanning.curvature = curvature;
    lateralPlanning.looks = looks;
    lateralPlanning.distanceAhead.lookAhead = lateralPlanning.lookAhead;

    longitudinalPlanning.speeds = speeds;
    longitudinalPlanning.driveCycle = driveCycle;
    longitudinalPlanning.lookAheadTime = lookAheadTime;
    longitudinalPlanning.lookAhead = longitudinal;
    longitudinalPlanning.looks = speedPointLooks;
    longitudinalPlanning.specularCoefficient = looks.specularCoefficient;

    gearPlanning.initialGear = initialGear;
    gearPlanning.driveCycle = driveCycle;
    gearPlanning.pullAway = pullAway;
    gearPlanning.shifts = shifts;
    gearPlanning.gear = initialGear;

    // These two come last because they read the records copied above; called earlier, they would
    // spread old values to the points.
    lateralPlanning.dependentParameters();
    longitudinalPlanning.dependentParameters();
}

void LateralPlanning::dependentParameters() {
    const LookAhead<4>& ahead = distanceAhead.lookAhead;
    for (int i = 0; i < 4; i++) {
        // The time serves as a gain on the speed, which gives a distance.
        distanceAhead.distanceAhead[i].k = ahead.timeAhead[i];
        distanceAhead.distanceLimiter[i].uMax = ahead.upperLimits[i];
        distanceAhead.distanceLimiter[i].uMin = ahead.lowerLimits[i];
        arrow[i].looks(looks);
        point[i].ball.centre();
        positions[i].enterRoad();
    }
}

void LongitudinalPlanning::dependentParameters() {
    FollowRoadProfile& road = followRoadProfile;
    road.lookAhead = lookAhead;
    road.lookAhead.distance.wholeColumns();
    road.speeds = speeds;
    road.looks = looks;
    road.specularCoefficient = specularCoefficient;
    for (int i = 0; i < 3; i++) {
        road.speedModificationGain[i].k = road.speeds.speedAddMod;
        road.drivingLineCoordinates[i].enterRoad();
        road.point[i].ball.centre();
    }
    road.distanceAhead.lookAhead = road.lookAhead;
    // The table is filled from the innermost copy, so that copy has to be up to date before this
    // step.
    road.distanceAhead.lookupTable.take(road.distanceAhead.lookAhead.distance);
}

// ---- Points ahead ----

void LateralPlanning::checkDistances() const {
    for (int i = 0; i < 4; i++)
        checkLimits(distanceAhead.distanceLimiter[i].uMax, distanceAhead.distanceLimiter[i].uMin);
}

void LateralPlanning::look(double s, double v_x) {
    for (int i = 0; i < 4; i++) {
        DistanceAhead::Time& ahead = distanceAhead.distanceAhead[i];
        const DistanceAhead::Limiter& limits = distanceAhead.distanceLimiter[i];
        ahead.y = ahead.k * v_x;
        // With 1.2 s at 20 m/s the way is 24 m; limits of 5 and 20 m cut it to 20 m. For a car at
        // s = 100 and both shares 1 the point lies at 120 m.
        distanceAhead.sAhead[i] = limited(ahead.y, limits.uMin, limits.uMax);
        pathDistance[i].place(distanceAhead.sAhead[i], s);
    }
}

void LongitudinalPlanning::look(const Road& road, double s, double v_x) {
    FollowRoadProfile& profile = followRoadProfile;
    // One lookup at the present speed yields the distances of all three points, and follow later
    // uses the same position in the table.
    profile.distanceAhead.lookupTable.lookUp(v_x);
    for (int i = 0; i < 3; i++) {
        profile.pathDistance[i].place(profile.distanceAhead.lookupTable.y[i], s);
        profile.velocities[i].v = road.velocity(profile.pathDistance[i].y);
        // If the road asks for 25 m/s at the point and the gain is 0.9, the target is 22.5 m/s.
        profile.targets[i].u = profile.speedModificationGain[i].k * profile.velocities[i].v;
    }
}

// Differentiates the chain of look step by step: distance, place, speed of the road, target. It
// needs the places and the table position from a look at the same moment.
void LongitudinalPlanning::follow(const Road& road, double der_s, const RealWithDer& v_x) {
    FollowRoadProfile& profile = followRoadProfile;
    FollowRoadProfile::DistanceAhead& ahead = profile.distanceAhead;
    for (int i = 0; i < 3; i++) {
        ahead.der_yS[i] = ahead.lookupTable.rate(i, v_x, v_x.der);
        ahead.der_sAhead[i] = ahead.lookupTable.yK * ahead.der_yS[i];
        const PathDistance& point = profile.pathDistance[i];
        Real& der_y = profile.pathSpeed[i].der_y;
        // A point moves with the car and also as its distance changes: if the distance grows by 2
        // m/s while the car runs at 20 m/s, the point runs at 22 m/s with both shares 1.
        der_y = point.k1 * ahead.der_sAhead[i] + point.k2 * der_s;
        RealWithDer& v = profile.velocities[i].v;
        v.der = road.velocityRate(point.y, der_y);
        profile.targets[i].u.der = profile.speedModificationGain[i].k * v.der;
    }
}

// ---- Display ----

LateralPlanning::LateralPlanning(const Name& name) : Component(name) {
    for (int i = 0; i < 4; i++) {
        connect(point[i].r_0, positions[i].r0);
        connect(arrow[i].r_0, positions[i].r0);
        connect(arrow[i].r, headingErrorCalc[i].pathHeading);
        // The four errors share one heading of the car. The first holds it, hence no join of the
        // first to itself.
        if (i > 0) connect(headingErrorCalc[i].vehicleHeading, headingErrorCalc[0].vehicleHeading);
    }
}
LongitudinalPlanning::FollowRoadProfile::FollowRoadProfile(const Name& name) : Component(name) {
    for (int i = 0; i < 3; i++) connect(point[i].r_0, drivingLineCoordinates[i].r0);
}

void HeadingArrow::looks(const PlanningLooks& planning) {
    diameter = planning.headArrowDiameter;
    colour = planning.headArrowColour;
    specularCoefficient = planning.specularCoefficient;
    headWidth = modelMax(0, diameter * 3);
    r.x = 1;    // until the road is known
    r.y = 0;
}
// A short arrow is all head.
void HeadingArrow::point(const Vector& heading) {
    r.x = heading.x;
    r.y = heading.y;
    // The axes follow r, so they are found after r is written and before the length is read from
    // them.
    for (Shape* shape : {&arrowLine, &arrowHead}) shape->findAxes();
    const double length = arrowLine.axes.abs_n_x;
    // With a diameter of 0.05 a whole head is 0.25 long: an arrow of 1 gets a line of 0.75, an
    // arrow of 0.1 gets no line and a head of 0.1.
    headLength = modelMin(length, diameter * 5);
    lineLength = modelMax(0, length - headLength);
    head = r_0 + lineLength * normalize(r);
    // Narrows a shortened head in proportion, which keeps the cone's shape: 0.15 * 0.1 / 0.25 =
    // 0.06.
    arrowHead.width = divide(headWidth * headLength, diameter * 5, Expression("%1*%2", headWidth, headLength),
                             Expression("%1*5.0", diameter));
    arrowHead.height = arrowHead.width;
}

[[noreturn]] static void reportNowhere(const Road& road, const Real& s) {
    // The text ends with the parenthesis that closes the sin( or cos( put before it below.
    const std::string angle = nameOf(1 / road.radius) + "*%1)";
    const std::string square = nameOf(road.radius * road.radius) + "*(sin(" + angle + "*sin(" + angle +
                               "+cos(" + angle + "*cos(" + angle + ")";
    // For an infinite or undefined s the difference s - s is NaN, which serves as the reported
    // value.
    domainError(Expression(square.c_str(), s), s - s, "sqrt");
}
void PlannedPoint::place(const Road& road, const Real& s, double w) {
    // Tested before the road is asked, so that a place that is not finite ends in a readable
    // error.
    if (!std::isfinite(s)) reportNowhere(road, s);
    const RoadPoint point = road.at(s, w);
    r0 = point.r_0;
    n_z = point.n_z;
    // The order of the factors sets the side: normal (0, 0, 1) and direction (1, 0, 0) give (0, 1,
    // 0), and swapped they would give the opposite. The direction is that of the centre line,
    // whatever w is.
    e_w_0 = normalize(cross(point.n_z, road.at(s, 0).along));
}

void Planning::showPoints(const Road& road) {
    LateralPlanning& path = lateralPlanning;
    for (int i = 0; i < 4; i++) {
        const Real& s = path.pathDistance[i].y;
        path.positions[i].place(road, s, path.pathDeviation[i].k);
        // The heading is taken at w = 0, even if the point itself is set off from the centre line.
        path.arrow[i].point(road.at(s, 0).along);
    }
    LongitudinalPlanning::FollowRoadProfile& speeds = longitudinalPlanning.followRoadProfile;
    for (int i = 0; i < 3; i++) speeds.drivingLineCoordinates[i].place(road, speeds.pathDistance[i].y, 0);
}
