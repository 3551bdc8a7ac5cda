#pragma once
#include "mechanics/frame.h"

struct SuspensionLinkage;

// Components also name what their neighbours compute. Under these names results and other parts of the car
// know the points, frames and axes of a linkage.
struct JoinedNames : Component {
    explicit JoinedNames(const SuspensionLinkage& linkage);

    struct Point : VectorWithDer {
        Point(const char* name, const VectorWithDer& point);
    };
    Frame lowerMount;
    Frame lowerArm;
    RealOrientation lowerArmAtUpright;
    Point lowerOuterJoint;
    Frame uprightRod;
    RealOrientation upperMount;
    Point upperInnerJoint;
    Frame upperArm;
    Point upperOuterJoint;
    Point trackrodInnerJoint;
    Point trackrodOuterJoint;
    Point trackrod_c;
    Point pushrodHead;
    RealOrientation upright;
    RealOrientation uprightAtTrackrod;
    RealOrientation trackrodAxes;
    RealOrientation lowerArmAngles;
    RealVector steeringAxis;
    RealVector toTrackrod;
    RealVector alongUpperArm;
    static constexpr const char* armPoint = "Position, resolved in world frame [m]";
    RealVector upperArmEnd, lowerArmEnd;
    RealVector upperMount_2, lowerMount_2;
};
