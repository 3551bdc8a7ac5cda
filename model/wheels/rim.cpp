/*
 * Derives the parameters of the rim from those of its wheel and lays out the ring and the five
 * spokes that are drawn. Rim::dependentParameters first takes over sizes, masses and colours, then
 * hands them to the visualiser and the body. The visualiser needs its width and radius before
 * sizes, and axes before sizes, because the spokes are spread in the frame that axes sets up.
 */
#include "wheels/rim.h"
#include "dsmodel/guards.h"
#include "wheels/wheel.h"
#include <numbers>

// The visualiser takes wheel.left by value and keeps a reference to the position, so the wheel's
// side must be set before its rim is constructed.
Rim::Rim(const Name& name, const Wheel& wheel)
    : Component(name), wheel(wheel), visualiser("visualiser", wheel.left, wheel.carrier.r_0) {}

void Rim::dependentParameters() {
    width = wheel.width;
    rRim = wheel.rRim;
    colour = wheel.colour;
    specularCoefficient = wheel.specularCoefficient;
    // The belt is taken out of the tyre's share here and in both moments of inertia. With 10 kg of
    // rim, 9 kg of tyre and 6 kg of belt, 13 kg turn with the hub.
    m = wheel.mRim + wheel.mTyre - wheel.mBelt;
    I_xx = wheel.IRim_xx + wheel.ITyre_xx - wheel.IBelt_xx;
    I_yy = wheel.IRim_yy + wheel.ITyre_yy - wheel.IBelt_yy;
    visualiser.width = width;
    visualiser.radiusRim = rRim;
    visualiser.colour = colour;
    visualiser.specularCoefficient = specularCoefficient;
    visualiser.axes();
    visualiser.sizes();

    offset.span(offset.r, wheel.world);
    offset.fixedTranslation.span(offset.r, wheel.world);
    mass.setMass(m, I_xx, I_yy);
    mass.shapeSizes();
    mass.innerCopy(wheel.world);
    mass.enter(wheel.systemMass);
    revolute.sizes(wheel.world);
}

RimVisualiser::RimVisualiser(const Name& name, bool left, const RealVector& place)
    : Component(name), place(place), leftWheel("leftWheel", "Left wheel", constant(left)) {
    storeOnRequest();
    alsoCopied("rim.lengthDirection", nullptr, n);
    alsoCopied("rim.widthDirection", nullptr, rim.widthDirection);
    alsoCopied("rim.length", nullptr, width);
    alsoCopied("rim.colour", nullptr, colour);
    alsoCopied("rim.specularCoefficient", nullptr, specularCoefficient);
    for (int i = 0; i < 5; i++) {
        // Row i of spokesDirection and the direction of spoke i are tied element by element, so
        // sizes writes only the latter.
        connect(spokes[i].lengthDirection.x, spokesDirection(i, 0));
        connect(spokes[i].lengthDirection.y, spokesDirection(i, 1));
        connect(spokes[i].lengthDirection.z, spokesDirection(i, 2));
    }
}

std::array<Given, 5> RimVisualiser::spokeAngles() {
    // A full turn in fifths: 0, 72, 144, 216 and 288 degrees.
    const auto angle = [](int i) { return constant(2 * std::numbers::pi * i / 5); };
    return {angle(0), angle(1), angle(2), angle(3), angle(4)};
}

RimVisualiser::Spoke::Spoke(const Name& name, const RimVisualiser& rim)
    : Component(name),
      vis("vis", {rim.place, rim.frame},
          {.type = "box",
           .lengthDirection = sameAs(lengthDirection),
           .widthDirection = sameAs(rim.n),
           .r_shape = sameAs(r_shape),
           .length = sameAs(rim.radiusRim),
           .width = sameAs(width),
           .height = sameAs(rim.spokeHeight)},
          {sameAs(rim.colour), sameAs(rim.specularCoefficient)}) {
    alsoCopied("widthDirection", nullptr, rim.n);
    alsoCopied("length", nullptr, rim.radiusRim);
    alsoCopied("height", nullptr, rim.spokeHeight);
    alsoCopied("colour", nullptr, rim.colour);
    alsoCopied("specularCoefficient", nullptr, rim.specularCoefficient);
}

void RimVisualiser::axes() {
    const double length = squareRoot(n.y * n.y + n.x * n.x, Expression("%1*%1+%2*%2", n.y, n.x));
    // Lies in the plane of x and y, at a right angle to n. For n = (1, 0, 0) it is (0, -1, 0), and
    // n_z becomes (0, 0, 1). An n almost along z leaves a length near 0; a fixed factor then
    // replaces the division.
    const Vector across = length < 1e-13 ? Vector{n.y, -n.x, 0} * 1e13 : Vector{n.y, -n.x, 0} / length;
    n_x = across;
    n_z = cross(across, n);
    R = from_nxz(n_x, n_z);
}

void RimVisualiser::sizes() {
    // The ring is as wide and high as its diameter. It begins half a width behind the centre and
    // is one width long, so the centre is in its middle.
    rimWidth = radiusRim * 2;
    rimHeight = rimWidth;
    rimExtra = reciprocal(radiusRim) * ringDiameter * radiusRim;
    for (Spoke& spoke : spokes) spoke.width = spokeWidth * width;

    // The spokes stand on the outer half of the rim.
    r_shape = -0.5 * width * n;
    for (int i = 0; i < 5; i++) {
        // Both axes are at right angles to n, so the spokes stay in the plane of the wheel.
        spokes[i].lengthDirection = std::cos(gamma[i]) * R.T.e_x + std::sin(gamma[i]) * R.T.e_z;
        // The sign puts the spokes on opposite sides along n for left and right wheels. With a
        // width of 0.2 and the default offset of 0.25 they are 0.05 off the middle.
        spokes[i].r_shape = (leftWheel ? spokeOffset : -spokeOffset) * width * n;
    }
}
