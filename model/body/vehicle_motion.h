/*
 * Holds the free motion of the chassis against a start point fixed on the road: three slides,
 * three hinges, the ground point and the frames in between. The states are the distance or angle
 * of each joint and its speed, while the frame of the chassis and its rates are written through
 * references. dependentParameters() comes before startValues(), and for a given state place()
 * comes before move() and applyForces() before showTorques(). Members declared with sameAs() are
 * further names for a value held elsewhere.
 */
#pragma once
#include "mechanics/cut_load.h"
#include "mechanics/fixed_rotation.h"
#include "mechanics/fixed_translation.h"
#include "mechanics/frame.h"
#include "mechanics/hinge_shape.h"
#include "mechanics/moving_point.h"
#include "mechanics/orientation_rates.h"
#include "road/ground_coordinates.h"

// Place on the road from which the motion is measured, turned as the road is there. It does not move.
struct StartPoint : FixedRotation {
    // The base gets computed() throughout, as place() takes the axes from the road and not from
    // parameters.
    explicit StartPoint(const Name& name) : FixedRotation(name, computed(), computed(), computed()) {}

    Settled settled;
    RealVector r{"r", "Position of the start point, resolved in world frame [m]"};

    // displayed
    Displayed displayed;
    // Constant at the world's origin, so the displayed shape reaches from there to the start
    // point.
    RealVector r_shape{"r_shape", "Vector to shape origin, resolved in world frame [m]", constant(0)};
    RealVector lengthDirection{"lengthDirection", "Vector in length direction of shape [1]"};
    Real length{"length", "Length of shape [m]"};

    void place(const Road& road, double s, double w);
    void sizes(const World& world);
};

struct Vehicle;

// The chassis moves freely against the start point: up, forward and sideways along its axes, then about the
// vertical axis, the longitudinal one and the lateral one.
struct VehicleMotion : Component {
    // Keeps references, so the frame and its rates have to outlive this object.
    VehicleMotion(const Name& name, Frame& chassisFrame, FrameRates& rates)
        : Component(name), chassisFrame(chassisFrame), rates(rates) {}
    Frame& chassisFrame;
    FrameRates& rates;    // of the chassis

    // given
    Real s_start{"s_start", "Initial position along the road [m]"};
    Real w_start{"w_start", "Initial position across the road [m]"};
    Real v_start{"v_start", "Initial longitudinal velocity relative to the road [m/s]"};
    Real h_start{"h_start", "Initial height above the road [m]", parameter(0.25)};
    Real roll_start{"roll_start", "Initial roll angle to the road [rad|deg]", parameter(0)};
    Real pitch_start{"pitch_start", "Initial pitch angle to the road [rad|deg]", parameter(0)};
    Real yaw_start{"yaw_start", "Initial yaw angle to the heading of the road [rad|deg]", parameter(0)};
    // One axis number from 1 to 3 for each turn; the default asks for angles about x, y and z in
    // this order.
    IntegerVector sequence{"relativeAngles.sequence", "Axes of the angles to the road",
                           parameter(1, 2, 3, {.min = 1, .max = 3})};

    struct Translation : Component {
        // The kind and start of both states come from outside, since the slides differ in which of
        // the two startValues() sets.
        Translation(const Name& name, const Given& s, const Given& v)
            : Component(name),
              s("s", "Distance from the start point [m]", s),
              v("v", "Velocity along the axis [m/s]", v) {}
        RealWithDer s, v;
        Real f_constant{"constantForce.f_constant", "External force along the axis [N]", parameter(0)};
        Real boxWidth{"boxWidth", "Width of prismatic joint box [m]"};
        Real boxHeight{"boxHeight", "Height of prismatic joint box [m]"};
    };
    struct Rotation : HingeShape {
        using HingeShape::HingeShape;
        Moving moving;
        RealWithDer phi{"phi", "Rotation angle [rad|deg]", state()};
        RealWithDer w{"w", "Angular velocity about the axis [rad/s]", state(0)};
        Real tau_constant{"constantTorque.tau_constant", "External torque about the axis [N.m]",
                          parameter(0)};
        // externalLoads() fills the components known from the parameters alone; applyForces()
        // completes the force and the remaining torques that depend on the angles.
        CutLoad cut{"frame_b"};    // the chassis feels the opposite

