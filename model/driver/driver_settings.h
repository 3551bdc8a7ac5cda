/*
 * Holds the driver's tuning values as small parameter groups, each member stating its name, its
 * meaning with unit and the value it is given here. The groups contain data and no behaviour;
 * controllers take the numbers from them, as LateralControl does when it copies SteeringGains and
 * hands the single gains to its heading and lateral controllers. Most groups use the constructors
 * of Component, while LookAhead has its own, because its member names come from outside. Units
 * differ between groups, so check them before moving a value from one to another.
 */
#pragma once
#include "controllers/table_record.h"

// How a driver drives. The profile of the driver has these groups as parameters and hands them down to the
// parts that use them.

// From the wish to drive faster or slower to the pedals.
struct PedalSettings : Component {
    using Component::Component;
    // At 0.3 a demand of size 1 gives 0.3 of the pedal's travel.
    Real brakeGain{"brakeGain", "Brake pedal per demand [1]", given(0.3)};
    // Far steeper than the brake: with 15 a demand of 1/15, about 0.067, already asks for the full
    // pedal.
    Real acceleratorGain{"acceleratorGain", "Accelerator pedal per demand [1]", given(15)};
    // At 1 per second the share of the throttle needs one second to climb from 0 to 1.
    Real throttleDownRiseRate{"throttleDownRiseRate", "Rate at which the throttle comes back [1/s]",
                              given(1)};
    // Negative, because this rate and the rising one go through the same switch into one
    // integrator, which tells falling from rising by the sign.
    Real throttleDownFallRate{"throttleDownFallRate", "Rate at which the throttle is taken back [1/s]",
                              given(-1)};
    // The share multiplies the accelerator demand, so 0 lets the throttle be taken back wholly,
    // while 0.2 would leave a fifth of it.
    Real throttleDownCoefficient{"throttleDownCoefficient", "Lowest share of the throttle [1]", given(0)};
    Boolean currentSpeedDependent{"currentSpeedDependent", "=true to press the brake by the present speed",
                                  given(false)};
    Real handbrakeOut{"handbrakeOut", "Handbrake demand at a standstill [1]", given(0)};
    Real releaseThreshold{"releaseThreshold", "Accelerator demand that releases the handbrake [1]",
                          given(0.05)};
    Real startHoldingTime{"startHoldingTime", "Time for which the handbrake holds at the start [s]",
                          given(0)};
};

// Control of the speed: errors of the present speed (Cur) and of those ahead (LA).
struct SpeedGains : Component {
    using Component::Component;
    // The unit turns a speed error into a demand without unit: 2 m/s off gives 0.1 * 2 = 0.2.
    Real kProportionalCur{"kProportionalCur", "Gain of the present error [s/m]", given(0.1)};
    // An error of 1 m/s integrated over 1 s makes 1 m, and so adds 0.05 to the demand.
    Real kIntegralCur{"kIntegralCur", "Gain of its integral [1/m]", given(0.05)};
    Real tIntegralCur{"tIntegralCur", "Time over which it is integrated [s]", given(1)};
    // Zero takes the derivative out of the demand.
    Real kDerivativeCur{"kDerivativeCur", "Gain of its derivative [s2/m]", given(0)};
    Real tDerivativeCur{"tDerivativeCur", "Time constant of its derivative [s]", given(0.1)};
    // A fifth of the gain for the present error, so a weighted error of 2 m/s ahead adds 0.04
    // instead of 0.2.
    Real kProportionalLA{"kProportionalLA", "Gain of an error ahead [s/m]", given(0.02)};
    Real kIntegralLA{"kIntegralLA", "Gain of its integral [1/m]", given(0)};
    Real tIntegralLA{"tIntegralLA", "Time over which it is integrated [s]", given(1)};
    Real kDerivativeLA{"kDerivativeLA", "Gain of its derivative [s2/m]", given(0)};
    Real tDerivativeLA{"tDerivativeLA", "Time constant of its derivative [s]", given(0.1)};
    Real kEngine{"kEngine", "Gain of the engine speed while pulling away [1]", given(0)};
    // In rev/min, unlike the engine speeds of the pull-away and shift settings, which are in
    // rad/s; 1910 rev/min is about 200 rad/s.
    Real pullawayEngineSpeed{"pullawayEngineSpeed", "Engine speed to pull away with [rev/min]", given(1910)};
};

