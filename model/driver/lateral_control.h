#pragma once
#include "controllers/lookup_table.h"
#include "driver/driver_pid.h"
#include "driver/driver_profile.h"

// Turns the steering wheel by the errors of heading and place.
struct LateralControl : Component {
    explicit LateralControl(const Name& name) : Component(name) {
        storeOnRequest();
        connect(lateralPID[0].y, lateralPID[0].proportional);    // its only share
    }

    SteeringGains gains{"", computed()};
    Real gain{"gain", "Gain of the steering [1]"};
    Reals<1, 5> weights{"weights", "Speed [m/s] and weights of the points ahead [1]"};
    LookupTable<1, 5> weightingTable{
        "weightingTable", 62, {computed(), parameter(1), constant(1), constant(2)}};

    Several<HeadingPID, 4> headingPID{"headingPID"};
    Several<DriverPID, 1> lateralPID{"lateralPID"};
    Reals<4> headingDemands{"sumHeading.u", "Weighted demands by the headings ahead [1]"};
    Reals<4> headingShares{"sumHeading.k", "Shares of the points ahead [1]", parameter(1)};
    struct Sum : Component {
        using Component::Component;
        Real k1{"k1", "Gain of the curvature [1]"};
        Real k2{"k2", "Gain of the heading [1]"};
        Real k3{"k3", "Gain of the place [1]"};
        Real y{"y", "Demand by all three [1]"};
    } add3{"add3"};
    Real curvatureGain{"curvatureGain.k", "Gain of the road's curvature [m]"};
    Real filterGain{"filters.k", "Gain of the steering's filter [1]", parameter(1)};
    Real itsFilterGain{"filters.gain.k", "Gain of the steering's filter [1]"};
    Real uMax{"limiter.uMax", "Highest steering demand [1]", parameter(1)};
    Real uMin{"limiter.uMin", "Lowest steering demand [1]", parameter(-1)};
    Real unlimited{"limiter.u", "Steering demand before its limits [1]"};

    // The object of the table comes between the two.
    void dependentParameters(const DriverProfile& profile);
    void startValues();

    // Demands by the headings of the road ahead and by all errors, -1 to the left, 1 to the right.
    double byHeading(const Reals<4>& errors, double v_x);
    double demand(double byCurvature, double byHeading, double byPlace);
    void changeStates(const Reals<4>& errors);    // rates of its states
};
