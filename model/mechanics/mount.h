#pragma once
#include "mechanics/orientation_rates.h"

// Brakes, bearings and the powertrain turn against mounts about the world's x axis. This is how far a mount
// has turned with the frame that holds it, how fast it turns, and how that changes.
double mountAngle(const RealMatrix& T);
double mountSpeed(const RealMatrix& T, const RealMatrix& der_T);
double mountAcceleration(const RealMatrix& T, const FrameRates& rates);
template <class Number> Number mountAcceleration(const Matrix& T, const Matrix& der_T, const Number& der2_T32,
                                                 const Number& der2_T33) {
    const double T32 = T.e_z.y, T33 = T.e_z.z, der_T32 = der_T.e_z.y, der_T33 = der_T.e_z.z;
    const double square = T32 * T32 + T33 * T33, growth = 2 * (T32 * der_T32 + T33 * der_T33);
    const double speed = -(T33 * der_T32 - T32 * der_T33) / square;
    return -1 / square * (T33 * der2_T32 - T32 * der2_T33 + growth * speed);
}

// Such a mount. Its angle is a state that starts as the frame has turned.
struct Mount : Component {
    Mount(const Name& name, const char* text) : Component(name), phi("flange_b.phi", text, state()) {}

    Real phi_frame{"phi_frame", "Angle of the frame that holds the mount [rad|deg]"};
    RealWithDer phi;

    void place(const RealMatrix& frame) { phi_frame = mountAngle(frame); }
    void start(const RealMatrix& frame) {
        place(frame);
        phi = phi_frame;
    }
    void move(const RealMatrix& frame, const RealMatrix& der) { phi.der = mountSpeed(frame, der); }
};
