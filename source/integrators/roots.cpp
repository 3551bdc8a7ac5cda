#include "integrators/roots.h"
#include "integrators/error_norms.h"
#include <algorithm>
#include <cmath>

namespace {

// Whether a crossing function could not be evaluated: at the last point, or at an earlier one only.
enum class Failure { none, last, earlier };

// The interval that holds the first sign change.
struct Bracket {
    double X0, X1;
    Failure failure = Failure::none;
    int steering = -1;                                   // the function whose secants are followed
    bool movedRight = true, movedRightBefore = false;    // the end that the last steps replaced
    double weight = 1;                                   // of the function at the left end
};

struct SignChange {
    int steering = -1;    // the function nearest to its zero at the left end, or -1
    bool zero = false;    // some function is zero at the right end
};

}    // namespace

static double resolution(const SearchedStep& step) {
    return 100 * UROUND * (std::abs(step.TN) + std::abs(step.H));
}

static bool hasZero(const std::vector<double>& G) { return std::find(G.begin(), G.end(), 0.0) != G.end(); }

static bool evaluate(CoreCall& call, const CoreCallbacks& model, double t, std::vector<double>& G) {
    call.intControl.crossings++;
    return model.G(t, call.Y.data(), G.data()) == Evaluation::done;
}

static bool differInSign(double a, double b) { return (a >= 0) != (b >= 0); }

static SignChange compareSigns(const CoreCall& call, const std::vector<double>& left,
                               const std::vector<double>& right) {
    SignChange change;
    double largest = 0;
    for (int i = 0; i < call.NG; i++) {
        const bool directionCounts = call.JCROSS[i] * left[i] <= 0;
        if (right[i] == 0) {
            change.zero = true;
        } else if (differInSign(left[i], right[i]) && directionCounts) {
            const double share = std::abs(right[i] / (right[i] - left[i]));
            if (share > largest) {
                largest = share;
                change.steering = i;
            }
        }
    }
    return change;
}

// Evaluates the functions at X. Where that fails, G keeps the values of the left end.
static void evaluateTrial(CoreCall& call, const CoreCallbacks& model, const RootSearch& s, Bracket& b,
                          double X, std::vector<double>& G) {
    G = s.G0;
    if (!evaluate(call, model, X, G))
        b.failure = Failure::last;
    else if (b.failure != Failure::none)
        b.failure = Failure::earlier;
}

// Looks at the right end of the interval, where Y is. A change or a failure opens the bracket.
static bool openBracket(CoreCall& call, const CoreCallbacks& model, RootSearch& s, Bracket& b) {
    evaluateTrial(call, model, s, b, b.X1, s.G1);
    if (b.failure == Failure::last) return true;
    b.steering = compareSigns(call, s.G0, s.G1).steering;
    if (b.steering >= 0) b.failure = Failure::none;
    return b.steering >= 0;
}

// DASSL tells the model about the times that it may take for accepted.
static void announce(const CoreCall& call, const CoreCallbacks& model, const Bracket& b, double t, int kind) {
    if (call.method == Method::DASSL && b.failure == Failure::none && model.stepAccepted)
        model.stepAccepted(t, kind);
}

// The secant method, where an end that stays counts half as much each time (Illinois). Behind a failure the
// middle.
static double trialPoint(const CoreCall& call, const RootSearch& s, const SearchedStep& step, Bracket& b) {
    const double width = b.X1 - b.X0, smallest = resolution(step);
    b.weight = b.movedRight != b.movedRightBefore ? 1 : b.movedRight ? b.weight / 2 : b.weight * 2;
    double X;
    if (b.failure == Failure::last) {
        X = (b.X0 + b.X1) / 2;
    } else {
        const double left = s.G0[b.steering], right = s.G1[b.steering];
        X = b.X1 - width * right / (right - b.weight * left);
    }
    if (std::abs(X - b.X0) < smallest) {
        if (std::abs(width) > 10 * smallest)
            X = b.X0 + 0.1 * width;
        else if (std::abs(X - b.X0) < smallest / 2)
            X = b.X0 + std::copysign(smallest / 2, width);
    }
    const double snap = step.snap * std::max(std::abs(step.TN), std::abs(call.TOUT));
    return std::abs(X - call.TOUT) < snap && snap < smallest / 2 ? call.TOUT : X;
}

