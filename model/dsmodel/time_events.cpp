/*
 * Finds out which time conditions, integer steps and samples are reached, and collects the time of
 * the next event. A condition that is still to come hands its time to modelNextTimeEvent in the
 * pass that evaluates it, because the search starts anew with each pass. Times are compared with
 * tolerances that grow with the time and with timeReference, so rounding does not split one event
 * into two. Sample counters have an accepted and a current value; acceptSamples makes the current
 * one count once the pass is over.
 */
#include "dsmodel/time_events.h"
#include "diagnostics/event_log.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/model_error.h"
#include "dsmodel/model_messages.h"
#include "messages/text_format.h"
#include <algorithm>
#include <cmath>
#include <limits>

void modelNextTimeEvent(ModelCallArguments& call, double te) {
    // earliest is the smallest time asked for, next the one that is reported: the last of those
    // that agree with earliest within rounding.
    double &earliest = call.instance.nextTimeEvent, &next = call.DUSER->nextTimeEvent;
    const double rounding = (std::abs(te) + call.DUSER->timeReference) * 1.3322676295501878e-15;
    if (next >= 1e30) earliest = next;    // the first one of this pass
    if (te >= next + rounding) return;
    // With both at 5, te = 3 moves both to 3. A te of 3 + 2e-15 then lies within the rounding of
    // about 4e-15, so only next moves there. Measuring from earliest keeps a chain of close times
    // from drifting away.
    if (te < earliest) {
        earliest = te;
        if (next > te + rounding) next = te;
    } else if (te <= earliest + rounding) {
        next = std::max(next, te);
    }
}
void modelNextTimeEventDefault(double te) {
    if (runningCall()) modelNextTimeEvent(*runningCall(), te);
}

// An initialization finds many conditions for the first time. Only a trace of its own shows them.
static bool traced(const ModelCallArguments& call, bool initializing) {
    const int trace = call.IUSER->trace;
    return trace & Trace::events && (!initializing || trace & Trace::initialization);
}
static void logTimeEvent(const ModelCallArguments& call, const std::string& text, int kind, double value) {
    modelMessageTime("Time event at time:", call.instance.modelTime);
    eventLogWrite(EventRow::item, 0, EventKind::time, text, kind, value);
}

bool modelTimeEvent(ModelCallArguments& call, double te, int& reached, TimeCondition written) {
    ModelInstance& m = call.instance;
    // Between events the stored truth stands, even if the time has passed te.
    if (!m.initCallWord && !m.eventModeWord) return reached;
    const double tolerance = (std::abs(m.modelTime) + call.DUSER->timeReference) * 4e-14;
    // Written as a negation, so that a te that is not a number counts as reached and is not asked
    // for as an event.
    const bool isReached = !(te - tolerance > m.modelTime);
    // Comes before the early return: an unchanged condition needs its event as well.
    if (!isReached) modelNextTimeEvent(call, te);
    if (isReached == bool(reached)) return reached;

    m.discreteChanged = 1;
    reached = isReached;
    if (reached && traced(call, m.initCallWord)) logTimeEvent(call, "", -int(written), te);
    return reached;
}

bool modelTimeEvent(double te, int& reached, TimeCondition written) {
    if (runningCall()) return modelTimeEvent(*runningCall(), te, reached, written);
    return runningInstance().modelTime >= te;
}

// The value r lasts until its argument leaves [r, r + 1).
static double endOfInteger(double r, bool divide, double a) {
    // With a > 0 the argument rises to r + 1, otherwise it falls to r. For time / 0.5 and r = 3
    // the boundary 4 is met at time 2.
    const double boundary = a > 0 ? r + 1 : r;
    const double time = divide ? boundary * a : boundary / a;
    // A falling argument still has the value r on the boundary itself: time * -2 with r = -3 gives
    // -3 at 1.5. The event must then lie just behind it; the tiny addend matters only near time 0.
    if (std::floor(divide ? time / a : time * a) != r) return time;
    return std::nextafter(time, std::numeric_limits<double>::infinity()) +
           std::abs(divide ? 1 / a : a) * 1e-20;
}

double modelTimeIntegerEvent(ModelCallArguments& call, bool divide, double a, int index, LateText text) {
    ModelInstance& m = call.instance;
    SampleCounter& counter = m.samples.at(index);
    const double x = divide ? m.modelTime / a : m.modelTime * a;

    // The counter leaves out 0, which says that there is no value yet.
    double r = counter.accepted > 0 ? counter.accepted - 1 : counter.accepted;
    if (counter.accepted == 0 || x < r || x >= r + 1) {
        if (traced(call, m.initCallWord)) logTimeEvent(call, text, 1, r);
        m.iterateAgainWord = m.discreteChanged = 1;
        r = std::floor(x);
        // 3 is kept as 4 and -1 as -1, which the reading above undoes.
        counter.current = r >= 0 ? r + 1 : r;
    }
    modelNextTimeEvent(call, endOfInteger(r, divide, a));
    return r;
}

// Samples. A counter k says that sample k - 1, counted from 0, comes next.

