/*
 * Finds the place on the road and splits it into full laps and a rest.
 */
#include "driver/lap.h"
#include "dsmodel/event_values.h"
#include "dsmodel/guards.h"

void Lap::count(ModelCallArguments& call, const Road& road, RealVector& chassis) {
    find(call, road, chassis);
    // With a road of 1000 m and s = 2500 m, before is 2, nLap is 1 + 2 = 3 and sLap is 500 m.
    const int before = modelFloor(modelCheckRounding(nextLap, s / road.length, std::floor,
                                                     Expression("integer( %1*%2)", 1 / road.length, s)));
    nLap = startLapNumber + before;
    sLap = s - before * road.length;
}
