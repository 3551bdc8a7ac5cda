/*
 * Describes the system of mechanical equations solved at initialization, as a list of unknowns and
 * a list of rows, and runs its solution inside equations().
 */
#include "car_system.h"
#include "equation_blocks.h"

using namespace CarSystems;

// clang-format off
static constexpr Unknown unknownsAtStart[] = {
    flywheel, bearingPath, roll, yaw, inputShaft, wheel_4, arm_1, housing_z, housing_y, housing_x,
    rod_4, trackrod_z, trackrod_y, trackrod_x, rod_3, arm_3, rod_2, arm_2, rod_1, arm_4,
    wheel_3, outputShaft, driveShaftTorque, chassisPitch};
// There are 24 rows for 24 unknowns; adding an unknown needs another row to keep the system
// square.
static constexpr Row rowsAtStart[] = {
    ofBearing, minus(ofFlywheel), ofVariator, ofWheel_4, ofHousing_z, ofHousing_y, ofHousing_x,
    ofRod_4, ofRod_3, ofArm_3, ofRod_2, ofRod_1, ofArm_2, force_z, ofArm_4, ofArm_1, ofWheel_3,
    ofDifferential, minus(ofOutputShaft), minus(moment_y), moment_z, force_x, minus(moment_x), minus(force_y)};
// clang-format on
const CarSystem::Design mechanicsAtStart{
    9, MixedSystem::Section::initialization, {unknownsAtStart, rowsAtStart}};

void mechanicsMixedSystemInit(Car& car, ModelCallArguments& call) {
    // Reached through a pointer, so systemAtStart must be set before this runs.
    equations(call, [&] { car.systemAtStart->solve(call); });
}
