/*
 * Converts angles and temperatures and finds a signal's place within its period.
 */
#include "functions/conversions.h"
#include "dsmodel/guards.h"

double from_deg(double degrees) { return degrees * 0.017453292519943295; }
double to_degC(double kelvin) { return kelvin - 273.15; }
double to_degF(double kelvin) { return to_degC(kelvin) * 1.8 + 32; }

double getLocalSignal(double signal, double duration) {
    const Running function("Brakmor.Mechanics.Rotational.Functions.getLocalSignal");
    // floor rounds downwards, so -1 with a duration of 4 gives 3.
    return signal - std::floor(divide(signal, duration, "signal", "duration")) * duration;
}
