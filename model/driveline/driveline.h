#pragma once
#include "mechanics/fixed_translation.h"
#include "mechanics/system_mass.h"

// Final drive with the differential between the rear wheels.
struct RearDifferential : Component {
    using Component::Component;

    // given
    Real finalRatio{"finalRatio", "Final drive ratio [1]", parameter(3)};
    Real torqueBias{"torqueBias", "Torque bias ratio [1]", parameter(1)};
    Reals<1, 5> lossTable{"lossTable", "Efficiency and friction of the final drive over speed",
                          parameters({0, 0.98, 0.98, 1, 1})};
    Real sourceSign{"sourceSign", "Sign of the driving flange [1]", constant(1)};

    // components
    Real differentialTorqueBias{"differential.torqueBias", "Torque bias ratio [1]"};
    struct FinalDriveGear : Component {
        using Component::Component;
        Real T{"T", "Temperature [K|degC]", parameter(293.15, {.nominal = 300})};
        Real ratio{"ratio", "Transmission ratio [1]"};
        Reals<1, 5> lossTable{"lossTable", "Efficiency and friction over speed"};
        Real fixedTemperature{"fixedTemperature.T", "Temperature [K|degC]"};
        Real idealRatio{"idealGear.ratio", "Transmission ratio [1]"};
    } finalDriveGear{"finalDriveGear"};

    // displayed
    Real Nm_to_m{"Nm_to_m", "Scaling of torque arrow [N.m/m]"};
    Real torqueScale{"torque.Nm_to_m", "Scaling of torque arrow [N.m/m]"};
    Real diameter{"diameter", "Diameter of torque arrow [m]"};
    Colour color{"color", "Colour of torque arrow", parameter(0, 128, 0)};

    void dependentParameters(const World& world);
};

// Shafts from the transmission to the rear wheels.
struct Driveline : Component {
    using Component::Component;

    SystemMass systemMass{"systemMass"};
    Real ratio_start{"ratio_start", "Initial ratio between propshaft and wheels [1]"};
    Real w_start{"w_start", "Initial speed of the propshaft [rad/s]"};
    RearDifferential rearDifferential{"rearDifferential"};
    Bar rearDiffTranslation{"rearDiffTranslation", {.r = constant(-1.547, 0, 0)}};
    struct Shaft : Component {
        using Component::Component;
        Real J{"J", "Moment of inertia [kg.m2]", parameter(0.002)};
        Real w{"w", "Angular velocity [rad/s]"};
    };
    Shaft rearLeftShaft{"rearLeftShaft"};
    Shaft rearRightShaft{"rearRightShaft"};
    Shaft rearPropshaft{"rearPropshaft"};

    // The wheels turn at v_start, with the reciprocal of their radius.
    void startSpeed(double v_start, double reciprocalRadius);
    void differentialPlace(const World& world);
};
