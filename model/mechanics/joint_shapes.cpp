/*
 * Builds the shapes that show a loop of two rods with its joints and shims, and a body as a rod
 * with a ball at its centre of mass. The constructors tie most looks to quantities of the
 * mechanics through sameAs(). What has to be calculated is left to centre() and to both sizes()
 * methods, which need the diameters, lengths and axes to be set before. LoopShapes also gives
 * further names to looks, joints and connectors of the parts.
 */
#include "mechanics/joint_shapes.h"
#include "dsmodel/guards.h"
#include "mechanics/connector.h"

// A sphere begins at r_shape and extends along its length, here the x axis. So only x is computed:
// for a diameter of 0.04, centre() sets it to -0.02, while y and z stay 0.
Ball::Ball(const Name& name, const Carrier& carrier, const Real& diameter, const Paint& paint)
    : Shape(name, carrier,
            {.type = "sphere",
             .r_shape = {computed(), 0, 0},
             .length = sameAs(diameter),
             .width = sameAs(diameter),
             .height = sameAs(diameter)},
            paint),
      diameter(diameter) {}

// The pin extends along e, which may point anywhere, so all three elements of r_shape are
// computed. An axis of {0, 1, 0} and a length of 0.1 make centre() set {0, -0.05, 0}.
HingePin::HingePin(const Name& name, const Carrier& carrier, const RealVector& e, const Real& length,
                   const Real& diameter, const Paint& paint)
    : Shape(name, carrier,
            {.type = "cylinder",
             .lengthDirection = sameAs(e),
             .r_shape = computed(),
             .length = sameAs(length),
             .width = sameAs(diameter),
             .height = sameAs(diameter)},
            paint),
      e(e) {}

void namePaint(const Name&, const Shape& pin) {
    alsoCopied("cylinderColor", "Colour of cylinder representing the joint axis", pin.color);
    alsoCopied("specularCoefficient", "Reflection of ambient light", pin.specularCoefficient);
    alsoNamed("animation", "=true if it is shown", true);
}

// The cylinder gets no length and the ball no x here, as both are set in sizes(). The ball's y and
// z can follow the centre of mass directly, because the ball is shifted along x only.
BodyShapes::BodyShapes(const Name& name, const RigidBody& body, const Paint& paint)
    : Component(name),
      body(body),
      cylinder("cylinder", body.frame_a,
               {.type = "cylinder",
                .lengthDirection = sameAs(body.r_CM_a),
                .width = sameAs(body.cylinderDiameter),
                .height = sameAs(body.cylinderDiameter)},
               paint),
      sphere("sphere", body.frame_a,
             {.type = "sphere",
              .r_shape = {computed(), sameAs(body.r_CM_a.y), sameAs(body.r_CM_a.z)},
              .length = sameAs(body.sphereDiameter),
              .width = sameAs(body.sphereDiameter),
              .height = sameAs(body.sphereDiameter)},
             paint),
      painted("cylinderColor", paint) {
    alsoCopied("sphereColor", "Colour of shape", painted.colour);
}

// These two values are results of a calculation and not a single quantity to refer to, so they
// have to be set again when the body's dimensions change.
void BodyShapes::sizes() {
    cylinder.length = body.cylinderLength();
    // The ball begins one radius before the centre of mass: x = 0.3 and a diameter of 0.1 give
    // 0.25.
    sphere.r_shape.x = body.r_CM_a.x - body.sphereDiameter / 2;
}

// Joints and shims share the reflection of rod 1, whatever their colour.
static Paint withReflection(const GivenVector& colour, const TwoRodLoop& loop) {
    return {colour, sameAs(loop.rod1Colours.specularCoefficient)};
}
static Paint jointPaint(const TwoRodLoop& loop) {
    return withReflection(sameAs(loop.rod1Colours.sphereColour), loop);
}

