/*
 * Describes the engine block as a casing that takes up heat, together with the outline and four
 * cylinders drawn for it. The sizes follow once from parameters, through
 * EngineBlock::dependentParameters. After that the drawing only follows the body: its position by
 * the connections made in the constructor, its rotation by turn, which has to be called whenever
 * the block's frame has changed. Engine::heat writes the two heat flows.
 */
#pragma once
#include "mechanics/casing.h"
#include "mechanics/fixed_rotation.h"
#include "mechanics/shape.h"

// The outline of the block and its four cylinders.
struct EngineBlockVisualiser : Component {
    using Component::Component;

    Real angle{"angle", "Angle of the block about the crank [rad|deg]", parameter(0)};
    // It scales the cylinders' positions, so at the default of 0 all four stand in one place.
    Real zBack{"zBack", "Length of the block [m]", parameter(0)};
    Real pitch{"pitch", "Distance of the cylinders per length of the block [1]", parameter(0.2)};
    struct Outline : Component {
        using Component::Component;
        Settled settled;
        Real stroke{"stroke", "Stroke [m]", parameter(0.079)};
        Real bore{"bore", "Bore [m]", parameter(0.08)};
        Real H0{"H0", "Height of the block above the crank [m]"};
        Real H1{"H1", "Depth of the block below the crank [m]", parameter(0.2)};
        // A share of H0: 0.5 * 0.1938 = 0.0969 m by default.
        Real H2{"H2", "Height of the crankcase [m]"};
        Real W0{"W0", "Width of the block at the top [m]", parameter(0.1)};
        Real W1{"W1", "Width of the crankcase [m]", parameter(0.2)};
        Real L1{"L1", "Length of the slope at the bottom [m]", parameter(0.3)};
        Real clearance{"clearance", "Height of the block above the pistons [m]", parameter(0.02)};
        Real rodLength{"rodLength", "Length of connecting rods per stroke [1]", parameter(1.7)};
        Real crankcase{"crankcase", "Height of the crankcase per height of the block [1]", parameter(0.5)};
        // Above 1 the shoulders stand higher than the crankcase. They stay below the block's top
        // while crankcase * shoulder is less than 1, by default 0.5 * 1.4 = 0.7.
        Real shoulder{"shoulder", "Height of the shoulders per height of the crankcase [1]", parameter(1.4)};
        // Each row is one height: both points share z, and the right y is the left one with its
        // sign changed.
        Reals<5, 4> Table{"Table", "Points of the outline, from the bottom: left y, z, right y, z [m]"};
    } data{"data"};
    FixedRotation fixedRotation{"fixedRotation", computed()};

    Reals<4> cylinder_positions{"cylinder_positions", "Positions of the cylinders along the block [m]"};
    Frame frame_b{"fixedRotation.frame_b"};
    Colour color{"color", "Colour of cylinders", parameter(155, 155, 155)};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", parameter(0.7)};
    // They hang on frame_b, so turning that frame moves all four, and their own positions stay
    // constant.
    Several<Shape, 4> cylinders{"cylinders", Carrier(frame_b), cylinder,
                                Paint{sameAs(color), sameAs(specularCoefficient)}};

    void outline();
    void cylinderShapes();
    // Adds the block's fixed angle about the crank to its present rotation. outline must have run,
    // since it computes R_rel from the angle.
    void turn(const RealOrientation& block) { frame_b.R = turnedBy(fixedRotation.R_rel, block); }

private:
    // Common to all four cylinders. cylinderShapes fills what is marked computed, along with
    // length, width and height; y stays 0, in the middle of the block.
    static constexpr ShapeGiven cylinder{.type = "pipe",
                                         .lengthDirection = constant(0, 0, 1),
                                         .r_shape = {computed(), 0, computed()},
                                         .extra = computed()};
};

// Engine without its turning parts. It takes up the heat of burning and friction.
struct EngineBlock : Casing {
    explicit EngineBlock(const Name& name) : Casing(name, 30, computed()) {
        // Ties position and velocity of the drawing to the body. The rotation is left out because
        // it differs by the fixed angle, which turn adds.
        connect(engineBlockVis.frame_b.r_0, body.frame_a.r_0);
        connect(engineBlockVis.frame_b.r_0.der, body.frame_a.r_0.der);
    }

    // given
    Real cp{"cp", "Specific heat capacity [J/(kg.K)]", parameter(4000)};
    // Copied to tempWarningThreshold by dependentParameters; warn compares with the copy.
    Real warningThreshold{"warningThreshold", "Temperature of a warning [K|degC]",
                          parameter(393.15, {.nominal = 300})};

    // computed
    RealVector rCM{"rCM", "Centre of mass [m]", {computed(), parameter(0.0), parameter(0.0)}};
    // From cp and the mass, with the value for 1 kg as its lower limit.
    Real heatCapacity{"heatCapacitor.C", "Heat capacity [J/K]"};
    Real tempWarningThreshold{"tempWarning.warningThreshold", "Temperature of a warning [K|degC]"};
    EngineBlockVisualiser engineBlockVis{"engineBlockVis"};
    Real heatOfFriction{"heatPort_a1.Q_flow", "Heat flow of the friction into the block [W]"};
    Real heatOfBurning{"heatPort_a2.Q_flow", "Heat flow of the fuel into the block [W]"};

    void dependentParameters(double crankLength, const SystemMass& system, const World& world);
    // It stays silent while the block remains hot, and isTooHot is what tells this block's
    // condition from others.
    void warn(double temperature) const;    // once, when it becomes too hot

private:
    const OwnClause isTooHot;
};
