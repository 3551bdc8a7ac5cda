/*
 * Computes how the rack, the lower column and the steering wheel accelerate and what they need
 * from the chassis. Accelerations run outwards: Steering::accelerate starts at the chassis and
 * returns those of both rack ends, which Steering::load takes back together with the trackrod
 * loads. Loads run inwards, from the trackrods and the upper end of the lower column, until they
 * are summed at the chassis frame. Results on the way go through store, which puts them into a
 * member and hands them on to the next step.
 */
#include "driver/driver_environment.h"
#include "mechanics/mention.h"
#include "mechanics/passing.h"
#include "suspension/front_axle.h"

// Rack

template <class T> RackEnds<T> Rack::accelerate(const Frame& chassis, const FrameAcceleration<T>& a) {
    // Acceleration of the slide against the chassis, in chassis axes: the change of its speed
    // along e and the Coriolis part. With e = (0, 1, 0), v = 0.1, v.der = 0 and w = (0, 0, 0.5) it
    // is 2 * (-0.05, 0, 0) = (-0.1, 0, 0).
    const Vector e = prismatic.e, own = v.der * e + 2 * cross(chassis.R.w, v * e);
    store(slideStart.der2, acceleration(chassis, a, toPinion.r));
    // The transposed matrix turns own from chassis axes into world axes, in which the
    // accelerations of the points are added.
    const Vector3<T> bar =
        store(slideEnd.der2, acceleration(chassis, a, toPinion.r + s * e) + transpose(chassis.R.T) * own);
    // From the slide on the bar is rigid and turns with the chassis, so z_a stays the same and
    // each end starts from the point before it.
    const Vector3<T> right = acceleration(chassis, FrameAcceleration<T>{bar, a.z_a}, fromRackMount.r);
    const Vector3<T> left =
        acceleration(chassis, FrameAcceleration<T>{right, a.z_a}, -1 * rack.frameTranslation.r);
    return {right, store(rack.body.a_0, left)};
}

template <class T>
Load<T> Rack::load(const FrameAcceleration<T>& leftEnd, const Load<T>& right, const Load<T>& left) {
    // Goes from the left end to the chassis. Each at(r) moves a load to the point from which r
    // leads to its old place, and only then is the load that acts there added. The cuts stored
    // with a minus show the same load from the other side.
    const Load<T> atLeftEnd = left + store(bodyCut, loadOf(rack.body, leftEnd));
    store(leftEndCut, -atLeftEnd);
    const Load<T> atRightEnd = right + store(barCut, atLeftEnd.at(-1 * rack.frameTranslation.r));
    store(rightEndCut, -atRightEnd);
    const Load<T> onBar = atRightEnd.at(fromRackMount.r);
    store(slideEndCut, -onBar);
    // The lever s * e is the current travel of the slide, so it changes with the steering.
    const Load<T> onChassis = store(slideCut, onBar.at(s * prismatic.e)).at(toPinion.r);
    return store(mountCut, onChassis);
}

// Lower column

template <class T>
Load<T> LowerColumn::loadOnShaft(const FrameAcceleration<T>& chassis, const FrameAcceleration<T>& wheel) {
    const Frame &frame = steering.axle.leftLinkage.chassisFrame,
                &bearing = steering.steeringWheelModel.bearing;
    const Vector upperColumn = steering.steeringWheelModel.steeringColumn.shaftLength.fixedTranslation.r;
    store(upperJoint.der2, acceleration(bearing, wheel, upperColumn));
    store(joint_a.a_0, acceleration(frame, chassis, steering.steeringLinkage.toColumMount.r));

    const Vector3<T> lower = store(shaft.body.a_0, acceleration(frame, chassis, lowerEnd()));
    // The lower end moves with the chassis and the upper one with the bearing of the wheel. Their
    // difference gives the angular acceleration of the shaft between them.
    const Vector3<T> upper = store(joint_b.a_0, acceleration(bearing, wheel, upperEnd()));
    const Vector3<T> z_a = store(shaft.body.z_a, shaft.shaft.accelerate(frame, chassis.z_a, upper - lower));
    Load<T> load = loadOf(shaft.body, FrameAcceleration<T>{lower, z_a});
    // Stored before the rotors add their torques, so that it holds the share of the body alone.
    // The rotors leave the force unchanged.
    store(shaft.bodyTorque, load.t);
    for (Rotor* end : {&shaft.shaft_a, &shaft.shaft_b})
        load.t = load.t + end->load(shaft.body.frame_a.R.w, z_a);
    return load;
}

