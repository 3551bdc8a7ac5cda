/*
 * Moves the car along a prescribed ride and compares the rates that its linkages compute with
 * central differences of the values themselves. The constructor pairs each derivative with its
 * quantity by name. A test samples the model just before and just after a time, then returns it to
 * that time and reads the computed rates. The model keeps only the state of the last call of at(),
 * so a final at(t) has to follow the sampling. Accelerations need a further pass, which is fed
 * with differences of the chassis, steering and lower arm speeds.
 */
#include "driver/driver_environment.h"
#include "moving_linkages.h"
#include "suspension/corner_mechanics.h"
#include <map>

// Everything moves, and each declared derivative is the difference quotient of what it is named after.
class MovingCar : public testing::Test {
protected:
    MovingLinkages model;
    // These refer to parts of the model, which therefore has to be declared first.
    std::array<CornerMechanics, 4> corners = cornersOf(model.car.vehicle);

    // Halving the step quarters the error of a central difference but doubles the effect of
    // rounding. At 1e-5 both are near 1e-11 for values and third derivatives around 1, well below
    // the tolerances.
    static constexpr double step = 1e-5;
    struct Derivative {
        std::string name;
        // Positions in declarations.variables: self is the derivative and of is what it derives.
        // For an order of 2, of is the first derivative, so one difference quotient is enough
        // there too.
        size_t self, of;
        int order;
    };
    std::vector<Derivative> derivatives;

    MovingCar() {
        const std::vector<Declaration>& variables = model.declarations.variables;
        std::map<std::string, size_t> numbers;
        for (size_t i = 0; i < variables.size(); i++)
            numbers[std::string(model.declarations.record(i).name)] = i;
        for (const auto& [name, i] : numbers) {
            const int order = variables[i].order;
            const bool belongs = name.find("leftLinkage.") != std::string::npos ||
                                 name.find("rightLinkage.") != std::string::npos ||
                                 name.starts_with("totalMass.");
            if (order == 0 || !belongs) continue;
            // der(x, 2) is that of der(x), der(x) that of x.
            std::string of = name;
            if (order == 2) {
                // Four characters make way for one: "a.der(phi, 2)" becomes "a.der(phi)".
                of.replace(of.rfind(", 2)"), 4, ")");
            } else {
                // "a.der(phi)" becomes "a.phi": the path before der( stays, and the closing
                // bracket at the end of the name goes.
                of.erase(of.rfind("der("), 4).pop_back();
            }
            // A derivative whose quantity is not declared is left out without notice. The counts
            // at the end of the tests guard against losing too many this way.
            if (numbers.contains(of)) derivatives.push_back({name, i, numbers.at(of), order});
        }
    }

    // Depends on the motion of the rim, so it has to run again whenever that has been computed
    // anew.
    static void rollHub(CornerMechanics& corner) {
        corner.linkage.upright.upright.hubBearing_2.show(corner.wheel.rim.mass);
    }
    // The ride places the corners first, the steps after it work from there, and
    // declarations.move() closes the pass.
    void at(double t) {
        model.rideTo(t);
        for (SuspensionLinkage* corner : model.corners) {
            corner->lowerControlArmMounts.joint_1.changeStates();
            corner->trackrod.trackrod.checkDirection();
            corner->trackrod.move();
            corner->showForces();
        }
        for (CornerMechanics& corner : corners) rollHub(corner);
        model.declarations.move();
    }
    // The result is indexed like the declarations, so self and of can be used on it directly.
    std::vector<double> values(double t) {
        at(t);
        std::vector<double> values;
        for (size_t i = 0; i < model.declarations.variables.size(); i++)
            values.push_back(model.declarations.value(i));
        return values;
    }
    std::vector<double> differences(double t) {
        std::vector<double> after = values(t + step);
        const std::vector<double> before = values(t - step);
        // With 2.00003 after and 1.99997 before, the quotient is 0.00006 / 0.00002 = 3. The model
        // is left at t - step.
        for (size_t i = 0; i < after.size(); i++) after[i] = (after[i] - before[i]) / (2 * step);
        return after;
    }
};

