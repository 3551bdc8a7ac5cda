/*
 * Checks the table of variables that goes with a car before anything is computed: which names it
 * holds, in which order, of which kind, and with which start values, limits and units. The tests
 * walk through the table by position, where entry i of the variables and record i describe the
 * same variable. Some compare it with lists written out here, others check rules that hold between
 * entries, such as a state and its derivative or an alias and its variable. Adding a variable to
 * the car therefore often means changing a number here.
 */
#include "car.h"
#include "variables/declarations.h"
#include <algorithm>
#include <gtest/gtest.h>
#include <map>
#include <set>

class CarDeclarations : public testing::Test {
protected:
    // Stands before the car because members are built in this order and destroyed in reverse, so
    // the table exists for the car's whole life.
    Declarations declarations;
    Car car;

    std::vector<std::string> names(Kind kind) const {
        std::vector<std::string> names;
        for (size_t i = 0; i < declarations.variables.size(); i++) {
            // Copies the names in the order of the table, which the order tests rely on.
            if (declarations.variables[i].kind == kind) names.emplace_back(declarations.record(i).name);
        }
        return names;
    }
};

// The names under each component, in order: "a.b": {"c", "d"} gives a.b.c, a.b.d.
using Names = std::vector<std::pair<std::string, std::vector<std::string>>>;
static std::vector<std::string> join(const Names& components) {
    std::vector<std::string> names;
    for (const auto& [component, variables] : components) {
        for (const std::string& variable : variables) names.push_back(component + '.' + variable);
    }
    return names;
}

// Linear models and hosts see variables in this order. New ones may come in between.
static void expectInOrder(const std::vector<std::string>& names, const Names& components) {
    // Points at the name found most recently. At first it is the beginning, before which nothing
    // can lie, so the first name cannot fail for its order.
    auto last = names.begin();
    for (const std::string& name : join(components)) {
        // Searches from the beginning, not from last. A name that stands too early is then
        // reported as out of order and not as missing.
        const auto place = std::find(names.begin(), names.end(), name);
        if (place == names.end()) {
            ADD_FAILURE() << name << " is missing";
            // A missing name leaves last where it was, so the names after it are still compared
            // with the last one found.
            continue;
        }
        if (place < last) ADD_FAILURE() << name << " comes before " << *last;
        // Moves on even after a failure, so that one misplaced name does not spoil the rest: for
        // a, b, c expected and b, a, c in the table, b is reported, and c is then compared with b
        // and passes.
        last = place;
    }
}

