#include "connections.h"
#include "body/body.h"
#include "body/vehicle_motion.h"
#include "car.h"
#include "engine/engine.h"
#include "suspension/corner_mechanics.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"

static Load<double> arms(const SuspensionLinkage& linkage) {
    return linkage.lowerControlArmMounts.onChassis() + linkage.upperControlArmMounts.onChassis();
}

static void sumOfWheel(CornerMechanics& corner, Connections::Wheel& hub, Connections::Brake& brakeHub,
                       Real& caliperTorque) {
    const Wheel& wheel = corner.wheel;
    const Brake& brake = corner.brake;
    const Wheel::Summary& air = wheel.summary;
    const Load<double> atRim{wheel.rimCut.f - wheel.offset_a.f, wheel.rimCut.t + wheel.offset_b};
    store(hub.rim, atRim);
    store(hub.hub,
          atRim + Load<double>{{-air.fDrag, -air.fLat, -air.fLift}, Vector(wheel.aerodynamics.torque)});

    caliperTorque = brake.caliperTorque_x.variables[0] - corner.brakeTorque;
    const Load<double> caliper{
        brake.caliperForce,
        {caliperTorque, brake.caliperTorque_yz.variables[0], brake.caliperTorque_yz.variables[1]}};
    store(brakeHub.hub, caliper + Load<double>(brake.discCut));
}

void Connections::sumOfCorners(Vehicle& vehicle) {
    std::array<CornerMechanics, 4> corners = cornersOf(vehicle);
    Linkage* const linkages[] = {&rearRight, &rearLeft, &frontRight, &frontLeft};
    for (int i = 0; i < 4; i++) {
        const SuspensionLinkage& l = corners[i].linkage;
        const Load<double> trackrod{l.trackrod.trackrod.cut_a.f, l.steeringTorque};
        store(linkages[i]->subFrame, i < 2 ? arms(l) + trackrod : arms(l));
        linkages[i]->rockerForce = l.rockerFrame.f - l.rockerPushrod.rockerCut.f;
    }
    sumOfWheel(corners[0], wheel_4, brake_4, caliperTorque_4);
    sumOfWheel(corners[1], wheel_3, brake_3, caliperTorque_3);
    sumOfWheel(corners[2], wheel_2, brake_2, caliperTorque_2);
    sumOfWheel(corners[3], wheel_1, brake_1, caliperTorque_1);
    wheelTorque_4 = corners[0].wheel.rimTurns - corners[0].wheel.rimFlangeTorque;
    wheelTorque_3 = corners[1].wheel.rimTurns - corners[1].wheel.rimFlangeTorque;
    brakeTorque_4 = corners[0].brakeTorque + corners[0].brake.discTurns;
    brakeTorque_3 = corners[1].brakeTorque + corners[1].brake.discTurns;
}

void Connections::sumOfPowertrain(Vehicle& vehicle) {
    const Gearset& gearset = vehicle.transmission.gearset;
    const GearLosses& losses = gearset.gearLosses;
    der2_phi_a = gearset.kinematicClutch_ZeroGearDisconnect.w_rel.der + gearset.inputShaft.w.der;
    variatorSupport = losses.torque - gearset.variator.torque;
    lossSupport = -losses.tauLoss;
    housingTorque = losses.tauLoss - variatorSupport;

    const Engine& engine = vehicle.engine;
    const RealVector& starter = engine.starterMotor.torqueOnBlock;
    blockTorque =
        Vector{-(engine.engineMaps.torque + engine.friction.reaction + starter.x),
               engine.bearingTorque.variables[0] - starter.y, engine.bearingTorque.variables[1] - starter.z};
}

void Connections::sum(Vehicle& vehicle) {
    sumOfCorners(vehicle);
    sumOfPowertrain(vehicle);

    const FrontAxle& front = vehicle.frontAxle;
    const RearAxle& rear = vehicle.rearAxle;
    const Load<double> frontArms = Load<double>(frontLeft.subFrame) + Load<double>(frontRight.subFrame);
    frontAxleForce = frontArms.f;
    store(frontAxleTorque, frontArms.t);

    const Steering& s = front.steering;
    const Load<double> rack = s.steeringLinkage.mountCut;
    const Load<double> linkage = store(steeringLinkage, rack + Load<double>(s.lowerMount));
    store(steering, linkage + Load<double>(s.wheelMount));

    const BodyMass& mass = vehicle.body.mass;
    const Load<double> ofBody{mass.bodyCut.f, mass.bodyTorque}, ofDriver{mass.driverCut.f, mass.driverTorque};
    Load<double> sum = store(bodyMass, ofBody + ofDriver);
    for (const CutLoad* cut :
         std::initializer_list<const CutLoad*>{&vehicle.motion.revolute_y.cut, &vehicle.body.airCut,
                                               &front.chassisCut, &rear.chassisCut, &rear.subFrameCut})
        sum = sum + Load<double>(*cut);
    store(frontSubFrame, sum);
}
