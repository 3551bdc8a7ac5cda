/*
 * Builds transformation matrices, orientations and quaternions, and reads angles back out of them.
 * The rows of a matrix T are the axes of frame 2 seen from frame 1, so T * v1 resolves a vector in
 * frame 2 and the transpose leads back; the formulas below rest on this layout. Orientation adds
 * the angular velocity w, resolved in frame 2. The functions that make a frame from two directions
 * rely on inPlane for parallel ones, and reflectVector combines two such frames to mirror a
 * vector.
 */
#include "functions/frames.h"
#include "dsmodel/guards.h"

static constexpr Vector e_x{1, 0, 0}, e_y{0, 1, 0}, e_z{0, 0, 1};
static constexpr Matrix identity{e_x, e_y, e_z};

Vector axis(int axisIndex) { return axisIndex == 1 ? e_x : axisIndex == 2 ? e_y : e_z; }

// Frames of two directions

// The second vector only gives a plane. Where it is parallel to the first one, x, any other axis will do.
static Vector inPlane(const Vector& x, const Vector& second, const Vector& otherAxis) {
    const Vector normal = cross(x, second);
    // x has length 1, so this is the squared length of second times the squared sine of the angle
    // between them. A zero or very short second vector therefore counts as parallel too.
    if (dot(normal, normal) > 1e-6) return second;
    // An x whose first component exceeds 1e-6 is not parallel to e_y or e_z, and any other x is
    // not parallel to e_x, so the next cross product cannot vanish.
    return std::fabs(x.x) > 1e-6 ? otherAxis : e_x;
}
static Vector firstAxis(const Vector& n_x) {
    const double l = length(n_x);
    return l < 1e-10 ? e_x : scaleDiv(n_x, l);
}

Matrix TransformationMatrices::from_nxy(const Vector& n_x, const Vector& n_y) {
    const Running function("Modelica.Mechanics.MultiBody.Frames.TransformationMatrices.from_nxy");
    const Vector x = firstAxis(n_x);
    // z comes first and y follows from it, which keeps x as given and the axes right-handed. x =
    // {1, 0, 0} with n_y = {1, 1, 0} gives y = {0, 1, 0}.
    const Vector z = normalize(cross(x, inPlane(x, n_y, e_y)));
    return {x, cross(z, x), z};
}
Matrix TransformationMatrices::from_nxz(const Vector& n_x, const Vector& n_z) {
    const Running function("Modelica.Mechanics.MultiBody.Frames.TransformationMatrices.from_nxz");
    const Vector x = firstAxis(n_x);
    const Vector y = normalize(cross(inPlane(x, n_z, e_z), x));
    return {x, y, cross(x, y)};
}
static Matrix definedFrame(const Vector& n_x, const Vector& n_y) {
    const double abs_n_x = squareRoot(dot(n_x, n_x), "n_x*n_x");
    const Vector x = abs_n_x < 1e-10 ? e_x : scaleDiv(n_x, abs_n_x);
    const Vector normal = cross(x, inPlane(x, n_y, e_y));
    const Vector z = scaleDiv(normal, squareRoot(dot(normal, normal), "e_z_aux*e_z_aux"));
    return {x, cross(z, x), z};
}
Matrix brakmor::TransformationMatrices::from_nxy(const Vector& n_x, const Vector& n_y) {
    const Running function("Brakmor.Mechanics.MultiBody.Frames.TransformationMatrices.from_nxy");
    return definedFrame(n_x, n_y);
}

Orientation from_nxy(const Vector& n_x, const Vector& n_y) {
    const Running function("Modelica.Mechanics.MultiBody.Frames.from_nxy");
    return {TransformationMatrices::from_nxy(n_x, n_y)};
}
Orientation from_nxz(const Vector& n_x, const Vector& n_z) {
    const Running function("Modelica.Mechanics.MultiBody.Frames.from_nxz");
    return {TransformationMatrices::from_nxz(n_x, n_z)};
}
Orientation from_nxy(const RealVector& n_x, const RealVector& n_y) {
    const Running call("Modelica.Mechanics.MultiBody.Frames.from_nxy(%1, %2)", n_x, n_y);
    return from_nxy(Vector(n_x), Vector(n_y));
}
Orientation from_nxz(const RealVector& n_x, const RealVector& n_z) {
    const Running call("Modelica.Mechanics.MultiBody.Frames.from_nxz(%1, %2)", n_x, n_z);
    return from_nxz(Vector(n_x), Vector(n_z));
}
Orientation brakmor::from_nxy(const Vector& n_x, const Vector& n_y) {
    const Running function("Brakmor.Mechanics.MultiBody.Frames.from_nxy");
    return {TransformationMatrices::from_nxy(n_x, n_y)};
}

// Rotations

Orientation nullRotation() { return {identity}; }
Orientation from_T(const Matrix& T, const Vector& w) { return {T, w}; }

