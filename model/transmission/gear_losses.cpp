/*
 * Computes the torque that a gear loses from tables over torque and speed. Tables are created
 * first and a gear is selected, after which the loss can be evaluated at each step. The evaluation
 * looks up efficiency and friction for both directions of power flow, forms the losses of four
 * quadrants and blends them smoothly by direction of motion and load. The result is approached
 * with a delay through the state tauLoss.
 */
#include "transmission/gear_losses.h"
#include "dsmodel/guards.h"
#include "functions/smooth_sign.h"
#include "functions/tables.h"
#include "matrixop/integer_arrays.h"
#include "matrixop/real_arrays.h"

namespace {

// The call that creates a table, as it stands in reports.
template <int rows, int columns> struct TableCall final : FunctionNameFrame {
    TableCall(const GearLosses& losses, const Reals<rows, columns>& data, int slot)
        : losses(losses), data(data), slot(slot) {}
    std::string name() const override {
        // A single row stands for a table over speed alone; more rows mean a table over torque and
        // speed.
        const bool oneInput = rows == 1;
        std::string call = "Modelica.Blocks.Types.ExternalCombiTable";
        call += oneInput ? "1D" : "2D";
        call += "(\"NoName\", \"NoName\", \n[";
        for (int i = 0; i < rows * columns; i++) {
            // Starts a new row after a full set of columns: with 3 columns a semicolon comes
            // before entries 3 and 6, a comma before the others except the first.
            if (i) call += i % columns ? ", " : ";\n";
            call += nameOf(data[i]);
        }
        call += oneInput ? "], {2}, " : "], ";
        call += nameOf(losses.smoothness) + ", " + nameOf(losses.extrapolation) + ", false, ";
        return fillIn("%1", {call + std::to_string(slot) + ", 1)"});
    }
    const GearLosses& losses;
    const Reals<rows, columns>& data;
    const int slot;
};

int create(const GearLosses& losses, Reals<1, 2>& data, int slot) {
    // Kept in a variable so that it lives until the table has been created and can name the call
    // in a report.
    const TableCall call(losses, data, slot);
    // Column 1 holds the speed, column 2 the torque. It is a double because the conversion takes
    // reals.
    const double valueColumn = 2;
    return ExternalCombiTable1D("NoName", "NoName", RealView(data.data(), {1, 2}),
                                IntegerFromReal(&valueColumn, {1}), losses.smoothness, losses.extrapolation,
                                false, slot, true);
}
int create(const GearLosses& losses, Reals<3, 3>& data, int slot) {
    const TableCall call(losses, data, slot);
    return ExternalCombiTable2D("NoName", "NoName", RealView(data.data(), {3, 3}), losses.smoothness,
                                losses.extrapolation, false, slot, true);
}

}    // namespace

void GearLosses::createTables() {
    // The pointer to member picks which of the four tables is read, so that one loop serves them
    // all.
    const auto ofAllGears = [&](Tables& tables, auto GearLossData::*data, int firstSlot) {
        for (int i = 0; i < 8; i++) tables[i].id = create(*this, lossData[i].*data, firstSlot + i);
    };
    // Four blocks of eight slots follow one another. With firstTable 24, the driven friction of
    // the third gear goes to 24 + 16 + 2 = 42.
    ofAllGears(parasiticDrivingID, &GearLossData::parasiticDriving, firstTable);
    ofAllGears(efficiencyDrivingID, &GearLossData::efficiencyDriving, firstTable + 8);
    ofAllGears(parasiticDrivenID, &GearLossData::parasiticDriven, firstTable + 16);
    ofAllGears(efficiencyDrivenID, &GearLossData::efficiencyDriven, firstTable + 24);
}

void GearLosses::selectGear(int gear) {
    // Neutral borrows the tables of gear 1, reverse those of the last gear. With 8 gears, -1 gives
    // 8, 0 gives 1, 3 stays 3 and 9 gives 8.
    if (gear == 0)
        currentGear = 1;
    else
        currentGear = gear < 0 || gear > numberOfGears ? numberOfGears : gear;
}

