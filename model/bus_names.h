#pragma once

struct Car;

// Names what the systems put on the control bus besides the model's outputs, and the whole bus where a system
// is joined to it.
void joinSystemsToBus(const Car& car);
