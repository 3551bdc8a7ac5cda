/*
 * Brings a whole car into a consistent state of motion and then lets its system of equations be
 * solved. The constructor puts in the known torques, loads and friction state, finds the first
 * position of linkages and steering, and calls settle(). After a change of states, settle() must
 * run again before solve(), because it derives the places and speeds that the equations start
 * from. The references lead into the car of the base class, so a change through them is a change
 * of that car.
 */
#pragma once
#include "body/body.h"
#include "car_system.h"
#include "control_bus.h"
#include "corners_in_motion.h"
#include "driver/driver_environment.h"
#include "engine/engine.h"
#include "mechanics/mount.h"
#include "powertrain.h"
#include "system/total_mass.h"
#include "transmission/transmission.h"

// The whole car as its equations of motion see it: with places, speeds and known forces.
struct MovingCar : CornersInMotion {
    // Members are initialized in this order, so vehicle has to stand before those that reach
    // through it.
    Vehicle& vehicle = car.vehicle;
    VehicleMotion& motion = vehicle.motion;
    Steering& steering = vehicle.frontAxle.steering;
    PositionFilter& hands = vehicle.driverEnvironment.steeringConverter.position;
    Engine& engine = vehicle.engine;
    BearingFriction& bearing = engine.friction.bearingFrictionVariableInput;
    Gearset& gearset = vehicle.transmission.gearset;

    std::array<int, 13> IUSER{};
    std::vector<double> Z = std::vector<double>(234);
    // Holds bare pointers to Z and IUSER: they must be declared earlier, and Z must not be resized
    // later.
    ModelCallArguments call{.Z = Z.data(), .IUSER = IUSER.data(), .instance = instance};

    MovingCar() {
        instance.relations.resize(117);
        instance.initCallWord = 0;
        // Mode, start flags and speed have to tell the same story, here a bearing that already
        // slides forward.
        bearing.mode = BearingFriction::forward;
        bearing.startForward = true;
        bearing.startBackward = bearing.locked = false;
        bearing.w = 300;
        bearing.slidingTorque(0);
        setTorques(0, 0);
        engine.starterMotor.torqueOnBlock = {0, 0, 0};
        gearset.gearLosses.tauLoss = 0;
        gearset.variator.ratio_i = 3;
        gearset.variator.ratio_i.der = 0;
        gearset.kinematicClutch_ZeroGearDisconnect.free = false;
        gearset.kinematicClutch_ZeroGearDisconnect.aClose = 0;
        gearset.kinematicClutch_ZeroGearDisconnect.startTime = -1;
        for (Real* speed : {&engine.flywheel.rotatingBody.w, &gearset.inputShaft.w}) *speed = 0;
        for (CutLoad* cut : {&vehicle.frontAxle.inboardSuspension.chassisFrame,
                             &vehicle.rearAxle.inboardSuspension.chassisFrame, &vehicle.body.airCut,
                             &motion.revolute_y.cut})
            store(*cut, Load<double>{});
        for (CornerMechanics& corner : mechanics) corner.wheel.beltFlangeTorque = 0;
        hands.position = hands.speed = hands.speed.der = 0;
        // The first move has no earlier position to follow, so it takes the branch nearest to the
        // guess. The steering finds its turns from that position, before settle() turns it.
        moveCar(Branch::nearestToGuess);
        steering.findTurns();
        settle();
    }

    // Of the crank, and of the clutch on both of its sides.
    void setTorques(double burning, double onClutch) {
        // The friction passes on the full burning torque, so none is lost. The clutch holds its
        // torque with the opposite sign of the bus: 100 on the clutch is stored as -100 and
        // reported as 100.
        engine.engineMaps.torque = engine.friction.torqueOnShaft = burning;
        vehicle.transmission.clutch.torque = -onClutch;
        car.controlBus.engineBus.torque = onClutch;
    }

    // All places and speeds that follow from the states.
    void settle() {
        // From the chassis outwards: the suspension hangs on the body and the steering. The
        // driveline takes its speed from the rear wheels, and the gearset reads the propshaft only
        // after that.
        motion.place();
        motion.move();
        steering.turn(hands);
        steering.move(hands);
        steering.accelerate(hands);
        for (SuspensionLinkage* corner : corners) {
            corner->place();
            corner->move();
            corner->rockerPushrod.place();
            corner->rockerPushrod.move();
            corner->rods();
        }
        steering.placeColumn();
        steering.moveColumn();
        vehicle.driveline.turn(vehicle.wheel_3.rim.mass.w, vehicle.wheel_4.rim.mass.w);
        gearset.turn(vehicle.driveline.rearPropshaft.w, mountSpeed(car.totalMass.T, car.totalMass.rates.der));
        resistTurning(car);
    }
    bool solve(CarSystem& system) { return system.solve(call); }
    bool solve() { return solve(*car.systemInMotion); }

    const RealVector& chassisAcceleration = vehicle.driverEnvironment.chassisAcceleration;
};
