/*
 * Gathers references to each corner's linkage, brake and wheel, so the vehicle must outlive them.
 */
#include "suspension/corner_mechanics.h"
#include "car.h"

std::array<CornerMechanics, 4> cornersOf(Vehicle& v) {
    const auto corner = [&](int i) {
        return CornerMechanics{*v.linkages[i], *v.brakes.all[i], *v.wheels[i]};
    };
    return {corner(0), corner(1), corner(2), corner(3)};
}
