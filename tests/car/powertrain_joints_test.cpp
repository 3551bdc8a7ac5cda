/*
 * Drives the car for one second and then checks the recorded torques, forces and rotations at the
 * joints of the powertrain against the laws of mechanics. The fixture copies the final values by
 * name, and the tests work on that copy alone. Since a fixture is built for each test, each test
 * has a drive of its own. Torques are balanced within parts and between neighbours, then forces at
 * the engine's mounts, then the motion of frames that ride on the chassis.
 */
#include "car_drive.h"
#include "functions/vectors.h"
#include "mechanics/kinematics.h"

// What the results show of the joints in the powertrain, while the car slows down in a bend.
class PowertrainJoints : public testing::Test {
protected:
    PowertrainJoints() {
        // The loop body is empty because next() does the work. The values are read after the last
        // step and so belong to the end of the drive.
        CarDrive drive({.stopTime = 1});
        while (drive.next()) {
        }
        const Declarations& all = theCar().declarations;
        for (size_t i = 0; i < all.variables.size(); i++) {
            const std::string name(all.record(i).name);
            if (name.starts_with("vehicle.")) values[name] = all.value(i);
        }
    }
    // A name that is not there makes at() of the map throw, so a misspelt or vanished variable
    // fails the test instead of counting as zero.
    double at(const std::string& name) const { return values.at("vehicle." + name); }
    Vector vector(const std::string& name) const {
        return {at(name + "[1]"), at(name + "[2]"), at(name + "[3]")};
    }
    Matrix matrix(const std::string& name) const {
        const auto row = [&](const std::string& i) {
            // The names carry a blank after the comma, as in "T[1, 2]", and must match to the
            // letter.
            const std::string start = name + "[" + i + ", ";
            return Vector{at(start + "1]"), at(start + "2]"), at(start + "3]")};
        };
        return {row("1"), row("2"), row("3")};
    }
    // Both flanges count torque into the part, so their sum is what the part keeps. The caller
    // gives the rest of the name, as some flanges hold tau directly and others one level deeper.
    double bothEnds(const std::string& part, const std::string& tau) const {
        return at(part + ".flange_a" + tau) + at(part + ".flange_b" + tau);
    }
    std::map<std::string, double> values;
};

TEST_F(PowertrainJoints, PassOnTheirTorques) {
    const std::string gearset = "transmission.gearset.", driveline = "driveline.";
    for (const char* shaft : {"inputShaft", "outputShaft"}) {
        // What does not pass through a shaft speeds it up: the sum is J times der(w), for example
        // 0.02 * -50 = -1 while it slows down.
        const double inertia = at(gearset + shaft + ".J"), rate = at(gearset + shaft + ".der(w)");
        EXPECT_NEAR(bothEnds(gearset + shaft, ".flange.tau"), inertia * rate, 1e-9) << shaft;
    }
    for (const char* shaft : {"rearPropshaft", "rearLeftShaft", "rearRightShaft"}) {
        const double inertia = at(driveline + shaft + ".J"), rate = at(driveline + shaft + ".der(w)");
        EXPECT_NEAR(bothEnds(driveline + shaft, ".tau"), inertia * rate, 1e-9) << shaft;
    }
    // The flywheel's inertia is in a body of its own, so the sum must equal the torque at that
    // body's flange.
    EXPECT_NEAR(bothEnds("engine.flywheel", ".flange.tau"),
                at("engine.flywheel.rotatingBody.flange_a.flange.tau"), 1e-9);

    // Parts without inertia lean on their mounts, or on nothing.
    for (const char* part : {"engineMaps", "friction"}) {
        const std::string name = "engine." + std::string(part);
        EXPECT_NEAR(bothEnds(name, ".flange.tau"), at(name + ".mounting1D.flange_b.tau"), 1e-9) << part;
    }
    // Here the support counts torque into the part too, so all three add up to zero.
    for (const char* part : {"variator", "gearLosses"})
        EXPECT_NEAR(bothEnds(gearset + part, ".tau"), -at(gearset + part + ".support.tau"), 1e-9) << part;
    // Clutches have no support and no inertia, so the two ends must cancel exactly, without a
    // tolerance.
    EXPECT_EQ(bothEnds(gearset + "kinematicClutch_ZeroGearDisconnect", ".tau"), 0);
    EXPECT_EQ(bothEnds("transmission.clutch", ".flange.tau"), 0);
    // The third flange takes what the other two bring in.
    const std::string differential = driveline + "rearDifferential.";
    EXPECT_NEAR(bothEnds(differential + "differential", ".tau"),
                -at(differential + "differential.flange_c.tau"), 1e-9);

    // Neighbours feel the opposite.
    const std::pair<const char*, const char*> joined[] = {
        {"engine.transmissionFlange", "transmission.engineFlange"},
        {"transmission.drivelineFlange", "driveline.transmissionFlange"},
        {"engine.engineMaps.flange_b", "engine.friction.flange_a"},
        {"engine.friction.flange_b", "engine.flywheel.flange_a"},
        {"engine.flywheel.flange_b", "engine.torque.flange_a"},
        {"transmission.clutch.flange_b", "transmission.gearset.flange_a"}};
    for (const auto& [one, other] : joined)
        EXPECT_NEAR(at(std::string(one) + ".flange.tau"), -at(std::string(other) + ".flange.tau"), 1e-6)
            << one;
}

