/*
 * Gives the model's functions a second form that takes and returns plain arrays. Most calls read
 * their arrays through Inputs, which checks the sizes and makes vectors, matrices and orientations
 * of them, then run the function of the same name on these values and turn the outcome into new
 * arrays with toArray or toArrays. Functions for vectors of any length work on spans instead, and
 * filledLike makes their result where that is an array. The two forms share a name and are told
 * apart by the types of their arguments.
 */
#include "functions/array_forms.h"
#include "dsmodel/model_error.h"
#include "functions/conversions.h"
#include "functions/joints.h"
#include "functions/road.h"
#include "matrixop/real_arrays.h"

namespace {

// Reads the arrays of a call. If a size is wrong, the report names the function.
class Inputs {
public:
    // Keeps the pointer and not a copy. The callers here pass string literals, which outlive the
    // object.
    explicit Inputs(const char* function) : function(function) {}

    Vector vector(const RealArray& a, const char* name) const {
        check(a, 1, 3, name);
        return {a.data[0], a.data[1], a.data[2]};
    }
    Vector3<int> axes(const IntegerArray& a, const char* name) const {
        check(a, 1, 3, name);
        return {a.data[0], a.data[1], a.data[2]};
    }
    Quaternion quaternion(const RealArray& a, const char* name) const {
        check(a, 1, 4, name);
        return {a.data[0], a.data[1], a.data[2], a.data[3]};
    }
    // Rows lie one after the other, so row 2, column 3 is m[5], from (2 - 1) * 3 + (3 - 1).
    // toArray writes a matrix in the same order, and the two must stay alike.
    Matrix matrix(const RealArray& a, const char* name) const {
        check(a, 1, 3, name);
        check(a, 2, 3, name);
        const double* m = a.data;
        return {{m[0], m[1], m[2]}, {m[3], m[4], m[5]}, {m[6], m[7], m[8]}};
    }
    // T is read before w, so where both have a wrong size, T is the one reported.
    Orientation orientation(const OrientationArrays& R) const {
        const Matrix T = matrix(R.T, "T");
        return {T, vector(R.w, "w")};
    }

private:
    // Dimensions count from 1, as in the report. ndims is compared first, so a plain vector handed
    // over as T fails at dimension 2 without a look at dims[1], and the condition reads size(T, 2)
    // == 3.
    void check(const arrays::Shape& a, int dimension, int size, const char* name) const {
        if (dimension <= a.ndims && a.dims[dimension - 1] == size) return;
        const Running call(function);
        const std::string condition =
            "size(" + std::string(name) + ", " + std::to_string(dimension) + ") == " + std::to_string(size);
        failedAssertion(condition, "Dimension check of input to function failed");
    }
    const char* function;
};

// A view and not a copy: it holds only as long as the array's data does.
std::span<const double> elements(const RealArray& a) { return {a.data, size_t(RealNrElements(a))}; }

// A new vector as long as a, which the function fills.
RealArray filledLike(const RealArray& a, const auto& function) {
    // Nothing here clears the new elements, so the function must write each of them. The input
    // stays as it was, and an empty one gives a span of length 0.
    const RealArray result = RealAllocateLike(a);
    function(std::span<double>(result.data, size_t(RealNrElements(a))));
    return result;
}

}    // namespace

// Results

RealArray toArray(const Vector& v) { return RealVectorConstruct({v.x, v.y, v.z}); }
RealArray toArray(const Quaternion& Q) { return RealVectorConstruct({Q[0], Q[1], Q[2], Q[3]}); }
RealArray toArray(const TablePoint& point) { return RealVectorConstruct({point.u1, point.u2}); }
RealArray toArray(const Matrix& m) {
    const RealArray result = RealAllocateMatrix(3, 3);
    // The pointer runs on through all three rows, so e_y.z lands at index 5, where Inputs::matrix
    // looks for it.
    double* to = result.data;
    for (const Vector* row : {&m.e_x, &m.e_y, &m.e_z}) {
        for (const double element : {row->x, row->y, row->z}) *to++ = element;
    }
    return result;
}
OrientationArrays toArrays(const Orientation& R) { return {toArray(R.T), toArray(R.w)}; }

// Vectors

double length(RealArray v) { return length(elements(v)); }
// The inner call passes spans, so it reaches the form that writes into result and not this one
// again. The same goes for normalizeWithAssert, abs and multScalar.
RealArray normalize(RealArray v, double eps) {
    return filledLike(v, [&](std::span<double> result) { normalize(elements(v), eps, result); });
}
RealArray normalizeWithAssert(RealArray v) {
    return filledLike(v, [&](std::span<double> result) { normalizeWithAssert(elements(v), result); });
}
bool isEqual(RealArray v1, RealArray v2, double eps) { return isEqual(elements(v1), elements(v2), eps); }
bool anyTrue(IntegerArray b) { return anyTrue(std::span<const int>(b.data, size_t(RealNrElements(b)))); }

