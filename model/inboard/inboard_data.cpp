/*
 * Writes the design points of the front and rear suspensions and the damping rate of the rear
 * dampers.
 */
#include "inboard/inboard_suspension.h"

void designFrontInboardSuspension(InboardSuspension& suspension) {
    suspension.r0DT_L = {0.006043, 0.219745, 0.057014};
    suspension.r0DB_L = {0.002994, 0.339583, -0.114451};
}

void designRearInboardSuspension(RearInboardSuspension& suspension) {
    suspension.r0DT_L = {-1.086398, 0.311008, 0.145104};
    suspension.r0DB_L = {-1.252397, 0.196979, 0.182427};
    suspension.r0ARBDL_L = {-1.3049915, 0.2110005, 0.1517625};
    // Replaces the default of 7000, and must precede DamperModel::dependentParameters, which
    // copies d.
    suspension.leftDamper.damperModel.d = 5000;
    suspension.rightDamper.damperModel.d = 5000;
}
