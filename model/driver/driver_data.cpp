#include "driver/driver.h"

void designDriver(Driver& driver) {
    DriverProfile& p = driver.driverProfile;

    // weights, distances [m] and times [s] over speed [m/s]
    p.longWeights.data = {0, 1, 1, 1, 10, 1, 1, 1, 30, 1, 1, 1};
    p.lateral.distance.data = {0, 0.3, 0.6, 0.9, 1.2, 10, 1.5, 3, 4.5, 6, 30, 4.5, 9, 13.5, 18};
    p.lateral.timeAhead = {0.15, 0.3, 0.45, 0.6};
    p.lateral.upperLimits = {10, 15, 20, 25};
    p.lateral.lowerLimits = {0.3, 0.6, 0.9, 1.2};
    p.longitudinal.distance.data = {0, 0, 1, 2, 10, 0, 5, 10, 30, 0, 15, 30};
    p.longitudinal.timeAhead = {0, 0.5, 1};
    p.longitudinal.upperLimits = {0, 20, 40};
    p.longitudinal.lowerLimits = {0, 1, 2};
    p.lookAheadTime.data = {0, 0, 0.5, 1, 10, 0, 0.5, 1, 30, 0, 0.5, 1};

    // engine speeds [rad/s] over the accelerator pedal
    p.shifts.upshiftTable.data = {0, 400, 400, 400, 400, 400, 400, 1, 600, 600, 600, 600, 600, 600};
    p.shifts.downshiftTable.data = {0, 0, 150, 150, 150, 150, 150, 1, 0, 250, 250, 250, 250, 250};
    p.shifts.uniUpshiftTable.data = {0, 400, 1, 600};
    p.shifts.uniDownshiftTable.data = {0, 150, 1, 250};

    // speed [m/s] and gear over time; the road says how fast to drive
    driver.driveCycle.data = {0, 5, 1, 1000, 5, 1};
}
