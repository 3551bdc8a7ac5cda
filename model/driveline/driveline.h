/*
 * Holds the shafts, the differential and the torque arrow, and computes the torques at the
 * driveline's ends from the accelerations of its shafts. Angles, speeds and accelerations all pass
 * through the carrier, with the same weights for the two wheels. accelerate does not solve for the
 * accelerations: it takes them as given and returns what is left over of the differential's
 * equation, which the caller has to bring to zero.
 */
#pragma once
#include "functions/smooth_sign.h"
#include "mechanics/cut_load.h"
#include "mechanics/fixed_translation.h"
#include "mechanics/shape.h"
#include "mechanics/system_mass.h"

// Torque on a mount about its y axis: an arrow with two heads that ends at the mount.
struct TorqueArrow : Component {
    TorqueArrow(const Name& name, const Frame& mount, const Real& diameter, const Colour& color);
    // The arrow keeps references to the frame, diameter and colour, so their owner must live at
    // least as long as it does.
    const Frame& mount;
    const Real& diameter;
    const Colour& color;

    // point divides the torque by it, so it must not be zero. A larger value draws a shorter
    // arrow.
    Real Nm_to_m{"Nm_to_m", "Scaling of torque arrow [N.m/m]"};
    // Keeps the sign of the torque, which decides on which side of the mount the arrow starts.
    Real t_in_m{Label("t_in_m").element(2), "Torque, as long as it is drawn [m]"};
    Real widthOfHead{"arrow.widthOfHead", "Width of arrow heads per diameter [1]", parameter(3)};
    Real lengthOfHead{"arrow.lengthOfHead", "Length of a long arrow's head per diameter [1]", parameter(4)};
    // The second head starts half a head behind the first, so this is 1.5 times lengthOfHead: 1.5
    // * 4 = 6. If one of the two is changed alone, a long arrow no longer ends at the mount.
    Real lengthOfHeads{"arrow.lengthOfHeads", "Length of both heads, one in the other, per diameter [1]",
                       parameter(6)};
    Real specularCoefficient{"arrow.specularCoefficient", "Reflection of ambient light", parameter(0.7)};
    Real arrowLength{"arrow.arrowLength", "Length of the arrow without its heads [m]"};
    Real headLength{"arrow.headLength", "Length of arrow heads [m]"};
    Real headWidth{"arrow.headWidth", "Width of arrow heads [m]"};
    static constexpr const char* headPlace = "Start of the arrow's head, resolved in world frame [m]";
    RealVector head_1{"arrow.head_1.r_0", headPlace};
    RealVector head_2{"arrow.head_2.r_0", headPlace};
    // Declared last, because members are built in the order of their declaration and these refer
    // to the sizes and places above.
    Shape arrowLine, arrowHead1, arrowHead2;

    // Needs the diameter and sets the width of the heads, which point leaves alone. It therefore
    // runs once before the first point.
    void sizes();
    void point(double torque);

private:
    void turn();
    ShapeGiven headShape() const;
};

// Final drive with the differential between the rear wheels.
struct RearDifferential : Component {
    using Component::Component;

    // given
    Real finalRatio{"finalRatio", "Final drive ratio [1]", parameter(3)};
    // Torque of the left shaft over that of the right one: 1 shares equally, 3 gives the left
    // shaft three quarters. It must not be -1, since 1 + torqueBias is a divisor.
    Real torqueBias{"torqueBias", "Torque bias ratio [1]", parameter(1)};
    Reals<1, 5> lossTable{"lossTable", "Efficiency and friction of the final drive over speed",
                          parameters({0, 0.98, 0.98, 1, 1})};
    // Goes into the gear ratio, but not into ratio_start or the direction of the mount torque,
    // which use finalRatio alone.
    Real sourceSign{"sourceSign", "Sign of the driving flange [1]", constant(1)};

    // components
    Real differentialTorqueBias{"differential.torqueBias", "Torque bias ratio [1]"};
    // place writes the angle, move the speed and accelerate the acceleration, each as the weighted
    // mean of the wheels.
    RealWithDer2 carrier{"differential.flange_c.phi", "Rotation angle of the carrier [rad|deg]"};
    Real carrierTorque{"differential.flange_c.tau", "Torque on the carrier [N.m]"};
    struct FinalDriveGear : Component {
        using Component::Component;
        Real T{"T", "Temperature [K|degC]", parameter(293.15, {.nominal = 300})};
        Real ratio{"ratio", "Transmission ratio [1]"};
        Reals<1, 5> lossTable{"lossTable", "Efficiency and friction over speed"};
        Real fixedTemperature{"fixedTemperature.T", "Temperature [K|degC]"};
        // The copy of ratio that place, move and accelerate use.
        Real idealRatio{"idealGear.ratio", "Transmission ratio [1]"};
    } finalDriveGear{"finalDriveGear"};

    // displayed
    Real Nm_to_m{"Nm_to_m", "Scaling of torque arrow [N.m/m]"};
    Real diameter{"diameter", "Diameter of torque arrow [m]"};
    Colour color{"color", "Colour of torque arrow", parameter(0, 128, 0)};
    // Driveline::show writes its position, with velocity and acceleration.
    Frame differentialMount{"differentialMount"};
    PointAcceleration mountAcceleration{"differentialMount.r_0"};
    // Takes references to the three members above it and is built after them.
    TorqueArrow torque{"torque", differentialMount, diameter, color};

