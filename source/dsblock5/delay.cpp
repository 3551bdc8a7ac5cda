#include "dsblock5/delay.h"
#include "dsblock5/interpolation.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/model_error.h"
#include "dsmodel/time_events.h"
#include "messages/log.h"
#include "messages/text_format.h"
#include <cmath>
#include <cstdlib>
#include <exception>

int delayAllocate(std::vector<DelayBuffer>& buffers, int bufferSize) {
    try {
        for (DelayBuffer& buffer : buffers) {
            buffer = {};
            buffer.times.resize(bufferSize);
            buffer.values.resize(bufferSize);
        }
        return 0;
    } catch (const std::exception&) {    // bad_alloc, or length_error for a size that no vector can have
        delayFree(buffers);
        simMessage(2, clocSprintf("Failed to allocate memory for delay.\n"
                                  " You might decrease the number of delays\n"
                                  "  or the 'double Buffersize=%d;' in qarela/source/dsblock5\n",
                                  bufferSize));
        return 1;
    }
}
void delayFree(std::vector<DelayBuffer>& buffers) {
    for (DelayBuffer& buffer : buffers) buffer = {};
}

static void start(DelayBuffer& buffer, double delayTime, double time, double value) {
    buffer.delayTime = delayTime;
    buffer.times[0] = time - std::fabs(delayTime) - 1e6;
    buffer.times[1] = time;
    buffer.values[0] = buffer.values[1] = value;
    buffer.oldest = buffer.readIndex = buffer.newest = 0;
    buffer.started = true;
}
int delayInit(std::vector<DelayBuffer>& buffers, int index, double delayTime, double time, double value) {
    start(buffers[index], delayTime, time, value);
    buffers[index].readIndex = buffers[index].newest = 1;
    return 1;
}
void delayInit(std::vector<DelayBuffer>& buffers, int index, double delayTime, double time,
               std::span<const double> values) {
    DelayBuffer& buffer = buffers[index];
    start(buffer, delayTime, time, values.front());
    const double steps = double(values.size() - 1);
    for (size_t i = 0; i < values.size(); i++) {
        buffer.newest = buffer.after(buffer.newest);
        buffer.times[buffer.newest] = time - std::fabs(delayTime) * (steps - double(i)) / steps;
        buffer.values[buffer.newest] = values[i];
    }
}

// Storing

// A step taken back leaves nothing behind. The oldest point is left, to be replaced if it is not earlier.
static void dropFrom(DelayBuffer& buffer, double time) {
    while (time <= buffer.times[buffer.newest] && buffer.newest != buffer.oldest)
        buffer.newest = buffer.before(buffer.newest);
}

// Drops points between neighbours that lie close together, so that of those up to the given one three
// quarters stay at most. The distance of the oldest does not count: it can stand for all time before the
// start.
static void thin(DelayBuffer& buffer, int last, int points) {
    const double span = buffer.times[last] - buffer.times[buffer.after(buffer.oldest)],
                 close = 2 * span / (points * 3 / 4 - 1);
    int read = buffer.readIndex, to = buffer.oldest;
    bool thins = true;
    for (int from = buffer.oldest; from != buffer.newest;) {
        from = buffer.after(from);
        if (from == last) thins = false;
        if (!thins || buffer.times[buffer.after(from)] - buffer.times[to] > close) {
            to = buffer.after(to);
            buffer.times[to] = buffer.times[from];
            buffer.values[to] = buffer.values[from];
        }
        if (from == buffer.readIndex) read = to;
    }
    buffer.newest = to;
    buffer.readIndex = read;
}

// A full ring loses what no delay can reach any more; if there is nothing, it gets thinner. The newest points
// stay: steps may be taken back over them.
static void makeRoom(DelayBuffer& buffer, double delayMax) {
    const int older = int(0.7 * buffer.size()), last = (buffer.oldest + older) % buffer.size();
    const double reached = buffer.times[last] - delayMax, start = buffer.times[buffer.oldest];
    const int oldest = buffer.oldest;
    for (int next = buffer.after(oldest); next != last && buffer.times[buffer.after(next)] <= reached;
         next = buffer.after(next))
        buffer.oldest = next;
    if (buffer.oldest == oldest) return thin(buffer, last, older);
    // The delay may become longer during the run: the oldest point stands for all time before.
    buffer.times[buffer.oldest] = start;
    buffer.values[buffer.oldest] = buffer.values[buffer.after(buffer.oldest)];
}

static void storeSample(DelayBuffer& buffer, double delayMax, double time, double value) {
    dropFrom(buffer, time);
    if (!(time <= buffer.times[buffer.newest])) {
        if (buffer.after(buffer.newest) == buffer.oldest) makeRoom(buffer, delayMax);
        buffer.newest = buffer.after(buffer.newest);
    }
    buffer.times[buffer.newest] = time;
    buffer.values[buffer.newest] = value;
}

