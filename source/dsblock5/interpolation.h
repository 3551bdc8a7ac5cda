#pragma once
#include "delay_buffer.h"

// The value at x, on the line through the two points that enclose it or lie next to it. The search starts
// where the last one ended.
inline double interpolated(DelayBuffer& buffer, double x) {
    int& i = buffer.readIndex;
    if (!buffer.holds(i)) i = buffer.newest;
    while (i != buffer.newest && x > buffer.times[i]) i = buffer.after(i);
    while (i != buffer.oldest && x <= buffer.times[buffer.before(i)]) i = buffer.before(i);
    if (i == buffer.oldest) {
        if (i == buffer.newest) return buffer.values[i];
        i = buffer.after(i);
    }
    const int j = buffer.before(i);
    const double length = buffer.times[i] - buffer.times[j];
    if (length == 0) return buffer.values[i];
    return buffer.values[j] + (buffer.values[i] - buffer.values[j]) * (x - buffer.times[j]) / length;
}
