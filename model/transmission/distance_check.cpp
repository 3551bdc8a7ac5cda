/*
 * Compares where a point is with where it belongs in another frame, and warns when the distance
 * exceeds the tolerance. The check must run before the warning, which relies on the condition it
 * leaves behind.
 */
#include "transmission/distance_check.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/guards.h"
#include "dsmodel/pre_values.h"
#include "dsmodel/relations.h"
#include "dsmodel/sections.h"
#include "matrixop/strings.h"
#include "messages/log.h"

template <class Text> struct RootOf {
    // A reference, so this object must not outlive the text. The root's text is put together only
    // on conversion to a string.
    const Text& square;
    operator std::string() const { return fillIn("sqrt(%1)", {square}); }
};

// The text is that of the gap, which is as long as a report takes.
void DistanceCheck::check(const RealVector& second) {
    const RealVector& r_0 = first.r_0;
    const Expression square(
        "({%1, %2, %3}+Modelica.Mechanics.MultiBody.Frames.resolve1(\n%4, \n%5)-{%6, %7, %8})", r_0.x, r_0.y,
        r_0.z, R, offset, second.x, second.y, second.z);
    // The offset is turned from the frame's axes into the world's before the points are compared.
    gap = r_0 + resolve1(R, offset) - second;
    distance = squareRoot(dot(gap, gap), square);
    // A gap of {0.003, 0.004, 0} gives a distance of 0.005, which is too far for a tolerance of
    // 0.001.
    const bool tooFar = greater(isTooFar, {distance, RootOf{square}}, tol);
    // Remembers the previous value, so the condition stays true once it has been met, even if the
    // points come together again.
    condition = tooFar || pre(condition);
}

void DistanceCheck::warn(const char* component) const {
    ModelCallArguments* const call = runningCall();
    // A condition that is already true at the start has no rising edge to fire the clause, so this
    // case is caught separately.
    const bool atStart = condition && call && initial(*call);
    if (!whenFires(warns, condition) && !atStart) return;
    modelMessage("\n WARNING!: the distance between connectors is larger than the defined tolerance");
    modelMessage(std::string(" The distance became too great at time ") +
                 RealToString(runningInstance().modelTime, 1, 0));
    modelMessage(" The component affected is ");
    modelMessage(component);
    modelMessage("\n");
}
