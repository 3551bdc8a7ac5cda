/*
 * Puts the rear axle together from the common Axle, an inboard suspension and a summary of the
 * anti-roll bar. Members are built in the order of their declaration and some take earlier ones as
 * arguments, so that order matters.
 */
#pragma once
#include "inboard/inboard_suspension.h"

struct RearAxle : Axle {
    RearAxle(const Name& name, const World& world);

    CutLoad chassisCut{"chassisFrame[1]"}, subFrameCut{"subFrame[1]"};
    InboardSummary inboardSummary{"summary"};
    /* Receives *this while just the Axle base and the members above are built, so its constructor
       can rely on no more than those. */
    RearInboardSuspension inboardSuspension{
        "inboardSuspension",
        *this,
        inboardSummary,
        {.firstTable = 11, .left = {64, {65, 66, 115}}, .right = {59, {60, 61, 116}}}};
    /* Must stay below inboardSuspension, whose antiRoll the constructor reads. */
    struct BarSummary : Component {
        BarSummary(const Name& name, const AntiRollBar& bar)
            : Component(name),
              arbAngle("arbAngle", "Twist of anti-roll bar [rad|deg]", bar.jointUPSPR.revolute.phi),
              arbTau("arbTau", "Torque of anti-roll bar [N.m]", sameAs(bar.arbTorque)),
              leftDropLinkForce("leftDropLinkForce", "Force of left drop link, positive when pressed [N]",
                                sameAs(bar.jointUPSPR.rod1.f_rod)) {}
        Opposite arbAngle;
        Real arbTau, leftDropLinkForce;
    } barSummary{"summary", inboardSuspension.antiRoll};

    void dependentParameters();
    void nameJoints(const Joint& chassis);
};