// Control of the steering: errors of the heading and of the place on the road.
struct SteeringGains : Component {
    using Component::Component;
    // Zero leaves the bend of the road out of the steering. With a gain of 5 m, a radius of 50 m,
    // or 0.02 1/m, would give 0.1.
    Real curveGain{"curveGain", "Gain of the road's curvature [m]", given(0)};
    // A heading error of 0.1 rad gives 0.07, before LateralControl weights it by speed and by the
    // share of its point.
    Real headingErrorGain{"headingErrorGain", "Gain of the heading error [1/rad]", given(0.7)};
    Real headingIntegralGain{"headingIntegralGain", "Gain of its integral [1/(rad.s)]", given(0)};
    Real headingIntegralTime{"headingIntegralTime", "Time over which it is integrated [s]", given(1)};
    Real headingDerivativeGain{"headingDerivativeGain", "Gain of its derivative [s/rad]", given(0)};
    Real headingDerivativeTime{"headingDerivativeTime", "Time constant of its derivative [s]", given(0.1)};
    // Half a metre off the line gives 0.35 before the overall gain is applied.
    Real lateralErrorGain{"lateralErrorGain", "Gain of the lateral error [1/m]", given(0.7)};
    Real lateralIntegralGain{"lateralIntegralGain", "Gain of its integral [1/(m.s)]", given(0)};
    Real lateralIntegralTime{"lateralIntegralTime", "Time over which it is integrated [s]", given(1)};
    Real lateralDerivativeGain{"lateralDerivativeGain", "Gain of its derivative [s/m]", given(0)};
    Real lateralDerivativeTime{"lateralDerivativeTime", "Time constant of its derivative [s]", given(0.1)};
};

// Points ahead of the car, as distances over speed or as times, and the limits of their distances.
struct LookAheadNames {
    // Plain pointers that own nothing, so the strings must live at least until the LookAhead built
    // from them is complete.
    const char *distance, *time, *upperLimits, *lowerLimits;
};
// The number of points sets the size of the table and of the three arrays together, so they cannot
// get out of step.
template <int points> struct LookAhead : Component {
    // The names are arguments so that one template serves groups that call the same data
    // differently. The members are initialised in the order of their declaration, whatever the
    // order of this list.
    LookAhead(const Name& name, const LookAheadNames& names, const Given& holder = computed(),
              const Given& extrapolation = computed())
        : Component(name, holder),
          distance(names.distance, {given(), given(1), extrapolation, given(2)}),
          timeAhead(names.time, "Times ahead [s]", given()),
          upperLimits(names.upperLimits, "Longest distances [m]", given()),
          lowerLimits(names.lowerLimits, "Shortest distances [m]", given()) {}

    // One column more than there are points, for the speed that is looked up: three points need
    // four columns.
    TableRecord<3, points + 1> distance;
    // Element i of each array belongs to the same point. A time of 0.5 s at 20 m/s puts a point 10
    // m ahead, which the limits may then shorten or lengthen; a lower limit must not exceed its
    // upper one.
    Reals<points> timeAhead, upperLimits, lowerLimits;
};

// Curvature of the road ahead.
struct CurvatureSettings : Component {
    using Component::Component;
    Real curvatureGap{"curvatureGap", "Distance between the points that give the curvature [m]", given(1)};
    // At 20 m/s a time of 0.3 s looks 6 m ahead.
    Real curvatureTimeAhead{"curvatureTimeAhead", "Time ahead of the curvature [s]", given(0.3)};
    Real curvatureT{"curvatureT", "Time constant of the curvature [s]", given(0.1)};
};

// Speeds and accelerations along the road.
struct SpeedSettings : Component {
    using Component::Component;
    // A factor, not a sum: 0.9 turns a road speed of 30 m/s into a target of 27 m/s.
    Real speedAddMod{"speedAddMod", "Target speed per speed of the road [1]", given(1)};
    // Given as a positive size. At 4 m/s2 a car needs 5 s and 50 m to stop from 20 m/s.
    Real maxDeacceleration{"maxDeacceleration", "Highest deceleration [m/s2]", given(4)};
    // Above zero, since a computed speed seldom reaches zero exactly.
    Real stopThreshold{"stopThreshold", "Speed that counts as a standstill [m/s]", given(0.1)};
    Real maxAcceleration{"maxAcceleration", "Highest acceleration [m/s2]", given(3)};
};

