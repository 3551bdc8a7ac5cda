/*
 * Sets a whole car to a fixed starting state and works out its motion for tests. The constructor
 * gives speeds, losses and loads known values and ends with settle(), which derives the other
 * places and speeds from the states. solve() then finds the accelerations, solution() copies them
 * out, and moveOn() uses them to step the states. Many members are references into one car, so a
 * change through one of them is seen everywhere.
 */
#pragma once
#include "body/body.h"
#include "car_system.h"
#include "control_bus.h"
#include "corners_in_motion.h"
#include "driver/driver_environment.h"
#include "engine/engine.h"
#include "mechanics/powertrain_axes.h"
#include "powertrain.h"
#include "transmission/transmission.h"

// The whole car as its equations of motion see it: with places, speeds and known forces.
struct AcceleratingCar : CornersInMotion {
    Vehicle& vehicle = car.vehicle;
    VehicleMotion& motion = vehicle.motion;
    Steering& steering = vehicle.frontAxle.steering;
    PositionFilter& hands = vehicle.driverEnvironment.steeringConverter.position;
    Engine& engine = vehicle.engine;
    BearingFriction& bearing = engine.friction.bearingFrictionVariableInput;
    Gearset& gearset = vehicle.transmission.gearset;

    Duser DUSER;
    Iuser IUSER;
    std::vector<double> Z = std::vector<double>(2 * instance.relations.size());
    // Keeps the addresses of Z, DUSER and IUSER, so these are declared before it, and Z must not
    // be resized afterwards.
    ModelCallArguments call{.Z = Z.data(), .DUSER = &DUSER, .IUSER = &IUSER, .instance = instance};

    AcceleratingCar() {
        instance.initCallWord = 0;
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
        for (CutLoad* cut :
             {&vehicle.frontAxle.inboardSuspension.chassisFrame,
              &vehicle.rearAxle.inboardSuspension.chassisFrame, &vehicle.body.airCut, &motion.revolute_y.cut})
            store(*cut, Load<double>{});
        for (CornerMechanics& corner : mechanics) corner.wheel.beltFlangeTorque = 0;
        hands.position = hands.speed = hands.speed.der = 0;
        // moveCar() and findTurns() run only here; moveOn() and restore() go on from this position
        // with settle() alone.
        moveCar(Branch::nearestToGuess);
        steering.findTurns();
        settle();
    }

    // Of the crank, and of the clutch on both of its sides.
    void setTorques(double burning, double onClutch) {
        // The shaft gets the burning torque without a loss. setTorques(200, 150) gives 200 to maps
        // and shaft, -150 to the clutch and 150 to the bus.
        engine.engineMaps.torque = engine.friction.torqueOnShaft = burning;
        vehicle.transmission.clutch.torque = -onClutch;
        car.controlBus.engineBus.torque = onClutch;
    }

    // All places and speeds that follow from the states.
    void settle() {
        // The order follows the speeds: chassis, steering and corners first, then the driveline
        // with the speeds of wheels 3 and 4, then the gearset with the speed of the propshaft. In
        // another order, a part could use values of the state before.
        motion.place();
        motion.move();
        steering.move(hands);
        steering.accelerate(hands);
        for (SuspensionLinkage* corner : corners) corner->move();
        vehicle.driveline.move(vehicle.wheel_3.rim.mass.w, vehicle.wheel_4.rim.mass.w);
        gearset.move(vehicle.driveline.rearPropshaft.w, vehicle.chassisFrame.R.T, motion.rates.der);
        resistTurning(vehicle);
    }
    void solve(CarSystem& system) { system.solve(call); }
    void solve() { solve(*car.systemInMotion); }

    // A reference, so it shows the result of the latest solve() and changes with the next one;
    // solution() gives a copy that stays.
    const RealVector& chassisAcceleration = vehicle.driverEnvironment.absoluteSensor.a_0;

