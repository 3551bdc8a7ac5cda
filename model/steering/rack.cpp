#include "steering/steering.h"

Rack::Rack(const Name& name, const Steering& steering)
    : Component(name),
      steering(steering),
      rack("rack", {.mass = {.n_y = {computed(), computed(), 0}}, .rMassOrigin = parameter(0)}) {}

void Rack::span() {}      // to be written
void Rack::slide() {}     // to be written
void Rack::body() {}      // to be written
void Rack::mounts() {}    // to be written
