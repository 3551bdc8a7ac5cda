/*
 * Holds the masses of bodywork and driver and works out what the chassis must give to carry and
 * accelerate them. The given values are copied into two rigid bodies by dependentParameters();
 * place() puts these on the chassis, and load() turns the chassis acceleration into one force and
 * torque. On the way load() stores the parts of each mass as results.
 */
#pragma once
#include "mechanics/body_shape.h"
#include "mechanics/cut_load.h"
#include "mechanics/joint_shapes.h"

// Used by reference only, so the name is enough here.
struct Joint;

// Masses of body and driver, each with its centre in the chassis frame.
struct BodyMass : Component {
    explicit BodyMass(const Name& name);

    // given
    Real m{"m", "Mass of body without driver [kg]", parameter()};
    // Only the diagonal is given for either mass; the products of inertia are preset to 0.
    Real I_11{"I_11", "(1,1) element of body's inertia tensor [kg.m2]", parameter()};
    Real I_22{"I_22", "(2,2) element of body's inertia tensor [kg.m2]", parameter()};
    Real I_33{"I_33", "(3,3) element of body's inertia tensor [kg.m2]", parameter()};
    RealVector r_CM{"r_CM", "Centre of mass of body, resolved in chassisFrame [m]", parameter()};
    Real mDriver{"mDriver", "Mass of driver [kg]", parameter()};
    Real IDriver_11{"IDriver_11", "(1,1) element of driver's inertia tensor [kg.m2]", parameter()};
    Real IDriver_22{"IDriver_22", "(2,2) element of driver's inertia tensor [kg.m2]", parameter()};
    Real IDriver_33{"IDriver_33", "(3,3) element of driver's inertia tensor [kg.m2]", parameter()};
    RealVector rCMDriver{"rCMDriver", "Centre of mass of driver, resolved in chassisFrame [m]", parameter()};

    // displayed
    Colour colourBodyMass{"colourBodyMass", "Colour of body's mass", parameter(0, 0, 255)};
    Colour colourOccupants{"colourOccupants", "Colour of driver's mass", parameter(255, 128, 0)};

    // components
    BodyShape body;
    Bar bodyPosition{"bodyPosition"};
    // A bare rigid body, whereas that of the bodywork sits inside a BodyShape: hence body.body
    // beside driver in the code that treats both alike.
    RigidBody driver;
    Real driverLength{"driver.length", "Length of driver's shape [m]", parameter(0.1)};
    Real driverWidth{"driver.width", "Width of driver's shape [m]", parameter(0.1)};
    Real driverHeight{"driver.height", "Height of driver's shape [m]", parameter(0.1)};
    Real driverExtra{"driver.extra", "Additional parameter depending on shapeType", parameter(0)};
    Bar driverPosition{"driverPosition"};
    // Members are built in the order of their declaration. The shapes take the rigid bodies and
    // the colours, which therefore have to stand above them.
    BodyShapes bodyShapes{"body.body", body.body, {sameAs(colourBodyMass)}};
    BodyShapes driverShapes{"driver", driver, {sameAs(colourOccupants)}};

    // forces on the masses, and their torques at the chassis
    CutLoad bodyCut{"body.frame_a"}, driverCut{"driver.frame_a"};
    RealVector bodyTorque{"bodyPosition.frame_a.t", cutTorque};
    RealVector driverTorque{"driverPosition.frame_a.t", cutTorque};

    void dependentParameters(const SystemMass& system, const World& world);
    // Sets position and velocity only; the accelerations of the masses follow in load().
    void place(const Frame& chassis);

    void nameJoints(const Joint& chassis);

    // What the chassis has to give for both.
    template <class T> Load<T> load(const Frame& chassis, const FrameAcceleration<T>& a) {
        // Both loads already refer to the chassis origin, so they can simply be added.
        return load(body.body, bodyPosition, bodyCut, bodyTorque, chassis, a) +
               load(driver, driverPosition, driverCut, driverTorque, chassis, a);
    }

private:
    template <class T> static Load<T> load(RigidBody& mass, const Bar& place, CutLoad& cut,
                                           RealVector& torque, const Frame& chassis,
                                           const FrameAcceleration<T>& a) {
        // store() keeps the value as a result and also hands it on, so the calculation goes on
        // with the same numbers. The acceleration is that at the end of the bar, where the mass
        // lies.
        const Vector3<T> a_0 = store(mass.a_0, acceleration(chassis, a, place.r));
        // The cut keeps the load at the mass itself; only then is it moved to the chassis, where
        // the torque gains the lever arm's share. For a driver at x = -0.82 with 667 N upwards
        // along z, that is about 547 Nm around y.
        const Load<T> atChassis =
            store(cut, loadOf(mass, chassis.R, FrameAcceleration<T>{a_0, a.z_a})).at(place.r);
        // Only the torque is stored again, since moving a load leaves its force as it was.
        store(torque, atChassis.t);
        return atChassis;
    }
};
