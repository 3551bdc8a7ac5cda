/*
 * Hands the wheel's dimensions and belt mass down to the parts of the belt, and turns slip and
 * load into the colour of the drawn tyre. sizes sets the shape and a starting colour; after that,
 * paint works out two shares between 0 and 1 and mixes the colour anew.
 */
#include "wheels/tyre_belt.h"
#include "dsmodel/guards.h"
#include "wheels/wheel.h"
#include <numbers>

void TyreBelt::dependentParameters() {
    m = wheel.mBelt;
    I_xx = wheel.IBelt_xx;
    I_yy = wheel.IBelt_yy;
    rUnloaded = wheel.rUnloaded;
    rRim = wheel.rRim;
    width = wheel.width;
    beltVisualiser.width = width;
    beltVisualiser.radius = rUnloaded;
    beltVisualiser.radiusRim = rRim;
    // Works from the three values above, so it comes after them.
    beltVisualiser.sizes();

    beltMass.setMass(m, I_xx, I_yy);
    beltMass.shapeSizes();
    beltMass.innerCopy(wheel.world);
    beltMass.enter(wheel.systemMass);
    revolute.sizes(wheel.world);
}

void TyreVisualiser::sizes() {
    tyre.width = radius * 2;
    tyre.height = double(tyre.width);
    tyre.extra = reciprocal(radius) * radiusRim;
    // Half a width back, so that a tyre 0.2 m wide reaches from -0.1 to 0.1 about its place.
    tyre.r_shape.x = -0.5 * width;

    // Until it rolls it has its own colour.
    slipTransition = 0;
    contactTransition = 0;
    mixColours();
}

// Rises from 0 at the start to 1 at 1.
static double transition(double x, double start) {
    if (x < start) return 0;
    if (x > 1) return 1;
    // The sine runs from -pi/2 to pi/2, flat at both ends: with start 0.75, an x of 0.875 gives
    // 0.5. start must lie below 1.
    return 0.5 * std::sin(std::numbers::pi * (x - (start + 1) / 2) / (1 - start)) + 0.5;
}

static double blend(double from, double to, double share) { return from * (1 - share) + to * share; }

void TyreVisualiser::paint(const WheelBus::TyreForces& slip, double load) {
    const double kappa = divide(std::abs(slip.kappa), slip.kappaMax, Expression("abs(%1)", slip.kappa),
                                Expression("%1", slip.kappaMax));
    const double alpha = divide(std::abs(slip.alpha), slip.alphaMax, Expression("abs(%1)", slip.alpha),
                                Expression("%1", slip.alphaMax));
    slipRatio = std::max(kappa, alpha);
    slipTransition = transition(slipRatio, slidingStart);
    // With fzMin 100, a load of 25 N gives 0.75 and a share of about 0.85; a load above fzMin
    // gives a negative ratio and the share 0.
    ratio = reciprocal(fzMin) * (fzMin - load);
    contactTransition = transition(ratio, 0);
    mixColours();
    tyre.paint();
}

void TyreVisualiser::mixColours() {
    const auto shade = [&](double own, double sliding, double withoutLoad) {
        // Lack of load is mixed in last, so at a share of 1 it hides the sliding colour.
        return blend(blend(own, sliding, slipTransition), withoutLoad, contactTransition);
    };
    tyre.color = {shade(colour.x, slidingColour.x, contactColour.x),
                  shade(colour.y, slidingColour.y, contactColour.y),
                  shade(colour.z, slidingColour.z, contactColour.z)};
}