// Arrays are read into named values first, here and in most functions below, because C++ leaves
// open in which order arguments are evaluated. So a wrong n is reported before a wrong a.
RealArray rotate(RealArray n, RealArray a, double angle) {
    const Inputs in("Brakmor.Functions.Vectors.rotate");
    const Vector axis = in.vector(n, "n");
    const Vector v = in.vector(a, "a");
    return toArray(rotate(axis, v, angle));
}
RealArray reflectVector(RealArray rIn, RealArray n_x, RealArray n_y, bool mirrorKinematics,
                        RealArray nMirror) {
    const Inputs in("Brakmor.Functions.Vectors.reflectVector");
    const Vector r = in.vector(rIn, "rIn");
    const Vector x = in.vector(n_x, "n_x");
    const Vector y = in.vector(n_y, "n_y");
    // Read whatever mirrorKinematics says, so nMirror needs three elements even when nothing is
    // mirrored.
    const Vector mirrored = in.vector(nMirror, "nMirror");
    return toArray(reflectVector(r, x, y, mirrorKinematics, mirrored));
}

// Inside brakmor the name length finds brakmor's own functions before the global ones, so this
// runs a different span form from the length above.
double brakmor::length(RealArray v) { return length(elements(v)); }
RealArray brakmor::normalize(RealArray v) {
    return filledLike(v, [&](std::span<double> result) { normalize(elements(v), result); });
}
brakmor::Largest brakmor::max(RealArray data) { return max(elements(data)); }

RealArray vectorized::abs(RealArray a) {
    return filledLike(a, [&](std::span<double> result) { abs(elements(a), result); });
}
// The result takes its shape from a, not from b.
RealArray vectorized::multScalar(RealArray a, RealArray b) {
    return filledLike(a, [&](std::span<double> result) { multScalar(elements(a), elements(b), result); });
}
RealArray vectorized::from_deg(RealArray x) {
    return filledLike(x, [&](std::span<double> result) {
        // The leading :: is needed: inside vectorized, from_deg alone would mean this array
        // function, while transform wants the one for a single number.
        std::ranges::transform(elements(x), result.begin(), ::from_deg);
    });
}

// Transformation matrices

RealArray TransformationMatrices::from_nxy(RealArray n_x, RealArray n_y) {
    // A size report shows this Modelica path and not the C++ name, so each function has to pass
    // its own.
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.TransformationMatrices.from_nxy");
    const Vector x = in.vector(n_x, "n_x");
    const Vector y = in.vector(n_y, "n_y");
    return toArray(TransformationMatrices::from_nxy(x, y));
}
RealArray TransformationMatrices::from_nxz(RealArray n_x, RealArray n_z) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.TransformationMatrices.from_nxz");
    const Vector x = in.vector(n_x, "n_x");
    const Vector z = in.vector(n_z, "n_z");
    return toArray(TransformationMatrices::from_nxz(x, z));
}
RealArray brakmor::TransformationMatrices::from_nxy(RealArray n_x, RealArray n_y) {
    const Inputs in("Brakmor.Mechanics.MultiBody.Frames.TransformationMatrices.from_nxy");
    const Vector x = in.vector(n_x, "n_x");
    const Vector y = in.vector(n_y, "n_y");
    return toArray(brakmor::TransformationMatrices::from_nxy(x, y));
}
RealArray TransformationMatrices::planarRotation(RealArray e, double angle) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.TransformationMatrices.planarRotation");
    return toArray(TransformationMatrices::planarRotation(in.vector(e, "e"), angle));
}
// The order counts: with T1 and T2 swapped, the result is the inverse rotation.
RealArray TransformationMatrices::relativeRotation(RealArray T1, RealArray T2) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.TransformationMatrices.relativeRotation");
    const Matrix first = in.matrix(T1, "T1");
    const Matrix second = in.matrix(T2, "T2");
    return toArray(TransformationMatrices::relativeRotation(first, second));
}
// Undoes resolve2 for the same T. The digit names the frame of the result: v2 is given in frame 2
// and comes back in frame 1.
RealArray resolve1(RealArray T, RealArray v2) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.TransformationMatrices.resolve1");
    const Matrix t = in.matrix(T, "T");
    const Vector v = in.vector(v2, "v2");
    return toArray(resolve1(t, v));
}
RealArray resolve2(RealArray T, RealArray v1) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.TransformationMatrices.resolve2");
    const Matrix t = in.matrix(T, "T");
    const Vector v = in.vector(v1, "v1");
    return toArray(resolve2(t, v));
}
double planarRotationAngle(RealArray e, RealArray v1, RealArray v2) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.planarRotationAngle");
    const Vector axis = in.vector(e, "e");
    const Vector from = in.vector(v1, "v1");
    const Vector to = in.vector(v2, "v2");
    return planarRotationAngle(axis, from, to);
}
RealArray axesRotationsAngles(RealArray T, IntegerArray sequence, double guess) {
    const Inputs in("Brakmor.Mechanics.MultiBody.Frames.TransformationMatrices.axesRotationsAngles");
    const Matrix t = in.matrix(T, "T");
    const Vector3<int> axes = in.axes(sequence, "sequence");
    return toArray(axesRotationsAngles(t, axes, guess));
}
// Q and -Q describe the same rotation, so T alone does not settle the sign. Q_guess is there to
// choose between them.
RealArray Quaternions::from_T(RealArray T, RealArray Q_guess) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.Quaternions.from_T");
    const Matrix t = in.matrix(T, "T");
    const Quaternion guess = in.quaternion(Q_guess, "Q_guess");
    return toArray(from_T(t, guess));
}