GearLosses::InGear GearLosses::lookUp(const Tables& efficiencyID, const Tables& parasiticID) const {
    const int number = currentGear;
    // Guards the index below: the tables are counted from 0 to 7, gears from 1.
    modelAssert(number >= 1 && number <= std::min(8, int(numberOfGears)),
                Expression("%1 >= 1 and %1 <= min(8, %2)", currentGear, numberOfGears),
                "The gear has no tables of its losses");
    const Integer &efficiencyTable = efficiencyID[number - 1].id,
                  &parasiticTable = parasiticID[number - 1].id;
    InGear gear;
    {
        // The braces end this named call before the next one begins, so that a report names the
        // lookup that is running.
        const Running call("Brakmor.Blocks.Tables.Functions.interpolateTable2D(\n%1, \n%2, \n%3, \n%4)",
                           efficiencyTable, tau_interp, w_a_interp, smoothness);
        gear.efficiency = interpolateTable2D(efficiencyTable, tau_interp, w_a_interp, smoothness);
    }
    const Running call("Brakmor.Blocks.Tables.Functions.interpolateTable1D(\n%1, \n1, \n%2, \n%3)",
                       parasiticTable, w_a_interp, smoothness);
    gear.parasitic = interpolateTable1D(parasiticTable, 1, w_a_interp, smoothness);
    return gear;
}

namespace {

// Blends two values: a sign of 1 gives the first, -1 the second, 0 their mean. For 10 and 4 that
// is 10, 4 and 7.
double choose(double positive, double negative, double sign) {
    return 0.5 * (positive + negative + (positive - negative) * sign);
}

}    // namespace

// Torque and speed have four quadrants. In each of them the loss works against the motion.
void GearLosses::lose(double driving) {
    // The tables cover magnitudes, so the sign is dropped and the value kept between 0 and the
    // highest entry.
    tau_interp = modelMax(0, modelMin(tauMax, std::abs(driving)));
    w_a_interp = modelMax(0, modelMin(wMax, std::abs(phi_a.der)));
    const InGear drives = lookUp(efficiencyDrivingID, parasiticDrivingID),
                 driven = lookUp(efficiencyDrivenID, parasiticDrivenID);
    eta_mf1 = drives.efficiency;
    tau_bf1 = drives.parasitic;
    eta_mf2 = driven.efficiency;
    tau_bf2 = driven.parasitic;
    const double backwards = reciprocal(eta_mf2);
    // The same torque is weighed by both efficiencies. At 0.9 a driving 100 loses 10; at 0.8 a
    // driven -100 loses (1 - 1.25) * -100 = 25, so both count as positive losses in forward
    // motion.
    lostDriving = (1 - eta_mf1) * driving;
    lostDriven = (1 - backwards) * driving;

    // The torque at which the gear turns from driving to driven
    tau_bf_a = tau_bf1 / 2;
    // Quadrants 1 and 2 give the same loss at this torque, so the change between them has no jump.
    // With efficiencies 0.9 and 0.8 and frictions 2 and 1 it is 1 / (0.9 - 1.25) = -2.857, where
    // both lose 1.714. Without losses in efficiency the division would be 0 by 0, so half the
    // friction stands in.
    if (std::abs(eta_mf1 - 1) > 1e-15 || std::abs(eta_mf2 - 1) > 1e-15)
        tau_bf_a = divide(tau_bf1 - tau_bf2, eta_mf1 - backwards, Expression("%1-%2", tau_bf1, tau_bf2),
                          Expression("%1-1.0/%2", eta_mf1, eta_mf2));

    motion = smoothSign(phi_a.der, steepness);
    // In backward motion friction changes its sign, and with it the torque at which the quadrants
    // meet.
    tau_eta = choose(driving - tau_bf_a, driving + tau_bf_a, motion);
    load = smoothSign(tau_eta, steepness);
    quadrant1 = lostDriving + tau_bf1;
    quadrant2 = lostDriven + tau_bf2;
    quadrant3 = lostDriving - tau_bf1;
    quadrant4 = lostDriven - tau_bf2;
    quadrants = {quadrant1, quadrant2, quadrant3, quadrant4};
    tauLossMax = choose(quadrant1, quadrant2, load);
    // Backward motion with positive torque means that the car drives the gear, so the fourth
    // quadrant belongs to positive load.
    tauLossMin = choose(quadrant4, quadrant3, load);
    tauLossI = choose(tauLossMax, tauLossMin, motion);
    // First-order delay: from 3 towards 5 with a time constant of 0.01 the rate is 200 N.m/s.
    tauLoss.der = reciprocal(tc) * (tauLossI - tauLoss);
}
