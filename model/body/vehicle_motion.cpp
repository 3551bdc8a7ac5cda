#include "body/vehicle_motion.h"

static constexpr Vector e_x{1, 0, 0}, e_y{0, 1, 0}, e_z{0, 0, 1};

void VehicleMotion::place() {
    const Vector way{prismatic_x.s, prismatic_y.s, prismatic_z.s};
    chassisFrame.r_0 = r0_start + transpose(startFrame) * way;
    chassisFrame.R.T =
        revolute_y.about(e_y).T * (revolute_x.about(e_x).T * (revolute_z.about(e_z).T * startFrame));
}

void VehicleMotion::move() {
    const Vector velocity{prismatic_x.v, prismatic_y.v, prismatic_z.v};
    chassisFrame.r_0.der = transpose(startFrame) * velocity;
    const Orientation roll = revolute_x.about(e_x), pitch = revolute_y.about(e_y);
    chassisFrame.R.w = pitch.T * (roll.T * (revolute_z.w * e_z) + roll.w) + pitch.w;
}
