#include "system/atmosphere.h"

void Atmosphere::density() {}    // to be written