// Replaces an end by X, with the functions in GX. True when X ends the search.
static bool narrow(const CoreCall& call, RootSearch& s, Bracket& b, double X) {
    b.movedRightBefore = b.movedRight;
    SignChange change;
    if (b.failure != Failure::last) {
        change = compareSigns(call, s.G0, s.GX);
        if (change.steering >= 0) {
            b.steering = change.steering;
            b.failure = Failure::none;
        }
    }
    const bool accepted = b.failure == Failure::earlier;
    if (change.steering >= 0 || change.zero || accepted || b.failure == Failure::last) {
        b.X1 = X;
        s.G1 = s.GX;
        b.movedRight = true;
        return accepted || (change.steering < 0 && change.zero);
    }
    b.X0 = X;
    s.G0 = s.GX;
    b.movedRight = false;
    return false;
}

// Finds the root in an open bracket; it becomes the right end.
static void closeBracket(CoreCall& call, const CoreCallbacks& model, RootSearch& s, const SearchedStep& step,
                         Bracket& b) {
    double last = b.X1;
    for (bool found = false; !found;) {
        const double X = trialPoint(call, s, step, b);
        if (call.modelType != 0) announce(call, model, b, last, (last - X) * step.H >= 0 ? 15 : 7);
        last = X;
        step.interpolate(X);
        evaluateTrial(call, model, s, b, X, s.GX);
        found = narrow(call, s, b, X) || std::abs(b.X1 - b.X0) <= resolution(step);
    }
}

RootResult startRootSearch(CoreCall& call, const CoreCallbacks& model, RootSearch& s,
                           const SearchedStep& step) {
    for (std::vector<double>* G : {&s.G0, &s.G1, &s.GX, &s.atSearchStart}) G->assign(call.NG, 0);
    call.JROOT.assign(call.NG, 0);
    s.T0 = call.T;
    s.IRFND = false;
    if (!evaluate(call, model, s.T0, s.G0)) return RootResult::failed;
    if (!hasZero(s.G0)) return RootResult::none;

    s.T0 += std::copysign(resolution(step), step.H);
    step.interpolate(s.T0);
    if (!evaluate(call, model, s.T0, s.G0)) return RootResult::failed;
    return hasZero(s.G0) ? RootResult::staysZero : RootResult::none;
}

RootResult resumeRootSearch(CoreCall& call, const CoreCallbacks& model, RootSearch& s,
                            const SearchedStep& step) {
    std::fill(call.JROOT.begin(), call.JROOT.end(), 0);
    if (s.IRFND) {
        step.interpolate(s.T0);
        if (!evaluate(call, model, s.T0, s.G0)) return RootResult::failed;
        if (hasZero(s.G0)) {
            s.T0 += std::copysign(resolution(step), step.H);
            step.interpolate(s.T0);
            if (!evaluate(call, model, s.T0, s.G0)) return RootResult::failed;
            for (int i = 0; i < call.NG; i++) call.JROOT[i] = s.G0[i] == 0;
            if (hasZero(s.G0)) return RootResult::root;
        }
        s.IRFND = false;
    }
    return step.TN == s.TLAST ? RootResult::none : searchRoots(call, model, s, step);
}

RootResult searchRoots(CoreCall& call, const CoreCallbacks& model, RootSearch& s, const SearchedStep& step) {
    std::fill(call.JROOT.begin(), call.JROOT.end(), 0);
    const double searchStart = s.T0;
    s.atSearchStart = s.G0;    // somebody may begin to watch during the search

    // What lies behind TOUT is left to the next call.
    Bracket b{s.T0, step.TN};
    if ((call.TOUT - step.TN) * step.H < 0) b.X1 = call.TOUT;
    if (b.X1 == call.TOUT && (b.X1 - b.X0) * step.H <= 0) return RootResult::none;
    step.interpolate(b.X1);

    bool open = openBracket(call, model, s, b);
    if (open && call.modelType != 0) {
        announce(call, model, b, b.X1, 15);
        open = openBracket(call, model, s, b);
    }
    if (open) closeBracket(call, model, s, step, b);
    const bool found = open || hasZero(s.G1);
    for (int i = 0; i < call.NG; i++)
        call.JROOT[i] = s.G1[i] == 0 || (open && differInSign(s.G0[i], s.G1[i]));

    if (model.searched)
        model.searched(searchStart, s.atSearchStart.data(), b.X1, s.G1.data(), call.JROOT.data(), found);
    s.T0 = b.X1;
    s.G0 = s.G1;
    s.IRFND = found;
    if (found) step.interpolate(s.T0);
    announce(call, model, b, s.T0, found && call.modelType != 0 ? -2 : 1);
    if (!found) return RootResult::none;
    return b.failure == Failure::earlier ? RootResult::rootAfterFailure : RootResult::root;
}