        // Built anew from phi and w at each call, so it follows the states at once. The axis is a
        // unit vector, such as (0, 0, 1) for the yaw.
        Orientation about(const Vector& axis) const { return planarRotation(axis, phi, w); }
    };
    // state() without a number marks what startValues() sets. Forward and sideways that is the
    // speed, with the distance starting at 0; for prismatic_z it is the height, with the speed
    // starting at 0.
    Translation prismatic_x{"prismatic_x", state(0), state()};
    Translation prismatic_y{"prismatic_y", state(0), state()};
    Translation prismatic_z{"prismatic_z", state(), state(0)};
    Rotation revolute_x{"revolute_x"};
    Rotation revolute_y{"revolute_y"};
    Rotation revolute_z{"revolute_z"};
    struct Ground : GroundCoordinates {
        explicit Ground(const Name& name)
            : GroundCoordinates(name, {2, 19, Demand::auxiliaries},
                                {.w = "normal.w",
                                 .z = "groundCoordinates.z_int",
                                 .s = "normal.s",
                                 .rG_0 = "groundCoordinates.rG_0",
                                 .n_z = "groundCoordinates.n_z",
                                 .n_x_Contact = "groundCoordinates.n_x_Contact",
                                 .n = "groundCoordinates.n"}) {}
        static constexpr const char* normal = "Normal of the road, resolved in world frame [1]";
        // Both are further labels of the base's n_z, which is built before them.
        RealVector normalOfAxes{"transformationMatixFrom_nxy.n_z", normal, sameAs(n_z)};
        RealVector normalAtPosition{"positionGround.n_z", normal, sameAs(n_z)};
        // heightAboveRoad() fills it with the normalised y axis of the chassis.
        RealVector e_spin{"groundCoordinates.e_spin",
                          "Lateral axis of the chassis, resolved in world frame [1]"};
    } groundCoordinates{"groundCoordinates"};

    Real height{"summaryMotion.z", "Height of the chassis above the road, along its normal [m]"};
    // Being a cross product with the normal, it lies in the plane of the road even when the car
    // pitches or rolls.
    RealVector ahead{"groundCoordinates.transformationMatixFrom_nxy.n_x",
                     "Direction of the car along the road, resolved in world frame [1]"};
    RealMatrix roadAxes{"groundCoordinates.transformationMatixFrom_nxy.T",
                        "Transformation matrix from world frame to the road [1]"};
    RealMatrix againstRoad{"relativeAngles.T", "Transformation matrix from the road to the chassis [1]"};
    RealVector angles{"relativeAngles.angles", "Angles to the road about the axes of the sequence [rad|deg]"};

    Bar fixed{"fixed", {.r = constant(0), .r_shape = parameter(0.0)}};    // at the origin of the world
    StartPoint toStartPoint{"toStartPoint"};
    // Refers to toStartPoint and so has to be declared after it, as members are built in the order
    // of their declaration.
    RealVector r0_start{"r0_start", "Position of the start point, resolved in world frame [m]",
                        sameAs(toStartPoint.r)};
    // The unit matrix until dependentParameters() copies the start point's rotation into it.
    RealMatrix startFrame{"toStartPoint.frame_b.R.T",
                          "Transformation matrix from world frame to local frame",
                          {initially(1), initially(0), initially(0)},
                          {initially(0), initially(1), initially(0)},
                          {initially(0), initially(0), initially(1)}};

    // joints and the frames between them, which only results need
    struct Turning : RealOrientation {
        using RealOrientation::RealOrientation;
        // Belongs to the present T and w, so a new orientation should come in through move(),
        // which sets them together.
        RealMatrix der{Label("T").der(1), frameAxes};

        void move(const Orientation& R) {
            // The base's operator is named in full because the assignment that this struct gets
            // for itself hides it.
            RealOrientation::operator=(R);
            der = derivative(R.T, R.w);
        }
    };
    Turning yaw{"revolute_z.R_rel"}, roll{"revolute_x.R_rel"}, pitch{"revolute_y.R_rel"};
    Turning beforeRoll{"revolute_x.frame_a.R"}, behindRoll{"revolute_x.frame_b.R"};

