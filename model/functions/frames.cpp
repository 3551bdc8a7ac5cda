#include "functions/frames.h"
#include "dsmodel/guards.h"

static constexpr Vector e_x{1, 0, 0}, e_y{0, 1, 0}, e_z{0, 0, 1};
static double length(const Vector& v) { return std::sqrt(dot(v, v)); }

Vector normalize(const Vector& v) { return v * (1 / std::fmax(length(v), 1e-13)); }

Vector normalizeWithAssert(const RealVector& v) {
    const Running call("Modelica.Math.Vectors.normalizeWithAssert(%1)", v);
    modelAssert(
        length(v) > 0, "Modelica.Math.Vectors.length(v) > 0.0",
        "Vector v={0,0,0} shall be normalized (= v/sqrt(v*v)), but this results in a division by zero.\n"
        "Provide a non-zero vector!");
    return v * (1 / length(v));
}

Orientation nullRotation() { return {{e_x, e_y, e_z}}; }

Orientation from_nxy(const Vector& n_x, const Vector& n_y) {
    const Vector x = length(n_x) < 1e-10 ? e_x : normalize(n_x);
    // n_y only gives the plane; where it is parallel to n_x any other axis will do.
    const Vector normal = cross(x, n_y);
    const Vector inPlane = dot(normal, normal) > 1e-6 ? n_y : std::fabs(x.x) > 1e-6 ? e_y : e_x;
    const Vector z = normalize(cross(x, inPlane));
    return {{x, cross(z, x), z}};
}

Orientation planarRotation(const Vector& e, double angle, double der_angle) {
    const double c = std::cos(angle), s = std::sin(angle);
    const auto turned = [&](const Vector& unit) {
        const Vector along = dot(unit, e) * e;
        return along + (unit - along) * c - cross(unit, e) * s;
    };
    return {{turned(e_x), turned(e_y), turned(e_z)}, e * der_angle};
}

static Matrix axisRotation(int axis, double angle) {
    const double c = std::cos(angle), s = std::sin(angle);
    if (axis == 1) return {{1, 0, 0}, {0, c, s}, {0, -s, c}};
    if (axis == 2) return {{c, 0, -s}, {0, 1, 0}, {s, 0, c}};
    return {{c, s, 0}, {-s, c, 0}, {0, 0, 1}};
}
Orientation axesRotations(const IntegerVector& sequence, const Vector& angles) {
    return {axisRotation(sequence.z, angles.z) * axisRotation(sequence.y, angles.y) *
            axisRotation(sequence.x, angles.x)};
}

static Vector axis(int number) { return number == 1 ? e_x : number == 2 ? e_y : e_z; }
static double planarRotationAngle(const Vector& e, const Vector& v1, const Vector& v2) {
    return std::atan2(-dot(cross(e, v1), v2), dot(v1, v2) - dot(e, v1) * dot(e, v2));
}
Vector axesRotationsAngles(const Matrix& T, const IntegerVector& sequence, double guess) {
    modelAssert(sequence.x != sequence.y && sequence.y != sequence.z,
                "sequence[1] <> sequence[2] and sequence[2] <> sequence[3]",
                "input argument 'sequence[1:3]' is not valid");
    const Vector e1 = axis(sequence.x), e2 = axis(sequence.y), e3 = axis(sequence.z);
    const Vector e3_1 = transpose(T) * e3;
    const double A = dot(e2, e3_1), B = dot(cross(e1, e2), e3_1);
    double first = guess;
    if (std::fabs(A) > 1e-12 || std::fabs(B) > 1e-12) {
        const double a = std::atan2(A, -B), b = std::atan2(-A, B);
        first = std::fabs(a - guess) <= std::fabs(b - guess) ? a : b;
    }
    const Matrix T_1 = planarRotation(e1, first).T;
    return {first, planarRotationAngle(e2, T_1 * e3_1, e3),
            planarRotationAngle(e3, e2, T * (transpose(T_1) * e2))};
}

std::array<double, 4> to_Q(const Matrix& T) {
    const auto& [x, y, z] = T;
    const double c1 = x.x + 1 - y.y - z.z, c2 = y.y + 1 - x.x - z.z, c3 = z.z + 1 - x.x - y.y;
    const double c4 = x.x + 1 + y.y + z.z;
    // Four forms of the same quaternion; the divisor must not be small.
    double c = c3;
    std::array<double, 4> Q{x.z + z.x, y.z + z.y, c3, x.y - y.x};
    if (c4 > 0.04 || (c4 > c1 && c4 > c2 && c4 > c3)) {
        c = c4;
        Q = {y.z - z.y, z.x - x.z, x.y - y.x, c4};
    } else if (c1 > c2 && c1 > c3) {
        c = c1;
        Q = {c1, x.y + y.x, x.z + z.x, y.z - z.y};
    } else if (c2 > c1 && c2 > c3) {
        c = c2;
        Q = {x.y + y.x, c2, y.z + z.y, z.x - x.z};
    }
    const double scale = (Q[3] < 0 ? -0.5 : 0.5) / std::sqrt(c);
    for (double& q : Q) q *= scale;
    return Q;
}

Vector reflectVector(const RealVector& r, const RealVector& n_x, const RealVector& n_y,
                     const Boolean& mirror) {
    const Running call("Brakmor.Functions.Vectors.reflectVector(%1, %2, %3, %4, {0, 1, 0})", r, n_x, n_y,
                       mirror);
    if (!mirror) return r;
    const Vector m{1, -1, 1};
    const Matrix own = from_nxy(n_x, n_y).T;
    const Matrix mirrored = from_nxy(elementwise(m, own.e_x), elementwise(m, own.e_y)).T;
    return mirrored * elementwise(m, transpose(own) * r);
}