template <class T>
ColumnLoads<T> LowerColumn::load(const FrameAcceleration<T>& chassis, const FrameAcceleration<T>& wheel) {
    UniversalSpherical& rod = shaft.shaft;
    const Load<T> carried = loadOnShaft(chassis, wheel);
    // Force at the upper end in chassis axes: the part across the rod, found from the carried
    // load, less f_rod along the rod. f_rod is read here and not computed.
    const Vector3<T> end = rod.forceAcross(carried) - rod.f_rod * rod.eRod_a;
    const Matrix toWorld = transpose(steering.axle.leftLinkage.chassisFrame.R.T);
    // The remaining load moves down by the length of joint_a's shaft. The end force goes over
    // world axes into those of the bearing, in which SteeringWheel::load takes its pull.
    return {rod.load(carried, end).at(joint_a.rigidShaft.shaftLength.fixedTranslation.r),
            store(rod.f_b, steering.steeringWheelModel.bearing.R.T * (toWorld * end))};
}

// Steering wheel

template <class T> Load<T> SteeringWheel::load(const FrameAcceleration<T>& a, double speed,
                                               const Vector3<T>& pull, const Vector& joint) {
    const Load<T> atEnd = Load<T>{pull, {}}.at(-1 * joint);
    store(columnCut_b, -atEnd);
    const Load<T> ofColumn = store(columnCut_a, atEnd.at(steeringColumn.shaftLength.fixedTranslation.r));
    const Load<T> own = loadOf(wheelCentre, speed, bearing.R, a);
    store(force, own.f);
    store(torque, own.t);
    return own + ofColumn;
}

// The whole steering

template <class T> RackEnds<T> Steering::accelerate(const FrameAcceleration<T>& chassis) {
    const RackEnds<T> ends = steeringLinkage.accelerate(axle.leftLinkage.chassisFrame, chassis);
    // Rack::accelerate keeps the left end in the rack's body. The right one is kept in the axle,
    // where nameRack finds it.
    store(axle.rightRackEnd, ends.right);
    return ends;
}

template <class T> Load<T> Steering::load(const FrameAcceleration<T>& chassis, const RackEnds<T>& rack,
                                          const Load<T>& rightTrackrod, const Load<T>& leftTrackrod,
                                          const PositionFilter& hands) {
    const Load<T> ofRack =
        steeringLinkage.load(FrameAcceleration<T>{rack.left, chassis.z_a}, rightTrackrod, leftTrackrod);

    SteeringWheel& wheel = steeringWheelModel;
    const RealOrientation& tilt = fixedTranslation.rotation.R_rel;
    // The leading :: is needed because the member accelerate hides the free function here.
    const FrameAcceleration<T> bearing =
        ::accelerate(axle.leftLinkage.chassisFrame, chassis, fixedTranslation.r, tilt, Vector3<T>{});
    store(wheel.a_0, bearing.a_0);
    store(wheel.z_a, bearing.z_a);

    // The column comes before the wheel, which needs the force at the column's upper end as its
    // pull.
    const ColumnLoads<T> column = lowerColumn.load(chassis, bearing);
    store(lowerMount_b, -column.mount);
    const Load<T> ofColumn = store(lowerMount, column.mount.at(steeringLinkage.toColumMount.r));

    const Load<T> ofWheel = wheel.load(bearing, hands.speed, column.upperEnd,
                                       lowerColumn.joint_b.rigidShaft.shaftLength.fixedTranslation.r);
    store(wheelMount_b, -ofWheel);
    // The wheel's load is in axes of the tilted bearing. It has to be turned into chassis axes
    // before it is moved along fixedTranslation.r, which is given in those.
    return ofRack + ofColumn + store(wheelMount, ofWheel.behind(tilt.T).at(fixedTranslation.r));
}

// The templates are defined in a source file, so other sources can link only the number types
// listed here. A new one needs a line for accelerate and one for load.
template RackEnds<double> Steering::accelerate(const FrameAcceleration<double>&);
template RackEnds<Columns> Steering::accelerate(const FrameAcceleration<Columns>&);
template Load<double> Steering::load(const FrameAcceleration<double>&, const RackEnds<double>&,
                                     const Load<double>&, const Load<double>&, const PositionFilter&);
template Load<Columns> Steering::load(const FrameAcceleration<Columns>&, const RackEnds<Columns>&,
                                      const Load<Columns>&, const Load<Columns>&, const PositionFilter&);
template RackEnds<Passing> Steering::accelerate(const FrameAcceleration<Passing>&);
template Load<Passing> Steering::load(const FrameAcceleration<Passing>&, const RackEnds<Passing>&,
                                      const Load<Passing>&, const Load<Passing>&, const PositionFilter&);
template RackEnds<Mention> Steering::accelerate(const FrameAcceleration<Mention>&);
template Load<Mention> Steering::load(const FrameAcceleration<Mention>&, const RackEnds<Mention>&,
                                      const Load<Mention>&, const Load<Mention>&, const PositionFilter&);
