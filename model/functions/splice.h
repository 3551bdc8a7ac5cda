#pragma once

// A smooth change from neg to pos while x goes from -d to d: pos*weight + neg*(1 - weight).
double spliceWeight(double x, double d);
double spliceWeightDerivative(double x, double d, double dx, double dd);
double spliceBlendDerivative(double pos, double neg, double x, double d, double dpos, double dneg, double dx,
                             double dd);
