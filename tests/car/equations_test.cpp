/*
 * Drives the car model for 0.2 s and then reads back its declared variables to find those without
 * a value.
 */
#include "car_drive.h"
#include "variables/declarations.h"

// Each computed variable starts as NaN. One that nothing computes shows itself after a short drive.
TEST(CarEquations, ComputeEveryVariable) {
    simInstanceReset();
    useModel(carModel);
    integInit();
    simInstance().experiment = {.StopTime = 0.2, .nInterval = 2, .Tolerance = 1e-4, .Algorithm = 4};
    const Declarations& declarations = theCar().declarations;
    for (const Declaration& d : declarations.variables) {
        // Constants keep their values, as the drive would not compute them again.
        if (d.kind == Kind::auxiliary && !d.isConstant) blockVectors().W[d.index] = NAN;
    }
    ASSERT_EQ(integModelStart(), 0);
    ASSERT_EQ(integPrepare(), 0);
    while (aadsbs() == RunStatus::outputPoint) {
    }

    int missing = 0;
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        // An alias is skipped because it would report another variable twice.
        if (declarations.variables[i].kind == Kind::alias || !std::isnan(declarations.value(i))) continue;
        // At most 20 names are printed, but all are counted.
        if (++missing <= 20) ADD_FAILURE() << declarations.record(i).name;
    }
    EXPECT_EQ(missing, 0);
}
