/*
 * Describes the rim twice: as a rotating body with mass on the hub, and as a picture made of a
 * pipe and five boxes. Rim takes its values from the wheel and passes what is drawn on to
 * RimVisualiser. The shapes are tied to fields of the visualiser when they are constructed, so
 * later changes of these fields need no further call to a shape. The order of the fields matters
 * for this, because members are constructed as they are declared.
 */
#pragma once
#include "mechanics/fixed_translation.h"
#include "mechanics/hinge_shape.h"
#include "mechanics/orientation_rates.h"
#include "mechanics/rotating_body.h"
#include "mechanics/shape.h"

struct Wheel;

// The rim as it is drawn: a ring and five spokes.
struct RimVisualiser : Component {
    // Only a reference to place is kept, so the vector must outlive the visualiser.
    RimVisualiser(const Name& name, bool left, const RealVector& place);
    const RealVector& place;    // of the wheel, resolved in world frame

    // given
    Boolean leftWheel;
    // The ring's length, the spokes' width and the frame from axes all follow this direction.
    RealVector n{"n", "Hub axis of rotation resolved in ISO coordinate system [1]", parameter(1, 0, 0)};
    // A constant, since the arrays of spokes, angles and directions below have five places, as
    // have the loops that fill them. Another number has to be changed in all of them.
    Integer numberOfSpokes{"numberOfSpokes", "Number of spokes", constant(5)};
    Real spokeHeight{"spokeHeight", "Thickness of spokes [m]", parameter(0.03)};
    // A share of the wheel's width, not a length: with a width of 0.2 the default makes spokes 0.1
    // wide.
    Real spokeWidth{"spokeWidth", "Width of spokes per width of rim [1]", parameter(0.5)};
    // Given without a sign. The side of the wheel decides in which direction along n it counts.
    Real spokeOffset{"spokeOffset", "Place of spokes outside the rim's middle per width of rim [1]",
                     parameter(0.25)};
    // With 0.9 the wall of the ring takes up a tenth of the radius.
    Real ringDiameter{"ringDiameter", "Inner diameter of the ring per outer diameter [1]", parameter(0.9)};
    Real ringReflection{"ringReflection", "Reflection of ambient light by the ring", parameter(0.0)};
    // This and radiusRim come from Rim::dependentParameters, which must set them before it calls
    // sizes.
    Real width{"width", "Wheel width [m]"};
    Real radiusRim{"radiusRim", "Radius of rim [m]"};
    Colour colour{"colour", "Colour of rim"};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light"};

    // computed
    RealVector n_x{
        "n_x", "Unit vector across the axis, in the plane of x and y [1]", {computed(), computed(), 0}};
    RealVector n_z{"n_z", "Vector across n_x and the axis [1]"};
    // Set by axes from n_x and n_z. It only serves to spread the spokes; the shapes turn with
    // frame.
    RealOrientation R{"R"};
    RealOrientation frame{"frame.R"};    // turns with the wheel
    FrameRates rates{"frame.R"};
    RealVector z_a{Label("frame.R.w").der(1), frameTurning};
    RealVector r_shape{"rim.r_shape", "Vector from frame_a to shape origin, resolved in frame_a [m]"};
    Real rimWidth{"rim.width", "Width of shape [m]"};
    Real rimHeight{"rim.height", "Height of shape [m]"};
    Real rimExtra{"rim.extra", "Inner diameter per outer diameter [1]"};
    // Stands behind the fields that it refers to. Its length runs along the axis, so it is the
    // wheel's width, while its width and height are both the diameter.
    FreeShape rim{"rim.vis",
                  {place, frame},
                  {.type = "pipe",
                   .lengthDirection = sameAs(n),
                   .widthDirection = constant(0, 0, 1),
                   .r_shape = sameAs(r_shape),
                   .length = sameAs(width),
                   .width = sameAs(rimWidth),
                   .height = sameAs(rimHeight),
                   .extra = sameAs(rimExtra)},
                  {sameAs(colour), sameAs(ringReflection)}};
    // A box from the hub outwards, as long as the rim's radius. The shape is the last member
    // because it is tied to the three fields before it.
    struct Spoke : Component {
        Spoke(const Name& name, const RimVisualiser& rim);
        Real width{"width", "Width of shape [m]"};
        RealVector r_shape{"r_shape", "Vector from frame_a to shape origin, resolved in frame_a [m]"};
        RealVector lengthDirection{"lengthDirection", "Vector from the hub to the rim [1]"};
        FreeShape vis;
    };
    // Each spoke gets this visualiser while that is still under construction, and uses its place,
    // frame, n, radius, height and colours. These have to be declared above.
    Several<Spoke, 5> spokes{"spokes", *this};
    Reals<5> gamma{"gamma", "Angles of the spokes [rad|deg]", spokeAngles()};
    Reals<5, 3> spokesDirection{"spokesDirection", "Vectors from the hub along the spokes [1]"};

    // Comes before sizes, which reads R.
    void axes();
    void sizes();

private:
    static std::array<Given, 5> spokeAngles();
};

// The rim turns on the hub. What of the tyre is not its belt turns with it and counts as its mass.
struct Rim : Component {
    // Keeps a reference to the wheel, which must outlive the rim.
    Rim(const Name& name, const Wheel& wheel);
    const Wheel& wheel;

    Settled settled;
    // Not among the values that dependentParameters derives, unlike the fields from width to I_yy.
    Real w_start{"w_start", "Initial angular velocity [rad/s]"};
    Real width{"width", "Wheel width [m]"};
    Real rRim{"rRim", "Radius of rim [m]"};
    Real m{"m", "Mass [kg]"};
    Real I_xx{"I_xx", "Moment of inertia about the axis [kg.m2]"};
    Real I_yy{"I_yy", "Moment of inertia across the axis [kg.m2]"};

    // displayed
    Displayed displayed;
    Colour colour{"colour", "Colour of rim"};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light"};

    // components
    Moving moving;
    RimVisualiser visualiser;
    // A bar within a bar. Both span the same vector, offset.r, which is zero by default, so the
    // rim then sits at the hub without a shift.
    struct Offset : Bar {
        explicit Offset(const Name& name) : Bar(name, {.r = parameter(0.0)}) {}
        Bar fixedTranslation{"fixedTranslation"};
    } offset{"offset"};
    HingeShape revolute{"revolute"};
    RealOrientation R_rel{"revolute.R_rel"};    // against its carrier
    // By default the centre of mass lies on the axis and the products of inertia are zero, so the
    // body is balanced. The two moments I_xx and I_yy then describe it.
    SpinningBody mass{"mass", {.r_CM = parameter(0.0), .products = parameter(0.0)}};

    // Reads the wheel's masses, sizes and colours, so these must stand before the call.
    void dependentParameters();
};
