/*
 * Checks the registry that adds up masses, centres and inertias of bodies and systems. A caller
 * first asks for a system number, then for a body number in it, stores values under these numbers
 * and reads sums back about a reference point or in the axes of a car. Numbers that were not
 * handed out store nothing, and a slot without a registry answers -1.
 */
#include "functions/mass_properties.h"
#include "functions/values.h"

static constexpr Matrix noInertia{};
static constexpr Matrix unit{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};

class MassRegistry : public testing::Test {
protected:
    // The test framework builds a new fixture for each test, and the flag true recreates the
    // registry, so numbering starts at 0 every time.
    const int registry = MassProperties(massRegistry, true);

    struct PointMass {
        double m;
        Vector r;
    };
    static constexpr PointMass points[] = {{2, {0, 0, 0}}, {1, {2, 0, 0}}, {1, {0, 2, 0}}};

    void expectSum(const MassValues& sum) {
        EXPECT_NEAR(sum.m, 4, 1e-14);
        // The masses add up to 4, and the centre is 1 * 2 / 4 = 0.5 in x and in y.
        expectNear(sum.r_CM, {0.5, 0.5, 0}, 1e-14, "centre");
        // The inertia is taken about the centre. For xx, the mass at y = 2 gives 4 about the
        // origin, less 4 * 0.5 * 0.5 = 1, hence 3. The xy element is 0 + 4 * 0.5 * 0.5 = 1.
        expectNear(sum.I, {{3, 1, 0}, {1, 3, 0}, {0, 0, 6}}, 1e-12, "inertia");
    }
};

TEST_F(MassRegistry, SumsUpBodiesAndSystemsAboutAnyPoint) {
    // A second registration of all systems must not add to the first.
    for (int pass = 0; pass < 2; pass++) {
        // Clearing also restarts the numbers, so the second pass gets 0 for its first system
        // again.
        clearMassProperties(registry);
        EXPECT_EQ(assignSystemID(registry, -1), 0);
        for (int i = 0; i < 3; i++) {
            const auto& [m, r] = points[i];
            EXPECT_EQ(assignID(registry, 0, -1), i);
            EXPECT_EQ(updateTotalMass(registry, 0, i, m, r, noInertia, 0), 1);
            EXPECT_EQ(assignSystemID(registry, -1), i + 1);
            // The same three masses are also stored as systems 1 to 3. The total below must still
            // be 4, not 8.
            EXPECT_EQ(updateSystemMass(registry, i + 1, 0, m, r, noInertia), 1);
        }
        // The reference must not change the sums; a centre left relative to it would show up with
        // the second point.
        for (const Vector& reference : {Vector{0, 0, 0}, Vector{3, -1, 7}}) {
            expectSum(getSystemMass(registry, 0, reference, 0));
            expectSum(getTotalMass(registry, reference, 0));
        }
    }
}

TEST_F(MassRegistry, TurnsTheInertiaIntoTheAxesOfTheCar) {
    const int system = assignSystemID(registry, -1);
    const int body = assignID(registry, system, -1);
    updateTotalMass(registry, system, body, 2, {1, 0, 0}, {{1, 0, 0}, {0, 2, 0}, {0, 0, 3}}, 0);
    const double c = std::cos(0.1), s = std::sin(0.1);
    const Matrix turned{{c, s, 0}, {-s, c, 0}, {0, 0, 1}};

    const SystemMassValues mass = getMass(registry, system, 0, {5, 0, 0}, turned, {4, 0, 1}, unit);
    EXPECT_EQ(mass.m, 2);
    expectNear(mass.r_CM, {1, 0, 0}, 1e-14, "centre in the system");
    // The centre lies 1 along the turned x axis, so at (5 + c, s, 0) in the world. Less the car's
    // position (4, 0, 1) this is (1 + c, s, -1).
    expectNear(mass.r_CM_ref, {1 + c, s, -1}, 1e-14, "centre in the car");
    // The element is c * s * (1 - 2) = -sin(0.2) / 2.
    EXPECT_NEAR(mass.I_ref.e_x.y, -0.0993346654, 1e-10);
    expectNear(mass.I_ref, transpose(mass.I_ref), 1e-15);

    // With the system's own position and axes as reference, the values must equal those in the
    // system.
    const SystemMassValues seenFromItself =
        getMass(registry, system, 0, {5, 0, 0}, turned, {5, 0, 0}, turned);
    expectNear(seenFromItself.r_CM_ref, mass.r_CM, 1e-14);
    expectNear(seenFromItself.I_ref, mass.I, 1e-14);
}

TEST_F(MassRegistry, StoresNothingUnderUnknownNumbers) {
    const int system = assignSystemID(registry, -1);
    // A given number comes back unchanged but creates no system, so the calls for system 5 below
    // fail.
    EXPECT_EQ(assignSystemID(registry, 5), 5);
    EXPECT_EQ(assignID(registry, 5, -1), -1);
    EXPECT_EQ(updateSystemMass(registry, 5, 0, 1, {1, 1, 1}, unit), 0);
    EXPECT_EQ(updateTotalMass(registry, system, 0, 1, {1, 1, 1}, unit, 0), 0);
    EXPECT_EQ(updateTotalMass(registry, system, -1, 1, {1, 1, 1}, unit, 0), 0);
    for (const MassValues& none :
         {getSystemMass(registry, system, {1, 2, 3}, 0), getSystemMass(registry, 5, {1, 2, 3}, 0),
          getTotalMass(registry, {1, 2, 3}, 0)}) {
        // Without mass there is no division by the sum, and the centre is zero rather than the
        // reference.
        EXPECT_EQ(none.m, 0);
        expectNear(none.r_CM, {0, 0, 0}, 0);
        expectNear(none.I, noInertia, 0);
    }

    const int emptySlot = 60;
    // Nothing was created in this slot, which is told apart from an unknown number: -1 here, 0 for
    // updates above.
    EXPECT_EQ(assignSystemID(emptySlot, -1), -1);
    EXPECT_EQ(updateSystemMass(emptySlot, 0, 0, 1, {1, 1, 1}, unit), -1);
    EXPECT_EQ(getTotalMass(emptySlot, {1, 2, 3}, 0).m, -1);
}

TEST_F(MassRegistry, StaysInItsSlotUnlessRecreated) {
    assignSystemID(registry, -1);
    EXPECT_EQ(MassProperties(massRegistry, false), massRegistry);
    // Without the flag the earlier system is still there, so the next number is 1.
    EXPECT_EQ(assignSystemID(registry, -1), 1);
    MassProperties(massRegistry, true);
    EXPECT_EQ(assignSystemID(registry, -1), 0);
}
