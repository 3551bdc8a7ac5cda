/*
 * Joins masses, aerodynamics, sensors and visualiser of the car body into one component on a
 * chassis frame that belongs to somebody else. Given values come first, then what depends on them,
 * then the loads at each point in time, and last what is only shown.
 */
#pragma once
#include "body/body_mass.h"
#include "body/body_sensors.h"
#include "body/body_visualiser.h"
#include "mechanics/aerodynamics.h"

struct Atmosphere;

// The body on the chassis, with its driver and its sensors.
struct Body : Component {
    Body(const Name& name, const World& world, Frame& chassis, ChassisBus& bus)
        : Component(name), world(world), sensors("sensors", chassis, bus) {}
    // A reference, so the world has to outlive the body.
    const World& world;

    // Handed on to both rigid bodies by way of BodyMass::dependentParameters().
    SystemMass systemMass{"systemMass"};
    Aerodynamics aerodynamics{"aerodynamics", parameter()};
    RealVector v_rel_0{"aerodynamics.v_rel_0", "Velocity against the air, resolved in world frame [m/s]"};
    RealVector v_rel{"aerodynamics.v_rel", "Velocity against the air, resolved in the chassis [m/s]"};
    CutLoad airCut{"aerodynamics.chassisFrame"};    // the chassis feels the opposite
    Bar toPressureCentre{"aerodynamics.toCoP"};
    PointMotion pressureCentre{"aerodynamics.toCoP.frame_b.r_0"};
    struct AirSummary : Component {
        using Component::Component;
        Real speed{"airSpeed", "Speed against the air [m/s]"};
        Real angle{"airAngle", "Angle of the chassis against the air [rad|deg]"};
        Real pressure{"dynamicPressure", "Dynamic pressure of the air [Pa]"};
        Real power{"airPower", "Power that the air takes [W]"};
    } airSummary{"summary"};
    BodyMass mass{"mass"};
    // Has no initializer here, since it needs the chassis and the bus that only the constructor
    // gets.
    BodySensors sensors;
    BodyVisualiser visualiser{"visualiser"};
    // A copy of the sensor's rates, which show() makes after it has turned the sensor's axes.
    RealVector der_zChassis{Label("summary.zChassis").der(1),
                            "Angular velocity, resolved in the axes of the acceleration sensor [rad/s]"};

    // Has to run again after a given value has changed: masses, areas and positions are copied
    // into the components, which don't see later changes by themselves.
    void dependentParameters();
    void applyForces(const Atmosphere& air);
    void showAir(const Atmosphere& air);
    void show(const Atmosphere& air, const FrameAcceleration<double>& chassis);

    // What both axles need at the chassis, and the rear one at its subframe.
    struct AxleLoads {
        // References to the loads of the axles, which have to live as long as this record is in
        // use.
        const CutLoad &front, &rear, &rearSubFrame;
    };
    void nameJoints(const Joint& chassis, const AxleLoads& axles);

private:
    void nameMounts(const Joint& chassis, const AxleLoads& axles);
    void nameAir(const Joint& chassis);
};

// The values of this car.
void designBody(Body& body);
