/*
 * Stores the loads and torques at the joints between parts under the names they are reported by,
 * all filled by one call of sum.
 */
#pragma once
#include "mechanics/cut_load.h"

struct Vehicle;

// Forces and torques where several parts of the car meet, as sums of what the parts need there. The equations
// of motion do without them.
struct Connections : Component {
    using Component::Component;

    struct Linkage : Component {
        using Component::Component;
        // At the front the load of both control arms; at the rear also the trackrod's force and
        // the steering torque.
        CutLoad subFrame{"subFrame[1]"};
        RealVector rockerForce{"rockerPushrod.pushrod.frame_ib.f", cutForce};
    };
    // Declared right before left, whereas sumOfCorners goes from front left to rear right by a
    // list of pointers.
    Linkage rearRight{"rearAxle.rightLinkage"}, rearLeft{"rearAxle.leftLinkage"};
    Linkage frontRight{"frontAxle.rightLinkage"}, frontLeft{"frontAxle.leftLinkage"};

    // chassis
    CutLoad frontSubFrame{"body.frontSubFrame[1]"};
    // Body and driver without the axles, which come in with frontSubFrame.
    CutLoad bodyMass{"body.mass.chassisFrame"};
    RealVector frontAxleForce{"frontAxle.subFrame[1].f", cutForce};
    Elements<1, 3> frontAxleTorque{"frontAxle.subFrame[1].t", cutTorque};
    CutLoad steeringLinkage{"frontAxle.steering.steeringLinkage.chassisFrame"};
    CutLoad steering{"frontAxle.steering.chassisFrame[1]"};

    // powertrain
    Real der2_phi_a{Label("transmission.gearset.gearLosses.phi_a").der(2),
                    "Rotation angle in front of the losses [rad|deg]"};
    Real variatorSupport{"transmission.gearset.variator.support.tau", "Torque on the housing [N.m]"};
    Real lossSupport{"transmission.gearset.gearLosses.support.tau", "Torque on the housing [N.m]"};
    // The negative sum of the two supports above.
    Real housingTorque{Label("transmission.housing.frame_b.t").element(1), cutTorque};
    RealVector blockTorque{"engine.engineBlock.frame_b.t", cutTorque};

    // To be called once the parts of the vehicle have their loads for the current point.
    void sum(Vehicle& vehicle);

private:
    void sumOfCorners(Vehicle& vehicle);
    void sumOfPowertrain(Vehicle& vehicle);
};
