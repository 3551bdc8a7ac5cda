/*
 * Holds what the driver plans: four points to steer along, three points whose speeds count, and
 * the gear. Planning receives the profile's settings and gives copies to its three parts, so a
 * changed setting reaches them only through dependentParameters. The car's place and speed enter
 * through the look methods, which store distances and places along the road. World positions,
 * arrows and rates of the target speeds build on those stored places and go stale if look is not
 * repeated.
 */
#pragma once
#include "controllers/lookup_table.h"
#include "driver/driver_profile.h"
#include "mechanics/joint_shapes.h"
#include "road/road.h"
#include "road/road_number.h"

// How points ahead, headings and curves are drawn.
struct PlanningLooks : Component {
    using Component::Component;
    Real latSphereDiameter{"latSphereDiameter", "Diameter of the points to steer to [m]", given(0.1)};
    Colour latSphereColour{
        "latSphereColour", "Colour of the points to steer to", {given(0), given(255), given(0)}};
    // The head is sized from it as well: 0.05 gives a whole head 0.15 wide and 0.25 long.
    Real headArrowDiameter{"headArrowDiameter", "Diameter of the headings' arrows [m]", given(0.05)};
    Colour headArrowColour{
        "headArrowColour", "Colour of the headings' arrows", {given(0), given(255), given(0)}};
    Real curveSphereDiameter{"curveSphereDiameter", "Diameter of the curve's points [m]", given(0.1)};
    Colour curveSphereColour{
        "curveSphereColour", "Colour of the curve's points", {given(255), given(255), given(0)}};
    // Reaches the arrows through their looks method, and the longitudinal part as a single copied
    // value.
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", given(0.7)};
};

// The same of the points whose speeds count.
struct SpeedPointLooks : Component {
    // The two names are arguments because the same settings are called longSphereDiameter and
    // longSphereColour in Planning but sphereDiameter and sphereColour in its parts.
    SpeedPointLooks(const Name& name, const char* diameterName, const char* colourName,
                    const Given& holder = computed())
        : Component(name, holder),
          diameter(diameterName, "Diameter of the points whose speeds count [m]", given(0.1)),
          colour(colourName, "Colour of the points whose speeds count", {given(255), given(128), given(0)}) {}
    Real diameter;
    Colour colour;
};

// Place of a point ahead along the road, from its distance to the car and the car's own place.
struct PathDistance : Component {
    using Component::Component;
    Real k1{"k1", "Share of the distance to the car [1]", parameter(1)};
    Real k2{"k2", "Share of the car's place [1]", parameter(1)};
    Real y{"y", "Place of the point along the road [m]"};

    // With both shares at 1, a point 24 m ahead of a car at 100 m lies at 124 m.
    void place(double ahead, double s) { y = k1 * ahead + k2 * s; }
};

// A point ahead.
struct PlannedPoint : RoadNumber {
    using RoadNumber::RoadNumber;
    RealVector r0{"r0", "Place of the point, resolved in world frame [m]"};
    RealVector n_z{"n_z", "Normal of the road there, resolved in world frame [1]"};
    // Comes from the normal at the point and the direction of the centre line, normalized, so it
    // has length 1.
    RealVector e_w_0{"e_w_0", "Direction across the road, to the inside, resolved in world frame [1]"};

    // Takes the place s along the road and the offset w across it. A place that is not finite ends
    // in an error before the road is evaluated.
    void place(const Road& road, const Real& s, double w);
};

// The ball that shows it.
struct PointShape : Component {
    // The ball is given r_0 and axes. Members are constructed in the order of their declaration,
    // so both have to stay above it.
    PointShape(const Name& name, const Real& diameter, const Paint& paint)
        : Component(name), ball("", {r_0, axes}, diameter, paint) {}
    RealVector r_0{"r_0", "Place of the point, resolved in world frame [m]"};
    RealOrientation axes{"frame.R", worldAxes};
    Ball ball;
};

// Heading of the road at a point ahead.
struct HeadingArrow : Component {
    using Component::Component;

    Real diameter{"diameter", "Diameter of arrow [m]"};
    Colour colour{"colour", "Colour of arrow"};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light"};
    // Three times the diameter and not below 0. The drawn head gets narrower than this when the
    // arrow is too short for a whole head.
    Real headWidth{"headWidth", "Width of a whole head [m]"};

