#pragma once
#include "body/body_mass.h"
#include "body/body_sensors.h"
#include "body/body_visualiser.h"
#include "mechanics/aerodynamics.h"

// The body on the chassis, with its driver and its sensors.
struct Body : Component {
    Body(const Name& name, const World& world, Frame& chassis, ChassisBus& bus)
        : Component(name), world(world), sensors("sensors", chassis, bus) {}
    const World& world;

    SystemMass systemMass{"systemMass"};
    Aerodynamics aerodynamics{"aerodynamics", parameter()};
    BodyMass mass{"mass"};
    BodySensors sensors;
    BodyVisualiser visualiser{"visualiser"};
    RealVector der_zChassis{Label("summary.zChassis").der(1),
                            "Angular velocity, resolved in the axes of the acceleration sensor [rad/s]"};

    void airForces();
    void masses();
    void displaySizes();
};

// The values of this car.
void designBody(Body& body);
