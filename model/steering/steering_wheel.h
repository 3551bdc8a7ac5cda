/*
 * Holds the steering wheel, its upper column and what is shown of both. Values come in three
 * steps: dependentParameters fills the sizes and masses once they are known in the steering,
 * turnShapes follows the angle, and load computes what the bearing has to carry. Steering::load
 * stores the bearing's accelerations here before it calls load. Many members refer to others of
 * this struct, so the order in which they are declared matters.
 */
#pragma once
#include "mechanics/cut_load.h"
#include "mechanics/orientation_rates.h"
#include "mechanics/turning_shapes.h"

// A declaration is enough, as only a reference is kept here. The source file includes the full
// type.
struct Steering;

// Steering wheel with the upper steering column.
struct SteeringWheel : Component {
    SteeringWheel(const Name& name, const Steering& steering);
    // Not owned. dependentParameters reads it after construction, so the steering has to outlive
    // its wheel.
    const Steering& steering;

    // given
    Real mColumn{"mColumn", "Mass of upper steering column [kg]", parameter(0.5)};
    Real I_Column{"I_Column", "Moment of inertia of upper steering column about its axis [kg.m2]",
                  parameter(5e-5)};
    // These four have no default. dependentParameters copies the first three from the steering and
    // derives L from the two ends of the column.
    Real mSW{"mSW", "Mass of steering wheel [kg]"};
    Real I_SW{"I_SW", "Moment of inertia of steering wheel about its axis [kg.m2]"};
    Real diameterSW{"diameterSW", "Diameter of steering wheel [m]"};
    Real L{"L", "Length of upper steering column [m]"};

    // displayed, against the diameter of the wheel
    Real hubLength{"hubLength", "Length of the hub [1]", parameter(0.05)};
    Real hubDiameter{"hubDiameter", "Diameter of the hub [1]", parameter(0.5)};
    Real rimThickness{"rimThickness", "Thickness of the rim [1]", parameter(0.05)};
    Real innerDiameter{"innerDiameter", "Inner diameter of the rim [1]", parameter(0.9)};
    Real columnDiameter{"columnDiameter", "Diameter of the upper steering column [1]", parameter(0.05)};

    // components
    RotatingBody wheelCentre;
    Colour centreColour{"wheelCentre.color", "Colour of wheel centre", parameter(155, 155, 155)};
    Real centreSpecularCoefficient{"wheelCentre.specularCoefficient", "Reflection of ambient light",
                                   parameter(0.7)};
    TurningPart wheelRim{"wheelRim",
                         {.type = "pipe", .extra = sameAs(innerDiameter), .color = parameter(40, 40, 40)}};
    TurningPart spokes_1{"spokes[1]", {.type = "box", .length = parameter(0.01), .height = parameter(0.03)}};
    // Its offset along z and its height are derived from the width of the first spoke.
    TurningPart spokes_2{"spokes[2]",
                         {.type = "box",
                          .r_shape = {parameter(0), parameter(0), computed()},
                          .length = parameter(0.01),
                          .width = parameter(0.03)}};
    RigidShaft steeringColumn;

    // The bearing is fixed in the chassis, its x axis points down the column.
    Frame bearing{"wheelCentre.internal.bearingFrame"};
    RealVector r_0{"wheelCentre.r_0", "Position of wheel centre, resolved in world frame [m]",
                   sameAs(bearing.r_0)};
    RealVector v_0{"wheelCentre.v_0", "Velocity of wheel centre, resolved in world frame [m/s]",
                   sameAs(bearing.r_0.der)};
    RealVector a_0{"wheelCentre.internal.a_0",
                   "Acceleration of wheel centre, resolved in world frame [m/s2]"};
    RealVector z_a{Label("wheelCentre.w_a").der(1),
                   "Angular velocity of the bearing, resolved in it [rad/s]"};
    // Computed in turnShapes from the matrix and the angular velocity of the bearing.
    RealMatrix der_T{Label("wheelCentre.internal.bearingFrame.R.T").der(1), frameAxes};
    // Force and torque of the wheel alone. The share of the upper column is in columnCut_a, and
    // load returns the sum of both.
    RealVector force{"wheelCentre.internal.bearingFrame.f", cutForce};
    Elements<2, 3> torque{"wheelCentre.internal.bearingFrame.t", cutTorque};
    CutLoad columnCut_a{"steeringColumn.shaftLength.fixedTranslation.frame_a"};
    CutLoad columnCut_b{"steeringColumn.shaftLength.fixedTranslation.frame_b"};
    Real columnTorque{"steeringColumnFlange.flange.tau", "Torque of the lower column on the wheel [N.m]"};
    Real inertiaTorque{"wheelCentre.flange_a.flange.tau", "Torque that accelerates the wheel [N.m]"};

    // displayed
    Shape centreShape{"wheelCentre.internal.shaft",
                      bearing,
                      {.type = "cylinder",
                       .r_shape = sameAs(wheelCentre.internal.r_shape),
                       .length = sameAs(wheelCentre.length),
                       .width = sameAs(wheelCentre.width),
                       .height = sameAs(wheelCentre.height)},
                      {sameAs(centreColour), sameAs(centreSpecularCoefficient)}};
    // Refers to the bearing and to steeringColumn, so it has to stay behind both.
    ShaftShapes columnShapes{"steeringColumn.shaftLength", bearing, steeringColumn.shaftLength};

    void dependentParameters();
    void turnShapes(double phi, double w);

    // What it needs at its bearing when it turns with speed. The lower column pulls at its end, in front of
    // the joint between them.
    template <class T>
    Load<T> load(const FrameAcceleration<T>& a, double speed, const Vector3<T>& pull, const Vector& joint);
};
