/*
 * Works out where the chassis is and how it moves from three distances and three angles against a
 * start point on the road. dependentParameters() settles the start point and the given loads,
 * startValues() sets the states, and place(), move() and applyForces() then carry position,
 * velocity and force along the chain of joints. changeStates() turns the chassis' acceleration
 * back into derivatives of the slides. show() adds the angles to the road, the torques and the
 * frames in between, and relies on the earlier steps having run for the same state.
 */
#include "body/vehicle_motion.h"
#include "car.h"
#include "dsmodel/guards.h"

static constexpr Vector e_x{1, 0, 0}, e_y{0, 1, 0}, e_z{0, 0, 1};

void StartPoint::place(const Road& road, double s, double w) {
    const RoadPoint start = road.at(s, w);
    r = start.r_0;
    {
        const Running call(
            "Modelica.Mechanics.MultiBody.Frames.from_nxz(vehicle.motion.n_x, vehicle.motion.n_z)");
        // The heading is taken on the line w = 0 and the normal at the start point itself, so a
        // start beside that line uses the same heading.
        T = from_nxz(road.at(s, 0).along, start.n_z).T;
    }
    rotate();
}

void StartPoint::sizes(const World& world) {
    // Needs place() first, since r is read here. With a widthFraction of 0.1 and a length of 20,
    // width and height both become 2.
    lengthDirection = r - r_shape;
    length = shapeLength(r, r_shape);
    width = world.widthFraction * length;
    height = width;
}

void VehicleMotion::dependentParameters(const Vehicle& vehicle, const Road& road, const World& world) {
    s_start = vehicle.s_start;
    w_start = vehicle.w_start;
    v_start = vehicle.v_start;
    // The order counts: the start point must be placed before its sizes can be taken from r and
    // before its finished rotation is copied into startFrame.
    toStartPoint.place(road, s_start, w_start);
    toStartPoint.sizes(world);
    startFrame = toStartPoint.R_rel.T;
    externalLoads();

    fixed.span(fixed.r, world);
    for (Translation* joint : {&prismatic_x, &prismatic_y, &prismatic_z}) {
        joint->boxWidth = world.defaultJointWidth;
        joint->boxHeight = joint->boxWidth;
    }
    for (Rotation* joint : {&revolute_x, &revolute_y, &revolute_z}) joint->sizes(world);
}

// Each joint hands on the torques of the one that it carries.
void VehicleMotion::externalLoads() {
    // A turn leaves the component along its own axis unchanged, so pitch hands on y and roll hands
    // on x as they are. A torque of 10 about the pitch axis makes both revolute_y.cut.t.y and
    // revolute_x.cut.t.y -10. Each component has to be set before it is copied.
    revolute_y.cut.t.y = -revolute_y.tau_constant;
    revolute_x.cut.t.x = -revolute_x.tau_constant;
    revolute_x.cut.t.y = revolute_y.cut.t.y;
    revolute_z.cut.t.z = -revolute_z.tau_constant;
    revolute_z.cut.t.x = revolute_x.cut.t.x;
    revolute_z.cut.f.z = -prismatic_z.f_constant;
}

void VehicleMotion::startValues(const Road& road) {
    groundCoordinates.startValues(road);
    // Splits the speed along the start point's axes: 20 m/s at a yaw of 0.1 rad gives about 19.9
    // forward and 2.0 sideways. States not set in this method keep the start values of their
    // declarations.
    prismatic_x.v = v_start * std::cos(yaw_start);
    prismatic_y.v = v_start * std::sin(yaw_start);
    prismatic_z.s = h_start;
    revolute_x.phi = roll_start;
    revolute_y.phi = pitch_start;
    revolute_z.phi = yaw_start;
}

void VehicleMotion::place() {
    // The distances run along the start point's axes, so the transposed frame takes them to the
    // world. The rotations apply in the order start, yaw, roll, pitch; another order would give
    // another attitude for the same angles.
    const Vector way{prismatic_x.s, prismatic_y.s, prismatic_z.s};
    chassisFrame.r_0 = r0_start + transpose(startFrame) * way;
    chassisFrame.R.T =
        revolute_y.about(e_y).T * (revolute_x.about(e_x).T * (revolute_z.about(e_z).T * startFrame));
}

void VehicleMotion::move() {
    const Vector velocity{prismatic_x.v, prismatic_y.v, prismatic_z.v};
    chassisFrame.r_0.der = transpose(startFrame) * velocity;
    const Orientation roll = revolute_x.about(e_x), pitch = revolute_y.about(e_y);
    // Each rate is added in the frame behind its own joint, and the sum is turned on by the next.
    // At a roll of 90 degrees without pitch, a yaw rate of 1 appears as (0, 1, 0) in the chassis'
    // axes.
    chassisFrame.R.w = pitch.T * (roll.T * (revolute_z.w * e_z) + roll.w) + pitch.w;
    rates.move(chassisFrame.R);
}

