/*
 * Reads the variables of a driven car by name and checks them against mechanics. The first test
 * finds the bars by the names of their frames and compares place, motion, force and torque at both
 * ends, as far as the results contain them. The second pairs each derivative of the vehicle with
 * its variable and compares it with the slope over neighbouring output points. Both work on names,
 * so they reach parts that are not listed here.
 */
#include "car_drive.h"
#include "mechanics/frame.h"
#include "values.h"

// The bars of the car as results show them: the frames at both ends, and what their neighbours do there.
class JointsInMotion : public testing::Test {
protected:
    std::map<std::string, double> values;

    // Declarations and records run in parallel, so one index gives both the name and the value. To
    // be called after the drive, as it copies the values of that moment.
    void read() {
        const Declarations& d = theCar().declarations;
        for (size_t i = 0; i < d.variables.size(); i++)
            values[std::string(theCar().records[i].name)] = d.value(i);
    }
    // Elements of a derivative are named der(r_0[1]), with what follows the index.
    bool has(const std::string& name, const char* end = "") const {
        return values.contains(name + "[1]" + end);
    }
    // The index stands inside the name, hence the two halves: ".der(r_0" with ", 2)" reads
    // "der(r_0[1], 2)" and its neighbours. A missing element throws, so optional vectors are
    // tested with has() first.
    Vector vector(const std::string& name, const char* end = "") const {
        return {values.at(name + "[1]" + end), values.at(name + "[2]" + end), values.at(name + "[3]" + end)};
    }
    Matrix matrix(const std::string& name) const {
        const auto row = [&](const std::string& i) {
            return Vector{values.at(name + i + " 1]"), values.at(name + i + " 2]"),
                          values.at(name + i + " 3]")};
        };
        return {row("[1,"), row("[2,"), row("[3,")};
    }

    // A translation, behind which some bars turn their end.
    void expectJoined(const std::string& bar) const {
        const std::string a = bar + ".frame_a", b = bar + ".frame_b";
        const Vector r = vector(bar + ".r"), w = vector(a + ".R.w");
        // A bar without a rotation of its own counts as one that turns by nothing.
        const Matrix turn = values.contains(bar + ".R_rel.T[1, 1]") ? matrix(bar + ".R_rel.T") : worldAxes;
        // The matrix leads from world axes to those of the frame, so its transpose brings r back
        // to the world.
        const Matrix T = matrix(a + ".R.T"), toWorld = transpose(T);
        const auto expect = [&](const Vector& v, const Vector& expected, double tolerance, const char* what) {
            expectNear(v, expected, tolerance, (bar + what).c_str());
        };
        expect(vector(b + ".r_0"), vector(a + ".r_0") + toWorld * r, 1e-9, " place");
        // Both ends of a rigid bar turn equally fast; only the axes in which this is expressed
        // differ.
        expect(vector(b + ".R.w"), turn * w, 1e-9, " turns");
        const Matrix end = turn * T;
        // Two axes suffice, because the third of a rotation follows from them.
        expect(matrix(b + ".R.T").e_x, end.e_x, 1e-9, " x axis");
        expect(matrix(b + ".R.T").e_y, end.e_y, 1e-9, " y axis");
        if (has(a + ".der(r_0", ")") && has(b + ".der(r_0", ")"))
            expect(vector(b + ".der(r_0", ")"), vector(a + ".der(r_0", ")") + toWorld * cross(w, r), 1e-9,
                   " velocity");
        if (has(a + ".der(r_0", ", 2)") && has(b + ".der(r_0", ", 2)") && has(a + ".R.der(w", ")")) {
            // The tangential and the centripetal part. At 2 rad/s across a bar of 0.1 m the latter
            // is 2² * 0.1 = 0.4 m/s², directed towards frame a.
            const Vector turning = cross(vector(a + ".R.der(w", ")"), r) + cross(w, cross(w, r));
            expect(vector(b + ".der(r_0", ", 2)"), vector(a + ".der(r_0", ", 2)") + toWorld * turning, 1e-6,
                   " acceleration");
        }
        if (values.contains(bar + ".m")) return;    // its own mass takes some of the force
        if (!has(a + ".f") || !has(b + ".f") || !has(a + ".t") || !has(b + ".t")) return;
        // Brought back into the axes of frame a, where r and the loads at that end are given.
        const Vector f = transpose(turn) * vector(b + ".f"), t = transpose(turn) * vector(b + ".t");
        expect(vector(a + ".f"), -1 * f, 1e-6, " force");
        // The force at b also acts through its lever: 100 N across 0.2 m adds 20 Nm at a.
        expect(vector(a + ".t"), -1 * (t + cross(r, f)), 1e-6, " torque");
    }
};