    CarMotion<double> solution() const {
        CarMotion<double> m{
            .chassis = {chassisAcceleration, motion.z_a},
            .mount = engine.friction.mountAcceleration,
            .corners = {},
            .housing = vehicle.transmission.housing.body.a_0,
            .sa = bearing.sa,
            .flywheel = engine.flywheel.rotatingBody.w.der,
            .gearset = {gearset.inputShaft.w.der, gearset.outputShaft.w.der, gearset.variator.w_a.der},
            .wheel_4 = vehicle.wheel_4.rim.mass.w.der,
            .wheel_3 = vehicle.wheel_3.rim.mass.w.der,
            .driveShaftTorque = vehicle.driveline.summary.driveShaftTorque};
        for (int i = 0; i < 4; i++) {
            const CornerMechanics& corner = mechanics[i];
            m.corners[i] = {corner.linkage.lowerControlArmMounts.joint_1.motion.w.der,
                            corner.linkage.upright.outerJoints.upright.f_rod, corner.wheel.beltAcceleration};
        }
        return m;
    }

    // All but those of the corners. What they turn with does not matter here.
    std::vector<MovingMass> otherMasses() const {
        const auto onChassis = [&](double m, const Vector& centre) {
            return MovingMass{vehicle.chassisFrame, m, centre, {}};
        };
        const auto casing = [&](const Casing& c, const Vector& place) {
            return onChassis(c.m, place + inChassis(Vector(c.body.r_CM_a)));
        };
        const BodyMass& body = vehicle.body.mass;
        // The flywheel's centre is put one crank length from the engine's offset, along the second
        // axis.
        const double crank = engine.engineMaps.crankLength;
        // The first five masses are fixed to the chassis and use its frame; the three of the
        // steering bring their own.
        return {onChassis(body.m, body.bodyPosition.r + body.body.body.r_CM_a),
                onChassis(body.mDriver, body.driverPosition.r + body.driver.r_CM_a),
                casing(engine.engineBlock, engine.localOffset),
                casing(vehicle.transmission.housing, vehicle.transmission.localOffset),
                onChassis(engine.flywheel.m, engine.localOffset + Vector{0, crank, 0}),
                MovingMass::of(steering.steeringLinkage.rack.body),
                MovingMass::of(steering.steeringWheelModel.wheelCentre, steering.steeringWheelModel.bearing,
                               {}, 0),
                MovingMass::of(steering.lowerColumn.shaft.body)};
    }

    // Places and speeds a moment later, with the accelerations as they are.
    void moveOn(double time) {
        // Needs a solve() before it, as accelerations are used here and not found. changeStates()
        // comes first because the loop reads the derivatives of the joint speeds.
        motion.changeStates(chassisAcceleration);
        // The position is moved with the old speed. Position 1, speed 2, acceleration 4 and time
        // 0.5 give 1 + 1 + 0.5 = 2.5, and then speed 4; with the speed changed first, the position
        // would be 3.5.
        for (const auto& [position, speed] : states()) {
            *position = *position + time * *speed + time * time / 2 * speed->der;
            *speed = *speed + time * speed->der;
        }
        settle();
    }
    std::vector<double> state() {
        std::vector<double> values;
        for (const auto& [position, speed] : states()) values.insert(values.end(), {*position, *speed});
        return values;
    }
    // Takes a list as long as the one from state(). Accelerations are not in it, so solve() has to
    // follow before they are used.
    void restore(const std::vector<double>& values) {
        auto value = values.begin();
        for (const auto& [position, speed] : states()) {
            *position = *value++;
            *speed = *value++;
        }
        settle();
    }

private:
    // state() and restore() both rely on this order. With four corners there are 1 + 3 + 3 + 4 =
    // 11 pairs, so 22 numbers. The pointers lead into the car itself: writing through them moves
    // it.
    std::vector<std::pair<Real*, RealWithDer*>> states() {
        std::vector<std::pair<Real*, RealWithDer*>> states{{&hands.position, &hands.speed}};
        for (VehicleMotion::Rotation* joint : {&motion.revolute_x, &motion.revolute_y, &motion.revolute_z})
            states.push_back({&joint->phi, &joint->w});
        for (VehicleMotion::Translation* joint :
             {&motion.prismatic_x, &motion.prismatic_y, &motion.prismatic_z})
            states.push_back({&joint->s, &joint->v});
        // One angle stands for a whole corner; settle() moves the rest of the linkage to match.
        for (SuspensionLinkage* linkage : corners) {
            MountJoint& joint = linkage->lowerControlArmMounts.joint_1;
            states.push_back({&joint.motion.phi, &joint.motion.w});
        }
        return states;
    }
};
