#include "transmission/gear_losses.h"
#include "dsmodel/model_error.h"
#include "functions/tables.h"
#include "matrixop/integer_arrays.h"
#include "matrixop/real_arrays.h"

namespace {

// The call that creates a table, as it stands in reports.
template <int rows, int columns> struct TableCall final : FunctionNameFrame {
    TableCall(const GearLosses& losses, const Reals<rows, columns>& data, int slot)
        : losses(losses), data(data), slot(slot) {}
    std::string name() const override {
        const bool oneInput = rows == 1;
        std::string call = "Modelica.Blocks.Types.ExternalCombiTable";
        call += oneInput ? "1D" : "2D";
        call += "(\"NoName\", \"NoName\", \n[";
        for (int i = 0; i < rows * columns; i++) {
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
    const TableCall call(losses, data, slot);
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
    const auto ofAllGears = [&](Tables& tables, auto GearLossData::*data, int firstSlot) {
        for (int i = 0; i < 8; i++) tables[i].id = create(*this, lossData[i].*data, firstSlot + i);
    };
    ofAllGears(parasiticDrivingID, &GearLossData::parasiticDriving, 24);
    ofAllGears(efficiencyDrivingID, &GearLossData::efficiencyDriving, 32);
    ofAllGears(parasiticDrivenID, &GearLossData::parasiticDriven, 40);
    ofAllGears(efficiencyDrivenID, &GearLossData::efficiencyDriven, 48);
}

void GearLosses::selectGear(int gear) {
    if (gear == 0)
        currentGear = 1;
    else
        currentGear = gear < 0 || gear > numberOfGears ? numberOfGears : gear;
}
