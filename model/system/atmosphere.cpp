/*
 * Gets the density of air from the ideal gas law.
 */
#include "system/atmosphere.h"
#include "dsmodel/guards.h"

void Atmosphere::density() {
    RT = R * T;
    rho =
        divide(ambientPressure, RT, Expression("%1", ambientPressure), Expression("287.0512249529787*%1", T));
}
