/*
 * Maps one component mass for the four combinations of local axes and mirroring, and checks that
 * mirroring flips one coordinate of the centre while m and I_21 stay.
 */
#include "functions/component_mass.h"
#include "functions/values.h"

TEST(ComponentMass, GoesToTheOtherSide) {
    const Vector x{1, 0, 0}, y{0, 1, 0};
    const struct {
        bool local, mirror;
        // The mirror normal is y. In the car's axes y changes its sign; in local axes the flip
        // shows up in z instead.
        Vector r_CM;
    } cases[] = {{false, false, {1, 2, 3}},
                 {false, true, {1, -2, 3}},
                 {true, false, {1, 2, 3}},
                 {true, true, {1, 2, -3}}};
    for (const auto& c : cases) {
        const ComponentMassValues mapped =
            mapMass({5, c.local, {1, 2, 3}, 1, 2, 3, 4, 5, 6}, x, y, c.mirror, y);
        expectNear(mapped.r_CM, c.r_CM, 1e-15, c.local ? "in its own axes" : "in the car's axes");
        EXPECT_EQ(mapped.m, 5);
        EXPECT_EQ(mapped.I_21, 4);
    }
}