TEST_F(MovingCar, TurnsItsJoints) {
    std::vector<const RevoluteWithLengthConstraint*> joints;
    for (SuspensionLinkage* corner : model.corners) {
        joints.push_back(&corner->upperControlArmMounts.upperControlArmMount);
        joints.push_back(&corner->upright.outerJoints.steeringPivot);
        joints.push_back(&corner->rockerPushrod.pushrod.revolute);
    }
    for (const double t : {0.0, 0.5, 1.3}) {
        std::vector<double> before, after;
        at(t - step);
        // The angles are copied at once, because the next call of at() overwrites them in the
        // joints.
        for (const auto* joint : joints) before.push_back(joint->phi);
        at(t + step);
        for (const auto* joint : joints) after.push_back(joint->phi);
        at(t);
        for (size_t i = 0; i < joints.size(); i++)
            EXPECT_NEAR(joints[i]->w, (after[i] - before[i]) / (2 * step), 1e-8) << i;
    }
}

TEST_F(MovingCar, HasItsSpeeds) {
    for (const double t : {0.0, 0.5, 1.3}) {
        const std::vector<double> quotients = differences(t);
        at(t);
        size_t compared = 0;
        for (const Derivative& d : derivatives) {
            // These are declared with order 1 but derive a speed, so they are accelerations all
            // the same and wait for the next test.
            const bool ofSpeed = d.name.find("der(w") != std::string::npos ||
                                 d.name.find("der(der_") != std::string::npos ||
                                 d.name.find("der(v_0") != std::string::npos;
            if (d.order == 2 || ofSpeed) continue;    // accelerations
            EXPECT_NEAR(model.declarations.value(d.self), quotients[d.of], 1e-8) << d.name;
            compared++;
        }
        EXPECT_GT(compared, 4 * 250u);
    }
}

// Chassis, rack and lower arms accelerate as the ride has it, and everything else follows.
TEST_F(MovingCar, HasItsAccelerations) {
    VehicleMotion& motion = model.car.vehicle.motion;
    for (const double t : {0.0, 0.5, 1.3}) {
        const std::vector<double> quotients = differences(t);
        const auto change = [&](const Real& speed) {
            at(t + step);
            // The parameter refers to the live variable, so its value has to be saved before the
            // model goes to the earlier time.
            const double after = speed;
            at(t - step);
            return (after - speed) / (2 * step);
        };
        const auto changes = [&](const RealVector& v) {
            return Vector{change(v.x), change(v.y), change(v.z)};
        };
        const Frame& chassis = model.car.vehicle.chassisFrame;
        const FrameAcceleration<double> ofChassis{changes(chassis.r_0.der), changes(chassis.R.w)};
        std::vector<std::pair<Vector, double>> inputs;
        for (const CornerMechanics& corner : corners)
            inputs.push_back({changes(corner.linkage.steeringFrame.r_0.der),
                              change(corner.linkage.lowerControlArmMounts.joint_1.motion.w)});
        // The differences above have left the model at t - step.
        at(t);
        // The chassis accelerations are put in by hand before accelerate() carries them on. The
        // corners get the same ones below, along with their own two inputs.
        motion.z_a = ofChassis.z_a;
        model.car.vehicle.driverEnvironment.absoluteSensor.a_0 = ofChassis.a_0;
        motion.accelerate();
        for (int i = 0; i < 4; i++) {
            corners[i].accelerate(ofChassis, inputs[i].first, inputs[i].second);
            corners[i].linkage.rates.accelerate(ofChassis.z_a);
            // at() has already called this, but before the accelerations of this pass were known.
            rollHub(corners[i]);
        }
        size_t compared = 0;
        for (const Derivative& d : derivatives) {
            if (d.name.find("steeringFrame") != std::string::npos) continue;    // the steering has it
            EXPECT_NEAR(model.declarations.value(d.self), quotients[d.of], 1e-6) << d.name;
            compared++;
        }
        // First derivatives are compared here once more, which is why the count is higher than in
        // HasItsSpeeds.
        EXPECT_GT(compared, 4 * 350u);
    }
}
