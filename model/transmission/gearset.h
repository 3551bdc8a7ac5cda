#pragma once
#include "mechanics/bearing.h"
#include "mechanics/cut_load.h"
#include "mechanics/fixed_translation.h"
#include "mechanics/mount.h"
#include "mechanics/rotor.h"
#include "transmission/distance_check.h"
#include "transmission/gear_losses.h"

// Ratio between input and output shaft. It changes with a delay.
struct Variator : Component {
    using Component::Component;

    Real T{"T", "Time constant of the ratio [s]"};
    Real ratio{"ratio", "Ratio of the selected gear [1]"};
    RealWithDer ratio_s{"ratio_s", "Ratio on its way to the selected one [1]", state()};
    RealWithDer ratio_i{"ratio_i", "Ratio between its sides, never so small that it disappears [1]"};
    RealWithDer w_a{"w_a", "Speed of the input side [rad/s]"};
    RealWithDer w_b{"w_b", "Speed of the output side [rad/s]"};
    Real phi_a{"phi_a", "Angle of the input side [rad|deg]"};
    Real phi_b{"phi_b", "Angle of the output side [rad|deg]"};
    Real torque{"flange_b.tau", "Torque at the output side [N.m]"};

    void shift();

private:
    const OwnRelations<2> start = 34, moving = 67;    // forward, reverse
};

// Disconnects the input shaft in neutral. When it closes, the slip goes to 0 within the shift time.
struct ZeroGearClutch : Component {
    using Component::Component;

    Real shiftTime{"shiftTime", "Time to open or close [s]", parameter(0.1)};
    Real command{"command", "=1 to close the clutch, =0 in neutral [1]"};
    Boolean free{"free", "=true while the clutch is open", discrete(Change::state)};
    Boolean afterInitial{"afterInitial", "=true after the initialization", discrete(Change::state)};
    Real startTime{"startTime", "Time at which it began to open or close [s]", discrete(-0.1)};
    Real tauHold{"tauHold", "Torque when it began to open [N.m]", discrete()};
    Real aClose{"aClose", "Acceleration of the slip while it closes [rad/s2]", discrete()};
    Real tau{"tau", "Torque [N.m]"};
    RealWithDer phi_rel{"phi_rel", "Angle between its sides [rad|deg]", state()};
    RealWithDer w_rel{"w_rel", "Slip [rad/s]", state()};

    void rest();       // no motion between the sides
    void connect();    // or disconnect, as the command says

    // What it demands: while closed an acceleration of the slip, while open a torque that fades.
    double demand() const;
    // What is left over of that and must be zero. input is the torque on the input shaft.
    template <class T> T leftOver(double demand, const T& der_w_rel, const T& input) const {
        return free ? input + demand : der_w_rel - demand;
    }

private:
    const OwnRelation isClosing = 77;
    const OwnClause closes, opens, starts;
};

// How the parts of the gearset accelerate, and the torques that this takes on both shafts and the housing.
// What is left over of the variator's equation must be zero.
template <class Number> struct GearsetAccelerations { Number inputShaft, outputShaft, variatorInput; };
template <class Number> struct GearsetTorques { Number input, output, housing, variatorLeftOver; };

// Six forward gears, neutral and reverse between an input and an output shaft.
struct Gearset : Component {
    using Component::Component;

    // given
    Reals<8> ratios{"ratios", "Ratios of reverse, neutral and gears 1 to 6 [1]",
                    parameters({-3.2, 1, 3, 2.3, 1.85, 1.55, 1.35, 1.2})};
    Real J_I{"J_I", "Moment of inertia of input shaft [kg.m2]", parameter(0.003)};
    Real J_O{"J_O", "Moment of inertia of output shaft [kg.m2]", parameter(0.002)};
    Real T{"T", "Time constant of the ratio [s]", parameter(0.05)};
    Real inputShaftLength{"inputShaftLength", "Length of input shaft [m]", parameter(0.2)};
    Real inputShaftDiameter{"inputShaftDiameter", "Diameter of input shaft [m]", parameter(0.025)};
    Real outputShaftLength{"outputShaftLength", "Length of output shaft [m]", parameter(0.2)};
    Real outputShaftDiameter{"outputShaftDiameter", "Diameter of output shaft [m]", parameter(0.03)};

    Boolean includeLosses{"includeLosses", "=true to include the losses", constant(true)};
    Real TConst{"TConst", "Temperature of the gears [K|degC]", parameter(293.15, {.nominal = 300})};
    Real tcLosses{"tcLosses", "Time constant of lost torque [s]", parameter(0.01)};
    LossDataOfGears lossData{"lossData", GearLossData::noTorque, GearLossData::noLoss};
    Integer lossesSmoothness{"lossesSmoothness", "Smoothness of the loss tables", parameter(1)};
    Integer lossesExtrapolation{"lossesExtrapolation", "Extrapolation of the loss tables", parameter(1)};

