/*
 * Adds up loads that the wheels, brakes, suspension, steering, body and powertrain already hold,
 * to get the load at each point where several of them join. sum is the entry: it does the corners
 * first, because the front axle's load is the sum of two linkage loads stored there, then the
 * powertrain, then the steering and the chassis. Most results stay in Connections, but the hub
 * loads are written back into the wheels and brakes of the vehicle. So all these parts must be up
 * to date before the call.
 */
#include "connections.h"
#include "body/body.h"
#include "body/vehicle_motion.h"
#include "car.h"
#include "engine/engine.h"
#include "suspension/corner_mechanics.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"

// Front and rear share this sum; for the rear, sumOfCorners adds the trackrod.
static Load<double> arms(const SuspensionLinkage& linkage) {
    return linkage.lowerControlArmMounts.onChassis() + linkage.upperControlArmMounts.onChassis();
}

// In the axes of their carrier.
static void sumOfHubs(CornerMechanics& corner) {
    Wheel& wheel = corner.wheel;
    Brake& brake = corner.brake;
    const Wheel::Summary& air = wheel.summary;
    const Load<double> atRim{wheel.rimCut.f - wheel.offset_a.f, wheel.rimCut.t + wheel.offset_b};
    store(wheel.rimHubCut, atRim);
    // The aerodynamic forces enter with a minus, their torque with a plus. The load before them is
    // kept as rimHubCut, so the two stores can't be merged.
    store(wheel.hubCut,
          atRim + Load<double>{{-air.fDrag, -air.fLat, -air.fLift}, Vector(wheel.aerodynamics.torque)});

    // Has to be set before the caliper's load below, which takes x from here but y and z straight
    // from caliperTorque.
    brake.caliperTorque_x = brake.caliperTorque.x - brake.connection.torque;
    const Load<double> caliper{brake.caliperForce,
                               {brake.caliperTorque_x, brake.caliperTorque.y, brake.caliperTorque.z}};
    store(brake.hub.bearingFrame, caliper + Load<double>(brake.discCut));
}

void Connections::sumOfCorners(Vehicle& vehicle) {
    std::array<CornerMechanics, 4> corners = cornersOf(vehicle);
    // In the order of cornersOf, front left to rear right, as one index serves both lists. Below,
    // i < 2 means the front axle.
    Linkage* const linkages[] = {&frontLeft, &frontRight, &rearLeft, &rearRight};
    for (int i = 0; i < 4; i++) {
        const SuspensionLinkage& l = corners[i].linkage;
        // Force and torque come from different places: the rod's cut and the steering torque. It
        // is computed for each corner but counts at the rear only.
        const Load<double> trackrod{l.trackrod.trackrod.cut_a.f, l.steeringTorque};
        store(linkages[i]->subFrame, i < 2 ? arms(l) : arms(l) + trackrod);
        linkages[i]->rockerForce = l.rockerFrame.f - l.rockerPushrod.rockerCut.f;
    }
    for (CornerMechanics& corner : corners) sumOfHubs(corner);
    // Rear wheels only, and after sumOfHubs has stored their cuts.
    for (int rear : {2, 3}) corners[rear].wheel.turnHub(corners[rear].brake);
}

void Connections::sumOfPowertrain(Vehicle& vehicle) {
    const Gearset& gearset = vehicle.transmission.gearset;
    const GearLosses& losses = gearset.gearLosses;
    // The clutch gives only the acceleration relative to the input shaft, so the shaft's own is
    // added.
    der2_phi_a = gearset.kinematicClutch_ZeroGearDisconnect.w_rel.der + gearset.inputShaft.w.der;
    variatorSupport = losses.torque - gearset.variator.torque;
    lossSupport = -losses.tauLoss;
    // Minus the sum of the two supports: with losses.torque 100, variator torque 80 and tauLoss 5
    // they are 20 and -5, and the housing gets -15.
    housingTorque = losses.tauLoss - variatorSupport;

    const Engine& engine = vehicle.engine;
    const RealVector& starter = engine.starterMotor.torqueOnBlock;
    // About x the block takes the reactions of engine torque, friction and starter; about y and z
    // the bearing's torques less the starter's.
    blockTorque =
        Vector{-(engine.engineMaps.torque + engine.friction.reaction + starter.x),
               engine.bearingTorque.variables[0] - starter.y, engine.bearingTorque.variables[1] - starter.z};
}

void Connections::sum(Vehicle& vehicle) {
    sumOfCorners(vehicle);
    sumOfPowertrain(vehicle);

    const FrontAxle& front = vehicle.frontAxle;
    const RearAxle& rear = vehicle.rearAxle;
    // Reads what sumOfCorners has just stored in the two linkages.
    const Load<double> frontArms = Load<double>(frontLeft.subFrame) + Load<double>(frontRight.subFrame);
    frontAxleForce = frontArms.f;
    store(frontAxleTorque, frontArms.t);

    const Steering& s = front.steering;
    const Load<double> rack = s.steeringLinkage.mountCut;
    // The linkage's sum is part of the steering's, which adds the mount at the wheel.
    const Load<double> linkage = store(steeringLinkage, rack + Load<double>(s.lowerMount));
    store(steering, linkage + Load<double>(s.wheelMount));

    const BodyMass& mass = vehicle.body.mass;
    const Load<double> ofBody{mass.bodyCut.f, mass.bodyTorque}, ofDriver{mass.driverCut.f, mass.driverTorque};
    // Stored with body and driver only; the running sum then takes five more cuts and becomes the
    // load at the front subframe.
    Load<double> sum = store(bodyMass, ofBody + ofDriver);
    for (const CutLoad* cut :
         std::initializer_list<const CutLoad*>{&vehicle.motion.revolute_y.cut, &vehicle.body.airCut,
                                               &front.chassisCut, &rear.chassisCut, &rear.subFrameCut})
        sum = sum + Load<double>(*cut);
    store(frontSubFrame, sum);
}