    RealVector r_0{"r_0", "Start of arrow, resolved in world frame [m]"};
    // Lies at r_0 plus lineLength along the heading, so it coincides with r_0 when the arrow is
    // all head.
    RealVector head{"head.r_0", "Start of the arrow's head, resolved in world frame [m]"};
    RealOrientation axes{"frame.R", worldAxes}, headAxes{"head.R", worldAxes};
    // The third component stays 0, so the arrow is drawn level even where the road climbs. A
    // heading of (0.8, 0, 0.6) gives an arrow 0.8 long.
    RealVector r{"r", "Heading, as long as it is drawn [m]", {computed(), computed(), 0}};
    // Together with headLength it makes up the whole arrow; the head is served first and the line
    // gets the rest.
    Real lineLength{"lineLength", "Length of the arrow without its head [m]"};
    Real headLength{"headLength", "Length of the arrow's head [m]"};
    // Direction and measures are tied to the members above, so point has to write r before it asks
    // this shape for its axes.
    Shape arrowLine{"arrowLine",
                    {r_0, axes},
                    {.type = "cylinder",
                     .lengthDirection = {sameAs(r.x), sameAs(r.y), 0},
                     .length = sameAs(lineLength),
                     .width = sameAs(diameter),
                     .height = sameAs(diameter)},
                    {sameAs(colour), sameAs(specularCoefficient)}};
    // Width and height are not tied to a member here; point sets them, since they depend on the
    // length of the head.
    Shape arrowHead{
        "arrowHead",
        {head, headAxes},
        {.type = "cone", .lengthDirection = {sameAs(r.x), sameAs(r.y), 0}, .length = sameAs(headLength)},
        {sameAs(colour), sameAs(specularCoefficient)}};

    // Call it before point, which computes with the diameter and headWidth stored here.
    void looks(const PlanningLooks& planning);
    void point(const Vector& heading);
};

static constexpr LookAheadNames inPlanning{"lookAheadDistance", "timeAheadDistance", "upperDistanceLimits",
                                           "lowerDistanceLimits"};
// The same record appears at two levels under different names for its limits, hence a second set
// of labels.
static constexpr LookAheadNames inDistanceAhead{"lookAheadDistance", "timeAheadDistance", "upperLimits",
                                                "lowerLimits"};

// The line to steer along: four points ahead, with the headings of the road there.
struct LateralPlanning : Component {
    explicit LateralPlanning(const Name& name);

    LookAhead<4> lookAhead{"", inPlanning};
    CurvatureSettings curvature{"", computed()};
    PlanningLooks looks{"", computed()};
    struct DistanceAhead : Component {
        using Component::Component;
        // A copy of the outer record, which dependentParameters spreads over the four elements
        // below.
        LookAhead<4> lookAhead{"", inDistanceAhead};
        struct Time : Component {
            using Component::Component;
            Real k{"k", "Time ahead [s]"};
            // Way before the limits are applied; the limited value goes to sAhead.
            Real y{"y", "Way in this time [m]"};
        };
        Several<Time, 4> distanceAhead{"distanceAhead"};
        struct Limiter : Component {
            using Component::Component;
            Real uMax{"uMax", "Longest distance [m]"};
            // Keeps the point ahead of a slow car: at standstill the way is 0, and a lower limit
            // of 5 puts the point 5 m ahead.
            Real uMin{"uMin", "Shortest distance [m]"};
        };
        Several<Limiter, 4> distanceLimiter{"distanceLimiter"};
        Reals<4> sAhead{"sAhead", "Distance to the point [m]"};
    } distanceAhead{"distanceAhead"};
    Several<PathDistance, 4> pathDistance{"pathDistance"};
    struct Deviation : Component {
        using Component::Component;
        // Passed to the point as its offset w across the road. The default of 0 puts the point on
        // the centre line.
        Real k{"k", "Distance to the centre line, to the outside [m]", parameter(0)};
    };
    Several<Deviation, 4> pathDeviation{"pathDeviation"};
    Several<PlannedPoint, 4> positions{"positions"};
    struct HeadingError : Component {
        using Component::Component;
        RealVector groundNormal{"groundNormal", "Normal of the road, resolved in world frame [1]"};
        // Joined to that of the first element, so the four errors compare with one heading of the
        // car.
        RealVector vehicleHeading{"vehicleHeading",
                                  "Heading of the car over the ground, resolved in world frame [1]"};
        // Joined to the r of the arrow with the same index, which is why its third component is 0
        // here too.
        RealVector pathHeading{
            "pathHeading", "Heading of the road, resolved in world frame [1]", {computed(), computed(), 0}};
    };
    Several<HeadingError, 4> headingErrorCalc{"headingErrorCalc"};
    struct LateralError : Component {
        using Component::Component;
        RealVector n_y{"n_y", "Direction across the car over the ground, resolved in world frame [1]"};

        double of(const Vector& line, const Vector& car, const Vector& left);
    };
    Several<LateralError, 1> lateralErrorCalc{"lateralErrorCalc"};
    Real noCurvature{"noCurvature.k", "Curvature of the road that counts [1/m]", parameter(0)};
    // Refers to the settings in looks, which therefore have to be declared above.
    Several<PointShape, 4> point{"point", looks.latSphereDiameter,
                                 Paint{sameAs(looks.latSphereColour), sameAs(looks.specularCoefficient)}};
    Several<HeadingArrow, 4> arrow{"arrow"};

    void dependentParameters();
    void checkDistances() const;
    // Runs before the points are shown, because they are placed at the pathDistance values written
    // here.
    void look(double s, double v_x);    // from the car's place along the road and its speed
};

// The speeds to drive at: here and at two points ahead.
struct LongitudinalPlanning : Component {
    using Component::Component;

