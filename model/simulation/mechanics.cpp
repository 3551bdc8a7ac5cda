/*
 * Describes and solves the linear system that gives the accelerations and constraint forces of the
 * moving car. Three tables of 36 entries belong together: the unknowns, the rows, and the steps
 * that pair one unknown with the row used to eliminate it. The steps begin at the drive and the
 * wheels, go through the corners 4, 3, 2 and 1, and leave roll, pitch and yaw with the three
 * moments for last.
 */
#include "car_system.h"
#include "equation_blocks.h"

using namespace CarSystems;

// clang-format off
static constexpr Unknown unknownsInMotion[] = {
    arm_4, bearingPath, variatorInput, inputShaft, roll, yaw, pitch, outputShaft, wheel_4, wheel_3,
    driveShaftTorque, belt_3z, belt_3y, belt_3x, rod_3, housing_z, housing_y, housing_x,
    trackrod_z, trackrod_y, trackrod_x, arm_3, belt_2z, belt_2y, belt_2x, rod_2, arm_2,
    rod_1, belt_1z, belt_1y, belt_1x, arm_1, rod_4, belt_4z, belt_4y, belt_4x};
// Each row stands here once and has to appear in exactly one step below. A new unknown therefore
// needs a row and a step as well, or the system is no longer square. Turning the sign of a whole
// row leaves the solution unchanged.
static constexpr Row rowsInMotion[] = {
    moment_x, minus(ofFlywheel), ofVariator, ofZeroGear, minus(ofOutputShaft), ofWheel_4, ofWheel_3,
    minus(ofDifferential), moment_y, ofArm_3, ofRod_3, ofHousing_z, ofHousing_y, ofHousing_x,
    ofBelt_3z, ofBelt_3y, ofBelt_3x, moment_z, minus(force_z), ofBelt_2z, ofBelt_2y, ofBelt_2x,
    ofRod_2, ofArm_2, ofRod_1, ofBelt_1z, ofBelt_1y, ofArm_1, ofBelt_1x, force_y,
    ofRod_4, ofArm_4, ofBelt_4z, force_x, ofBelt_4y, ofBelt_4x};

// From the wheels and the drive inwards, so that most elements stay zero.
static constexpr Step elimination[] = {
    {bearingPath, ofFlywheel}, {variatorInput, ofVariator}, {inputShaft, ofZeroGear}, {wheel_4, ofWheel_4},
    {wheel_3, ofWheel_3}, {outputShaft, ofDifferential}, {driveShaftTorque, ofOutputShaft},
    {belt_4x, ofBelt_4x}, {belt_4y, ofBelt_4y}, {belt_4z, ofBelt_4z}, {rod_4, ofRod_4}, {arm_4, ofArm_4},
    {belt_3x, ofBelt_3x}, {belt_3y, ofBelt_3y}, {belt_3z, ofBelt_3z}, {rod_3, ofRod_3}, {arm_3, ofArm_3},
    {belt_2x, ofBelt_2x}, {belt_2y, ofBelt_2y}, {belt_2z, ofBelt_2z}, {rod_2, ofRod_2}, {arm_2, ofArm_2},
    {belt_1x, ofBelt_1x}, {belt_1y, ofBelt_1y}, {belt_1z, ofBelt_1z}, {rod_1, ofRod_1}, {arm_1, ofArm_1},
    {housing_x, ofHousing_x}, {housing_y, ofHousing_y}, {housing_z, ofHousing_z},
    {trackrod_x, force_x}, {trackrod_y, force_y}, {trackrod_z, force_z},
    {roll, moment_x}, {pitch, moment_y}, {yaw, moment_z}};
// clang-format on
const CarSystem::Design mechanicsInMotion{18, MixedSystem::Section::simulation, unknownsInMotion,
                                          rowsInMotion, elimination};

// accelerations and constraint forces of the whole car (69 to 77)
void mechanicsMixedSystemSim(Car& car, ModelCallArguments& call) {
    // The call is the sole argument, so loads and torques must already stand in the car when this
    // runs.
    equations(call, [&] { car.systemInMotion->solve(call); });
}
