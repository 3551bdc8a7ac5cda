/*
 * Turns the start signal into a filtered motor torque, gears it up for the crank and passes the
 * reaction on to the block. dependentParameters comes first, because start and changeStates read
 * torqueOn. move precedes show, which places the mount by the orientation that move has computed.
 */
#include "engine/starter_motor.h"
#include "dsmodel/guards.h"
#include "mechanics/kinematics.h"
#include "mechanics/powertrain_axes.h"

void StarterMotor::dependentParameters(const World& world) {
    length = norm(r);
    fixedRotation.width = world.widthFraction * length;
    fixedRotation.height = fixedRotation.width;
    fixedRotation.rotate();
    filters.dependentParameters();
    torqueOn = motorTorqueOn;
}

static double demandOf(const StarterMotor& motor, bool engineStart) {
    return engineStart ? double(motor.torqueOn) : 0;
}
void StarterMotor::start(bool engineStart) {
    filters.u = demandOf(*this, engineStart);
    // The filter starts settled at its input, so the torque does not have to build up from zero.
    filters.firstOrder.y = filters.u;
    mounting1D.start(frame.T);
}
void StarterMotor::changeStates(bool engineStart) { filters.changeStates(demandOf(*this, engineStart)); }

void StarterMotor::turnCrank() {
    // If the filter gives 3, reaction is -3 and, with a gear ratio of 10, torqueOnCrank is -30.
    reaction = -filters.output();
    torqueOnCrank = gearRatio * reaction;
    torqueOnBlock = -reaction * fixedRotation.R_rel.T.e_x;
}

void StarterMotor::move(const RealMatrix& chassis, const RealMatrix& der_chassis) {
    frame.T = fixedRotation.R_rel.T * inPowertrain(chassis);
    // The motor is fixed to the block, so only the chassis' matrix has a derivative.
    frame.der_T = fixedRotation.R_rel.T * inPowertrain(der_chassis);
    mounting1D.move(frame.T, frame.der_T);
}

void StarterMotor::show(const Frame& block, double crank) {
    mounting1D.place(frame.T);
    r_0 = position(block, r);
    frame.w = fixedRotation.R_rel.T * block.R.w + fixedRotation.R_rel.w;
    shaftAngle = gearRatio * crank;
}
