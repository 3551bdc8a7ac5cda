/*
 * Finds the place on the road that belongs to a point of the car, as distance s, offset w and
 * height z, by solving point = rG_0 + z * n, and then how fast that place moves. residual sets the
 * vectors rG_0, n_z, n_x_Contact and n; jacobian and rates read them, so residual must have run
 * for the same place first. find solves the nonlinear equations, and GroundPath::follow uses the
 * same jacobian in a linear system for the rates, so it needs a finished find before it.
 */
#include "road/ground_coordinates.h"
#include "dsmodel/guards.h"

GroundCoordinates::GroundCoordinates(const Name& name, const SystemNumbers& numbers)
    : GroundCoordinates(name, numbers, Names{}) {}

// The unknowns stand in the order w, z, s, which the columns of jacobian must keep.
GroundCoordinates::GroundCoordinates(const Name& name, const SystemNumbers& numbers, const Names& names)
    : Component(name),
      w(names.w,
        "Ground coordinate at contact point - Lateral distance perpendicular to road centreline [m]"),
      z(names.z, "Total height from surface to point of interest [m]"),
      s(names.s, "Ground coordinate at contact point - Distance along road centreline [m]"),
      rG_0(names.rG_0, "Place on the road, resolved in world frame [m]"),
      n_z(names.n_z, "Surface normal"),
      n_x_Contact(names.n_x_Contact, "X axis of the contact frame"),
      n(names.n, "Contact point search direction"),
      system(numbers, {&w, &z, &s}) {}

// A guess on the centre line and on the surface. Only the z part of the normal is set, as x and y
// depend on s; without banking it is 1.
void GroundCoordinates::startValues(const Road& road) {
    w = 0;
    z = 0;
    s = road.s_start;
    n_z.z = std::cos(road.banking);    // the same everywhere
}

// ---- Place ----

Vector GroundCoordinates::residual(const RoadPoint& place, const Vector& point, const Axis& axis,
                                   const LateText& square) {
    // With the axis (0, 1, 0) and the normal (0, 0, 1), n_x_Contact is (1, 0, 0) and n is (0, 0,
    // 1). When the axis is tilted against the road, n stays square to the axis and so differs from
    // n_z.
    rG_0 = place.r_0;
    n_z = place.n_z;
    if (axis) {
        n_x_Contact = unit(cross(*axis, n_z), square);
        n = unit(cross(n_x_Contact, *axis), "n*n");
    } else {
        n_x_Contact = unit(place.along, "");
        n = place.n_z;
    }
    return point - (rG_0 + z * n);
}

// The rate of unit(v).
static Vector unitRate(const Vector& v, const Vector& der_v) {
    // Only the part of der_v square to v turns the unit vector: v = (2, 0, 0) and der_v = (1, 3,
    // 0) give (0, 1.5, 0). Below a length of 1e-13 a fixed factor replaces the division, so a zero
    // vector gives a finite result.
    const double square = dot(v, v);
    if (square < 1e-26) return der_v * 1e13;
    return (der_v - v * (dot(v, der_v) / square)) / std::sqrt(square);
}

// The product rule on the two cross products of residual. der_x comes first, since n is built from
// n_x_Contact.
GroundCoordinates::Directions GroundCoordinates::rates(const Vector& axis, const Vector& der_axis,
                                                       const Vector& der_n_z) const {
    const Vector der_x = unitRate(cross(axis, n_z), cross(der_axis, n_z) + cross(axis, der_n_z));
    return {der_x, unitRate(cross(n_x_Contact, axis), cross(der_x, axis) + cross(n_x_Contact, der_axis))};
}

// Columns by w, z and s. The normal does not change with w, so only the last column has a term
// with z. The axis is held still, hence its zero rate.
std::array<Vector, 3> GroundCoordinates::jacobian(const RoadPoint& place, const Axis& axis) const {
    const Vector alongTheRoad = axis ? rates(*axis, {0, 0, 0}, place.normalAlong).n : place.normalAlong;
    return {-1 * place.across, -1 * n, -1 * (place.along + z * alongTheRoad)};
}

// ---- Search ----

static void put(const Vector& v, double* column) {
    column[0] = v.x;
    column[1] = v.y;
    column[2] = v.z;
}

