/*
 * Checks how the model turns the data of its two axles into calculated values. The tests write
 * data into the car, call model.parameters() to derive the rest from them, and read results either
 * from the car's members or through the declarations, which give a variable's value by its index.
 * Data must be written before that call, since the derived values follow from it.
 */
#include "controllers/engine_controller.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "whole_car.h"
#include <map>

class Axles : public testing::Test {
protected:
    WholeCar model;

    // The variables of an axle that no constant holds, under their names within it.
    using Variables = std::map<std::string, size_t>;
    Variables variablesOf(const std::string& axle) const {
        Variables variables;
        for (size_t i = 0; i < model.declarations.variables.size(); i++) {
            const std::string name(model.declarations.record(i).name);
            // The prefix includes its last dot and is cut off, so vehicle.rearAxle.rightLinkage.x
            // is kept as rightLinkage.x and the same key finds its counterpart in front.
            if (!model.declarations.variables[i].isConstant && name.starts_with(axle))
                variables[name.substr(axle.size())] = i;
        }
        return variables;
    }
};

TEST_F(Axles, AreEqualWithEqualData) {
    const Variables front = variablesOf("vehicle.frontAxle."), rear = variablesOf("vehicle.rearAxle.");
    const auto isLinkage = [](const std::string& name) { return name.find("Linkage.") != std::string::npos; };
    for (const auto& [name, i] : rear) {
        const Declaration& d = model.declarations.variables[i];
        // Just the parameters that both axles have are copied. Other values must come out equal by
        // calculation, which the second loop checks.
        if (d.kind != Kind::parameter || !front.contains(name)) continue;
        model.values[d.kind][d.index] = model.declarations.value(front.at(name));
    }
    model.parameters();

    size_t compared = 0;
    for (const auto& [name, i] : rear) {
        if (!isLinkage(name) || !front.contains(name)) continue;
        // The rack moves the inner end of a trackrod; behind, it lies fixed on the chassis.
        if (name.find("trackrod.fixedTranslation_a.") != std::string::npos) continue;
        const double value = model.declarations.value(i),
                     frontValue = model.declarations.value(front.at(name));
        // NaN equals nothing, not even itself, so a pair of them must be left out. A NaN on one
        // side alone still fails below.
        if (std::isnan(value) && std::isnan(frontValue)) continue;    // belongs to the motion
        EXPECT_EQ(value, frontValue) << name;
        compared++;
    }
    // Without this bound the test would also pass if the filters above let nothing through.
    EXPECT_GT(compared, 3000u);
    const Trackrod& trackrod = model.car.vehicle.rearAxle.rightLinkage.trackrod;
    expectNear(trackrod.fixedTranslation_a.r, {-0.11997, -0.109888, -0.152404}, 1e-15, "trackrod");
}

TEST_F(Axles, ShareHalfOfTheirSetup) {
    Axle& axle = model.car.vehicle.rearAxle;
    // The shared part is written on the left only, yet must reach both linkages; shim_1 is
    // separate for each side.
    axle.setup.left.shared.shim_4 = 0.002;
    axle.setup.left.shim_1 = 0.003;
    axle.setup.right.shim_1 = 0.004;
    model.parameters();
    EXPECT_EQ(axle.leftLinkage.rockerPushrod.shim_4, 0.002);
    EXPECT_EQ(axle.rightLinkage.rockerPushrod.shim_4, 0.002);
    EXPECT_EQ(axle.leftLinkage.upright.shims.shim_1, 0.003);
    EXPECT_EQ(axle.rightLinkage.upright.shims.shim_1, 0.004);
}

TEST_F(Axles, NeedOneChassisFrameForEachMount) {
    const auto check = [&] { return reportOf([&] { model.parameters(); }); };
    SuspensionLinkage& corner = model.car.vehicle.frontAxle.rightLinkage;
    corner.lowerControlArmMounts.n = 2;
    model.car.vehicle.engineController.idleSpeedControl.toggle_IdleSpeed.T2.waitTime = 0;    // comes later
    const std::string report = check();
    EXPECT_NE(report.find("Failed condition: 1 == vehicle.frontAxle.rightLinkage.lowerControlArmMounts.n\n"),
              std::string::npos)
        << report;
    // The lower mounts still hold 2, and the upper ones must be reported nonetheless.
    corner.upperControlArmMounts.n = 0;
    EXPECT_NE(check().find("rightLinkage.upperControlArmMounts.n"), std::string::npos);
}