TEST_F(CarDeclarations, StatesComeInTheOrderOfTheComponents) {
    Names components{{"vehicle.driverEnvironment",
                      {"brakePedalConverter.position.s", "brakePedalConverter.position.v",
                       "steeringConverter.position.phi", "steeringConverter.position.w",
                       "clutchPedalConverter.position.s", "clutchPedalConverter.position.v"}}};
    // Both states of one brake come before those of the next. The linkages and wheels below are
    // grouped in the same way, by component and not by the name of the state.
    for (const char* brake : {"1", "2", "3", "4"}) {
        components.push_back({std::string("vehicle.brakes.brake_") + brake,
                              {"brake.friction.z", "torqueReaction.flange_b.phi"}});
    }
    for (const char* linkage : {"frontAxle.leftLinkage", "frontAxle.rightLinkage", "rearAxle.leftLinkage",
                                "rearAxle.rightLinkage"}) {
        components.push_back(
            {std::string("vehicle.") + linkage,
             {"upright.upright.hubBearing_2.mounting1D.flange_b.phi",
              "lowerControlArmMounts.joint_1.motion.phi", "lowerControlArmMounts.joint_1.motion.w"}});
    }
    for (const char* wheel : {"1", "2", "3", "4"}) {
        components.push_back({std::string("vehicle.wheel_") + wheel,
                              {"rim.mass.phi", "rim.mass.w", "tyreForces.slipForces.slipCalculation.u",
                               "tyreForces.slipForces.slipCalculation.v"}});
    }
    components.push_back({"vehicle.motion",
                          {"prismatic_x.s", "prismatic_x.v", "prismatic_y.s", "prismatic_y.v",
                           "prismatic_z.s", "prismatic_z.v", "revolute_x.phi", "revolute_x.w",
                           "revolute_y.phi", "revolute_y.w", "revolute_z.phi", "revolute_z.w"}});
    components.push_back({"vehicle.engine",
                          {"starterMotor.filters.firstOrder.y", "starterMotor.mounting1D.flange_b.phi",
                           "flywheel.rotatingBody.phi", "flywheel.rotatingBody.w",
                           "friction.mounting1D.flange_b.phi", "engineMaps.mounting1D.flange_b.phi"}});
    components.push_back({"vehicle.transmission",
                          {"clutch.clutchPlates.z", "gearset.gearLosses.tauLoss", "gearset.variator.ratio_s",
                           "gearset.mounting1D.flange_b.phi", "gearset.inputShaft.phi",
                           "gearset.inputShaft.w", "gearset.kinematicClutch_ZeroGearDisconnect.phi_rel",
                           "gearset.kinematicClutch_ZeroGearDisconnect.w_rel"}});
    components.push_back(
        {"vehicle.engineController",
         {"idleSpeedControl.timer_AccelTime.absolute", "idleSpeedControl.timer_AccelTime.baseline",
          "idleSpeedControl.PID_IdleThrottleDemand.I.y", "idleSpeedControl.PID_IdleThrottleDemand.D.x",
          "idleSpeedControl.toggle_IdleSpeed.timer.absolute",
          "idleSpeedControl.toggle_IdleSpeed.timer.baseline",
          "idleSpeedControl.toggle_IdleSpeed.timer1.absolute",
          "idleSpeedControl.toggle_IdleSpeed.timer1.baseline", "revLimiter.toggle_fuelCut.timer.absolute",
          "revLimiter.toggle_fuelCut.timer.baseline", "revLimiter.toggle_fuelCut.timer1.absolute",
          "revLimiter.toggle_fuelCut.timer1.baseline", "fuelling.timer_FuelCutTime.absolute",
          "fuelling.timer_FuelCutTime.baseline", "throttleDemand.throttleFilter.firstOrder.y"}});
    for (const char* pid : {"LookAheadPID[1]", "LookAheadPID[2]", "currentPID"}) {
        components.push_back({std::string("driver.longitudinalControl.controller.") + pid,
                              {"integral.uInt", "integral.filtered", "integral.latchOut"}});
    }
    components.push_back(
        {"driver",
         {"longitudinalControl.controller.currentPID.derivative.x",
          "longitudinalControl.accelBrakeDistribution.limIntegrator.y_int",
          "lateralControl.headingPID[1].derivative.x", "lateralControl.headingPID[2].derivative.x",
          "lateralControl.headingPID[3].derivative.x", "lateralControl.headingPID[4].derivative.x"}});
    // The lists above add up to 98 names, the number of states that AreComplete expects. A new
    // state can go in between without failing here, but it changes that total.
    expectInOrder(names(Kind::state), components);
}

TEST_F(CarDeclarations, EachDerivativeFollowsItsState) {
    const std::vector<std::string> derivatives = names(Kind::derivative);
    size_t k = 0;
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        if (declarations.variables[i].kind != Kind::state) continue;
        std::string name(declarations.record(i).name);
        // Turns "vehicle.motion.prismatic_x.s" into "vehicle.motion.prismatic_x.der(s)". Without a
        // dot, rfind gives npos, and npos + 1 is 0, so "der(" would go to the front of the whole
        // name.
        name.insert(name.rfind('.') + 1, "der(") += ')';
        EXPECT_EQ(declarations.record(i + 1).name, name);
        // Using at makes a shortage of derivatives throw instead of reading past the end. A
        // surplus is caught after the loop, where k must equal their number.
        EXPECT_EQ(derivatives.at(k++), name);
    }
    EXPECT_EQ(k, derivatives.size());
}

