#include "brakes/brakes.h"

BrakeCaliper::BrakeCaliper(const Name& name)
    : BodyShape(name, {.bar = {.r_shape = {computed(), computed(), 0}, .lengthDirection = constant(0, -1, 0)},
                       .mass = {.r_CM_InLocal = parameter(false)},
                       .rMassOrigin = parameter(0),
                       .sphereDiameter = parameter(0.05),
                       .colourInertia = parameter(0, 0, 0)}) {}

Brake::Brake(const Name& name, const Brakes& brakes, bool left)
    : Component(name),
      brakes(brakes),
      leftWheel("leftWheel", "=true for the brake of a left wheel", parameter(left)) {}

void Brakes::gains() {}            // to be written
void Brake::friction(double) {}    // to be written
void Brake::discShaft() {}         // to be written
void Brake::caliperPlace() {}      // to be written
void Brake::caliperBody() {}       // to be written
