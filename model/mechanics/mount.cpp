/*
 * Reads the turn of a frame about the world's x axis from the y and z elements of e_z, and the
 * speed from the derivative of that arctangent.
 */
#include "mechanics/mount.h"
#include "dsmodel/guards.h"

double mountAngle(const RealMatrix& T) { return -std::atan2(T.e_z.y, T.e_z.z); }

double mountSpeed(const RealMatrix& T, const RealMatrix& der_T) {
    const Real &T32 = T.e_z.y, &T33 = T.e_z.z, &der_T32 = der_T.e_z.y, &der_T33 = der_T.e_z.z;
    // The denominator is zero when the frame's z axis points along the world's x axis. With T32 =
    // 0, T33 = 1 and der_T32 = 0.5 the speed is -0.5.
    return -divide(T33 * der_T32 - T32 * der_T33, T32 * T32 + T33 * T33,
                   Expression("%1*%2-%3*%4", T33, der_T32, T32, der_T33), Expression("%1^2+%2^2", T32, T33));
}

double mountAcceleration(const RealMatrix& T, const FrameRates& rates) {
    return mountAcceleration<double>(T, rates.der, rates.der2.e_z.y, rates.der2.e_z.z);
}