static void delayStoreChange(DelayBuffer& buffer, double value, double time) {
    dropFrom(buffer, time);
    if (!(time <= buffer.times[buffer.newest])) {
        if (value == buffer.values[buffer.newest]) return;
        buffer.newest = buffer.after(buffer.newest);
        if (buffer.newest == buffer.oldest) buffer.oldest = buffer.after(buffer.oldest);
    }
    buffer.times[buffer.newest] = time;
    buffer.values[buffer.newest] = value;
}

// Reading

// The linearization moves the states at one point of time, which a delayed signal does not notice.
static void refuseLinearization() {
    const ModelCallArguments* call = runningCall();
    if (!call || call->IUSER->perturbed != 2) return;
    if (!std::getenv("ZYR_ENABLE_DELAY_LIN"))
        modelError("A model using delay is linearized; the results would not be correct.\n"
                   "If you really want to get some results you can set the environment variable, "
                   "ZYR_ENABLE_DELAY_LIN, please contact support for more information.");
    call->IUSER->perturbed = 1;
}

double delayContinuous(std::vector<DelayBuffer>& buffers, int index, double delayTime, double delayMax,
                       double time, double value, const char* name) {
    const double longest = 1.00001 * delayMax;
    if (delayTime > longest)
        modelError(clocSprintf("Delay time %g exceeded maximum delay time %g in \"%.400s\"\n", delayTime,
                               delayMax, name ? name : ""));
    DelayBuffer& buffer = buffers[index];
    if (!buffer.started) delayInit(buffers, index, delayTime, time, value);
    storeSample(buffer, longest, time, value);

    refuseLinearization();
    buffer.delayTime = delayTime;
    const double past = time - delayTime;
    if (past < buffer.times[buffer.oldest])
        modelError(clocSprintf("Extrapolation to past occured in Delay-Block No. %d: \n"
                               "Buffersize(=%g) too small or DelayTime(=%g sec) too big\n"
                               "for chosen simulation settings\n"
                               "You might increase the double Buffersize=... in qarela/source/dsblock5",
                               index, double(buffer.size()), delayTime));
    return interpolated(buffer, past);
}

// Moves the read position to the last change that is not later than the given time. Returns whether there is
// a later one.
static bool delayLocate(DelayBuffer& buffer, double past, int index) {
    int& read = buffer.readIndex;
    if (past >= buffer.times[buffer.newest]) {
        read = buffer.newest;
        return false;
    }
    if (past < buffer.times[buffer.oldest])
        modelError(clocSprintf("Extrapolation to past occured in Delay-Block No. %d: \n"
                               "Buffersize(=%g) too small or too many changes for discrete variable\n"
                               "for chosen simulation settings\n"
                               "You might increase the double Buffersize=... in qarela/source/dsblock5",
                               index, double(buffer.size())));
    if (!buffer.holds(read)) read = buffer.newest;
    while (read != buffer.newest && past >= buffer.times[buffer.after(read)]) read = buffer.after(read);
    while (read != buffer.oldest && past < buffer.times[read]) read = buffer.before(read);
    return true;
}

// Without a change in sight the second crossing function stays positive.
double delayDiscreteEvent(std::vector<DelayBuffer>& buffers, double value, double delayTime, int index,
                          double time, int store, double& crossing, double* crossingPair, int& changed) {
    DelayBuffer& buffer = buffers[index];
    if (!buffer.started) start(buffer, delayTime, time, value);
    const double past = time - delayTime;
    if (store) {
        const int read = buffer.readIndex;
        delayStoreChange(buffer, value, time);
        delayLocate(buffer, past, index);
        if (buffer.readIndex != read) changed = 1;
    }
    crossing = past - buffer.times[buffer.readIndex];
    crossingPair[0] = -crossing;
    crossingPair[1] =
        buffer.readIndex == buffer.newest ? 1 : 1e-16 - (past - buffer.times[buffer.after(buffer.readIndex)]);
    return buffer.values[buffer.readIndex];
}

double delayDiscreteTimed(std::vector<DelayBuffer>& buffers, double value, double delayTime, int index,
                          double time, int store, int& hasNext) {
    DelayBuffer& buffer = buffers[index];
    if (!buffer.started) start(buffer, delayTime, time, value);
    if (store) {
        delayStoreChange(buffer, value, time);
        // What is due within the precision of time events has changed already.
        const double precision = (std::fabs(time) + runningCall()->DUSER->timeReference) * 4e-14;
        if (delayLocate(buffer, time + precision - delayTime, index)) {
            hasNext = 1;
            modelNextTimeEventDefault(buffer.times[buffer.after(buffer.readIndex)] + delayTime);
        }
    }
    return buffer.values[buffer.readIndex];
}