// Orientations

OrientationArrays orientation(RealArray T, RealArray w) {
    return toArrays(Inputs("Modelica.Mechanics.MultiBody.Frames.Orientation").orientation({T, w}));
}
// Gets its result just as orientation does. What differs is the name in a size report.
OrientationArrays from_T(RealArray T, RealArray w) {
    return toArrays(Inputs("Modelica.Mechanics.MultiBody.Frames.from_T").orientation({T, w}));
}
OrientationArrays from_nxy(RealArray n_x, RealArray n_y) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.from_nxy");
    const Vector x = in.vector(n_x, "n_x");
    const Vector y = in.vector(n_y, "n_y");
    return toArrays(from_nxy(x, y));
}
OrientationArrays from_nxz(RealArray n_x, RealArray n_z) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.from_nxz");
    const Vector x = in.vector(n_x, "n_x");
    const Vector z = in.vector(n_z, "n_z");
    return toArrays(from_nxz(x, z));
}
OrientationArrays brakmor::from_nxy(RealArray n_x, RealArray n_y) {
    const Inputs in("Brakmor.Mechanics.MultiBody.Frames.from_nxy");
    const Vector x = in.vector(n_x, "n_x");
    const Vector y = in.vector(n_y, "n_y");
    return toArrays(brakmor::from_nxy(x, y));
}
OrientationArrays planarRotation(RealArray e, double angle, double der_angle) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.planarRotation");
    return toArrays(planarRotation(in.vector(e, "e"), angle, der_angle));
}
// Angles and speeds belong to the axes by position: with the sequence {3, 1, 2}, the second angle
// turns about axis 1.
OrientationArrays axesRotations(IntegerArray sequence, RealArray angles, RealArray der_angles) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.axesRotations");
    const Vector3<int> axes = in.axes(sequence, "sequence");
    const Vector phi = in.vector(angles, "angles");
    const Vector w = in.vector(der_angles, "der_angles");
    return toArrays(axesRotations(axes, phi, w));
}
OrientationArrays relativeRotation(OrientationArrays R1, OrientationArrays R2) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.relativeRotation");
    const Orientation first = in.orientation(R1);
    const Orientation second = in.orientation(R2);
    return toArrays(relativeRotation(first, second));
}
RealArray resolve1(OrientationArrays R, RealArray v2) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.resolve1");
    const Vector v = in.vector(v2, "v2");
    // The vector is read before R, so a wrong v2 is reported first. In the form that takes T, the
    // matrix comes first.
    return toArray(resolve1(in.orientation(R), v));
}
RealArray resolve2(OrientationArrays R, RealArray v1) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.resolve2");
    const Vector v = in.vector(v1, "v1");
    return toArray(resolve2(in.orientation(R), v));
}
RealArray to_Q(OrientationArrays R, RealArray Q_guess) {
    const Inputs in("Modelica.Mechanics.MultiBody.Frames.to_Q");
    const Quaternion guess = in.quaternion(Q_guess, "Q_guess");
    // A quaternion holds the turn and not its speed, so T is all that is taken from R, and w is
    // not checked.
    return toArray(to_Q(in.matrix(R.T, "T"), guess));
}
RealArray axesRotationsAngles(OrientationArrays R, IntegerArray sequence, double guess) {
    const Inputs in("Brakmor.Mechanics.MultiBody.Frames.axesRotationsAngles");
    const Vector3<int> axes = in.axes(sequence, "sequence");
    // Here the whole orientation is read, so w is checked as well as T.
    return toArray(axesRotationsAngles(in.orientation(R), axes, guess));
}

