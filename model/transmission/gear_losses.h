/*
 * Keeps the loss tables of eight gears, the selected gear and the intermediate results of the loss
 * calculation. Table data are turned into table objects, whose identifications are stored for each
 * gear; the selected gear then decides which of them are read. Torque and speed are limited to the
 * tables' range before the lookup, and the computed loss drives a delayed state. The tables must
 * exist and a gear must be selected before a loss is computed.
 */
#pragma once
#include "variables/variables.h"

// What a gear loses, while it drives the car and while the car drives it: a torque over speed, and an
// efficiency over torque (first column) and speed (first row).
struct GearLossData : Component, Settled {
    // One row, for speed 0 and torque 0.
    static constexpr std::array<Given, 2> noTorque = parameters({0.0, 0.0});
    // Read in rows of three: the first holds the speeds 0 and 1 after an unused corner, the other
    // two begin with the torques 0 and 1. The remaining four entries are efficiencies of 1, so
    // nothing is lost.
    static constexpr std::array<Given, 9> noLoss = parameters({0.0, 0.0, 1.0, 0.0, 1.0, 1.0, 1.0, 1.0, 1.0});
    // Driving and driven start from the same two tables, but remain separate variables.
    GearLossData(const Name& name, const auto& parasitic, const auto& efficiency)
        : Component(name),
          parasiticDriving("parasiticDriving", "Speed [rad/s], lost torque [N.m]", parasitic),
          efficiencyDriving("efficiencyDriving", "Efficiency over torque and speed [1]", efficiency),
          parasiticDriven("parasiticDriven", "Speed [rad/s], lost torque [N.m]", parasitic),
          efficiencyDriven("efficiencyDriven", "Efficiency over torque and speed [1]", efficiency) {}

    Reals<1, 2> parasiticDriving;
    Reals<3, 3> efficiencyDriving;
    Reals<1, 2> parasiticDriven;
    Reals<3, 3> efficiencyDriven;
};
using LossDataOfGears = Several<GearLossData, 8>;

// The torque that the gearset loses follows the tables of its gear with a delay.
struct GearLosses : Component {
    using Component::Component;

    Settled settled;
    Real T{"T", "Temperature [K|degC]"};
    // The delay divides by it, so it must not be 0.
    Real tc{"tc", "Time constant of lost torque [s]"};
    Boolean includeLosses{"includeLosses", "=true to include the losses"};
    // The default matches the last torque in noLoss. Larger tables need a larger value, or their
    // upper part is not reached; the same goes for wMax and the speeds.
    Real tauMax{"tauMax", "Highest torque in the tables [N.m]", parameter(1)};
    Real wMax{"wMax", "Highest speed in the tables [rad/s]", parameter(1)};
    // A larger value narrows the band around zero in which the quadrants are mixed, at the price
    // of a stiffer calculation.
    Real steepness{"steepness",
                   "Steepness of the change between driving and driven, forward and backward [1]",
                   parameter(1000)};
    // Must not exceed 8, the number of table sets held here.
    Integer numberOfGears{"numberOfGears", "Number of gears that have tables", constant(8)};
    Moving moving;
    // Counted from 1, so the arrays are read at currentGear - 1. Neutral and reverse have no
    // tables of their own and are mapped to gears that do.
    Integer currentGear{"currentGear", "Gear whose tables are used, from 1"};
    Settled looks;
    Integer smoothness{"smoothness", "Smoothness of the tables"};
    Integer extrapolation{"extrapolation", "Extrapolation of the tables"};
    LossDataOfGears lossData{"lossData", computed(), computed()};

    // table objects, one for each gear
    const OwnTables<32> firstTable = 24;
    struct Table : Component {
        using Component::Component;
        Integer id{"id", "Identification of the table"};
    };
    using Tables = Several<Table, 8>;
    Tables parasiticDrivingID{"parasiticDrivingID"};
    Tables efficiencyDrivingID{"efficiencyDrivingID"};
    Tables parasiticDrivenID{"parasiticDrivenID"};
    Tables efficiencyDrivenID{"efficiencyDrivenID"};

    Moving movingToo;
    // A state that starts at 0, so the loss builds up from nothing. Just its derivative is
    // computed in lose.
    RealWithDer tauLoss{"tauLoss", "Lost torque [N.m]", state(0)};
    // Its derivative is the speed used for the lookup and for the direction of motion.
    RealWithDer phi_a{"phi_a", "Rotation angle in front of the losses [rad|deg]"};
    Real eta_mf1{"eta_mf1", "Efficiency while the gear drives the car [1]"};
    Real tau_bf1{"tau_bf1", "Friction torque while the gear drives the car [N.m]"};
    // Used as its reciprocal, so a table entry of 0 is not allowed here.
    Real eta_mf2{"eta_mf2", "Efficiency while the car drives the gear [1]"};
    Real tau_bf2{"tau_bf2", "Friction torque while the car drives the gear [N.m]"};
    Real lostDriving{"lostDriving", "Torque that the efficiency takes while the gear drives the car [N.m]"};
    Real lostDriven{"lostDriven", "Torque that the efficiency takes while the car drives the gear [N.m]"};
    Real motion{"motion", "Direction of motion, -1 to 1 [1]"};
    Real load{"load", "Direction of the load, 1 while the gear drives forward [1]"};
    // Holds for forward motion; backward the same value counts with the opposite sign.
    Real tau_bf_a{"tau_bf_a", "Torque at which the gear changes between driving and driven [N.m]"};
    Real tau_eta{"tau_eta", "Torque above that at which the gear changes between driving and driven [N.m]"};
    Real quadrant1{"quadrant1", "Lost torque while the gear drives the car forward [N.m]"};
    Real quadrant2{"quadrant2", "Lost torque while the car drives the gear forward [N.m]"};
    Real quadrant3{"quadrant3", "Lost torque while the gear drives the car backward [N.m]"};
    Real quadrant4{"quadrant4", "Lost torque while the car drives the gear backward [N.m]"};
    // Repeats the four values above as one array, with quadrant 1 at index 0.
    Reals<4> quadrants{"quadrant", "Lost torque in the quadrants 1 to 4 of torque and speed [N.m]"};
    // Chosen from quadrants 1 and 2 by load. Despite the name it is not a maximum, just as
    // tauLossMin, from quadrants 3 and 4, is no minimum.
    Real tauLossMax{"tauLossMax", "Lost torque in forward motion [N.m]"};
    Real tauLossMin{"tauLossMin", "Lost torque in backward motion [N.m]"};
    Real tauLossI{"tauLossI", "Lost torque before its delay [N.m]"};
    Real lossPower{"lossPower", "Lost power [W]"};
    // Magnitude of the driving torque, limited to 0 up to tauMax; w_a_interp is the same for speed
    // and wMax.
    Real tau_interp{"tau_interp", "Torque for the tables"};
    Real w_a_interp{"w_a_interp", "Speed for the tables"};
    Real torque{"flange_b.tau", "Torque behind the losses [N.m]"};

    void createTables();
    void selectGear(int gear);    // reverse -1, neutral 0
    void lose(double driving);    // the torque that arrives from the clutch

private:
    struct InGear {
        double efficiency, parasitic;
    };
    // Both tables belong to one direction of power flow, so a calculation needs two calls: one for
    // driving, one for driven.
    InGear lookUp(const Tables& efficiencyID, const Tables& parasiticID) const;
};
