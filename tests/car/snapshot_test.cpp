#include "car_drive.h"
#include "instance/snapshot.h"
#include "instance/stopping_run.h"

// After a return to an earlier time the car drives on as it did before, bit for bit.
TEST(CarSnapshots, letTheCarDriveOnAsBefore) {
    for (const int algorithm : {4, 8}) {
        SCOPED_TRACE(algorithm);
        CarDrive drive({.algorithm = algorithm, .stopTime = 2.5});
        const auto stateAt = [&](double time) {
            while (drive.time() < time - 1e-9) EXPECT_TRUE(drive.next());
            FmuStateSlot slot;
            EXPECT_EQ(getFMUState(&simInstance(), slot), 0);
            return slot;
        };
        const FmuStateSlot saved = stateAt(1), first = stateAt(2);
        ASSERT_EQ(setFMUState(&simInstance(), saved.get()), 0);
        EXPECT_LT(drive.time(), 1.1);
        EXPECT_TRUE(sameBits(stateAt(2), first));
    }
}
