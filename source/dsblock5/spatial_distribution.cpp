#include "dsblock5/spatial_distribution.h"
#include "dsblock5/interpolation.h"
#include <algorithm>

int spatialDistributionInit(std::vector<DelayBuffer>& buffers, int index, int count, double x0,
                            double value) {
    DelayBuffer& pipe = buffers[index];
    const int n = std::min(count, pipe.size()) / 10;
    double* position = pipe.times.data();
    *position++ = x0;
    *position++ = x0 + 1e-9;
    for (int i = 0; i < n; i++) *position++ = x0 + (i + 0.5) / n;
    *position++ = x0 + 1 - 1e-9;
    *position++ = x0 + 1;
    std::fill_n(pipe.values.begin(), n + 4, value);
    pipe.delayTime = 1;
    pipe.oldest = 0;
    pipe.readIndex = 1;
    pipe.newest = n + 3;
    pipe.started = true;
    return 1;
}

namespace {

// One end of the pipe, seen from outside.
struct PipeEnd {
    DelayBuffer& pipe;
    bool low;
    double position;

    int& outermost() const { return low ? pipe.oldest : pipe.newest; }
    int inward(int i) const { return low ? pipe.after(i) : pipe.before(i); }
    int outward(int i) const { return low ? pipe.before(i) : pipe.after(i); }
    double depth(int i) const { return low ? pipe.times[i] - position : position - pipe.times[i]; }
    double positionAt(double depth) const { return low ? position + depth : position - depth; }

    // The outermost value goes on outside.
    double value() const {
        const double first = pipe.times[pipe.oldest], last = pipe.times[pipe.newest];
        return interpolated(pipe, std::max(first, std::min(position, last)));
    }
};

}    // namespace

// A place for one more point. When the ring is full, a point that has left the pipe makes room; if all are
// inside, the outermost one does.
static void addPlace(const PipeEnd& in, const PipeEnd& out) {
    int &end = in.outermost(), &last = out.outermost();
    if (in.outward(end) == last) {
        if (out.depth(out.inward(last)) > 0) return;
        last = out.inward(last);
    }
    end = in.outward(end);
}

static void takeIn(const PipeEnd& in, const PipeEnd& out, double value) {
    DelayBuffer& pipe = in.pipe;
    int& end = in.outermost();
    const int last = out.outermost();
    while (end != last && in.depth(end) < 0) end = in.inward(end);    // a step was taken back

    const double next = end != last ? in.depth(in.inward(end)) : 1;
    if (in.depth(end) == 0 && pipe.values[end] != value && next > 2e-8) {    // a jump
        pipe.times[end] = in.positionAt(1e-8);
        addPlace(in, out);
    } else if (in.depth(end) >= 0 && next >= 2.8 / pipe.size())
        addPlace(in, out);
    pipe.times[end] = in.position;
    pipe.values[end] = value;
}

void spatialDistributionStep(std::vector<DelayBuffer>& buffers, double in0, double in1, double x,
                             int positive, int index, double& out0, double& out1, int store) {
    DelayBuffer& pipe = buffers[index];
    const PipeEnd low{pipe, true, x}, high{pipe, false, x + 1};
    const PipeEnd &in = positive ? low : high, &out = positive ? high : low;
    if (store) takeIn(in, out, positive ? in0 : in1);

    // The search for the value that leaves goes on where it ended last time.
    const int read = pipe.readIndex;
    pipe.readIndex = in.outermost();
    out1 = in.value();
    pipe.readIndex = read;
    out0 = out.value();
}

double spatialDistributionValue(int index, const std::vector<DelayBuffer>& buffers, int entry) {
    return buffers.empty() ? 1e100 : buffers[index].times[entry];
}
