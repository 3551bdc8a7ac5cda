/*
 * Extends an axle by steering and inboard suspension. Both get a reference to the axle while it is
 * still under construction, and members are built in the order declared, so inboardSummary must
 * stay above inboardSuspension, which takes it.
 */
#pragma once
#include "inboard/inboard_suspension.h"
#include "steering/steering.h"

struct FrontAxle : Axle {
    FrontAxle(const Name& name, const World& world);

    Real fRack{"summary.fRack", "Force on the rack, to the left [N]"};
    PointAcceleration rightRackEnd{"rightLinkage.steeringFrame.r_0"};
    CutLoad chassisCut{"chassisFrame[1]"};
    Real armTorque{Label("subFrame[1].t").element(2), cutTorque};
    Steering steering{"steering", *this};
    InboardSummary inboardSummary{"summary"};
    InboardSuspension inboardSuspension{
        "inboardSuspension",
        *this,
        inboardSummary,
        {.firstTable = 3, .left = {40, {41, 42, 113}}, .right = {45, {46, 47, 114}}}};

    void dependentParameters();
    void nameJoints(const Joint& chassis, const PositionFilter& hands);
};