    void dependentParameters(const World& world);
};

// Torques that the driveline takes at its ends. What is left over of the differential's equation must be
// zero.
template <class T> struct DrivelineTorques { T input, leftHub, rightHub, mount, differentialLeftOver; };

// Shafts from the transmission to the rear wheels.
struct Driveline : Component {
    using Component::Component;

    SystemMass systemMass{"systemMass"};
    Real ratio_start{"ratio_start", "Initial ratio between propshaft and wheels [1]"};
    Real w_start{"w_start", "Initial speed of the propshaft [rad/s]"};
    RearDifferential rearDifferential{"rearDifferential"};
    Bar rearDiffTranslation{"rearDiffTranslation", {.r = parameter(-1.547, 0, 0)}};
    struct Shaft : Component {
        using Component::Component;
        Real J{"J", "Moment of inertia [kg.m2]", parameter(0.002)};
        Real phi{"phi", "Rotation angle [rad|deg]"};
        // move writes the propshaft's speed, and accelerate its derivative from the acceleration
        // of the output shaft.
        RealWithDer w{"w", "Angular velocity [rad/s]"};
    };
    Shaft rearLeftShaft{"rearLeftShaft"};
    Shaft rearRightShaft{"rearRightShaft"};
    Shaft rearPropshaft{"rearPropshaft"};

    // computed
    struct Summary : Component {
        using Component::Component;
        Real driveShaftTorque{"driveShaftTorque", "Torque at the final drive, negative when driven [N.m]"};
        Real rearLeftTorque{"rearLeftTorque", "Torque on the left shaft, negative when driven [N.m]"};
        Real rearRightTorque{"rearRightTorque", "Torque on the right shaft, negative when driven [N.m]"};
    } summary{"summary"};
    Real inputTorque{"transmissionFlange.flange.tau", "Torque on the propshaft [N.m]"};
    Real leftHubTorque{"wheelHub_3.flange.tau", "Torque at the left hub [N.m]"};
    Real rightHubTorque{"wheelHub_4.flange.tau", "Torque at the right hub [N.m]"};
    Real mountTorque{"drivelineMount.t[2]", "Torque of the chassis on the final drive [N.m]"};

    // The wheels start at v_start, with the reciprocal of their radius.
    void dependentParameters(double v_start, double reciprocalRadius, const World& world);

    // The propshaft turns as the rear wheels do.
    void move(const Real& leftWheel, const Real& rightWheel);
    // Does for the angles what move does for the speeds. The two must use the same formula, or the
    // angle would drift away from its own derivative.
    void place(const Real& leftWheel, const Real& rightWheel);
    void show(const Frame& chassis, const FrameAcceleration<double>& ofChassis);

    // der_w of output shaft and rear wheels. driveShaftTorque is negative when the engine drives.
    template <class T> DrivelineTorques<T> accelerate(const T& driveShaftTorque, const T& outputShaft,
                                                      const T& leftWheel, const T& rightWheel);
};

// With a ratio of 3, a bias of 1 and -100 N.m at the final drive, the carrier gets 300 N.m, each
// shaft -150 N.m and the mount -100 + 300 = 200 N.m. Results go through store, so a call also
// overwrites the displayed variables with its values, even when the accelerations are only a
// trial.
template <class T> DrivelineTorques<T> Driveline::accelerate(const T& driveShaftTorque, const T& outputShaft,
                                                             const T& leftWheel, const T& rightWheel) {
    const double ratio = rearDifferential.finalDriveGear.idealRatio;
    // The right shaft's part of the carrier torque; the left one gets bias times as much. The two
    // parts add up to 1.
    const double bias = rearDifferential.differentialTorqueBias, share = 1 / (1 + bias);

    const T drive = store(summary.driveShaftTorque, driveShaftTorque);
    const T carrier = store(rearDifferential.carrierTorque, -ratio * drive);
    const T right = store(summary.rearRightTorque, -share * carrier);
    // Derived from the right torque, so that left and right together cancel the carrier torque for
    // any bias.
    const T left = store(summary.rearLeftTorque, bias * right);
    const double direction = signOf(rearDifferential.finalRatio);
    const T mount = store(mountTorque, direction * drive - left - right);

    // Uses the weights that move gives to the speeds; other weights would break the balance of
    // power.
    const T der_w = store(rearDifferential.carrier.der2, share * (bias * leftWheel + rightWheel));
    const T input = rearPropshaft.J * store(rearPropshaft.w.der, outputShaft) - drive;
    // The last value is zero when the output shaft turns as the wheels demand: wheels at 10 rad/s2
    // and a ratio of 3 need 30 rad/s2.
    return {store(inputTorque, input), store(leftHubTorque, rearLeftShaft.J * leftWheel + left),
            store(rightHubTorque, rearRightShaft.J * rightWheel + right), mount, ratio * der_w - outputShaft};
}