TEST_F(JointsInMotion, BarsHoldTheirEndsTogether) {
    CarDrive drive({.stopTime = 0.5, .interval = 0.25});
    while (drive.time() < 0.5 - 1e-9) ASSERT_TRUE(drive.next());
    read();
    int bars = 0;
    for (const auto& [name, value] : values) {
        if (!name.ends_with(".r[1]")) continue;
        // Cuts off the five characters of ".r[1]", which leaves the name of the bar.
        const std::string bar = name.substr(0, name.size() - 5);
        const std::string a = bar + ".frame_a", b = bar + ".frame_b";
        // Other things have an r too. Only those with place and orientation at both ends are taken
        // as bars.
        if (!has(a + ".r_0") || !has(b + ".r_0") || !values.contains(a + ".R.T[1, 1]") ||
            !values.contains(b + ".R.T[1, 1]"))
            continue;
        expectJoined(bar);
        bars++;
    }
    // Guards against names that no longer match, with which the loop would check nothing and still
    // pass.
    EXPECT_GE(bars, 40);
}

// At the middle of three points of a fine run, for all that is said to be a derivative.
TEST_F(JointsInMotion, DerivativesAreThose) {
    const Declarations& d = theCar().declarations;
    const std::vector<ModelVariableRecord>& records = theCar().records;
    std::map<std::string, size_t> numbers;
    for (size_t i = 0; i < records.size(); i++) numbers[std::string(records[i].name)] = i;

    struct Pair {
        size_t variable, derivative;
        // The floor of 1e-3 allows an error of 2e-5 where a variable hardly changes, so that
        // rounding does not count as a failure.
        double largest = 1e-3, error = 0;
    };
    std::vector<Pair> pairs;
    for (const auto& [name, i] : numbers) {
        const size_t start = name.find("der(");
        const bool mine = name.starts_with("vehicle.");
        if (start == std::string::npos || !mine) continue;
        // For "vehicle.x.der(r_0[1])" the holder is "vehicle.x." and the inside "r_0[1]"; the 5
        // stands for "der(" and the closing bracket.
        const std::string holder = name.substr(0, start),
                          inside = name.substr(start + 4, name.size() - start - 5);
        const bool second = inside.ends_with(", 2");
        // A second derivative is compared with the first one: "r_0[1], 2" loses its last three
        // characters, and the partner is "der(r_0[1])".
        const auto variable = numbers.find(
            second ? holder + "der(" + inside.substr(0, inside.size() - 3) + ")" : holder + inside);
        if (variable != numbers.end()) pairs.push_back({variable->second, i});
    }
    EXPECT_GT(pairs.size(), 15000u);

    const double interval = 0.002;
    // The tolerance is tight because errors of the integration are divided by only 0.004 s in the
    // slope.
    CarDrive drive({.stopTime = 0.5, .tolerance = 1e-8, .interval = interval});
    while (drive.time() < 0.4 - 1e-9) ASSERT_TRUE(drive.next());
    std::vector<double> before, now, after;
    // Shifts the three points by one, stores the present one as the newest and only then drives
    // on.
    const auto step = [&] {
        before = std::move(now);
        now = std::move(after);
        after.resize(records.size());
        for (size_t i = 0; i < records.size(); i++) after[i] = d.value(i);
        return drive.next();
    };
    // Forty steps of 0.002 s from 0.4 s end at 0.48 s, before the stop time.
    for (int i = 0; i < 40; i++) {
        ASSERT_TRUE(step());
        // Three points are needed, and the third arrives in the round with i = 2.
        if (i < 2) continue;
        for (Pair& p : pairs) {
            const double slope = (after[p.variable] - before[p.variable]) / (2 * interval);
            p.largest = std::max({p.largest, std::fabs(slope), std::fabs(now[p.derivative])});
            p.error = std::max(p.error, std::fabs(slope - now[p.derivative]));
        }
    }
    // The largest error is measured against the largest value of the whole window, so that passing
    // through zero does no harm.
    for (const Pair& p : pairs) EXPECT_LT(p.error, 0.02 * p.largest) << records[p.derivative].name;
}
