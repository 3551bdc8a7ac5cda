#include "state_effects.h"
#include <deque>
#include <string>
#include <vector>

// A Jacobian takes one evaluation for all columns without a common row. Here stand the states that leave
// something alone, each with the states whose rates it changes. Those of chassis and steering wheel, which
// are missing here, change everything. An entry that is missing costs steps, not results.
using Names = std::vector<std::string>;

namespace {

struct Influence {
    std::string state;
    Names changes;    // and always its own rate
};

Names operator+(Names names, const Names& more) {
    names.insert(names.end(), more.begin(), more.end());
    return names;
}

struct Corner {
    const char* linkage;
    std::string number;
    std::string arm = std::string("vehicle.") + linkage + ".lowerControlArmMounts.joint_1.motion.";
    std::string hub =
        std::string("vehicle.") + linkage + ".upright.upright.hubBearing_2.mounting1D.flange_b.phi";
    std::string rim = "vehicle.wheel_" + number + ".rim.mass.";
    std::string slip = "vehicle.wheel_" + number + ".tyreForces.slipForces.slipCalculation.";
    std::string friction = "vehicle.brakes.brake_" + number + ".brake.friction.z";
    std::string caliper = "vehicle.brakes.brake_" + number + ".torqueReaction.flange_b.phi";
};

class Influences {
public:
    std::vector<Influence> list;
    Influences() {
        ofCorners();
        ofDrive();
        ofDriver();
    }

private:
    const Corner corners[4] = {{"frontAxle.leftLinkage", "1"},
                               {"frontAxle.rightLinkage", "2"},
                               {"rearAxle.leftLinkage", "3"},
                               {"rearAxle.rightLinkage", "4"}};
    const std::string engine = "vehicle.engine.", gearset = "vehicle.transmission.gearset.",
                      zeroGear = gearset + "kinematicClutch_ZeroGearDisconnect.",
                      control = "vehicle.engineController.",
                      clutch = "vehicle.transmission.clutch.clutchPlates.z",
                      throttle = control + "throttleDemand.throttleFilter.firstOrder.y",
                      brakePedal = "vehicle.driverEnvironment.brakePedalConverter.position.";
    const Names speeds = allSpeeds();

    Names allSpeeds() const;
    void ofCorners();
    void ofDrive();
    void ofDriver();
    void add(const std::string& state, const Names& changes) { list.push_back({state, changes}); }
};

}    // namespace

// Every force reaches every speed.
Names Influences::allSpeeds() const {
    Names speeds{engine + "flywheel.rotatingBody.w", gearset + "inputShaft.w", zeroGear + "w_rel"};
    for (const char axis : {'x', 'y', 'z'}) {
        speeds.push_back(std::string("vehicle.motion.prismatic_") + axis + ".v");
        speeds.push_back(std::string("vehicle.motion.revolute_") + axis + ".w");
    }
    for (const Corner& corner : corners) speeds = speeds + Names{corner.arm + "w", corner.rim + "w"};
    return speeds;
}

void Influences::ofCorners() {
    for (const Corner& c : corners) {
        const Names slip{c.slip + "u", c.slip + "v"}, upright{c.friction, c.caliper, c.hub};
        add(c.arm + "phi", speeds + slip + upright);
        add(c.arm + "w", speeds + slip + upright + Names{c.arm + "phi"});
        add(c.rim + "w", speeds + slip + Names{c.friction, c.rim + "phi"});
        for (const std::string& deflection : slip) add(deflection, speeds);
        for (const std::string& angle : upright + Names{c.rim + "phi"}) add(angle, {});
    }
}

void Influences::ofDrive() {
    const std::string crank = engine + "flywheel.rotatingBody.",
                      idle = control + "idleSpeedControl.PID_IdleThrottleDemand.";
    add(crank + "w", speeds + Names{crank + "phi", idle + "D.x", idle + "I.y", throttle, clutch});
    add(gearset + "inputShaft.w", speeds + Names{gearset + "inputShaft.phi", clutch});
    add(zeroGear + "w_rel", {zeroGear + "phi_rel"});
    for (const std::string& torque : {engine + "starterMotor.filters.firstOrder.y", clutch, throttle,
                                      gearset + "gearLosses.tauLoss", gearset + "variator.ratio_s"})
        add(torque, speeds);
    for (const std::string& angle :
         {crank + "phi", engine + "starterMotor.mounting1D.flange_b.phi",
          engine + "friction.mounting1D.flange_b.phi", engine + "engineMaps.mounting1D.flange_b.phi",
          gearset + "mounting1D.flange_b.phi", gearset + "inputShaft.phi", zeroGear + "phi_rel"})
        add(angle, {});

    add(idle + "D.x", {idle + "I.y", throttle});
    add(idle + "I.y", {throttle});
    for (const char* timer : {"idleSpeedControl.timer_AccelTime.", "idleSpeedControl.toggle_IdleSpeed.timer.",
                              "idleSpeedControl.toggle_IdleSpeed.timer1.", "revLimiter.toggle_fuelCut.timer.",
                              "revLimiter.toggle_fuelCut.timer1.", "fuelling.timer_FuelCutTime."}) {
        add(control + timer + "absolute", {control + timer + "baseline"});
        add(control + timer + "baseline", {});
    }
}

void Influences::ofDriver() {
    const std::string clutchPedal = "vehicle.driverEnvironment.clutchPedalConverter.position.",
                      speedControl = "driver.longitudinalControl.controller.";
    const Names pedals{throttle, brakePedal + "v"};
    add(brakePedal + "s", speeds + Names{brakePedal + "v"});
    add(brakePedal + "v", {brakePedal + "s"});
    add(clutchPedal + "s", speeds + Names{clutchPedal + "v", clutch});
    add(clutchPedal + "v", {clutchPedal + "s"});
    for (const char* part : {"currentPID", "LookAheadPID[1]", "LookAheadPID[2]"}) {
        const std::string integral = speedControl + part + ".integral.";
        add(integral + "uInt", pedals);
        add(integral + "latchOut", pedals);
        add(integral + "filtered", {});
    }
    add(speedControl + "currentPID.derivative.x", pedals);
    add("driver.longitudinalControl.accelBrakeDistribution.limIntegrator.y_int", pedals);
    for (const char part : {'1', '2', '3', '4'})
        add(std::string("driver.lateralControl.headingPID[") + part + "].derivative.x",
            {"vehicle.driverEnvironment.steeringConverter.position.w"});
}

// ---- As the runtime takes it ----

static std::string rateOf(const std::string& state) {
    const size_t last = state.rfind('.') + 1;
    return state.substr(0, last) + "der(" + state.substr(last) + ")";
}

std::span<const StateEffect> stateEffects() {
    static std::deque<std::string> names;
    static std::deque<std::vector<const char*>> derivatives;
    static const std::vector<StateEffect> effects = [] {
        const auto keep = [](const std::string& name) { return names.emplace_back(name).c_str(); };
        std::vector<StateEffect> effects;
        for (const Influence& influence : Influences().list) {
            std::vector<const char*>& rates = derivatives.emplace_back();
            rates.push_back(keep(rateOf(influence.state)));
            for (const std::string& changed : influence.changes)
                if (changed != influence.state) rates.push_back(keep(rateOf(changed)));
            effects.push_back({keep(influence.state), rates});
        }
        return effects;
    }();
    return effects;
}
