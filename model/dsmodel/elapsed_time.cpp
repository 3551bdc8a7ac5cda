/*
 * Reads the time from the host's counter if one is set, otherwise from the monotonic clock in
 * milliseconds.
 */
#include "dsmodel/elapsed_time.h"
#include "platform/clocks.h"

static TimerCounter timer = nullptr;

TimerCounter setTimerCounterCB(TimerCounter callback) { return timer = callback; }

double modelElapsedTime(double* last, int mode) {
    if (timer) return timer(last, mode);
    const double now = monotonicMilliseconds();
    // Readings of 1000 and 2500 give 1.5 seconds; without `last` the count is from zero.
    if (mode != 0) return (now - (last ? *last : 0)) * 0.001;
    if (last) *last = now;
    return now;
}

double modelTimeSinceStart() {
    static double start;
    static bool started = false;
    if (!started) {
        started = true;
        modelElapsedTime(&start, 0);
    }
    return modelElapsedTime(&start, 1);
}