TEST_F(PowertrainJoints, CarryTheEngine) {
    for (const char* part : {"mounts.transform_1", "mounts.transform_2"}) {
        const std::string name = part;
        const Vector f = vector(name + ".frame_b.f"), r = vector(name + ".r");
        // The mounts must really bear a load, or the balances below would hold with zeros.
        EXPECT_GT(std::abs(f.z), 100);
        EXPECT_NEAR(length(vector(name + ".frame_a.f") + f), 0, 1e-9) << name;
        // Torques are taken about frame_a, where the force at frame_b acts with the lever r and
        // adds cross(r, f).
        EXPECT_NEAR(length(vector(name + ".frame_a.t") + vector(name + ".frame_b.t") + cross(r, f)), 0, 1e-9)
            << name;
    }
    // Behind this one the axes lie across the car.
    const Matrix turn = matrix("engine.transform_3.R_rel.T");
    // The load at frame_b is given in that frame's turned axes. R_rel.T leads from frame_a to
    // frame_b, so its transpose brings the load back before the same balance is drawn up.
    const Vector f = transpose(turn) * vector("engine.transform_3.frame_b.f"),
                 t = transpose(turn) * vector("engine.transform_3.frame_b.t");
    EXPECT_NEAR(length(vector("engine.transform_3.frame_a.f") + f), 0, 1e-9);
    EXPECT_NEAR(length(vector("engine.transform_3.frame_a.t") + t + cross(vector("engine.transform_3.r"), f)),
                0, 1e-9);
}

TEST_F(PowertrainJoints, MoveWithTheChassis) {
    for (const char* part : {"mounts.jointF.frame_b", "engine.flywheel.flange_b.bearingFrame",
                             "transmission.gearset.flange_b.bearingFrame"}) {
        const std::string frame = part;
        // The rate of T follows from T and w. Three recorded elements, two beside the diagonal and
        // one on it, are compared with it. Their indices count from one, so [1, 2] is the y
        // element of the first row.
        const Matrix expected = derivative(matrix(frame + ".R.T"), vector(frame + ".R.w"));
        const auto rate = [&](const char* element) { return at(frame + ".R.der(T" + element + ")"); };
        EXPECT_NEAR(rate("[1, 2]"), expected.e_x.y, 1e-12) << part;
        EXPECT_NEAR(rate("[2, 1]"), expected.e_y.x, 1e-12) << part;
        EXPECT_NEAR(rate("[3, 3]"), expected.e_z.z, 1e-12) << part;
        // A frame left behind at the world's origin, or put on the chassis frame itself, would
        // fall outside these limits.
        const Vector fromChassis = vector(frame + ".r_0") - vector("chassisFrame.r_0");
        EXPECT_GT(length(fromChassis), 1);
        EXPECT_LT(length(fromChassis), 1.5);
    }
}
