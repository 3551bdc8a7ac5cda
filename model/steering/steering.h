#pragma once
#include "mechanics/fixed_rotation.h"
#include "steering/lower_column.h"
#include "steering/rack.h"
#include "steering/steering_wheel.h"

struct FrontAxle;
struct Joint;
struct PositionFilter;

// Place and direction of the steering wheel.
struct SteeringWheelPlace : Bar {
    explicit SteeringWheelPlace(const Name& name) : Bar(name) {}

    FixedRotationInDegrees rotation{"",
                                    FixedRotationInDegrees::RotationTypes::twoAxes,
                                    parameter(0),
                                    computed(),
                                    {computed(), computed(), 0}};
};

// Steering from the wheel over a jointed column to the rack between both front trackrods.
struct Steering : Component {
    Steering(const Name& name, FrontAxle& axle);
    FrontAxle& axle;

    // given, points resolved in chassisFrame
    Settled settled;
    Real ratio{"ratio", "Steering wheel angle per rack travel [rad/m]", parameter(200)};
    RealVector r0SWC{"r0SWC", "Steering wheel centre [m]", parameter(-0.55, 0, 0.17)};
    RealVector r0SCUJ{"r0SCUJ", "Upper joint of steering column [m]", parameter(-0.42, 0, 0.08)};
    Real mSW{"mSW", "Mass of steering wheel [kg]", parameter(1.2)};
    Real I_SW{"I_SW", "Moment of inertia of steering wheel about its axis [kg.m2]", parameter(0.02)};
    Real diameterSW{"diameterSW", "Diameter of steering wheel [m]", parameter(0.26)};
    Real mLC{"mLC", "Mass of lower column [kg]", parameter(0.2)};
    Real I_xx_LC{"I_xx_LC", "Moment of inertia of lower column about its axis [kg.m2]", parameter(1e-5)};
    Real I_yy_LC{"I_yy_LC", "Moment of inertia of lower column across its axis [kg.m2]", parameter(0.0025)};
    Real lowerShaftOuterDiameter{"lowerShaftOuterDiameter", "Outer diameter of lower column [m]",
                                 parameter(0.01)};
    RackMass rackMass{"", parameter()};

    // computed
    RealVector r0TIJ_L{"r0TIJ_L", "Left trackrod inner joint [m]"};
    RealVector r0TIJ_R{"r0TIJ_R", "Right trackrod inner joint [m]"};
    RealVector r0SCLJ{"r0SCLJ", "Lower joint of steering column [m]"};
    RealVector r0SCM{"r0SCM", "Lower mount of steering column [m]"};

    // displayed
    Displayed displayed;
    Colour colour{"colour", "Colour of rack", parameter(155, 155, 155)};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", parameter(0.3)};

    // components
    Moving moving;
    Rack steeringLinkage{"steeringLinkage", *this};
    SteeringWheel steeringWheelModel{"steeringWheelModel", *this};
    SteeringWheelPlace fixedTranslation{"fixedTranslation"};
    LowerColumn lowerColumn{"shaftPlungingTwoCV_LowerSteeringColumn", *this};

    // forces on the chassis, and on the ends of both columns
    CutLoad lowerMount{"steeringLinkage.toColumMount.frame_a"};
    CutLoad lowerMount_b{"steeringLinkage.toColumMount.frame_b"};
    CutLoad wheelMount{"fixedTranslation.frame_a"}, wheelMount_b{"fixedTranslation.frame_b"};

    void dependentParameters();

    // The driver's hands turn the column, its pinion moves the rack, and the rack both trackrods.
    void move(const PositionFilter& hands);
    void accelerate(const PositionFilter& hands);

    // As the chassis and its rack accelerate. The hands say what the rack does on its own.
    template <class T> RackEnds<T> accelerate(const FrameAcceleration<T>& chassis);
    // What rack, column and steering wheel need at the chassis' origin, with the loads of the trackrods at
    // the rack's ends.
    template <class T> Load<T> load(const FrameAcceleration<T>& chassis, const RackEnds<T>& rack,
                                    const Load<T>& rightTrackrod, const Load<T>& leftTrackrod,
                                    const PositionFilter& hands);

    void findTurns();    // of the column's joints, once
    void show(const PositionFilter& hands);
    void weigh();    // both columns

    // The torque that the hands put on the wheel. It rests on the accelerations of the whole car.
    double handTorque(const PositionFilter& hands);

    void nameJoints(const Joint& chassis, const PositionFilter& hands);

private:
    void rackPoints();
    void rackAxes();
    void wheelPlace();

    void placeWheel();
    void nameRack(const Joint& chassis);
    void nameColumn(const Joint& chassis, const PositionFilter& hands);
    void nameWheel(const PositionFilter& hands);
};