// When the car is pulling away, driving or stopping.
struct PullAwaySettings : Component {
    using Component::Component;
    // About 764 rev/min; compare it with pullawayEngineSpeed only after converting the unit.
    Real pullAwayStallThreshold{"pullAwayStallThreshold", "Engine speed that is about to stall [rad/s]",
                                given(80)};
    Real pullAwayStationaryThreshold{"pullAwayStationaryThreshold", "Speed of a car that stands [m/s]",
                                     given(0.1)};
    // The wait keeps a car that merely passes through a very low speed from counting as standing.
    Real pullAwayStationaryTime{"pullAwayStationaryTime", "Time until the car counts as standing [s]",
                                given(0.5)};
    Real pullAwayClutchLockedTime{"pullAwayClutchLockedTime", "Time until the clutch counts as locked [s]",
                                  given(0.2)};
    Real lowSpeedThreshold{"lowSpeedThreshold", "Target speed of a car that is to stop [m/s]", given(1)};
    // Keep this above the speed of a car that has stopped, 1 against 0.1 m/s, so that stopping
    // comes before stopped.
    Real stoppingLowVehicleSpeedThreshold{"stoppingLowVehicleSpeedThreshold",
                                          "Speed of a car that is stopping [m/s]", given(1)};
    Real stoppingStationarySpeedThreshold{"stoppingStationarySpeedThreshold",
                                          "Speed of a car that has stopped [m/s]", given(0.1)};
    Real stoppingStationaryTime{"stoppingStationaryTime", "Time until the car counts as stopped [s]",
                                given(0.5)};
};

// When to change gear. The tables have engine speeds [rad/s] over the accelerator pedal, for each gear or for
// all of them.
struct ShiftSettings : Component {
    using Component::Component;
    Boolean onlyEngineSpeed{"onlyEngineSpeed", "=true to change by the engine speed alone", given(true)};
    // Chooses between the two pairs of tables below: false means the wide pair with a column for
    // each gear, true the narrow pair.
    Boolean uniShiftTables{"uniShiftTables", "=true to use one table for all gears", given(false)};
    // Seven columns are the pedal and one engine speed for each of six gears. The values come from
    // the holder of this group.
    TableValues<2, 7> upshiftTable{"upshiftTable", tableOfHolder()};
    TableValues<2, 7> downshiftTable{"downshiftTable", tableOfHolder()};
    // Two columns are enough here, the pedal and one engine speed that holds for all gears.
    TableValues<2, 2> uniUpshiftTable{"uniUpshiftTable", tableOfHolder()};
    TableValues<2, 2> uniDownshiftTable{"uniDownshiftTable", tableOfHolder()};

    Real minUpshiftTime{"minUpshiftTime", "Shortest time before a higher gear [s]", given(1)};
    Real upshiftTAccelFilter{"upshiftTAccelFilter", "Time constant of the acceleration [s]", given(0.1)};
    Real upshiftAccelerationThreshold{"upshiftAccelerationThreshold", "Low acceleration [m/s2]", given(0.2)};
    Real upshiftLowAccelerationTime{"upshiftLowAccelerationTime",
                                    "Time of low acceleration before a higher gear [s]", given(1)};
    Real upshiftVelocityErrorThreshold{"upshiftVelocityErrorThreshold",
                                       "Error of the speed below which a higher gear may come [m/s]",
                                       given(0.5)};
    // The condition has to last this long, so a short peak of the engine speed does not change the
    // gear.
    Real upshiftEngineSpeedTime{"upshiftEngineSpeedTime",
                                "Time of high engine speed before a higher gear [s]", given(0.2)};
    Real upshiftPositiveAccelThreshold{"upshiftPositiveAccelThreshold", "Positive acceleration [m/s2]",
                                       given(0.1)};
    Real upshiftPositiveAccelerationTime{"upshiftPositiveAccelerationTime",
                                         "Time of positive acceleration before a higher gear [s]",
                                         given(0.2)};
    Real minDownshiftTime{"minDownshiftTime", "Shortest time before a lower gear [s]", given(1)};
    Real downshiftDerivativeTime{"downshiftDerivativeTime", "Time constant of the speed error's rate [s]",
                                 given(0.1)};
    Real downshiftEngineSpeedTime{"downshiftEngineSpeedTime",
                                  "Time of low engine speed before a lower gear [s]", given(0.2)};
    // Well above the 0.5 m/s under which a higher gear may come. An error of 2 m/s therefore
    // speaks for neither change, which keeps the gears from swinging to and fro.
    Real downshiftHighSpeedErrorThreshold{"downshiftHighSpeedErrorThreshold",
                                          "Error of the speed that asks for a lower gear [m/s]", given(3)};
    Real downshiftLowAccelerationTime{"downshiftLowAccelerationTime",
                                      "Time of low acceleration before a lower gear [s]", given(1)};
};
