#pragma once
#include <string>

// Numbers by which the animation knows the shapes. Colours and reflection go from 0 to 1.
double shapeTypeCode(const std::string& shapeType);
double shapeMaterialCode(double r, double g, double b, double specularCoefficient);
