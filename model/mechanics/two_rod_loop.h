#pragma once
#include "mechanics/compliance.h"
#include "mechanics/revolute_with_length_constraint.h"
#include "mechanics/rod_shapes.h"

// What the car's data say of a loop. Its holder's equations compute the rest.
struct TwoRodLoopGiven {
    GivenVector n1_a = computed();
    Given phi_guess = computed(), rod2Diameter = computed();
    Given shim_1 = computed(), shim_2 = computed(), f_crit = computed();
    Given compliance = parameter(), enableCompliance = computed();
    bool ownLooks = false;    // parameters for the parts that adjust the rods
};

// The relations that watch a loop: whether rod 1 reaches, and whether it has left axis 1 of its joint.
struct LoopRelations {
    int revolute, rod1;
};

// Closed loop of two rods between a universal joint and a revolute joint; a spherical joint links the rods.
// A pushrod reaches its rocker in this way, and a drop link its anti-roll bar.
struct TwoRodLoop : Component {
    TwoRodLoop(const Name& name, bool branch, const LoopRelations& relations,
               const TwoRodLoopGiven& data = {});
    const bool ownLooks;
    Given look(double x) const { return ownLooks ? parameter(x) : constant(x); }
    GivenVector look(double x, double y, double z) const {
        return ownLooks ? parameter(x, y, z) : constant(x, y, z);
    }

    // given
    Settled settled;
    RealVector rRod1_ia{"rRod1_ia",
                        "Vector from origin of frame_a to spherical joint, resolved in frame_ia [m]"};
    RealVector rRod2_ib{"rRod2_ib", "Vector from revolute to spherical joint [m]"};
    RealVector n1_a;
    RealVector n_b{"n_b", "Axis of revolute joint fixed and resolved in frame_b [1]"};
    Real phi_guess;
    Real shim_1, shim_2;
    Real f_crit;
    Boolean manualOverride{"manualOverride", "=true overrides the selection of the solution"};
    Boolean enableCompliance;

    // computed
    RealVector eRod1_ia{"eRod1_ia", "Unit vector from universal to spherical joint [1]"};
    RealVector eAdjust_1{"eAdjust_1", "Direction in which shim 1 adjusts rod 1 [1]"};
    RealVector eAdjust_2{"eAdjust_2", "Direction in which shim 2 adjusts rod 2 [1]"};
    Real fixedAdjustment_1{"fixedAdjustment_1.k", "Adjustment of rod 1 [m]"};
    Real fixedAdjustment_2{"fixedAdjustment_2.k", "Adjustment of rod 2 [m]"};
    Moving moving;
    Lever aux{"aux", "aux_", "Lever of rod 1 about the revolute joint [m]"};

    // displayed
    Displayed displayed;
    Real sphereDiameter{"sphereDiameter",
                        "Diameter of the spheres representing the universal and the spherical joint [m]"};
    Real rod1Diameter{"rod1Diameter", "Diameter of rod 1 [m]"};
    Real rod2Diameter;
    Real revoluteDiameter{"revoluteDiameter", "Diameter of revolute joint [m]"};
    Real revoluteLength{"revoluteLength", "Length of cylinder representing the revolute joint [m]"};
    Real cylinderLength{"cylinderLength", "Length of universal joint cylinders [m]"};
    Real cylinderDiameter{"cylinderDiameter", "Diameter of universal joint cylinders [m]"};
    RodColours rod1Colours{"rod1"};
    const Paint rodPaint{sameAs(rod1Colours.rodColour), sameAs(rod1Colours.specularCoefficient)};
    Bar rod1Shape{"rod1Shape", {}, rodPaint};
    Moving movingToo;
    RealVector rod1ShapeEnd{"rod1Shape.frame_b.r_0",
                            "Position of the shape's end, resolved in world frame [m]"};

    // components
    UniversalSpherical rod1;
    Bar rod2{"rod2", {.r_shape = look(0, 0, 0)}, rodPaint};
    RevoluteWithLengthConstraint revolute;
    Settled looksToo;
    RealVector rod2AdjustmentAxis{"rod2Adjustment.e", "Unit vector of the adjustment [1]"};
    RealVector rod2AdjustmentPlace{"rod2Adjustment.r_shape",
                                   "Vector from frame_a to shape origin, resolved in frame_a [m]",
                                   parameter(0)};
    Real rod2AdjustmentWidth{"rod2Adjustment.width", "Width of shape [m]"};
    Real rod2AdjustmentHeight{"rod2Adjustment.height", "Height of shape [m]"};
    ForceCompliance rod1Compliance;

    // The joints and rods take over what the loop knows of them.
    void dependentParameters();

    // The lengths of both rods with their shims, which act along eAdjust_1 and eAdjust_2, and the joints'
    // axes.
    void build();

    void displaySizes();
    void placeShape();
};
