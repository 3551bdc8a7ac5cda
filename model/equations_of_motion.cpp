/*
 * Lists the unknowns and rows of the car's two systems of equations, one for the start and one for
 * motion, and binds them into constant designs. Nothing is solved here. Both systems are square,
 * so an unknown added to one list needs a row in the other.
 */
#include "car_system.h"

using namespace CarSystems;

// At the start

// clang-format off
static constexpr Unknown unknownsAtStart[] = {
    flywheel, bearingPath, roll, yaw, inputShaft, wheel_4, arm_1, housing_z, housing_y, housing_x,
    rod_4, trackrod_z, trackrod_y, trackrod_x, rod_3, arm_3, rod_2, arm_2, rod_1, arm_4,
    wheel_3, outputShaft, driveShaftTorque, chassisPitch};
// 24 rows for 24 unknowns. The lists do not pair by position: flywheel stands first among the
// unknowns, ofFlywheel second among the rows.
static constexpr Row rowsAtStart[] = {
    ofBearing, minus(ofFlywheel), ofVariator, ofWheel_4, ofHousing_z, ofHousing_y, ofHousing_x,
    ofRod_4, ofRod_3, ofArm_3, ofRod_2, ofRod_1, ofArm_2, force_z, ofArm_4, ofArm_1, ofWheel_3,
    ofDifferential, minus(ofOutputShaft), minus(moment_y), moment_z, force_x, minus(moment_x), minus(force_y)};
// clang-format on
const CarSystem::Design mechanicsAtStart{
    9, MixedSystem::Section::initialization, {unknownsAtStart, rowsAtStart}};

// In motion

// clang-format off
static constexpr Unknown unknownsInMotion[] = {
    arm_4, bearingPath, variatorInput, inputShaft, roll, yaw, pitch, outputShaft, wheel_4, wheel_3,
    driveShaftTorque, belt_3z, belt_3y, belt_3x, rod_3, housing_z, housing_y, housing_x,
    trackrod_z, trackrod_y, trackrod_x, arm_3, belt_2z, belt_2y, belt_2x, rod_2, arm_2,
    rod_1, belt_1z, belt_1y, belt_1x, arm_1, rod_4, belt_4z, belt_4y, belt_4x};
// 36 rows for 36 unknowns, twelve of them belt unknowns that the start does without.
static constexpr Row rowsInMotion[] = {
    moment_x, minus(ofFlywheel), ofVariator, ofZeroGear, minus(ofOutputShaft), ofWheel_4, ofWheel_3,
    minus(ofDifferential), moment_y, ofArm_3, ofRod_3, ofHousing_z, ofHousing_y, ofHousing_x,
    ofBelt_3z, ofBelt_3y, ofBelt_3x, moment_z, minus(force_z), ofBelt_2z, ofBelt_2y, ofBelt_2x,
    ofRod_2, ofArm_2, ofRod_1, ofBelt_1z, ofBelt_1y, ofArm_1, ofBelt_1x, force_y,
    ofRod_4, ofArm_4, ofBelt_4z, force_x, ofBelt_4y, ofBelt_4x};

// From the drive and the rods inwards, so that most elements stay zero.
static constexpr Unknown regularUnknowns[] = {
    bearingPath, variatorInput, inputShaft, wheel_4, wheel_3, outputShaft, driveShaftTorque,
    rod_4, arm_4, rod_3, arm_3, rod_2, arm_2, rod_1, arm_1,
    trackrod_x, trackrod_y, trackrod_z, roll, pitch, yaw};
// Belts and housing are left out of both regular lists: 36 - 12 - 3 = 21. Rods and arms hold the
// same places in both, so move them together.
static constexpr Row regularRows[] = {
    ofFlywheel, ofVariator, ofZeroGear, ofWheel_4, ofWheel_3, ofDifferential, ofOutputShaft,
    ofRod_4, ofArm_4, ofRod_3, ofArm_3, ofRod_2, ofArm_2, ofRod_1, ofArm_1,
    force_x, force_y, force_z, moment_x, moment_y, moment_z};
// clang-format on
const CarSystem::Design mechanicsInMotion{
    18, MixedSystem::Section::simulation, {unknownsInMotion, rowsInMotion}, {regularUnknowns, regularRows}};
