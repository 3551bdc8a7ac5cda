#include "steering/steering.h"

Rack::Rack(const Name& name, const Steering& steering)
    : Component(name),
      steering(steering),
      rack("rack", {.mass = {.n_y = {computed(), computed(), 0}}, .rMassOrigin = parameter(0)}) {}