    // of the joints' frames, only what is not told by others
    struct SecondDerivatives : Component {
        using Component::Component;
        // row("revolute_z.R_rel.T", 1) is the label for the second derivative of the first row of
        // that matrix.
        static constexpr Label row(const char* name, int i) { return Label(name).der(2).element(i); }
        // A yaw changes neither the third row nor the third column, so elements 1 and 2 of the
        // first two rows cover it.
        Elements<1, 2> revolute_z_x{row("revolute_z.R_rel.T", 1), frameAxes};
        Elements<1, 2> revolute_z_y{row("revolute_z.R_rel.T", 2), frameAxes};
        Elements<2, 3> beforeRoll_x{row("revolute_x.frame_a.R.T", 1), frameAxes};
        Elements<2, 3> beforeRoll_y{row("revolute_x.frame_a.R.T", 2), frameAxes};
        // Holds minus the sine and the cosine of the roll, differentiated twice; nameJoints()
        // derives the second row from them.
        Elements<2, 3> revolute_x_z{row("revolute_x.R_rel.T", 3), frameAxes};
        Elements<2, 3> behindRoll_z{row("revolute_x.frame_b.R.T", 3), frameAxes};
        RealVector behindRoll_w{Label("revolute_x.frame_b.R.w").der(1), frameTurning};
        // Element 2 is left out because it stays zero in a turn about y.
        Elements<1, 3> revolute_y_z{row("revolute_y.R_rel.T", 3), frameAxes};
    } der2{""};
    // The points after the slide up and after the one forward. The sideways slide ends at the
    // chassis' origin and needs no point of its own.
    MovingPoint lifted{"prismatic_x.frame_a.r_0"}, driven{"prismatic_x.frame_b.r_0"};
    // accelerate() below hands it on, so it has to be filled before show().
    RealVector z_a{"z_a", "Angular acceleration of the chassis, resolved in its frame [rad/s2]"};

    // torques on the way from the start point to the yaw joint, resolved in the start point's axes
    RealVector torqueAtStart{"toStartPoint.frame_b.t", cutTorque};
    RealVector forceAtStart{"toStartPoint.frame_b.f", cutForce};
    CutLoad cutAtOrigin{"toStartPoint.frame_a"};
    // The lever of a slide adds no torque along that slide, so neighbouring frames share this
    // component up to its sign. It is stored once: the x element of prismatic_x stands at frame_a
    // and is missing at frame_b.
    Elements<1, 2> torque_x_a{"prismatic_x.frame_a.t", cutTorque};
    Elements<2, 3> torque_x_b{"prismatic_x.frame_b.t", cutTorque};
    Elements<1> torque_y_b{"prismatic_y.frame_b.t", cutTorque};

    // parameters
    void dependentParameters(const Vehicle& vehicle, const Road& road, const World& world);
    void externalLoads();

    void startValues(const Road& road);
    // Sets position and matrix from the distances and angles; move() then adds the velocities and
    // hands the rates the matrix set here.
    void place();
    void move();
    // Starts from the torque components that externalLoads() has put into the cuts.
    void applyForces();    // from the road over the joints to the chassis
    void showTorques();    // of the joints in front of the yaw angle
    // a_0 is resolved in the world's axes and gets turned into those of the start point.
    void changeStates(const Vector& a_0);
    void watch(ModelCallArguments& call, const Road& road);
    void anglesToRoad();
    void heightAboveRoad();
    void moveJoints();    // for the results
    void show();
    // Concerns the chassis' rates alone; the free accelerate(), which takes the joints'
    // accelerations, fills the hinges' w.der and der2.
    void accelerate() { rates.accelerate(chassisFrame.R, z_a); }
    void nameJoints(const RealVector& a_0) const;

private:
    void nameSlides(const RealVector& a_0) const;
    void nameHinges(const RealVector& a_0) const;
    // For an auxiliary that needs a value before it is first computed, as the elements of
    // startFrame do.
    static constexpr Given initially(double value) { return Given(Kind::auxiliary, value); }
};
