#include "steering/steering.h"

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

void SteeringWheel::wheel() {}           // to be written
void SteeringWheel::rimAndSpokes() {}    // to be written
void SteeringWheel::column() {}          // to be written
