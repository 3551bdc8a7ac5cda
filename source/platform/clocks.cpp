/*
 * Reads a system clock and joins its seconds and nanoseconds: 2 s and 500000 ns give 2000.5.
 */
#include "platform/clocks.h"
#include <time.h>

static double milliseconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) * 1e-6;
}
double cpuMilliseconds() { return milliseconds(CLOCK_PROCESS_CPUTIME_ID); }
double monotonicMilliseconds() { return milliseconds(CLOCK_MONOTONIC); }