    SpeedSettings speeds{"", computed()};
    TableValues<2, 3> driveCycle{"driveCycle"};
    TableRecord<3, 4> lookAheadTime{"lookAheadTime"};
    LookAhead<3> lookAhead{"", inPlanning};
    SpeedPointLooks looks{"", "sphereDiameter", "sphereColour"};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light"};

    struct FollowRoadProfile : Component {
        explicit FollowRoadProfile(const Name& name);
        SpeedSettings speeds{"", computed()};
        LookAhead<3> lookAhead{"", inPlanning};
        SpeedPointLooks looks{"", "sphereDiameter", "sphereColour"};
        Real specularCoefficient{"specularCoefficient", "Reflection of ambient light"};
        struct SpeedGain : Component {
            using Component::Component;
            // The three points get the same value, speedAddMod. With 0.9 the driver aims at 90 %
            // of the road's speed.
            Real k{"k", "Target speed per speed of the road [1]"};
        };
        Several<SpeedGain, 3> speedModificationGain{"speedModificationGain"};
        struct DistanceAhead : Component {
            using Component::Component;
            LookAhead<3> lookAhead{"", inDistanceAhead};
            // Gives the three distances for a speed. Unlike the points to steer to, these come
            // from a table and not from a time multiplied by the speed.
            LookupTable<3, 4> lookupTable{"LookupTable", 63};
            // Rate of the table's value before its factor yK; der_sAhead is the same rate after
            // it. With a rate of 3 and yK = 2 the distance changes by 6 m/s.
            Reals<3> der_yS{Label("LookupTable.yS").der(1), "Values in the table"};
            Reals<3> der_sAhead{Label("sAhead").der(1), "Distance to the point [m]"};
        } distanceAhead{"distanceAhead"};
        Several<PathDistance, 3> pathDistance{"pathDistance"};
        Several<PlannedPoint, 3> drivingLineCoordinates{"drivingLineCoordinates"};
        Several<PointShape, 3> point{"point", looks.diameter, Paint{sameAs(looks.colour)}};
        struct PathSpeed : Component {
            using Component::Component;
            Real der_y{Label("y").der(1), "Place of the point along the road [m]"};
        };
        // Carries the same name as the distances above, and its label is the derivative of y, so
        // place and rate belong to one named component.
        Several<PathSpeed, 3> pathSpeed{"pathDistance"};
        struct Velocity : Component {
            using Component::Component;
            // look writes the value and follow its rate, so the two match only if both ran for the
            // same moment.
            RealWithDer v{"v", "Speed that the road asks for there [m/s]"};
        };
        Several<Velocity, 3> velocities{"velocities"};
        struct Target : Component {
            using Component::Component;
            // Value and rate are those of v times the gain of the point, which is treated as
            // constant over time.
            RealWithDer u{"u", "Target speed [m/s]"};
        };
        Several<Target, 3> targets{"AccelerationDerivative"};
    } followRoadProfile{"followRoadProfile"};

    void dependentParameters();
    // Fills distances, places and target speeds for the three points from one table lookup.
    void look(const Road& road, double s, double v_x);
    // Reads the places and the table position left by look, and needs the car's acceleration in
    // v_x.der.
    void follow(const Road& road, double der_s, const RealWithDer& v_x);    // rates of the target speeds
};

// The gear to drive in.
struct GearPlanning : Component {
    using Component::Component;

    Integer initialGear{"initialGear", "Initial gear"};
    TableValues<2, 3> driveCycle{"driveCycle"};
    PullAwaySettings pullAway{"", computed()};
    ShiftSettings shifts{"", computed()};
    // Set to initialGear when the parameters are spread.
    Integer gear{"gearConst.k", "Gear that is asked for"};
};

// What the driver wants to do next.
struct Planning : Component {
    explicit Planning(const Name& name) : Component(name) { storeOnRequest(); }

    Integer initialGear{"initialGear", "Initial gear"};
    // Bears the names of the profile, while the parts label their copies with names of their own.
    LookAhead<4> lateral{"", DriverProfile::lateralNames};
    LookAhead<3> longitudinal{"", DriverProfile::longitudinalNames};
    CurvatureSettings curvature{"", computed()};
    PlanningLooks looks{"", computed()};
    SpeedPointLooks speedPointLooks{"", "longSphereDiameter", "longSphereColour"};
    SpeedSettings speeds{"", computed()};
    TableValues<2, 3> driveCycle{"driveCycle"};
    TableRecord<3, 4> lookAheadTime{"lookAheadTime"};
    PullAwaySettings pullAway{"", computed()};
    ShiftSettings shifts{"", computed()};

    // The parts do not look back at this object: they work on the copies they were given.
    LateralPlanning lateralPlanning{"lateralPlanning"};
    LongitudinalPlanning longitudinalPlanning{"longitudinalPlanning"};
    GearPlanning gearPlanning{"gearPlanning"};

    void dependentParameters(const DriverProfile& profile);
    // Draws from the stored places of both parts, so their look methods come first. The points to
    // steer to get their offset; those for the speeds lie on the centre line.
    void showPoints(const Road& road);
};
