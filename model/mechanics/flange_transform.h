#pragma once
#include "mechanics/fixed_rotation.h"

// Hands a shaft over between chassis and powertrain, whose axes are a quarter turn apart. Up to three eighths
// of a turn it goes on in its sense of rotation.
struct FlangeTransform : Component {
    using Component::Component;

    static constexpr double quarterTurn = 1.5707963267948966;
    Real bendAngle{"bendAngle.y", "Angle between both axes as the car stands [rad|deg]"};
    Boolean signChoice{"signChoice", "=true if both sides turn the same way", constant(true)};
    Real ratio{"ratio", "Speed of one side per speed of the other one, 1 or -1", constant(1)};
    Real angle{"angle", "Angle between both axes [rad|deg]", constant(quarterTurn)};
    Real gearRatio{"idealGear.ratio", "Speed of one side per speed of the other one, 1 or -1", constant(1)};
    FixedRotation fixedRotation{"fixedRotation", constant(1, 0, 0), constant(0, 1, 0), constant(0, 0, 1)};

    void rotate();
};

// Of the chassis' x axis and the shafts. It never disappears.
double bendAngle(const RealMatrix& chassis);
