#pragma once
#include "car.h"
#include "driveline/driveline.h"
#include "steering/rack.h"
#include "suspension/corner_mechanics.h"
#include "transmission/gearset.h"

// How the car moves: what its equations of motion are solved for.
template <class T> struct CarMotion {
    FrameAcceleration<T> chassis;
    T mount;    // angular acceleration of what turns about the world's x axis on the chassis
    struct Corner {
        T joint, rod;       // der_w of the lower arm's joint, force of the upright's rod
        Vector3<T> belt;    // acceleration of the tyre's belt, where it is solved for
    } corners[4];           // from front left to rear right
    Vector3<T> housing;     // acceleration of the gearbox
    T sa, flywheel;
    GearsetAccelerations<T> gearset;
    T wheel_4, wheel_3, driveShaftTorque;
    bool carried = false;    // the belts go with the uprights
};

// What is left over of the equations and must be zero.
template <class T> struct CarLeftOver {
    Load<T> chassis;
    struct Corner {
        T rod, joint;
        Vector3<T> belt;
    } corners[4];
    Vector3<T> housing;
    T flywheel, variator, zeroGear, outputShaft, differential, wheel_4, wheel_3;
};

// The accelerations and forces of the whole car.
class CarMechanics {
public:
    // At the start the belts go with the uprights, and the zero-gear clutch does not slip.
    CarMechanics(Car& car, bool initializes) : car(car), initializes(initializes) {}
    Car& car;

    // The chassis moves all corners. Unknowns of one corner leave the others and the chassis alone.
    using Concerned = std::array<bool, 4>;
    static constexpr Concerned all{true, true, true, true};

    // zeroGear is what that clutch demands.
    template <class T>
    CarLeftOver<T> leftOver(const CarMotion<T>& motion, double zeroGear, const Concerned& concerned = all);

    // Stores what the derivatives of the states need. The front wheels turn against their carriers, the rear
    // ones are solved for.
    void accelerate(const CarMotion<double>& motion, double zeroGear);

private:
    const bool initializes;
    std::array<CornerMechanics, 4> corners = cornersOf(car.vehicle);

    template <class T>
    CornerAccelerations<T> accelerateCorner(int i, const CarMotion<T>& motion, const RackEnds<T>& rack);
    template <class T> CornerLoads<T> leaveCorner(int i, const CarMotion<T>& motion, const RackEnds<T>& rack,
                                                  CarLeftOver<T>& left, Vector3<T>& carrier);
    template <class T> Load<T> loadOfSuspensions(const CarMotion<T>& motion, const Concerned& concerned,
                                                 CarLeftOver<T>& left, Vector3<T> (&carriers)[4]);
    template <class T> Load<T> loadOfDrive(const CarMotion<T>& motion, double zeroGear, CarLeftOver<T>& left,
                                           const Vector3<T> (&carriers)[4]);
};
