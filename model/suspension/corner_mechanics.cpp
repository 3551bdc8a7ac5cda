#include "suspension/corner_mechanics.h"
#include "car.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"

std::array<CornerMechanics, 4> cornersOf(Vehicle& v) {
    const Brakes::Summary& torques = v.brakes.summary;
    return {{{v.frontAxle.leftLinkage, v.brakes.brake_1, v.wheel_1, torques.brakeTorque1},
             {v.frontAxle.rightLinkage, v.brakes.brake_2, v.wheel_2, torques.brakeTorque2},
             {v.rearAxle.leftLinkage, v.brakes.brake_3, v.wheel_3, torques.brakeTorque3},
             {v.rearAxle.rightLinkage, v.brakes.brake_4, v.wheel_4, torques.brakeTorque4}}};
}
