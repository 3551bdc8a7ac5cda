#include "driveline/driveline.h"
#include "dsmodel/guards.h"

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

// The speeds have the weights of the torques, so that the differential keeps the power.
static double ofCarrier(const Real& bias, const Real& left, const Real& right) {
    return divide(bias * left + right, 1 + bias, Expression("%1*%2+%3", bias, left, right),
                  Expression("1+%1", bias));
}
void Driveline::turn(const Real& leftWheel, const Real& rightWheel) {
    RearDifferential& d = rearDifferential;
    d.carrier.der = ofCarrier(d.differentialTorqueBias, leftWheel, rightWheel);
    rearPropshaft.w = d.finalDriveGear.idealRatio * d.carrier.der;
}
void Driveline::turnAngles(const Real& leftWheel, const Real& rightWheel) {
    RearDifferential& d = rearDifferential;
    d.carrier = ofCarrier(d.differentialTorqueBias, leftWheel, rightWheel);
    rearPropshaft.phi = d.finalDriveGear.idealRatio * d.carrier;
}