TEST_F(CarDeclarations, OutputsAreTheSignalsOfTheControlBus) {
    // Each wheel has 26 signals, so the four make 104. Together with the 46 of the other buses
    // that is 150, the number of outputs that AreComplete expects.
    Names components;
    for (const char* wheel : {"1", "2", "3", "4"}) {
        components.push_back({std::string("controlBus.wheel_") + wheel,
                              {"beltConnector.w_x",
                               "beltConnector.w_y",
                               "beltConnector.w_z",
                               "contactPoint.contact",
                               "contactPoint.gamma",
                               "contactPoint.mue",
                               "contactPoint.penetrationDepth",
                               "contactPoint.penetrationVelocity",
                               "contactPoint.spinVelocity",
                               "contactPoint.tyreRadius",
                               "contactPoint.v_x",
                               "contactPoint.v_y",
                               "hubData.phi",
                               "hubData.w",
                               "tyreForces.alpha",
                               "tyreForces.alphaMax",
                               "tyreForces.effectiveRadius",
                               "tyreForces.fx",
                               "tyreForces.fy",
                               "tyreForces.fz",
                               "tyreForces.fz_external",
                               "tyreForces.kappa",
                               "tyreForces.kappaMax",
                               "tyreForces.tx",
                               "tyreForces.ty",
                               "tyreForces.tz"}});
    }
    // A variable's part may itself contain dots, since join merely puts one more between component
    // and variable. This lets the last entry gather several small buses under "controlBus".
    const Names buses{
        {"controlBus.brakesBus", {"wheelSpeed_1", "wheelSpeed_2", "wheelSpeed_3", "wheelSpeed_4"}},
        {"controlBus.chassisBus",
         {"lateralAcceleration", "longitudinalAcceleration", "longitudinalVelocity", "pitchAngle",
          "rideHeight_1", "rideHeight_2", "rideHeight_3", "rideHeight_4", "rollAngle", "yawRate",
          "yawRate_G"}},
        {"controlBus.driverBus",
         {"acceleratorPedalPosition", "brakePedalPosition", "handbrakeDemand", "ignition",
          "steeringWheelAngle", "steeringWheelTorque"}},
        {"controlBus.engineBus", {"coolantTemperature", "power", "speed", "torque", "wRedLine"}},
        {"controlBus.engineControlBus", {"engineStart", "fuelCutOffReal", "ignitionOn", "throttleAngle_1"}},
        {"controlBus.frontSuspensionBus",
         {"steeredAngle", "quarterCarBus_L.damperLength", "quarterCarBus_L.rockerAngle",
          "quarterCarBus_R.damperLength", "quarterCarBus_R.rockerAngle"}},
        {"controlBus.rearSuspensionBus",
         {"quarterCarBus_L.damperLength", "quarterCarBus_L.rockerAngle", "quarterCarBus_R.damperLength",
          "quarterCarBus_R.rockerAngle", "arbTorque"}},
        {"controlBus",
         {"fuelTankBus.fuelLevel", "fuelTankBus.noFuel", "fuelTankControlBus.fuelFlow",
          "transmissionBus.clutchLocked", "transmissionBus.outputSpeed",
          "transmissionControlBus.currentGear"}}};
    // The wheels were listed first, and the other buses go behind them, as in the table.
    components.insert(components.end(), buses.begin(), buses.end());
    expectInOrder(names(Kind::output), components);
}

TEST_F(CarDeclarations, NamesDiffer) {
    std::set<std::string> seen;
    size_t longest = 0;
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        const std::string name(declarations.record(i).name);
        // The second part of insert's result is false when the name was there already, so each
        // repetition is reported by name.
        EXPECT_TRUE(seen.insert(name).second) << name;
        longest = std::max(longest, name.size());
    }
    // An exact length, not an upper bound: a longer name fails here, and so does losing or
    // shortening the longest one.
    EXPECT_EQ(longest, 133u);
}

