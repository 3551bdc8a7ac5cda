#include "transmission/engine_mounts.h"

void EngineMounts::dependentParameters() {
    localOffset = offset;
    fromDatum = turn;

    for (Joint::Side* side : {&jointF.toJoint_a, &jointF.toJoint_b}) {
        side->width = jointF.diameter;
        side->height = jointF.diameter;
    }
    jointF.itsGuessAngle1 = jointF.guessAngle1;
    jointF.fixedRotation = jointF.turn;
}
