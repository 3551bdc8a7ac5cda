#pragma once
#include "variables/vector.h"

// Mass of a component of the suspension, in the component's own axes or in those of the car.
struct ComponentMassValues {
    double m = 0;
    bool useLocalCoordinates = true;
    Vector r_CM{};
    double I_11 = 0, I_22 = 0, I_33 = 0, I_21 = 0, I_31 = 0, I_32 = 0;
};

// The same component on the other side of the car, if mirrorKinematics says so. The component's own axes
// follow from n_x and n_y. The inertia stays as it is.
ComponentMassValues mapMass(const ComponentMassValues& massData, const Vector& n_x, const Vector& n_y,
                            bool mirrorKinematics, const Vector& nMirror);
