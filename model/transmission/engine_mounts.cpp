/*
 * Passes the given offset and angles on to the displayed parts, and spans the bars from them.
 */
#include "transmission/engine_mounts.h"

void EngineMounts::dependentParameters(const World& world) {
    localOffset = offset;
    transform_1.span(localOffset, world);
    // Uses the negated localOffset, so that line must run first.
    transform_2.span(-1 * localOffset, world);
    fromDatum = turn;

    for (Bar* side : {&jointF.toJoint_a, &jointF.toJoint_b}) side->span(side->r, jointF.diameter);
    jointF.itsGuessAngle1 = jointF.guessAngle1;
    jointF.fixedRotation = jointF.turn;
}