// Masses

int updateSystemMass(int registry, int systemID, double time, double m, RealArray r_cm, RealArray I) {
    const Inputs in("Brakmor.Mechanics.MassProperties.Functions.updateSystemMass");
    const Vector centre = in.vector(r_cm, "r_cm");
    const Matrix inertia = in.matrix(I, "I");
    return updateSystemMass(registry, systemID, time, m, centre, inertia);
}
int updateTotalMass(int registry, int systemID, int ID, double m, RealArray r_cm, RealArray I, double time) {
    const Inputs in("Brakmor.Mechanics.MassProperties.Functions.updateTotalMass");
    const Vector centre = in.vector(r_cm, "r_cm");
    const Matrix inertia = in.matrix(I, "I");
    return updateTotalMass(registry, systemID, ID, m, centre, inertia, time);
}
static MassArrays toArrays(const MassValues& mass) { return {mass.m, toArray(mass.r_CM), toArray(mass.I)}; }
MassArrays getSystemMass(int registry, int systemID, RealArray r_ref, double time) {
    const Inputs in("Brakmor.Mechanics.MassProperties.Functions.getSystemMass");
    return toArrays(getSystemMass(registry, systemID, in.vector(r_ref, "r_ref"), time));
}
MassArrays getTotalMass(int registry, RealArray r_ref, double time) {
    const Inputs in("Brakmor.Mechanics.MassProperties.Functions.getTotalMass");
    return toArrays(getTotalMass(registry, in.vector(r_ref, "r_ref"), time));
}
SystemMassArrays getMass(int registry, int systemID, double time, RealArray rSys_0, RealArray TSys,
                         RealArray rTot_0, RealArray TTot) {
    const Inputs in("Brakmor.Mechanics.MassProperties.SystemMass.getMass");
    const Vector r = in.vector(rSys_0, "rSys_0");
    const Matrix T = in.matrix(TSys, "TSys");
    const Vector rTotal = in.vector(rTot_0, "rTot_0");
    const Matrix TTotal = in.matrix(TTot, "TTot");
    const SystemMassValues mass = getMass(registry, systemID, time, r, T, rTotal, TTotal);
    return {mass.m, toArray(mass.r_CM), toArray(mass.I), toArray(mass.r_CM_ref), toArray(mass.I_ref)};
}
// massData comes by value: r_CM is replaced in this copy, and the other fields go back as they
// came. The caller's own array is not written to.
ComponentMassArrays mapMass(ComponentMassArrays massData, RealArray n_x, RealArray n_y, bool mirrorKinematics,
                            RealArray nMirror) {
    const Inputs in("Trackrunner.QuarterCar.ComponentMasses.mapMass");
    const Vector x = in.vector(n_x, "n_x");
    const Vector y = in.vector(n_y, "n_y");
    const Vector mirrored = in.vector(nMirror, "nMirror");
    const Vector r_CM = in.vector(massData.r_CM, "massData.r_CM");
    // Just the two named fields are carried over, and the others keep their defaults. Only r_CM is
    // taken from what mapMass returns, so no default gets into the result.
    const ComponentMassValues centre{.useLocalCoordinates = massData.useLocalCoordinates, .r_CM = r_CM};
    massData.r_CM = toArray(mapMass(centre, x, y, mirrorKinematics, mirrored).r_CM);
    return massData;
}

// Others

bool selectBranch(double lengthConstraint, RealArray e, double phi_guess, RealArray r_a, RealArray r_b) {
    const Inputs in("Brakmor.Mechanics.MultiBody.Joints.Internal.RevoluteWithLengthConstraint.selectBranch");
    const Vector axis = in.vector(e, "e");
    const Vector a = in.vector(r_a, "r_a");
    const Vector b = in.vector(r_b, "r_b");
    return selectBranch(lengthConstraint, axis, phi_guess, a, b);
}
// Inside roads the name finds the functions of roads, and the Vector made from r0 selects the form
// for values, so this does not call itself.
double roads::registerWheel(const std::string& name, RealArray r0, bool flag) {
    const Inputs in("road.registerWheel_Unique1");
    return registerWheel(name, in.vector(r0, "r0"), flag);
}
