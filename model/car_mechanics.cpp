/*
 * Evaluates the car's equations of motion for a given motion and returns what is left over of
 * each. leftOver takes the suspensions first, because loadOfDrive needs their carriers' angular
 * accelerations for the spin of the rear wheels. Both hand back the load they put on the chassis,
 * and store cuts and accelerations in the car on the way. accelerate serves once the motion is
 * known: it takes the drive and a few derivatives, but no suspension loads.
 */
#include "car_mechanics.h"
#include "body/body.h"
#include "body/vehicle_motion.h"
#include "control_bus.h"
#include "driver/driver_environment.h"
#include "engine/engine.h"
#include "mechanics/mention.h"
#include "mechanics/passing.h"
#include "powertrain_mechanics.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"

// ---- Corners and axles ----

// The rack's ends hold the front trackrods, the chassis the others.
template <class T> CornerAccelerations<T> CarMechanics::accelerateCorner(int i, const CarMotion<T>& motion,
                                                                         const RackEnds<T>& rack) {
    const Vector3<T>& holder = i == 0 ? rack.left : i == 1 ? rack.right : motion.chassis.a_0;
    const auto& [joint, rod, belt] = motion.corners[i];
    // The overload without a belt acceleration serves where the belt goes with the upright.
    // motion.corners[i].belt is not looked at then, so the zeros that stand there in the regular
    // system do no harm.
    return initializes || motion.carried ? corners[i].accelerate(motion.chassis, holder, joint)
                                         : corners[i].accelerate(motion.chassis, holder, joint, belt);
}

template <class T> CornerLoads<T> CarMechanics::leaveCorner(int i, const CarMotion<T>& motion,
                                                            const RackEnds<T>& rack, CarLeftOver<T>& left,
                                                            Vector3<T>& carrier) {
    const CornerAccelerations<T> a = accelerateCorner(i, motion, rack);
    const CornerLoads<T> loads = corners[i].load(a, motion.corners[i].rod);
    left.corners[i] = {loads.rod, loads.joint, a.beltFromUpright};
    carrier = a.carrier.z_a;
    return loads;
}

template <class T> Load<T> CarMechanics::loadOfSuspensions(const CarMotion<T>& motion,
                                                           const Concerned& concerned, CarLeftOver<T>& left,
                                                           Vector3<T> (&carriers)[4]) {
    FrontAxle& front = car.vehicle.frontAxle;
    RearAxle& rear = car.vehicle.rearAxle;
    const RackEnds<T> rack = front.steering.accelerate(motion.chassis);
    // Corners that are not concerned keep zero loads, so the sums below may run over all four. For
    // an unknown of corner 2 alone, only loads[2] is filled and the steering stays zero as well.
    CornerLoads<T> loads[4]{};
    for (int i = 0; i < 4; i++)
        if (concerned[i]) loads[i] = leaveCorner(i, motion, rack, left, carriers[i]);

    const auto arms = [&](int i) { return loads[i].lowerArm + loads[i].upperArm; };
    Load<T> steering{};    // only the chassis and the front trackrods move it and pull at it
    if (concerned[0] || concerned[1])
        steering = front.steering.load(motion.chassis, rack, loads[1].trackrod, loads[0].trackrod,
                                       car.vehicle.driverEnvironment.steeringConverter.position);
    // The inboard loads are plain numbers whatever T is: they don't depend on the unknowns and add
    // no coefficient to the matrix.
    const Load<double> frontInboard = front.inboardSuspension.chassisFrame,
                       rearInboard = rear.inboardSuspension.chassisFrame;
    const Load<T> frontArms = arms(1) + arms(0);
    store(front.armTorque, frontArms.t.y);
    // The front arms pull at the chassis outside chassisCut, while the rear arms and trackrods are
    // stored as subFrameCut. Each load must enter this sum exactly once, or the chassis balance is
    // wrong.
    return frontArms + store(front.chassisCut, loads[1].rocker + loads[0].rocker + steering + frontInboard) +
           store(rear.subFrameCut, arms(3) + arms(2) + loads[3].trackrod + loads[2].trackrod) +
           store(rear.chassisCut, loads[3].rocker + loads[2].rocker + rearInboard);
}

// ---- Powertrain ----