void VehicleMotion::moveJoints() {
    const Matrix start = startFrame;
    lifted = r0_start + prismatic_z.s * start.e_z;
    lifted.der = prismatic_z.v * start.e_z;
    driven = lifted + prismatic_x.s * start.e_x;
    driven.der = lifted.der + prismatic_x.v * start.e_x;

    yaw.move(revolute_z.about(e_z));
    roll.move(revolute_x.about(e_x));
    pitch.move(revolute_y.about(e_y));
    // The start frame stands still, so the angular velocity is that of the yaw alone. behindRoll
    // builds on this matrix and must come after it.
    beforeRoll.move({yaw.T * start, yaw.w});
    behindRoll.move({roll.T * Matrix(beforeRoll.T), roll.T * yaw.w + roll.w});
}

// No joint holds a torque about its own axis but the one that is given there.
void VehicleMotion::applyForces() {
    const Matrix yaw = revolute_z.about(e_z).T, roll = revolute_x.about(e_x).T,
                 pitch = revolute_y.about(e_y).T;
    const Vector force{prismatic_x.f_constant, prismatic_y.f_constant, prismatic_z.f_constant};
    revolute_z.cut.f = -1 * (yaw * force);
    revolute_x.cut.f = roll * revolute_z.cut.f;
    revolute_y.cut.f = pitch * revolute_x.cut.f;

    // Solves the z row of the transposed roll matrix times the torque for its one unknown. At zero
    // roll e_y.z is 0 and e_z.z is 1, so the yaw joint's torque passes unchanged. e_z.z is the
    // cosine of the roll, which must not be zero.
    revolute_x.cut.t.z = (revolute_z.cut.t.z - roll.e_y.z * revolute_x.cut.t.y) / roll.e_z.z;
    revolute_y.cut.t = pitch * revolute_x.cut.t;
}

// The forces along the joints gain levers on their way.
void VehicleMotion::showTorques() {
    const Vector force{prismatic_x.f_constant, prismatic_y.f_constant, prismatic_z.f_constant};
    // This component was still open; it follows from turning the roll joint's torque back, so
    // applyForces() has to run first.
    revolute_z.cut.t.y = (transpose(revolute_x.about(e_x).T) * revolute_x.cut.t).y;
    const Vector yaw = store(torque_y_b, transpose(revolute_z.about(e_z).T) * revolute_z.cut.t);
    // The stored elements are a part, but the whole vector goes on to the next lever. A sideways
    // distance of 2 and an upward force of 10 give a cross product of (20, 0, 0).
    const Vector y = store(torque_x_b, yaw - cross(prismatic_y.s * e_y, force));
    const Vector x = y - cross(prismatic_x.s * e_x, force);
    store(torque_x_a, -1 * x);
    torqueAtStart = x - cross(prismatic_z.s * e_z, force);
    forceAtStart = -1 * force;
    const Load<double> atStart = Load<double>{forceAtStart, torqueAtStart}.behind(toStartPoint.R_rel.T);
    store(cutAtOrigin, -atStart.at(toStartPoint.r));
}

void VehicleMotion::changeStates(const Vector& a_0) {
    for (Translation* joint : {&prismatic_x, &prismatic_y, &prismatic_z}) joint->s.der = joint->v;
    for (Rotation* joint : {&revolute_x, &revolute_y, &revolute_z}) joint->phi.der = joint->w;
    const Matrix start = startFrame;
    // The start frame does not turn, so the acceleration need only be resolved along its axes. The
    // hinges' w.der is not set here but by the free accelerate() of the chassis mechanics.
    const Vector a = start * a_0;
    prismatic_x.v.der = a.x;
    prismatic_y.v.der = a.y;
    prismatic_z.v.der = a.z;
    store(lifted.der2, a.z * start.e_z);
    store(driven.der2, a.z * start.e_z + a.x * start.e_x);
}

void VehicleMotion::watch(ModelCallArguments& call, const Road& road) {
    groundCoordinates.find(call, road, chassisFrame.r_0, chassisFrame.R.T.e_y);
}

void VehicleMotion::show() {
    // Reads the normal of the road, so watch() must have found the ground point before.
    anglesToRoad();
    heightAboveRoad();
    showTorques();
    moveJoints();
    accelerate();
}

void VehicleMotion::heightAboveRoad() {
    height = groundCoordinates.distance(chassisFrame.r_0);
    groundCoordinates.e_spin = normalize(chassisFrame.R.T.e_y);
}

void VehicleMotion::anglesToRoad() {
    const Vector n_z = groundCoordinates.n_z;
    // Lateral axis times normal points forward: (0, 1, 0) and (0, 0, 1) give (1, 0, 0).
    ahead = cross(chassisFrame.R.T.e_y, n_z);
    {
        const Running call("Modelica.Mechanics.MultiBody.Frames.TransformationMatrices.from_nxz(%1, "
                           "%2.transformationMatixFrom_nxy.n_z)",
                           ahead, groundCoordinates);
        roadAxes = TransformationMatrices::from_nxz(ahead, n_z);
    }
    againstRoad = chassisFrame.R.T * transpose(roadAxes);
    const Running call(
        "Brakmor.Mechanics.MultiBody.Frames.TransformationMatrices.axesRotationsAngles(%1.relativeAngles.T, %2, 0)",
        *this, sequence);
    angles = axesRotationsAngles(againstRoad, sequence, 0);
}
