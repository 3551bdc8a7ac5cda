#include "drive_bench.h"
#include <gtest/gtest.h>

static void show(const char* title, const BenchSettings& s, double stop, int n, bool rows = true) {
    printf("=== %s\n", title);
    BenchRun run(s, stop, n);
    EXPECT_EQ(run.simulate(), RunStatus::ended) << run.messages;
    double last = -1;
    for (SignalRow& row : run.rows) {
        const bool event = std::abs(row.time() - last) < 1e-9;
        last = row.time();
        if (!rows && !event) continue;
        printf("%s %.6g v %.6g rpm %.8g thr %.6g en %g cut %g mode %g I %g\n", event ? "E" : " ", row.time(), run.value(row, "vehicle.wheel_3.rim.mass.w") * 0.2567052,
               run.value(row, "vehicle.engine.flywheel.rotatingBody.w")*9.549296585513721, 
               run.value(row, "controlBus.engineControlBus.throttleAngle_1"),
               run.value(row, "vehicle.engineController.idleSpeedControl.enableIdleControl"),
               run.value(row, "controlBus.engineControlBus.fuelCutOffReal"),
               run.value(row, "vehicle.engine.friction.bearingFrictionVariableInput.mode"),
               run.value(row, "vehicle.engineController.idleSpeedControl.PID_IdleThrottleDemand.I.y"));
    }
}
TEST(DriveBench, DrivesOff) {
    show("full", {.speed = 5, .pedal = 1}, 2, 2);
    show("coast", {.speed = 10, .pedal = 0}, 2, 2);
    show("idle", {.gear = 0, .engine = 1600}, 6, 12);
    show("rev", {.gear = 0, .engine = 3000, .pedal = 1}, 1.2, 12);
    show("off", {.gear = 0, .engine = 1600, .key=2, .keyAfter=0, .keyTime=1}, 3, 12);
}