    // ratio of the current gear
    struct RatioSource : Component {
        using Component::Component;
        Real k{"k", "Ratio of a gear [1]"};
    };
    Several<RatioSource, 8> ratioSource{"ratioSource"};
    Integer neutral{"neutral.k", "Number of the neutral gear", parameter(0)};
    Boolean inNeutral{"integerIsEqual.y", "=true in neutral"};
    Reals<2> adjustToNRatios{"adjustToNRatios.k", "Shares of gear and offset in the ratio's number [1]",
                             parameter(1)};
    Integer nRatiosOffset{"nRatiosOffset.k", "Ratios before gear 1", parameter(2)};
    struct GearSelector : Component {
        using Component::Component;
        Reals<8> u{"u", "Ratios [1]"};
        Real index{"index", "Number of the ratio"};
    } gearSelector{"gearSelector"};
    Real ratio_calculated{"ratio_calculated", "Ratio of the gear, 0 in neutral [1]"};
    Real ratio_start{"ratio_start", "Initial ratio [1]"};
    Real w_start{"w_start", "Initial speed of input shaft [rad/s]"};

    // components
    GearLosses gearLosses{"gearLosses"};
    Variator variator{"variator"};
    Mount mounting1D{"mounting1D", "Angle of the gearset's mount [rad|deg]"};
    Real mountAcceleration{Label("mounting1D.flange_b.phi").der(2), "Angle of the mount [rad|deg]"};
    Rotor inputShaft{"inputShaft",
                     {.n = constant(1, 0, 0), .e = constant(1, 0, 0), .phi = state(0), .w = state()}};
    Rotor outputShaft{"outputShaft", {.n = constant(1, 0, 0), .e = constant(1, 0, 0)}};
    ZeroGearClutch kinematicClutch_ZeroGearDisconnect{"kinematicClutch_ZeroGearDisconnect"};
    Bar fixedTranslation_InputToOutput{"fixedTranslation_InputToOutput", {.r = parameter(0.25, 0, -0.1)}};
    Bearing bearing{"bearing", parameter(), parameter(0.2)};
    Frame inputFrame{"inputShaft.frame_a"};
    PointAcceleration inputAcceleration{"inputShaft.frame_a.r_0"};
    DistanceCheck bearingCheck{"bearing.distanceCheck", inputFrame, 111, 0.1, parameter(0.0)};
    DistanceCheck distanceCheck{"distanceCheck", inputFrame, 110, 0.01, parameter(0.25, 0, -0.1)};

    // The objects of the loss tables come between the first two steps.
    void dependentParameters(const SystemMass& system, const World& world);
    void select(int gear);    // reverse -1, neutral 0
    void startValues();

    // Speeds behind a mount that turns with the chassis, with the output shaft as the driveline has it. At
    // the start the input shaft follows.
    void move(double w_out, const RealMatrix& chassis, const RealMatrix& der_chassis);
    void startInputShaft();
    void changeStates();

    // Angles behind the propshaft. At the start those of the zero-gear clutch follow.
    void place(double propshaft, const RealMatrix& chassis);
    void startAngles(double propshaft, const RealMatrix& chassis);

    // The torque with which both shafts resist when the housing turns with w, or faster about their axis.
    Vector resist(const Vector& w);
    double resistAcceleration(double z);

    // mount is the angular acceleration of its mount, clutch the torque on the input shaft.
    template <class Number> GearsetTorques<Number> accelerate(const GearsetAccelerations<Number>& a,
                                                              const Number& mount, double clutch);
    template <class Number>
    Number accelerateSlip(const GearsetAccelerations<Number>& a, const Number& mount) {
        return store(kinematicClutch_ZeroGearDisconnect.w_rel.der, mount - a.inputShaft + a.variatorInput);
    }
};

template <class Number> GearsetTorques<Number> Gearset::accelerate(const GearsetAccelerations<Number>& a,
                                                                   const Number& mount, double clutch) {
    const Number input = inputShaft.J * store(inputShaft.w.der, a.inputShaft) + clutch;
    store(kinematicClutch_ZeroGearDisconnect.tau, -1 * input);
    const double lost = gearLosses.tauLoss;
    const Number behindLosses = store(gearLosses.torque, input + lost);
    const Number behindVariator = store(variator.torque, variator.ratio_i * behindLosses);
    const Number output = outputShaft.J * store(outputShaft.w.der, a.outputShaft) + behindVariator;

    const Number der_w_b = store(variator.w_b.der, a.outputShaft - store(mountAcceleration, mount));
    const Number der_w_a = variator.ratio_i * der_w_b + variator.ratio_i.der * variator.w_b;
    return {input, output, input - behindVariator, store(variator.w_a.der, a.variatorInput) - der_w_a};
}