Matrix TransformationMatrices::axisRotation(int axisIndex, double angle) {
    const double c = std::cos(angle), s = std::sin(angle);
    if (axisIndex == 1) return {e_x, {0, c, s}, {0, -s, c}};
    if (axisIndex == 2) return {{c, 0, -s}, e_y, {s, 0, c}};
    return {{c, s, 0}, {-s, c, 0}, e_z};
}
Matrix TransformationMatrices::planarRotation(const Vector& e, double angle) {
    const double c = std::cos(angle), s = std::sin(angle);
    // The part along e stays and the rest turns. e must have length 1, or the split is wrong.
    const auto turned = [&](const Vector& unit) {
        const Vector along = dot(unit, e) * e;
        return along + (unit - along) * c - cross(unit, e) * s;
    };
    return {turned(e_x), turned(e_y), turned(e_z)};
}
Orientation planarRotation(const Vector& e, double angle, double der_angle) {
    return {TransformationMatrices::planarRotation(e, angle), e * der_angle};
}
Orientation axesRotations(const Vector3<int>& sequence, const Vector& angles, const Vector& der_angles) {
    using TransformationMatrices::axisRotation;
    const Matrix third = axisRotation(sequence.z, angles.z);
    const Matrix lastTwo = third * axisRotation(sequence.y, angles.y);
    // The rates can be added only when resolved in the final frame. The last axis is unchanged by
    // its own turn, the second goes through the third rotation and the first through the last two.
    return {lastTwo * axisRotation(sequence.x, angles.x), axis(sequence.z) * der_angles.z +
                                                              third * (axis(sequence.y) * der_angles.y) +
                                                              lastTwo * (axis(sequence.x) * der_angles.x)};
}

Matrix TransformationMatrices::relativeRotation(const Matrix& T1, const Matrix& T2) {
    return T2 * transpose(T1);
}
Orientation relativeRotation(const Orientation& R1, const Orientation& R2) {
    // Each w is resolved in its own frame, so R1.w goes back to the common frame and on into frame
    // 2 before it is subtracted.
    return {TransformationMatrices::relativeRotation(R1.T, R2.T), R2.w - resolve2(R2, resolve1(R1, R1.w))};
}
// The transpose serves as the inverse, which holds only while the rows of T are perpendicular unit
// vectors.
Vector resolve1(const Matrix& T, const Vector& v2) { return transpose(T) * v2; }
Vector resolve2(const Matrix& T, const Vector& v1) { return T * v1; }
Vector resolve1(const Orientation& R, const Vector& v2) { return resolve1(R.T, v2); }
Vector resolve2(const Orientation& R, const Vector& v1) { return resolve2(R.T, v1); }

// Angles

double planarRotationAngle(const Vector& e, const Vector& v1, const Vector& v2) {
    // v1 and v2 are one vector resolved before and after the turn; its part along e drops out and
    // its length cancels. With e = {0, 0, 1}, v1 = {1, 0, 0} and v2 = {0, -1, 0} this is atan2(1,
    // 0), a quarter turn.
    return std::atan2(-dot(cross(e, v1), v2), dot(v1, v2) - dot(e, v1) * dot(e, v2));
}

// Refuses numbers outside 1 to 3, whereas axis takes whatever is not 1 or 2 for the third axis.
static Vector row(const Matrix& T, int number) {
    modelAssert(number >= 1 && number <= 3, "(i>=1)&&(i<=a.dims[a_dim])",
                "Array subscripting: scalar index out of range");
    return number == 1 ? T.e_x : number == 2 ? T.e_y : T.e_z;
}
Vector axesRotationsAngles(const Matrix& T, const Vector3<int>& sequence, double guess) {
    const Running function("Brakmor.Mechanics.MultiBody.Frames.TransformationMatrices.axesRotationsAngles");
    modelAssert(sequence.x != sequence.y && sequence.y != sequence.z,
                "sequence[1] <> sequence[2] and sequence[2] <> sequence[3]",
                "input argument 'sequence[1:3]' is not valid");
    const Vector e1 = axis(sequence.x), e2 = axis(sequence.y), e3 = axis(sequence.z);
    // The third axis of rotation seen from frame 1. The first turn must bring it square to e2,
    // which means A*cos(first) + B*sin(first) = 0.
    const Vector e3_1 = row(T, sequence.z);
    const double A = dot(e2, e3_1), B = dot(cross(e1, e2), e3_1);
    double first = guess;
    // Two angles half a turn apart solve this, and guess picks the nearer. If A and B both vanish,
    // the first and third axes are parallel and their angles cannot be told apart, so guess itself
    // becomes the first.
    if (std::fabs(A) > 1e-12 || std::fabs(B) > 1e-12) {
        const double a = std::atan2(A, -B), b = std::atan2(-A, B);
        first = std::fabs(a - guess) <= std::fabs(b - guess) ? a : b;
    }
    const Matrix T_1 = TransformationMatrices::planarRotation(e1, first);
    // The second turn brings that axis onto e3 and leaves e2 alone. So e2, taken back through T_1
    // and on through T, shows the third angle.
    return {first, planarRotationAngle(e2, T_1 * e3_1, e3),
            planarRotationAngle(e3, e2, T * (transpose(T_1) * e2))};
}
Vector axesRotationsAngles(const Orientation& R, const Vector3<int>& sequence, double guess) {
    const Running function("Brakmor.Mechanics.MultiBody.Frames.axesRotationsAngles");
    return axesRotationsAngles(R.T, sequence, guess);
}