// Whoever adds variables or takes some away changes the total of their component and those of their kinds: a
// state is a derivative, too. A failure names each total with the number that it has now.
TEST_F(CarDeclarations, AreComplete) {
    const std::map<Kind, std::string> kinds{
        {Kind::parameter, "parameters"}, {Kind::state, "states"},          {Kind::derivative, "derivatives"},
        {Kind::output, "outputs"},       {Kind::auxiliary, "auxiliaries"}, {Kind::alias, "further names"}};
    std::map<std::string, int> totals;
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        const std::string name(declarations.record(i).name);
        // Counts by the part before the first dot, so "vehicle.motion.prismatic_x.s" goes to "in
        // vehicle". A name without a dot would count as a component of its own.
        totals["in " + name.substr(0, name.find('.'))]++;
        // Each variable is counted a second time under its kind. A kind that the map above does
        // not list makes at throw.
        totals[kinds.at(declarations.variables[i].kind)]++;
    }
    // The components and the kinds each add up to 149,365, the size of the table. A new variable
    // therefore changes one number in either group, and a new state, with its derivative, raises
    // the component by two.
    const std::map<std::string, int> expected{
        {"in atmosphere", 8},    {"in controlBus", 330},   {"in driver", 4039},     {"in road", 336},
        {"in simControl", 4},    {"in totalMass", 129},    {"in vehicle", 144'430}, {"in world", 89},
        {"parameters", 6169},    {"states", 98},           {"derivatives", 98},     {"outputs", 150},
        {"auxiliaries", 78'336}, {"further names", 64'514}};
    for (const auto& [what, now] : totals) {
        // A total that is not expected is compared with 0, so a new component fails with its
        // present number, ready to be entered above.
        const int before = expected.contains(what) ? expected.at(what) : 0;
        EXPECT_EQ(before, now) << what;
    }
    // The loop sees totals that exist now. A component that has vanished altogether shows up here
    // instead, as a difference in size.
    EXPECT_EQ(totals.size(), expected.size());
}

// The runtime finds the value behind an alias in one step.
TEST_F(CarDeclarations, AliasesNameVariables) {
    std::map<int, std::set<int>> places;    // by the group in which an alias finds them
    const std::map<Kind, int> groups{{Kind::parameter, 7},
                                     {Kind::state, 1},
                                     {Kind::derivative, 6},
                                     {Kind::output, 3},
                                     {Kind::auxiliary, 5}};
    // One buffer serves all seven vectors, because the test compares groups and indices and never
    // reads a value.
    std::vector<double> values(declarations.variables.size());
    std::array<double*, 7> vectors;
    vectors.fill(values.data());
    declarations.bind(vectors);
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        const auto group = groups.find(declarations.variables[i].kind);
        // Aliases have no entry in groups and are passed over, so places holds real variables
        // alone. An alias that led to another alias would not find its target there.
        if (group != groups.end()) places[group->second].insert(declarations.record(i).index);
    }
    // A second pass, since an alias may stand in the table before the variable that it names.
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        const ModelVariableRecord record = declarations.record(i);
        if (declarations.variables[i].kind != Kind::alias) continue;
        // The shift binds before the &, so this takes bits 3 to 5 of the flags: 0x38 would give 7,
        // the group of parameters. For a group that has no variables, the brackets create an empty
        // set, and the check fails as it should.
        EXPECT_TRUE(places[record.flags >> 3 & 7].contains(record.index)) << record.name;
    }
}

static std::string unitOf(const ModelVariableRecord& record) {
    const std::string text(record.description);
    // The last bracket counts, so brackets earlier in the text do no harm. "Speed [m/s|km/h]"
    // gives "m/s", as the unit ends at the first | or ]. If neither follows, substr takes the rest
    // of the text.
    const size_t start = text.rfind(" [");
    // A text with "[:#" anywhere counts as having no unit, even if another bracket holds one.
    if (start == std::string::npos || text.find("[:#") != std::string::npos) return "";
    return text.substr(start + 2, text.find_first_of("|]", start + 2) - start - 2);
}

// A length may be drawn as a direction, which has none.
TEST_F(CarDeclarations, NamesOfAVariableHaveItsUnit) {
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        const Declaration& d = declarations.variables[i];
        if (d.kind != Kind::alias) continue;
        // The declaration's index is a position in the whole table and can be passed to record.
        // The index inside a record is a different one, which counts within a group.
        const ModelVariableRecord name = declarations.record(i), variable = declarations.record(d.index);
        const std::string unit = unitOf(name), same = unitOf(variable);
        // An empty unit or "1" on either side goes with anything: "m" may name a "1", but "m" for
        // "mm" fails.
        const bool hasNone = unit.empty() || same.empty() || unit == "1" || same == "1";
        EXPECT_TRUE(hasNone || unit == same) << name.name << " [" << unit << "] of " << variable.name;
    }
}

