/*
 * Offers the model's vector, frame, mass and road functions to callers that hold their data as
 * RealArray and IntegerArray records. Many names are shared with the fixed-size forms, so the
 * argument types pick the overload, and toArray and toArrays carry fixed-size results over to this
 * side. A matrix travels as one RealArray, an orientation as the pair in OrientationArrays, which
 * the frame builders return and resolve1, resolve2, to_Q and relativeRotation take.
 */
#pragma once
#include "array_records.h"
#include "functions/component_mass.h"
#include "functions/frames.h"
#include "functions/mass_properties.h"
#include "functions/tables.h"

// The model's functions for arrays as records. They check the sizes; their results lie in the work pools.
// Code with vectors of its own does not need them: {1, 0, 0} would fit both forms.

// For the results of functions that take no arrays.
RealArray toArray(const Vector& v);
RealArray toArray(const Matrix& m);
RealArray toArray(const Quaternion& Q);
RealArray toArray(const TablePoint& point);

// T turns vectors from frame 1 into frame 2, and w is the angular velocity resolved in frame 2.
// Both describe one orientation, so pass them on together.
struct OrientationArrays {
    RealArray T, w;
};
OrientationArrays toArrays(const Orientation& R);

// Vectors

double length(RealArray v);
RealArray normalize(RealArray v, double eps);
RealArray normalizeWithAssert(RealArray v);
bool isEqual(RealArray v1, RealArray v2, double eps);
bool anyTrue(IntegerArray b);
RealArray rotate(RealArray n, RealArray a, double angle);
RealArray reflectVector(RealArray rIn, RealArray n_x, RealArray n_y, bool mirrorKinematics,
                        RealArray nMirror);
namespace brakmor {
// Takes the same argument as the global length, so only the namespace tells the two apart.
double length(RealArray v);
RealArray normalize(RealArray v);
Largest max(RealArray data);
}    // namespace brakmor
namespace vectorized {
RealArray abs(RealArray a);
RealArray multScalar(RealArray a, RealArray b);
RealArray from_deg(RealArray x);
}    // namespace vectorized

// Frames

namespace TransformationMatrices {
RealArray from_nxy(RealArray n_x, RealArray n_y);
RealArray from_nxz(RealArray n_x, RealArray n_z);
RealArray planarRotation(RealArray e, double angle);
RealArray relativeRotation(RealArray T1, RealArray T2);
}    // namespace TransformationMatrices
namespace Quaternions {
// The global from_T takes the same two array types but reads the second one as w, so leaving out
// the namespace still compiles.
RealArray from_T(RealArray T, RealArray Q_guess);
}
RealArray resolve1(RealArray T, RealArray v2);
RealArray resolve2(RealArray T, RealArray v1);
double planarRotationAngle(RealArray e, RealArray v1, RealArray v2);
// Neighbouring entries of sequence must differ: {1, 2, 1} and {3, 2, 1} will do, {1, 1, 2} will
// not.
RealArray axesRotationsAngles(RealArray T, IntegerArray sequence, double guess);

OrientationArrays orientation(RealArray T, RealArray w);
OrientationArrays from_T(RealArray T, RealArray w);
OrientationArrays from_nxy(RealArray n_x, RealArray n_y);
OrientationArrays from_nxz(RealArray n_x, RealArray n_z);
OrientationArrays planarRotation(RealArray e, double angle, double der_angle);
OrientationArrays axesRotations(IntegerArray sequence, RealArray angles, RealArray der_angles);
OrientationArrays relativeRotation(OrientationArrays R1, OrientationArrays R2);
RealArray resolve1(OrientationArrays R, RealArray v2);
RealArray resolve2(OrientationArrays R, RealArray v1);
RealArray to_Q(OrientationArrays R, RealArray Q_guess);
RealArray axesRotationsAngles(OrientationArrays R, IntegerArray sequence, double guess);
namespace brakmor {
OrientationArrays from_nxy(RealArray n_x, RealArray n_y);
namespace TransformationMatrices {
RealArray from_nxy(RealArray n_x, RealArray n_y);
}
}    // namespace brakmor

// Masses

struct MassArrays {
    double m;
    RealArray r_CM, I;
};
struct SystemMassArrays {
    double m;
    RealArray r_CM, I, r_CM_ref, I_ref;
};
// time stands before m here but at the end in updateTotalMass. Both are doubles, so swapping them
// compiles without a word.
int updateSystemMass(int registry, int systemID, double time, double m, RealArray r_cm, RealArray I);
int updateTotalMass(int registry, int systemID, int ID, double m, RealArray r_cm, RealArray I, double time);
MassArrays getSystemMass(int registry, int systemID, RealArray r_ref, double time);
MassArrays getTotalMass(int registry, RealArray r_ref, double time);
SystemMassArrays getMass(int registry, int systemID, double time, RealArray rSys_0, RealArray TSys,
                         RealArray rTot_0, RealArray TTot);

// Has the fields of ComponentMassValues, with r_CM as an array. A field added there is needed here
// too.
struct ComponentMassArrays {
    double m;
    bool useLocalCoordinates;
    RealArray r_CM;
    double I_11, I_22, I_33, I_21, I_31, I_32;
};
ComponentMassArrays mapMass(ComponentMassArrays massData, RealArray n_x, RealArray n_y, bool mirrorKinematics,
                            RealArray nMirror);

// Others

bool selectBranch(double lengthConstraint, RealArray e, double phi_guess, RealArray r_a, RealArray r_b);
namespace roads {
double registerWheel(const std::string& name, RealArray r0, bool flag);
}
