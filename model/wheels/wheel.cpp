#include "wheels/wheel.h"
#include "dsmodel/guards.h"

Wheel::Wheel(const Name& name, const World& world, WheelBus& bus, int number)
    : Component(name),
      world(world),
      bus(bus),
      left(number % 2),
      contact("contact", number),
      tyreForces("tyreForces", *this) {
    connect(contact.findContactPoint.z, bus.contactPoint.tyreRadius);
}

void Wheel::radii() {
    width = tyreSize.x * 0.001;
    rRim = tyreSize.z * 0.0127;
    rUnloaded = width * 0.01 * tyreSize.y + rRim;
    rStart = rUnloaded * 0.972;
    reciprocalRadius = reciprocal(rStart);
}

void Wheel::rimParameters(double velocity) {
    v_start = velocity;
    rim.w_start = reciprocalRadius * v_start;
    rim.takeWheel();
    rim.offsetShapes();
    rim.massOfBody();
}

void Wheel::beltAndContact() {
    forceApplication.N_to_m = world.defaultN_to_m;
    forceApplication.Nm_to_m = world.defaultNm_to_m;
    tyreBelt.takeWheel();
    tyreBelt.massOfBody();
    contact.radii(rUnloaded);
}

void Wheel::tyre() {
    tyreForces.pureSlipCalculation = pureSlipCalculation;
    tyreForces.rUnloaded = rUnloaded;
    tyreForces.rRim = rRim;
    tyreForces.width = width;
    tyreForces.dependentParameters();
    aerodynamics.dependentParameters(tyreSize);
    m = mRim + mTyre;
    inflationPressure = tyreForces.data.pi0;
}

void Wheel::displaySizes() {
    rim.visualiser.sizes();
    tyreBelt.beltVisualiser.sizes();
    contact.contactPointVis.sizes(0.5, world);
}