TEST_F(CarDeclarations, RecordsHaveKindTypeAndLimits) {
    struct Expected {
        int flags;
        double start, min, max;
    };
    // Where min and max are both 0 there is no limit, as for road.roadType.id, which starts at 11.
    // The flags are compared as a whole, so a change of any bit fails.
    const std::map<std::string, Expected> expected{
        {"road.roadType.id", {0x40A6, 11, 0, 0}},
        {"road.mue", {0x4601, 1, 0, 0}},
        {"road.noFrictionColour[1]", {0x4681, 170, 0, 255}},
        {"world.gravityType", {0x40A6, 2, 1, 3}},
        {"vehicle.driverEnvironment.brakePedalConverter.position.s", {0x4402, 0, 0, 0}},
        {"vehicle.driverEnvironment.brakePedalConverter.position.der(s)", {0x4003, 0, 0, 0}},
        {"controlBus.wheel_2.tyreForces.alpha", {0x4104, 0, 0, 0}},
        {"controlBus.driverBus.ignition", {0x5184, 1, 1, 3}}};
    size_t found = 0;
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        const ModelVariableRecord record = declarations.record(i);
        const auto e = expected.find(std::string(record.name));
        // Most names in the table are not among the expected ones and are skipped without a word,
        // so a renamed variable would go unnoticed but for the count at the end.
        if (e == expected.end()) continue;
        found++;
        EXPECT_EQ(record.flags, e->second.flags) << record.name;
        EXPECT_EQ(record.start, e->second.start) << record.name;
        EXPECT_EQ(record.min, e->second.min) << record.name;
        EXPECT_EQ(record.max, e->second.max) << record.name;
    }
    EXPECT_EQ(found, expected.size());
}

// What the table shows before a run, with limits where there are some.
TEST_F(CarDeclarations, ShowWhatIsKnownBeforeARun) {
    struct Expected {
        // The limits default to 0, so {-1.1} sets a start value and expects no limits.
        double start, min = 0, max = 0;
    };
    const std::string antiRoll = "vehicle.rearAxle.inboardSuspension.antiRoll.",
                      pushrod = "vehicle.frontAxle.leftLinkage.rockerPushrod.pushrod.",
                      mounts = "vehicle.rearAxle.rightLinkage.upperControlArmMounts.";
    // Not const, because the loop strikes out each entry that it has met. The car is built but
    // parameters() is not called, so these are the values that the declarations bring along.
    std::map<std::string, Expected> expected{
        {"vehicle.body.aerodynamics.r0CP[1]", {-1.1}},
        {"vehicle.driveline.rearDiffTranslation.length", {1.547}},
        {"driver.gearClutchControl.integerConstant_GearOut.k", {1}},
        {"vehicle.brakes.brake_2.caliper.body.originFrame.length", {0.1}},
        {"vehicle.brakes.brake_2.caliper.frameTranslation.color[1]", {255, 0, 255}},
        {"vehicle.wheel_3.contact.contactPointVis.length", {0.5}},
        {"vehicle.engine.flywheel.rotatingBody.internal.R.T[2, 2]", {1}},
        {"driver.lateralControl.weightingTable.resolvedTable.table.columns[4]", {5}},
        {pushrod + "rod2Adjustment.shape.color[3]", {155}},
        {pushrod + "rod1Shape1.vis.color[2]", {128}},
        {pushrod + "rod2.shape.Form", {9.87103e+25}},
        {mounts + "adjustment.adjust_1.box.Form", {9.87101e+25}},
        {mounts + "adjustment.revolute.e[3]", {1}},
        {mounts + "diameter", {0.03, 0, 1e100}},
        {"totalMass.radius", {0.075, 0, 1e100}},
        {antiRoll + "springDamperWithDisconnect.spring.characteristic", {1, 1, 4}},
        {"vehicle.rearAxle.inboardSuspension.leftSpring.springModel.characteristic", {1}},
        {antiRoll + "springDamperWithDisconnect.spring.derivativeMethod", {2, 1, 5}}};
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        const ModelVariableRecord record = declarations.record(i);
        const auto e = expected.find(std::string(record.name));
        if (e == expected.end()) continue;
        // Start values may differ by the last few bits, as a decimal such as 1.547 can come out of
        // a calculation. The limits must agree exactly.
        EXPECT_DOUBLE_EQ(record.start, e->second.start) << record.name;
        EXPECT_EQ(record.min, e->second.min) << record.name;
        EXPECT_EQ(record.max, e->second.max) << record.name;
        expected.erase(e);
    }
    // What is still in the map was never met, so each missing variable is reported by its name and
    // not just as a wrong count.
    for (const auto& [name, value] : expected) ADD_FAILURE() << name << " is missing";
}