double modelSampleIndex(double t, double start, double interval) {
    // With start 1 and interval 0.5, time 2.2 gives 3 + 1 = 4: sample 3, at 2.5, comes next. A
    // time exactly on a sample gives that sample.
    return std::ceil((t - start) / interval) + 1;
}

static void checkInterval(double interval, int factor = 1) {
    // The negated test also refuses an interval that is not a number.
    if (!(interval > 0) || factor <= 0) modelError("Sample did not have positive sample interval");
}

static void startCounter(ModelCallArguments& call, SampleCounter& counter, double start, double interval,
                         bool init) {
    double& reference = call.DUSER->timeReference;
    // Raised first, so that the tolerances fit a large start time even while the time itself is
    // small.
    reference = std::max(reference, std::abs(start));
    const double next = modelSampleIndex(std::max(call.instance.modelTime, start), start, interval);
    // An initialization sets the counter anew; a later start never moves it back.
    counter.accepted = init ? next : std::max(counter.accepted, next);
    counter.current = counter.accepted;
}

// Moves a counter beyond all samples that are reached, and says whether there were any.
static bool countSamples(const ModelCallArguments& call, double& k, double start, double interval) {
    const double t = call.instance.modelTime;
    const double now = t + (std::abs(t) + call.DUSER->timeReference) * 5e-14;
    const double before = k;
    // Jumps close to the present and leaves the last samples to the loop. With start 0, interval
    // 0.5 and time 100, k becomes 200, and the loop goes on over 99.5 and 100 to 202.
    k = std::max(k, std::floor((now - start) / interval));    // a way of tiny steps would never end
    // For a very large k adding 1 may change nothing, so the step is at least to the next number
    // that can be represented.
    while ((k - 1) * interval + start <= now)
        k = std::max(k + 1, std::nextafter(k, std::numeric_limits<double>::infinity()));
    return k > before;
}

// A sample fires in the first iteration of its event.
static bool fires(const ModelCallArguments& call, bool reached, double start, double interval, int init) {
    if (!reached || call.instance.eventIteration != 1) return false;
    if (traced(call, init)) {
        const std::string text = clocSprintf("sample(%g,%g)", start, interval);
        eventLogWrite(EventRow::item, 0, EventKind::time, text, 1);
        modelMessageTime(clocSprintf("Sample event (%.60s) at time:", text.c_str()), call.instance.modelTime);
    }
    return true;
}

bool modelSampleEvent(ModelCallArguments& call, double start, double interval, int index, int init,
                      int check) {
    checkInterval(interval);
    SampleCounter& counter = call.instance.samples.at(index);
    // The second case starts a counter that no initialization has started.
    if (init || (check && !counter.started)) startCounter(call, counter, start, interval, init);
    if (!check) return false;

    const bool reached = countSamples(call, counter.accepted, start, interval);
    // The accepted counter has moved at once, so current must follow, or acceptSamples would set
    // it back.
    counter.current = counter.accepted;
    counter.startedNow = 1;
    modelNextTimeEvent(call, (counter.accepted - 1) * interval + start);
    return fires(call, reached, start, interval, init);
}

bool modelSampleEventPre(ModelCallArguments& call, double start, double interval, int index, int init,
                         int check) {
    // With factor 1 and shift 0 every sample counts. Unlike in modelSampleEvent, the accepted
    // counter waits for acceptSamples.
    return modelSubSampleEvent(call, start, interval, 0, 1, index, init, check);
}

bool modelSubSampleEvent(ModelCallArguments& call, double start, double interval, int shift, int factor,
                         int index, int init, int check) {
    if (init == 2) return false;
    checkInterval(interval, factor);
    SampleCounter& counter = call.instance.samples.at(index);
    if (init || (check && counter.accepted == 0)) startCounter(call, counter, start, interval, init);
    if (!check) return false;

    // Every iteration counts anew from where the last event ended.
    counter.current = counter.accepted;
    counter.startedNow = 1;
    // Only current moves, so a repeated evaluation before acceptSamples finds the same samples
    // reached.
    const bool reached = countSamples(call, counter.current, start, interval);

    // One sample of each group counts, the last one without a shift.
    const double latest = counter.current - 2, first = factor - shift - 1;
    // For factor 3 without shift, first is 2, so samples 2, 5 and 8 count. If 6 is the latest,
    // group is 1 and counting 5: nothing fires, and the next event is sample 8. The 0.1 keeps
    // rounding in the division from losing a group.
    const double group = std::floor((0.1 + latest - first) / factor);
    const double counting = factor * group + first;
    modelNextTimeEvent(call, (factor + counting) * interval + start);
    // Before the first sample latest is -1, and with factor 3 counting is -1 too; the test of
    // group keeps this from firing.
    return fires(call, reached && counting == latest && group >= 0, start, interval, init);
}

// modelPreUpdate calls this when a simulation section ends at an event. Counters not evaluated
// since keep their values.
void acceptSamples(ModelInstance& instance) {
    for (SampleCounter& counter : instance.samples) {
        counter.accepted = counter.current;
        counter.started = counter.startedNow;
    }
}
