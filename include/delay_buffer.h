#pragma once
#include "visit_fields.h"
#include <vector>

// The recent history of a signal: a ring of points, which goes on at the front when it has reached the end.
struct DelayBuffer {
    std::vector<double> times, values;    // times, or positions in a pipe, increase from oldest to newest
    double delayTime = 0;
    int oldest = 0, readIndex = 0, newest = 0;
    bool started = false;

    int size() const { return int(times.size()); }
    int after(int i) const { return i + 1 < size() ? i + 1 : 0; }
    int before(int i) const { return (i > 0 ? i : size()) - 1; }
    bool holds(int i) const {
        return oldest <= newest ? oldest <= i && i <= newest : oldest <= i || i <= newest;
    }
};

void visitFields(DelayBuffer& b, auto&& visitor) {
    visitEach(b, visitor, b.times, b.values, b.delayTime, b.oldest, b.readIndex, b.newest, b.started);
}