template <class T> Load<T> CarMechanics::loadOfDrive(const CarMotion<T>& motion, double zeroGear,
                                                     CarLeftOver<T>& left, const Vector3<T> (&carriers)[4]) {
    Vehicle& vehicle = car.vehicle;
    Transmission& transmission = vehicle.transmission;
    const double clutch = car.controlBus.engineBus.torque;
    left.flywheel = vehicle.engine.torqueLeftOver(motion.sa, motion.flywheel, motion.chassis.z_a.y, clutch);
    const GearsetTorques<T> gearset = transmission.accelerate(motion.gearset, motion.mount);
    left.variator = gearset.variatorLeftOver;

    const DrivelineTorques<T> driveline = vehicle.driveline.accelerate(
        motion.driveShaftTorque, motion.gearset.outputShaft, motion.wheel_3, motion.wheel_4);
    left.outputShaft = gearset.output + driveline.input;
    left.differential = driveline.differentialLeftOver;
    // Wheels count from 1 and corners from 0: wheel_4 is corners[3], rear right. Where these two
    // left-overs are used, loadOfSuspensions must have filled the carriers before.
    left.wheel_4 = corners[3].spinLeftOver(motion.wheel_4, carriers[3], driveline.rightHub);
    left.wheel_3 = corners[2].spinLeftOver(motion.wheel_3, carriers[2], driveline.leftHub);

    if (!initializes) {
        const T slip = transmission.gearset.accelerateSlip(motion.gearset, motion.mount);
        left.zeroGear =
            transmission.gearset.kinematicClutch_ZeroGearDisconnect.leftOver(zeroGear, slip, gearset.input);
    }
    const Load<T> finalDrive{{}, {0, driveline.mount, 0}};
    return finalDrive +
           loadOfPowertrain(vehicle, motion.chassis, motion.housing, motion.flywheel, gearset, clutch);
}

// ---- The whole car ----

template <class T> CarLeftOver<T> CarMechanics::leftOver(const CarMotion<T>& motion, double zeroGear,
                                                         const Concerned& concerned) {
    Vehicle& vehicle = car.vehicle;
    CarLeftOver<T> left{};
    store(vehicle.driverEnvironment.absoluteSensor.a_0, motion.chassis.a_0);
    Vector3<T> carriers[4]{};
    const Load<T> suspensions = loadOfSuspensions(motion, concerned, left, carriers);
    const Load<T> drive = loadOfDrive(motion, zeroGear, left, carriers);
    // Only a moving chassis feels the body's mass. Unknowns that don't concern all corners leave
    // the chassis at rest, see chassisMoves in motionOf, so their columns get nothing from it.
    const Load<T> body =
        concerned == all ? vehicle.body.mass.load(vehicle.chassisFrame, motion.chassis) : Load<T>{};

    const Load<double> air = vehicle.body.airCut, road = vehicle.motion.revolute_y.cut;
    left.chassis = suspensions + drive + body + air + road;
    // Zero when the gearbox moves as a point fixed to the chassis at localOffset.
    left.housing =
        acceleration(vehicle.chassisFrame, motion.chassis, vehicle.transmission.localOffset) - motion.housing;
    return left;
}

void CarMechanics::accelerate(const CarMotion<double>& motion, double zeroGear) {
    store(car.vehicle.driverEnvironment.absoluteSensor.a_0, motion.chassis.a_0);
    const RackEnds<double> rack = car.vehicle.frontAxle.steering.accelerate(motion.chassis);
    for (int i = 0; i < 4; i++)
        store(corners[i].linkage.lowerControlArmMounts.joint_1.motion.w.der, motion.corners[i].joint);
    corners[0].turnCarrier(motion.chassis, rack.left, motion.corners[0].joint);
    corners[1].turnCarrier(motion.chassis, rack.right, motion.corners[1].joint);
    CarLeftOver<double> left;
    // Load and left-overs are dropped; the call counts for what it stores on the way. The zero
    // carriers reach only spinLeftOver of the rear wheels.
    loadOfDrive(motion, zeroGear, left, {});
}

// The template is defined in this file, so each number type that the solver uses has to be listed
// here; another one would compile elsewhere and then fail to link.
template CarLeftOver<double> CarMechanics::leftOver(const CarMotion<double>&, double, const Concerned&);
template CarLeftOver<Columns> CarMechanics::leftOver(const CarMotion<Columns>&, double, const Concerned&);
template CarLeftOver<Passing> CarMechanics::leftOver(const CarMotion<Passing>&, double, const Concerned&);
template CarLeftOver<Mention> CarMechanics::leftOver(const CarMotion<Mention>&, double, const Concerned&);
