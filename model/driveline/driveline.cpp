/*
 * Carries the motion of the rear wheels through the differential and final drive to the propshaft,
 * and draws the torque on the mount as an arrow. dependentParameters comes first, as it sets the
 * ratio and bias that place and move use. show comes after accelerate, which leaves the
 * mountTorque that the arrow displays.
 */
#include "driveline/driveline.h"
#include "dsmodel/guards.h"
#include "mechanics/kinematics.h"

void Driveline::dependentParameters(double v_start, double reciprocalRadius, const World& world) {
    ratio_start = rearDifferential.finalRatio;
    // At 30 m/s with a reciprocal radius of 3 per metre and a ratio of 3, the propshaft starts at
    // 270 rad/s.
    w_start = reciprocalRadius * v_start * ratio_start;
    rearDifferential.dependentParameters(world);
    rearDiffTranslation.span(rearDiffTranslation.r, world);
}

void RearDifferential::dependentParameters(const World& world) {
    differentialTorqueBias = torqueBias;
    finalDriveGear.ratio = finalRatio * sourceSign;
    finalDriveGear.lossTable = lossTable;
    finalDriveGear.fixedTemperature = finalDriveGear.T;
    // Has to follow the line that sets ratio. Left unset, it would spoil place, move and
    // accelerate, which all use idealRatio.
    finalDriveGear.idealRatio = finalDriveGear.ratio;

    Nm_to_m = world.defaultNm_to_m;
    torque.Nm_to_m = Nm_to_m;
    diameter = world.defaultArrowDiameter;
    // The arrow reads diameter through a reference, so the diameter must be set by now.
    torque.sizes();
}

// The speeds have the weights of the torques, so that the differential keeps the power.
static double ofCarrier(const Real& bias, const Real& left, const Real& right) {
    // With a bias of 3 and wheels at 40 and 60 the carrier gets (3 * 40 + 60) / 4 = 45; with a
    // bias of 1 it gets the mean, 50. A bias of -1 would make the divisor zero.
    return divide(bias * left + right, 1 + bias, Expression("%1*%2+%3", bias, left, right),
                  Expression("1+%1", bias));
}
void Driveline::move(const Real& leftWheel, const Real& rightWheel) {
    RearDifferential& d = rearDifferential;
    d.carrier.der = ofCarrier(d.differentialTorqueBias, leftWheel, rightWheel);
    rearPropshaft.w = d.finalDriveGear.idealRatio * d.carrier.der;
}
void Driveline::place(const Real& leftWheel, const Real& rightWheel) {
    RearDifferential& d = rearDifferential;
    d.carrier = ofCarrier(d.differentialTorqueBias, leftWheel, rightWheel);
    rearPropshaft.phi = d.finalDriveGear.idealRatio * d.carrier;
}

// Torque arrow

static ShapeGiven alongTorque(const char* type) {
    return {.type = type, .lengthDirection = {0, computed(), 0}};
}
// Serves both heads, which therefore always have the same size.
ShapeGiven TorqueArrow::headShape() const {
    ShapeGiven head = alongTorque("cone");
    head.length = sameAs(headLength);
    head.width = head.height = sameAs(headWidth);
    return head;
}
static ShapeGiven lineShape(const TorqueArrow& arrow) {
    ShapeGiven line = alongTorque("cylinder");
    line.r_shape = {computed(), sameAs(arrow.t_in_m), computed()};    // the whole arrow names them
    line.length = sameAs(arrow.arrowLength);
    line.width = line.height = sameAs(arrow.diameter);
    return line;
}
TorqueArrow::TorqueArrow(const Name& name, const Frame& mount, const Real& diameter, const Colour& color)
    : Component(name),
      mount(mount),
      diameter(diameter),
      color(color),
      arrowLine("arrow.arrowLine", mount, lineShape(*this), {sameAs(color), sameAs(specularCoefficient)}),
      arrowHead1("arrow.arrowHead1", {head_1, mount.R}, headShape(),
                 {sameAs(color), sameAs(specularCoefficient)}),
      arrowHead2("arrow.arrowHead2", {head_2, mount.R}, headShape(),
                 {sameAs(color), sameAs(specularCoefficient)}) {}

void TorqueArrow::sizes() {
    headWidth = modelMax(0, diameter * widthOfHead);
    // The arrow has no length until point gets a torque, but turn already gives the shapes a
    // direction.
    t_in_m = 0;
    turn();
}
void TorqueArrow::turn() {
    arrowLine.r_shape.x = arrowLine.r_shape.z = 0;
    for (Shape* shape : {&arrowLine, &arrowHead1, &arrowHead2}) {
        shape->lengthDirection.y = -t_in_m;
        // Reads the direction that was just set, so it comes after it.
        shape->findAxes();
    }
}

// With 1000 N.m/m, 500 N.m and a diameter of 0.02 m the arrow is 0.5 m long: 0.38 m of line, then
// heads of 0.08 m that start at 0.38 and 0.42 m. The second one thus ends at 0.5 m, at the mount.
// When the torque is too small for the heads, the line gets length 0 and the heads shrink to the
// arrow's length.
void TorqueArrow::point(double torque) {
    t_in_m = reciprocal(Nm_to_m) * torque;
    const double length = std::fabs(t_in_m);
    headLength = modelMax(0, modelMin(length, diameter * lengthOfHead));
    arrowLength = modelMax(0, length - diameter * lengthOfHeads);
    turn();
    const Vector tail = mount.r_0 + t_in_m * mount.R.T.e_y;
    // A positive torque puts the tail on the positive y side, so the arrow runs back along
    // negative y. Near zero the sign says nothing, and the x axis stands in.
    const Vector along = length < 1e-10 ? mount.R.T.e_x : std::copysign(1, -t_in_m) * mount.R.T.e_y;
    head_1 = tail + arrowLength * along;
    head_2 = tail + (arrowLength + headLength / 2) * along;
}

void Driveline::show(const Frame& chassis, const FrameAcceleration<double>& ofChassis) {
    // Must precede point, which starts the arrow from this position.
    rearDifferential.differentialMount.r_0 = position(chassis, rearDiffTranslation.r);
    rearDifferential.differentialMount.r_0.der = velocity(chassis, rearDiffTranslation.r);
    store(rearDifferential.mountAcceleration, acceleration(chassis, ofChassis, rearDiffTranslation.r));
    rearDifferential.torque.point(mountTorque);
}
