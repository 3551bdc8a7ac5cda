#pragma once
#include "mechanics/rigid_body.h"
#include "mechanics/shape.h"
#include "mechanics/two_rod_loop.h"

// Ball around the origin of what carries it.
struct Ball : Shape {
    Ball(const Name& name, const Carrier& carrier, const Real& diameter, const Paint& paint);
    const Real& diameter;
    void centre() { r_shape.x = -0.5 * diameter; }
};

// Pin of a revolute joint.
struct HingePin : Shape {
    HingePin(const Name& name, const Carrier& carrier, const RealVector& e, const Real& length,
             const Real& diameter, const Paint& paint);
    const RealVector& e;
    void centre() { r_shape = -0.5 * length * e; }
};

// A revolute joint bears the colour of its pin.
void namePaint(const Name& joint, const Shape& pin);

// A ball at the centre of mass, on a rod from frame_a.
struct BodyShapes : Component {
    BodyShapes(const Name& name, const RigidBody& body, const Paint& paint);
    const RigidBody& body;
    Shape cylinder, sphere;

    Painted painted;

    void sizes();
};

// What carries the joints of a loop: rod 1 starts in the first frame, the revolute joint turns the second one
// against the third one. Rod 2 turns with it, up to its shim.
struct LoopFrames {
    const RealOrientation& start;
    const Frame& turning;
    const RealOrientation& base;
    const RealVector& rod2End;
};

struct LoopShapes : Component {
    LoopShapes(const Name& name, TwoRodLoop& loop, const LoopFrames& frames, const RealVector& nAdjust_1);
    TwoRodLoop& loop;

    // the shims of both rods
    Colour shimColour{"rod2Adjustment.color", "Color of shape", loop.look(155, 155, 155)};
    Colour collarColour{"rod1Shape1.color", "Color of shape", loop.look(0, 128, 255)};
    Real collarWidth{"rod1Shape1.width", "Width of shape [m]", loop.look(0.03)};
    Real collarHeight{"rod1Shape1.height", "Height of shape [m]", loop.look(0.03)};

    HingePin revolute;
    Shape rod2, rod2Adjustment;
    Ball joint1, joint2;
    Shape rod1Shape, rod1Shape1;

    void sizes();

private:
    void nameJoints(const LoopFrames& frames);
    void nameLooksOfParts();
};
