#pragma once
#include "mechanics/casing.h"
#include "mechanics/fixed_rotation.h"

// The outline of the block and its four cylinders.
struct EngineBlockVisualiser : Component {
    using Component::Component;

    Real angle{"angle", "Angle of the block about the crank [rad|deg]", parameter(0)};
    Real zBack{"zBack", "Length of the block [m]", parameter(0)};
    struct Outline : Component {
        using Component::Component;
        Real stroke{"stroke", "Stroke [m]", parameter(0.079)};
        Real bore{"bore", "Bore [m]", parameter(0.08)};
        Real H0{"H0", "Height of the block above the crank [m]"};
        Real H1{"H1", "Depth of the block below the crank [m]", parameter(0.2)};
        Real H2{"H2", "Height of the crankcase [m]"};
        Real W0{"W0", "Width of the block at the top [m]", parameter(0.1)};
        Real W1{"W1", "Width of the crankcase [m]", parameter(0.2)};
        Real L1{"L1", "Length of the slope at the bottom [m]", parameter(0.3)};
        Reals<5, 4> Table{"Table", "Points of the outline, from the bottom: left y, z, right y, z [m]"};
    } data{"data"};
    FixedRotation fixedRotation{"fixedRotation", computed()};

    Reals<4> cylinder_positions{"cylinder_positions", "Positions of the cylinders along the block [m]"};
    struct Cylinder : Component {
        using Component::Component;
        Real height{"r_shape[3]", "Position of the cylinder above the crank [m]"};
        Real width{"width", "Width of shape [m]"};
        Real depth{"height", "Height of shape [m]"};
        Real extra{"extra", "Inner diameter per outer diameter [1]"};
    };
    Several<Cylinder, 4> cylinders{"cylinders"};

    void outline();
    void cylinderShapes();
};

// Engine without its turning parts. It takes up the heat of burning and friction.
struct EngineBlock : Casing {
    explicit EngineBlock(const Name& name) : Casing(name, 30, {computed(), 0, 0}) {}

    // given
    Real cp{"cp", "Specific heat capacity [J/(kg.K)]", parameter(4000)};
    Real warningThreshold{"warningThreshold", "Temperature of a warning [K|degC]",
                          parameter(393.15, {.nominal = 300})};

    // computed
    RealVector rCM{"rCM", "Centre of mass [m]", {computed(), 0, 0}};
    Real heatCapacity{"heatCapacitor.C", "Heat capacity [J/K]"};
    Real tempWarningThreshold{"tempWarning.warningThreshold", "Temperature of a warning [K|degC]"};
    EngineBlockVisualiser engineBlockVis{"engineBlockVis"};

    void massOfBody(double crankLength, const SystemMass& system, const World& world);
    void heat();
    void warn(double temperature) const;    // once, when it becomes too hot
};
