/*
 * Prepares the data of a tyre for the parts that compute its forces, and works out the wheel load
 * from the compression. The radius goes into data first, because the stiffness is divided by it
 * and the parts take their values from there.
 */
#include "wheels/tyre_forces.h"
#include "dsmodel/guards.h"
#include <algorithm>

void TyreForces::dependentParameters() {
    data.rUnloaded = rUnloaded;
    slipForces.pureSlipCalculation = pureSlipCalculation;
    slipForces.takeCoefficients(data, verticalStiffness());
    slipForces.signs();
    verticalDynamics.take(data);
    inflationPressure = data.pi0;
    gammaMax = data.gammaMax;
    gammaMin = data.gammaMin;
}

// Without the Kelvin model it is the slope of the load over the deflection at the nominal load.
double TyreForces::verticalStiffness() const {
    if (verticalDynamics.kelvinModel) return data.cz_0;
    const double root =
        squareRoot(data.QFZ1 * data.QFZ1 + data.QFZ2 * 4, Expression("%1^2+4.0*%2", data.QFZ1, data.QFZ2));
    // With 15, 10, 4000 N and 0.3 m this is 4000 * sqrt(225 + 40) / 0.3, about 217000 N/m.
    return divide(data.fz0 * root, data.rUnloaded,
                  Expression("%1*sqrt(%2^2+4.0*%3)", data.fz0, data.QFZ1, data.QFZ2),
                  Expression("%1", data.rUnloaded));
}

void TyreSpring::take(const TyreData& data) {
    TyrePart::take(data);
    // This group is not in the template list of TyrePart, so it is copied here.
    VerticalInteraction::operator=(data);
}

// The road cannot pull.
double TyreSpring::load(double radius, double der_radius) {
    const bool compressed = rUnloaded >= radius;
    tyreDeflection = compressed ? rUnloaded - radius : 0;
    tyreDeflection.der = compressed ? -der_radius : 0;
    // At rest, 0.02 m at 209651 N/m gives about 4193 N. A rebound at 10 m/s with a damping of 500
    // adds -5000 N, and the result is 0.
    return std::max(cz_0 * tyreDeflection + dz_0 * tyreDeflection.der, 0.0);
}
