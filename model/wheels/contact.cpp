/*
 * Works out for one wheel where the line from its centre meets the road, how deep the tyre is
 * pressed in there and how fast both change. The geometry is kept in findContactPoint, and what
 * others need goes to wheel.bus.contactPoint. At the start, radii comes before startValues, which
 * reads the unloaded radius. In each pass place comes first, since move resolves its velocity in
 * the contact frame made there, and penetration comes after move, whose velocity it differentiates
 * with.
 */
#include "wheels/contact.h"
#include "dsmodel/guards.h"
#include "dsmodel/relations.h"
#include "functions/limits.h"
#include "functions/road.h"
#include "wheels/wheel.h"

// Wheels count from 1 to 4. The third and the fifth entry of a row each begin a pair of relations:
// wheel 1 owns 51 and 52, then 102 and 103, so wheel 2 goes on at 104. The fourth is a single one.
// Two wheels must not share a number, as claiming it twice is refused.
static const WheelNumbers& numbersOf(int wheel) {
    static constexpr WheelNumbers numbers[] = {{{4, 8}, {2, 10}, 51, 78, 102},
                                               {{3, 9}, {1, 11}, 48, 79, 104},
                                               {{6, 10}, {5, 12}, 62, 80, 106},
                                               {{5, 11}, {4, 13}, 55, 81, 108}};
    return numbers[wheel - 1];
}

Contact::Contact(const Name& name, Wheel& wheel, int number)
    : Component(name),
      wheel(wheel),
      number(number),
      numbers(numbersOf(number)),
      findContactPoint("findContactPoint", numbers) {}

// ---- Start ----

void Contact::radii(double unloadedRadius) {
    rUnloaded = unloadedRadius;
    findContactPoint.rUnloaded = rUnloaded;
    // A tyre cannot be compressed by more than its whole radius.
    penetrationDepth.uMax = rUnloaded;
}

void Contact::startValues(const Road& road) {
    findContactPoint.startValues(road);
    // The wheel starts as if upright and just touching: its centre is one unloaded radius above
    // the road.
    findContactPoint.z = findContactPoint.height = findContactPoint.rUnloaded;
}

void Contact::enterRoad() {
    FindContactPoint& point = findContactPoint;
    // With -1 the road hands out the number and gets the position of the carrier. Any other value
    // is taken as it stands.
    if (modelFloor(*placeOf(point.wheelIdentifier)) == -1)
        point.wheelID = int(roads::registerWheel(std::to_string(number), wheel.carrier.r_0, true));
    else
        point.wheelID = point.wheelIdentifier;
    wheelIdentifier = point.wheelID;
}

// ---- Place ----

// A line that lies in the plane has no intersection with it.
static bool intersects(const OwnRelations<2>& relations, const RealVector& line, const RealVector& plane) {
    const Expression product("%1*%2", line, plane);
    const Side cosine(dot(line, plane), product);
    // Both signs count as an intersection, as the normal may point either way along the line. A
    // cosine of 0 fails both tests. The second relation is evaluated only when the first is false.
    return greater(relations[0], cosine, 1e-60) || relation(relations[1], cosine, Is::less, -1e-60);
}
[[noreturn]] static void reportParallel(const RealVector& line, const RealVector& plane,
                                        const std::string& instance) {
    failedAssertion(Expression("%1*%2 > 1E-60 or %1*%2 < -1E-60", line, plane),
                    "Vector is parallel to plane, there is no intersection, from instance " + instance);
}

// The angle is 0 while the axle lies in the plane of the road, since its product with the normal
// is 0 then. It grows as the axle tilts towards the normal.
void Contact::camber() {
    const RealVector &axle = wheel.carrier.R.T.e_x, &n_z = findContactPoint.n_z;
    wheel.bus.contactPoint.gamma = modelAsin(
        dot(axle, n_z), Expression("%1*%4+%2*%5+%3*%6", axle.x, axle.y, axle.z, n_z.x, n_z.y, n_z.z));
}

void Contact::compression() {
    FindContactPoint& point = findContactPoint;
    // The depth in dr is not limited, so it goes negative when the wheel lifts off. With a radius
    // of 0.3, a distance of 0.28 gives 0.02; a distance of 0.35 gives -0.05, and the bus gets
    // uMin, which is 0 by default.
    point.dr = point.rUnloaded - modelMax(1e-60, ::distance(point.rG_0, wheel.carrier.r_0));
    wheel.bus.contactPoint.penetrationDepth = limited(point.dr, penetrationDepth.uMin, penetrationDepth.uMax);
}

