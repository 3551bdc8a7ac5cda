#pragma once

double from_deg(double degrees);
double to_degC(double kelvin);
double to_degF(double kelvin);
inline double to_rpm(double w) { return w * 9.549296585513721; }    // from rad/s

// The part of a signal that is left when all whole periods are taken away.
double getLocalSignal(double signal, double duration);
