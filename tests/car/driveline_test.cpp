/*
 * Checks the values that the driveline and the driver's environment derive from their parameters.
 * Both tests declare the part first, then Values, and then call dependentParameters, which passes
 * settings down to the subparts that are read back.
 */
#include "driveline/driveline.h"
#include "driver/driver_environment.h"
#include "values.h"

TEST(Driveline, StartsWithTheWheels) {
    Declarations declarations;
    World world{"world"};
    Driveline driveline{"driveline"};
    Values values{declarations};
    world.sizes();

    // The start speed is the speed of the wheels times the final drive's ratio of 3: 10 /
    // 0.2567052 = 38.955, and 3 * 38.955 = 116.866.
    driveline.dependentParameters(10, 1 / 0.2567052, world);
    EXPECT_NEAR(driveline.w_start, 116.86557186998937, 1e-12);
    EXPECT_EQ(driveline.rearDiffTranslation.length, 1.547);
    EXPECT_DOUBLE_EQ(driveline.rearDiffTranslation.height, 0.07735);

    EXPECT_EQ(driveline.rearDifferential.finalDriveGear.idealRatio, 3);
    EXPECT_EQ(driveline.rearDifferential.finalDriveGear.lossTable(0, 1), 0.98);
    EXPECT_EQ(driveline.rearDifferential.torque.Nm_to_m, 1000);
}

TEST(DriverEnvironment, HandsItsDataToTheConverters) {
    Declarations declarations;
    DriverEnvironment environment{"driverEnvironment"};
    Values values{declarations};
    environment.initialGear = 2;
    environment.clutchPedalConverter.s_max = 0.08;
    environment.dependentParameters();

    EXPECT_EQ(environment.brakePedalConverter.uMin, -1e60);
    EXPECT_EQ(environment.clutchPedalConverter.uMin, -0.08);
    EXPECT_EQ(environment.clutchPedalConverter.uMax, 0.08);
    // w_crit is 2 pi times a frequency: 50 gives 314.159 for the pedal, 10 gives 62.832 for the
    // steering.
    EXPECT_NEAR(environment.clutchPedalConverter.position.w_crit, 314.159265358979, 1e-12);
    EXPECT_EQ(environment.steeringConverter.gainApplication, 7);
    EXPECT_NEAR(environment.steeringConverter.position.w_crit, 62.8318530717959, 1e-12);
    EXPECT_EQ(environment.AcceleratorByWireConverter.gainApplication, 0.1);
    EXPECT_EQ(environment.shiftActuation.initialGear, 2);
    EXPECT_TRUE(environment.shiftActuation.shiftInput.reverseOnLeft);
}