// Rod 2, its shim and the second ball have the axes of the turning frame, whereas rod 1 and its
// shim have those of frame_ia. The pin takes its place from the turning frame but its axes from
// the base. Without ownLooks, rod 2 begins at the origin of its frame. The colours and sizes of
// the shims are declared ahead of the shapes, so they exist when the shapes are tied to them.
LoopShapes::LoopShapes(const Name& name, TwoRodLoop& loop, const LoopFrames& frames,
                       const RealVector& nAdjust_1)
    : Component(name),
      loop(loop),
      revolute("revolute.cylinder", {frames.turning.r_0, frames.base}, loop.revolute.e,
               loop.revolute.cylinderLength, loop.revolute.cylinderDiameter, jointPaint(loop)),
      rod2("rod2.shape", frames.turning,
           {.type = "cylinder",
            .lengthDirection = sameAs(loop.rod2.lengthDirection),
            .r_shape = loop.ownLooks ? sameAs(loop.rod2.r_shape) : constant(0),
            .length = sameAs(loop.rod2.length),
            .width = sameAs(loop.rod2.width),
            .height = sameAs(loop.rod2.height),
            .extra = copyOf(sameAs(loop.rod2.extra))},
           loop.rodPaint),
      rod2Adjustment("rod2Adjustment.shape", {frames.rod2End, frames.turning.R},
                     {.type = "cylinder",
                      .lengthDirection = computed(),
                      .r_shape = sameAs(loop.rod2AdjustmentPlace),
                      .length = sameAs(loop.fixedAdjustment_2),
                      .width = sameAs(loop.rod2AdjustmentWidth),
                      .height = sameAs(loop.rod2AdjustmentHeight)},
                     withReflection(sameAs(shimColour), loop)),
      joint1("joint1.vis", {loop.rod1.r0_a, frames.start}, loop.sphereDiameter, jointPaint(loop)),
      joint2("joint2.vis", {loop.rod1.r0_b, frames.turning.R}, loop.sphereDiameter, jointPaint(loop)),
      rod1Shape("rod1Shape.shape", loop.rod1.frame_ia,
                {.type = "cylinder",
                 .lengthDirection = sameAs(loop.rRod1_ia),
                 .length = sameAs(loop.rod1Shape.length),
                 .width = sameAs(loop.rod1Diameter),
                 .height = sameAs(loop.rod1Diameter),
                 .extra = copyOf(sameAs(loop.rod1Shape.extra))},
                loop.rodPaint),
      rod1Shape1("rod1Shape1.vis", {loop.rod1ShapeEnd, loop.rod1.frame_ia.R},
                 {.type = "cylinder",
                  .lengthDirection = sameAs(nAdjust_1),
                  .length = sameAs(loop.fixedAdjustment_1),
                  .width = sameAs(collarWidth),
                  .height = sameAs(collarHeight)},
                 withReflection(sameAs(collarColour), loop)) {
    rod2Adjustment.takeColour();    // known before a run
    rod1Shape1.takeColour();
    nameLooks("joint1", joint1);
    nameLooks("joint2", joint2);
    nameLooks("rod1Shape1", rod1Shape1, LookSizes::ownAndColour);
    nameLooksOfParts();
    nameJoints(frames);
}

// What the parts say of their shapes next to their sizes
void LoopShapes::nameLooksOfParts() {
    alsoCopied("revolute.n", "Axis of rotation, resolved in frame_a [1]", loop.n_b);
    namePaint("revolute", revolute);
    alsoNamed("rod1Shape1.length", "Length of shape [m]", loop.fixedAdjustment_1);
    // The names below are short because they belong to this one while it exists. It therefore
    // needs a variable, and names with a full path have to come before it.
    const Name shim("rod2Adjustment");
    alsoCopied("lengthDirection", "Vector in length direction of shape [1]", rod2Adjustment.lengthDirection);
    alsoCopied("widthDirection", "Vector in width direction of shape [1]", rod2Adjustment.widthDirection);
    alsoCopied("length", "Length of shape [m]", rod2Adjustment.length);
    alsoCopied("specularCoefficient", "Reflection of ambient light", rod2Adjustment.specularCoefficient);
    alsoNamed("animation", "=true if it is shown", true);
}

// The parts of both rods. Their shims lie between their ends and the joint of the rods.
void LoopShapes::nameJoints(const LoopFrames& f) {
    const UniversalSpherical& rod = loop.rod1;
    const Joint start(rod.r0_a, f.start), link(rod.frame_ia), joint(rod.r0_b, f.turning.R);
    // Takes the joint by value, so start, link and joint keep their state for the connectors that
    // follow.
    const auto free = [](Joint joint) { return joint.carriesNothing(); };
    connector("rod1.frame_a", Joint(f.start));
    connector("rod1.frame_b", Joint(f.turning.R));
    connector("joint1.frame_a", free(start));
    connector("joint2.frame_a", free(joint));
    connector("rod1Shape.frame_a", free(link));
    connector("rod1Shape.frame_b", free(Joint(rod.frame_ia.R)));
    connector("rod1Shape1.frame_a", free({loop.rod1ShapeEnd, rod.frame_ia.R}));

    const RevoluteWithLengthConstraint& hinge = loop.revolute;
    // Both sides of the hinge lie at the same place and differ only in their orientation.
    connector("revolute.frame_a", {f.turning.r_0, f.base});
    connector("revolute.frame_b", f.turning);
    alsoNamed("revolute.axis.phi", flangeAngle, hinge.phi);
    // The support does not turn, so hinge.phi is the whole angle between both flanges.
    alsoNamed("revolute.support.phi", flangeAngle, 0);

    // At the head is a ball joint; the torques further on have names already.
    const auto pulled = [&](const Joint& at) { return at.carries(rod.f_b).without(members::t); };
    // The same force rod.f_b passes through rod 2 and then its shim. At frame_a of each it is
    // taken as it is, at frame_b as the reaction.
    connector("rod2.frame_a", pulled(f.turning));
    connector("rod2.frame_b", pulled(Joint(f.turning.R)).reaction());
    connector("rod2Adjustment.frame_a", pulled({f.rod2End, f.turning.R}));
    // The torque is not left out here, unlike at the three connectors above.
    connector("rod2Adjustment.frame_b", joint.carries(rod.f_b).reaction());
}

// The pin and the balls are moved back by half their size, so the loop's axis, length and
// diameters must be up to date.
void LoopShapes::sizes() {
    revolute.centre();
    joint1.centre();
    joint2.centre();
    // The direction leads from the place of the shim to a second point and is not normalized here:
    // {0, 0, 0.3} less {0, 0, 0.1} gives {0, 0, 0.2}.
    rod2Adjustment.lengthDirection = loop.rod2AdjustmentAxis - loop.rod2AdjustmentPlace;
}