void GroundCoordinates::find(ModelCallArguments& call, const Road& road, const RealVector& point,
                             const auto& axis, const LateText& square, std::span<Real* const> inputs) {
    const auto equations = [&](double* residuals, double* columns) {
        // For an infinite or undefined s, s - s is NaN, which is reported before sine and cosine
        // are taken of s.
        if (!std::isfinite(s)) domainError(Expression("cos(%1)*cos(%1)+sin(%1)*sin(%1)", s), s - s, "sqrt");
        const RoadPoint place = road.at(s, w);
        const Axis across(axis);
        // Must stay ahead of jacobian, which reads the vectors set here.
        put(residual(place, point, across, square), residuals);
        if (!columns) return;
        for (const Vector& column : jacobian(place, across)) {
            put(column, columns);
            columns += 3;
        }
    };
    needSolution(system.solve(call, equations, inputs));
}

void GroundCoordinates::find(ModelCallArguments& call, const Road& road, RealVector& point,
                             RealVector& axis) {
    // The squared length of cross(axis, n_z), the first vector that residual scales; text and code
    // must change together.
    const Expression square("(%2*%6-%3*%5)*(%2*%6-%3*%5)+(%3*%4-%1*%6)*(%3*%4-%1*%6)+"
                            "(%1*%5-%2*%4)*(%1*%5-%2*%4)",
                            axis.x, axis.y, axis.z, n_z.x, n_z.y, n_z.z);
    // Here the axis is made of Reals like the point, so both are inputs; the overloads below pass
    // the point alone.
    Real* const inputs[] = {&axis.x, &axis.y, &axis.z, &point.x, &point.y, &point.z};
    find(call, road, point, axis, square, inputs);
}
void GroundCoordinates::find(ModelCallArguments& call, const Road& road, RealVector& point,
                             const Vector& axis) {
    Real* const inputs[] = {&point.x, &point.y, &point.z};
    find(call, road, point, axis, Expression("%1*%1", n_z), inputs);
}
void GroundCoordinates::find(ModelCallArguments& call, const Road& road, RealVector& point) {
    Real* const inputs[] = {&point.x, &point.y, &point.z};
    find(call, road, point, std::nullopt, "", inputs);
}

// ---- Rates ----

static std::vector<Real*> inOrder(const std::array<Real*, 3>& rates, const GroundPath::Order& order) {
    // order[i] tells which rate stands at place i, with w, z, s as 0, 1, 2: {2, 0, 1} gives der_s,
    // der_w, der_z. It must hold each number once.
    return {rates[order[0]], rates[order[1]], rates[order[2]]};
}

GroundPath::GroundPath(const Name& name, const SystemNumbers& numbers, const Names& names,
                       const SystemNumbers& ratesNumbers, const Order& order)
    : GroundCoordinates(name, numbers, names),
      der_w(Label(names.w).der(1),
            "Ground coordinate at contact point - Lateral distance perpendicular to road centreline [m]"),
      der_z(Label(names.z).der(1), "Total height from surface to point of interest [m]"),
      der_s(Label(names.s).der(1), "Ground coordinate at contact point - Distance along road centreline [m]"),
      der_n_x_Contact(Label(names.n_x_Contact).der(1), "X axis of the contact frame"),
      der_n(Label(names.n).der(1), "Contact point search direction"),
      order(order),
      system(ratesNumbers, inOrder({&der_w, &der_z, &der_s}, order)) {}

// Solves the time derivative of point = rG_0 + z * n for der_w, der_z and der_s.
Vector GroundPath::follow(ModelCallArguments& call, const Road& road, const Vector& velocity,
                          const Vector& axis, const Vector& der_axis) {
    const RoadPoint place = road.at(s, w);
    const std::array<Vector, 3> columns = jacobian(place, axis);
    double A[9], b[3];
    // Columns in the same order as the unknowns, or the rates would be swapped.
    for (int i = 0; i < 3; i++) put(columns[order[i]], A + 3 * i);
    // Here only the axis moves; the turn of the road's normal is already in the column of s.
    put(z * rates(axis, der_axis, {0, 0, 0}).n - velocity, b);
    needSolution(system.solve(call, A, {b[0], b[1], b[2]}));

    // Needs the solved der_s, which now brings in the change of the normal along the road.
    const Directions turned = rates(axis, der_axis, der_s * place.normalAlong);
    der_n_x_Contact = turned.n_x_Contact;
    der_n = turned.n;
    return der_s * place.along + der_w * place.across;
}