void Contact::place(ModelCallArguments& call, const Road& road) {
    FindContactPoint& point = findContactPoint;
    point.find(call, road, wheel.carrier.r_0, wheel.carrier.R.T.e_x);
    // Checked before anything is built on the contact point: a line parallel to the road has none.
    if (!intersects(intersection, point.n, point.n_z))
        reportParallel(point.n, point.n_z, std::to_string(number));
    camber();
    compression();
    const Running name("Brakmor.Mechanics.MultiBody.Frames.from_nxy(%1, cross(%2, %1))", point.n_x_Contact,
                       point.n_z);
    // The second axis is across the normal and the first one, so the third axis of the frame is
    // the road's normal. That is why move finds the vertical velocity in z.
    point.contactFrame = brakmor::from_nxy(point.n_x_Contact, cross(point.n_z, point.n_x_Contact));
}

// Repeats the test of place on the copies in linePlaneIntersection, with a pair of relations of
// its own. It reads n and n_z, so it belongs after place.
void Contact::watch() {
    FindContactPoint& point = findContactPoint;
    RealVector &line = point.linePlaneIntersection.nLine, &plane = point.linePlaneIntersection.nPlane;
    line = Vector(point.n);
    plane = Vector(point.n_z);
    if (!intersects(secondIntersection, line, plane))
        reportParallel(line, plane, "Constant_Radius." + nameOf(point) + ".linePlaneIntersection");
}

// The line runs through the centre and the point one n further. With the centre at height 0.3, n
// straight down and a flat road at 0, start is at -0.7 and way is 0.7 / -1 = -0.7, which leads
// back up to 0.
void FindContactPoint::meetRoad(const RealVector& centre, double camber) {
    const Vector start = centre + n, along = start - centre;
    const double way = divide(dot(rG_0 - start, n_z), dot(along, n_z),
                              Expression("((%1-(%2+%3))*%4+(%5-(%6+%7))*%8+(%9", rG_0.x, centre.x, n.x, n_z.x,
                                         rG_0.y, centre.y, n.y, n_z.y, rG_0.z),
                              Expression("(%1+%2-%1)*%3+(%4+%5-%4)*%6+(%7+%8-%7)*%9", centre.x, n.x, n_z.x,
                                         centre.y, n.y, n_z.y, centre.z, n.z, n_z.z));
    linePlaneIntersection.r0 = start + way * along;
    // z is measured along the tilted wheel; the cosine turns it into the height above the plane.
    height = z * std::cos(camber);
}

// ---- Speed ----

void Contact::move(ModelCallArguments& call, const Road& road) {
    const Frame& carrier = wheel.carrier;
    const Vector axle = carrier.R.T.e_x, w_0 = resolve1(carrier.R, carrier.R.w);
    // The axle has a fixed length, so its rate is the cross product of the angular velocity and
    // itself, both in the world frame.
    velocity = findContactPoint.follow(call, road, carrier.r_0.der, axle, cross(w_0, axle));
    const Vector v = findContactPoint.contactFrame.T * velocity;
    wheel.bus.contactPoint.v_x = v.x;
    wheel.bus.contactPoint.v_y = v.y;
    verticalVelocity = v.z;
}

void Contact::penetration() {
    FindContactPoint& point = findContactPoint;
    const Vector radius = point.rG_0 - wheel.carrier.r_0;
    const double length = ::distance(point.rG_0, wheel.carrier.r_0);
    // The depth grows as the distance shrinks, hence the minus. A centre that sinks at 1 m/s above
    // a resting contact point gives a rate of +1. At no distance there is no direction, and the
    // rate is 0 instead of a division by zero.
    point.dr.der = length < 1e-60 ? 0 : -dot(velocity - wheel.carrier.r_0.der, radius) / length;

    // At or beyond a limit the limited depth stands still, so its rate is 0 there, though dr.der
    // goes on.
    const bool between = point.dr > penetrationDepth.uMin && penetrationDepth.uMax > point.dr;
    wheel.bus.contactPoint.penetrationVelocity = between ? double(point.dr.der) : 0;
    // Compares the unlimited depth, so that the relation sees a crossing from either side.
    wheel.bus.contactPoint.contact = greater(touches, point.dr, threshold);
}
