/*
 * Keeps the last four values of each crossing function and estimates from them, in units of the
 * base step, when it reaches zero. A call at a later time first shifts this history. If no pair of
 * changed steps is under way, planSteps then chooses a shortened step and its longer successor.
 * scaleStep finally reports the factor for the window in which the time lies.
 */
#include "dsmodel/crossing_prediction.h"
#include <cmath>

static constexpr double never = CrossingPrediction::never;

static void start(CrossingPrediction& p, double t, int functions) {
    p = {};
    // Beyond the times of a run, so that no base step is measured before an event has set this.
    p.eventTime = 1e30;
    p.origin = t;
    p.stepRatio = p.previousRatio = p.fraction = p.complement = 1;
    for (std::vector<double>* values : {&p.now, &p.last, &p.before, &p.longBefore})
        values->assign(functions, 0);
}

// The first call at a new time: the last point was accepted.
static void acceptPoint(CrossingPrediction& p, double t) {
    p.previousPoint = p.callTime;
    p.previousRatio = p.stepRatio;
    if (p.baseStep != 0) {
        const bool shortened = p.firstWindowEnd <= t && t < p.secondWindowEnd;
        p.stepRatio = ((shortened ? p.firstWindowEnd : t) - p.origin) / p.baseStep;
    }
    // The oldest value moves first, otherwise one value would overwrite the others.
    p.longBefore = p.before;
    p.before = p.last;
    p.last = p.now;
}

// The root of the parabola through the last three points, in steps from now; `straight` where it has none.
static double curvedRoot(const CrossingPrediction& p, size_t i, double straight) {
    const double z = p.now[i], last = p.last[i] - z, before = p.before[i] - z;
    // b is the slope with its sign reversed, c the factor of the square. The values 5, 3 and 1 at
    // equal steps give b = 2 and c = 0, and so the root 2 / (2 + 2) + 0.04 = 0.54.
    const double r = p.stepRatio, a = r + p.previousRatio, denominator = r * a * p.previousRatio;
    const double b = (a * a * last - r * r * before) / denominator;
    const double c = (-a * last + before * r) / denominator;

    const double q = 4 * z * c;
    const bool approachesLonger =
        p.last[i] > 0 ? p.longBefore[i] > p.before[i] : p.longBefore[i] < p.before[i];
    const double margin = approachesLonger ? 0.4 : 0.7;
    // The margin lowers the discriminant for either sign of q, which moves the predicted root a
    // little later.
    const double discriminant = b * b - (q > 0 ? 1 + margin : 1 - margin) * q;
    if (!(discriminant >= 0)) return straight;
    // The square root takes the sign of b, so the two never cancel, and a vanishing c needs no
    // case of its own.
    const double root = 1.04 - 1 + 2 * z / (b + (b > 0 ? 1 : -1) * std::sqrt(discriminant));
    return -0.5 < root && root < 2.5 ? root : straight;
}

// When a crossing function becomes zero, in steps from now; 0: not soon.
static double predictRoot(const CrossingPrediction& p, size_t i) {
    const double z = p.now[i], slope = (z - p.last[i]) / p.stepRatio;
    // A slope or value of zero ends here, so nothing is divided by a zero slope. From 2 to 1 in
    // one base step the slope is -1 and the straight root 1.2, which is 0.2 past the zero. From
    // 1.4 to 1 the zero is too far away and the result is 0.
    if (!((2.4 * slope + z) * z < 0)) return 0;
    const double straight = -z / slope + (1.2 - 1);
    const bool approaches = p.last[i] > 0 ? p.before[i] > p.last[i] : p.before[i] < p.last[i];
    return p.previousPoint > never && approaches ? curvedRoot(p, i, straight) : straight;
}

static void planSteps(CrossingPrediction& p, const ModelCallArguments& call, int pairs) {
    const double t = call.instance.modelTime;
    p.fraction = 0;
    // The latest candidate below two steps wins. Out of 0.4 and 0.7 come the factors 0.7 and 1.3;
    // with 1.5 among them nothing is shortened.
    const auto consider = [&](double steps) {
        if (0 < steps && steps < 2 && steps > p.fraction) p.fraction = steps;
    };
    consider((call.DUSER->nextTimeEvent - t) / p.baseStep);
    for (int i = 0; i < 2 * pairs; i++) {
        const double* const pair = call.Z + (i & ~1);
        if (call.instance.relations[i / 2].evaluated && pair[0] * pair[1] > 0) consider(predictRoot(p, i));
    }

    const bool shorter = p.fraction != 0 && p.fraction < 1;
    p.complement = shorter ? 2 - p.fraction : 1;
    // Just below whole steps, so that a time which rounding leaves slightly short still counts as
    // past the window.
    p.firstWindowEnd = shorter ? t + 0.9999999999 * p.baseStep : t;
    p.secondWindowEnd = shorter ? t + 1.9999999999 * p.baseStep : t;
}

static void scaleStep(CrossingPrediction& p, ModelCallArguments& call, double factor, int scaledCount) {
    call.DUSER->stepFactor = factor;
    p.nextStep = p.baseStep * factor;
    for (int i = 0; i < scaledCount; i++) call.F[i] *= factor;
}

void modelCrossingPredict(ModelCallArguments& call, int scaledCount) {
    const int pairs = int(call.instance.relations.size());
    CrossingPrediction& p = call.instance.prediction;
    const double t = call.instance.modelTime;
    const bool isNew = p.now.size() != size_t(2 * pairs);
    if (call.demandLevel == Demand::initialization || isNew) start(p, t, 2 * pairs);
    // The first step after the initialization is the measure of all others.
    if (p.baseStep == 0 && t > p.eventTime) p.baseStep = t - p.eventTime;
    // Set after the base step, which is measured from the previous event and not from this one.
    if (call.instance.eventModeWord) p.eventTime = t;

    if (t > p.callTime) acceptPoint(p, t);
    for (int i = 0; i < 2 * pairs; i++) p.now[i] = call.instance.relations[i / 2].evaluated ? call.Z[i] : 0;
    if (p.baseStep != 0 && t >= p.secondWindowEnd) planSteps(p, call, pairs);
    p.callTime = p.origin = t;

    if (t < p.firstWindowEnd) {
        scaleStep(p, call, p.fraction, scaledCount);
    } else if (t < p.secondWindowEnd) {
        scaleStep(p, call, p.complement, scaledCount);
        p.origin = p.firstWindowEnd;
    } else {
        scaleStep(p, call, 1, 0);
    }
}
