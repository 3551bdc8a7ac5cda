#include "driveline/driveline.h"

void Driveline::startSpeed(double v_start, double reciprocalRadius) {
    ratio_start = rearDifferential.finalRatio;
    w_start = reciprocalRadius * v_start * ratio_start;
}

void Driveline::differentialPlace(const World& world) {
    rearDiffTranslation.span(rearDiffTranslation.r, world);
}

void RearDifferential::dependentParameters(const World& world) {
    differentialTorqueBias = torqueBias;
    finalDriveGear.ratio = finalRatio * sourceSign;
    finalDriveGear.lossTable = lossTable;
    finalDriveGear.fixedTemperature = finalDriveGear.T;
    finalDriveGear.idealRatio = finalDriveGear.ratio;

    Nm_to_m = world.defaultNm_to_m;
    torqueScale = Nm_to_m;
    diameter = world.defaultArrowDiameter;
}