// Quaternions

Quaternion Quaternions::nullRotation() { return {0, 0, 0, 1}; }

// Four forms of the same quaternion; the divisor must not be small.
static Quaternion quaternion(const Matrix& T) {
    const auto& [x, y, z] = T;
    // Each c is four times the square of one component. c4 above 0.04 means the last exceeds 0.1;
    // otherwise the largest of the others, at least 0.57, becomes the divisor. A half turn about z
    // has c4 = 0 and c3 = 4 and gives {0, 0, 1, 0}.
    const double c1 = x.x + 1 - y.y - z.z, c2 = y.y + 1 - x.x - z.z, c3 = z.z + 1 - x.x - y.y;
    const double c4 = x.x + 1 + y.y + z.z;
    const auto half = [](double c, const char* name) { return squareRoot(c, name) / 2; };
    if (c4 > 4 * 0.1 * 0.1) {
        const double q = half(c4, "c4"), d = 4 * q;
        return {(y.z - z.y) / d, (z.x - x.z) / d, (x.y - y.x) / d, q};
    }
    if (c1 >= c2 && c1 >= c3) {
        const double q = half(c1, "c1"), d = 4 * q;
        return {q, (x.y + y.x) / d, (x.z + z.x) / d, (y.z - z.y) / d};
    }
    if (c2 >= c1 && c2 >= c3) {
        const double q = half(c2, "c2"), d = 4 * q;
        return {(x.y + y.x) / d, q, (y.z + z.y) / d, (z.x - x.z) / d};
    }
    const double q = half(c3, "c3"), d = 4 * q;
    return {(x.z + z.x) / d, (y.z + z.y) / d, q, (x.y - y.x) / d};
}
Quaternion Quaternions::from_T(const Matrix& T, const Quaternion& Q_guess) {
    const Running function("Modelica.Mechanics.MultiBody.Frames.Quaternions.from_T");
    Quaternion Q = quaternion(T);
    // Q and -Q are the same rotation. The sign nearer to the guess avoids jumps between successive
    // results.
    if (Q[0] * Q_guess[0] + Q[1] * Q_guess[1] + Q[2] * Q_guess[2] + Q[3] * Q_guess[3] < 0) {
        for (double& q : Q) q = -q;
    }
    return Q;
}
Quaternion to_Q(const Matrix& T, const Quaternion& Q_guess) {
    const Running function("Modelica.Mechanics.MultiBody.Frames.to_Q");
    return Quaternions::from_T(T, Q_guess);
}

// Vectors in turned and in mirrored axes

Vector rotate(const Vector& n, const Vector& a, double angle) {
    const Running function("Brakmor.Functions.Vectors.rotate");
    // Resolves a in axes turned by angle: a quarter turn about z takes {1, 0, 0} to {0, -1, 0}.
    return TransformationMatrices::planarRotation(brakmor::normalize(n), angle) * a;
}

Vector mirrorFactors(const Vector& nMirror) {
    // The normal {0, 1, 0} gives the factors {1, -1, 1}; its sign does not matter.
    const Vector n = 2 * normalize(nMirror);
    return {1 - std::fabs(n.x), 1 - std::fabs(n.y), 1 - std::fabs(n.z)};
}
Vector reflectVector(const Vector& rIn, const Vector& n_x, const Vector& n_y, bool mirrorKinematics,
                     const Vector& nMirror) {
    const Running function("Brakmor.Functions.Vectors.reflectVector");
    const Matrix own = definedFrame(n_x, n_y);
    if (!mirrorKinematics) return rIn;
    const Vector m = mirrorFactors(nMirror);
    const Matrix T = TransformationMatrices::from_nxy(own.e_x, own.e_y);
    // r goes into the car's axes, is mirrored there and is resolved in the mirrored frame, whose z
    // follows from a cross product and stays right-handed. With n_x = {1, 0, 0}, n_y = {0, 1, 0}
    // and the normal {0, 1, 0}, {1, 2, 3} becomes {1, 2, -3}.
    const Matrix mirrored =
        TransformationMatrices::from_nxy(elementwise(own.e_x, m), elementwise(own.e_y, m));
    return mirrored * elementwise(transpose(T) * rIn, m);
}
Vector reflectVector(const RealVector& r, const RealVector& n_x, const RealVector& n_y,
                     const Boolean& mirror) {
    // The text spells out the normal that the call below fixes as e_y, so change them together.
    const Running call("Brakmor.Functions.Vectors.reflectVector(%1, %2, %3, %4, {0, 1, 0})", r, n_x, n_y,
                       mirror);
    return reflectVector(r, n_x, n_y, mirror, e_y);
}
