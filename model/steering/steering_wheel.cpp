#include "dsmodel/guards.h"
#include "suspension/front_axle.h"

WheelShape::WheelShape(const Name& name, const Sizes& given)
    : Component(name),
      r_shape("r_shape", "Position of shape [m]", {parameter(0), parameter(0), given.offset_z}),
      length("length", "Length of shape [m]", given.length),
      width("width", "Width of shape [m]", given.width),
      height("height", "Height of shape [m]", given.height),
      color("color", "Colour of shape", given.color) {}

SteeringWheel::SteeringWheel(const Name& name, const Steering& steering)
    : Component(name),
      steering(steering),
      wheelCentre("wheelCentre", {.r_CM = parameter(0), .across = parameter(0.01), .products = parameter(0)}),
      steeringColumn("steeringColumn",
                     {.include3D = parameter(true), .r_CM = parameter(0), .I_yy = parameter(0.001)}) {}

void SteeringWheel::wheel() {
    L = shapeLength(steering.r0SWC, steering.r0SCUJ);
    mSW = steering.mSW;
    I_SW = steering.I_SW;
    diameterSW = steering.diameterSW;

    wheelCentre.m = mSW;
    wheelCentre.inertia.I_11 = I_SW;
    wheelCentre.length = diameterSW * 0.05;
    wheelCentre.width = diameterSW * 0.5;
    wheelCentre.height = wheelCentre.width;
    wheelCentre.innerCopy(steering.axle.world);
    wheelCentre.enter(steering.axle.systemMass);
}

void SteeringWheel::rimAndSpokes() {
    wheelRim.length = diameterSW * 0.05;
    wheelRim.width = diameterSW;
    wheelRim.height = wheelRim.width;
    spokes_1.width = diameterSW * 0.9;
    spokes_2.r_shape.z = diameterSW * 0.225;
    spokes_2.height = diameterSW * 0.45;
}

void SteeringWheel::column() {
    steeringColumn.m = mColumn;
    steeringColumn.m_Thermal = steeringColumn.m;
    steeringColumn.length = L;
    steeringColumn.outerDiameter = diameterSW * 0.05;
    steeringColumn.I_xx = I_Column;
    steeringColumn.dependentParameters(steering.axle.world);
}

void WheelShape::turn(const RealOrientation& bearing, double phi, double w) {
    const Orientation turned = planarRotation({1, 0, 0}, phi + phiOffset, w);
    R = Orientation{turned.T * bearing.T, turned.T * bearing.w + turned.w};
}
