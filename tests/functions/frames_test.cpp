/*
 * Checks the rotation functions against results that can be worked out by hand and against each
 * other. Angles become an orientation, which is turned back into angles, a quaternion or a
 * relative rotation and compared with the start. A central difference confirms the angular
 * velocity, and two given directions must yield a right-handed frame even when they are parallel.
 * The last test compares the failure texts, including the stack of functions.
 */
#include "functions/frames.h"
#include "functions/values.h"

static constexpr Vector x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};
static constexpr Matrix unit{x, y, z};

TEST(Frames, TurnAboutAnyAxis) {
    const double third = 2 * M_PI / 3, r = 1 / std::sqrt(3);
    // A third of a turn about the space diagonal only swaps the axes, so the rows of the matrix
    // are exactly y, z and x.
    expectNear(planarRotation({r, r, r}, third).T, {y, z, x}, 1e-15);
    expectNear(planarRotation(z, 0.3, 2).w, {0, 0, 2}, 0);
    for (const int axisIndex : {1, 2, 3})
        expectNear(TransformationMatrices::axisRotation(axisIndex, 0.3),
                   TransformationMatrices::planarRotation(axis(axisIndex), 0.3), 1e-15);
    // The input has length 2 but the result has length 1, because rotate normalises its vector.
    expectNear(rotate({2, 0, 0}, z, M_PI / 2), y, 1e-15);
}

TEST(Frames, GiveBackTheAnglesOfASequence) {
    // The sequence 3, 1, 3 uses one axis twice, which needs another solution than three different
    // axes.
    for (const Vector3<int>& sequence : {Vector3{1, 2, 3}, Vector3{3, 1, 3}, Vector3{2, 3, 1}}) {
        const Orientation R = axesRotations(sequence, {0.1, 0.2, 0.3});
        // Two sets of angles give the same matrix. The guess 0 selects the one whose first angle
        // is nearer to it.
        expectNear(axesRotationsAngles(R, sequence, 0), {0.1, 0.2, 0.3}, 1e-14);
        // The other solution, for a guess on the other side.
        const Vector other = axesRotationsAngles(R, sequence, -3);
        // The first angles of the two solutions lie half a turn apart: 0.1 - pi = -3.04, which is
        // close to the guess -3.
        EXPECT_GT(std::fabs(other.x - 0.1), 3);
        expectNear(axesRotations(sequence, other).T, R.T, 1e-14);
    }
    // Without a turn of the second axis the first angle is free.
    expectNear(axesRotationsAngles(unit, {3, 1, 3}, 0.7), {0.7, 0, -0.7}, 1e-15);
}

// A vector that rests in the world moves with -w x v in the frame.
TEST(Frames, HaveTheAngularVelocityOfTheirAngles) {
    const Vector angles{0.4, -0.3, 1.1}, speeds{0.7, -1.3, 0.5}, fixed{1, 2, 3};
    for (const Vector3<int>& sequence : {Vector3{1, 2, 3}, Vector3{3, 1, 3}}) {
        // The angles grow linearly with time, so speeds are their exact derivatives at every t.
        const auto at = [&](double t) { return axesRotations(sequence, angles + t * speeds, speeds); };
        const double h = 1e-5;
        // The error of the central difference shrinks with h squared, while rounding grows with 1
        // / h. With h = 1e-5 both stay well below the tolerance of 1e-8.
        const Vector motion = (resolve2(at(h), fixed) - resolve2(at(-h), fixed)) / (2 * h);
        expectNear(motion, cross(resolve2(at(0), fixed), at(0).w), 1e-8);

        const Orientation other = planarRotation(z, 0.5, 2);
        const Orientation relative = relativeRotation(other, at(0));
        // Going from the world to the other frame and on by the relative rotation must end where
        // the direct rotation ends.
        expectNear(resolve2(relative, resolve2(other, fixed)), resolve2(at(0), fixed), 1e-14);
        // Each w is given in the axes of its own frame, so all are turned into the world before
        // they are subtracted.
        expectNear(resolve1(at(0), relative.w), resolve1(at(0), at(0).w) - resolve1(other, other.w), 1e-14);
    }
}

TEST(Frames, ComeFromTwoDirections) {
    const struct {
        // Lengths do not matter, and the second direction only counts with its part perpendicular
        // to the first: {1, 3, 0} loses its x part and leaves y. For parallel directions a
        // substitute is chosen. With e_x = y and e_y = x the third row is y x x = -z, which keeps
        // the frame right-handed.
        Matrix T, expected;
        const char* what;
    } cases[] = {
        {TransformationMatrices::from_nxy({2, 0, 0}, {1, 3, 0}), unit, "in the plane"},
        {TransformationMatrices::from_nxy({1, 0, 0}, {2, 0, 0}), unit, "parallel"},
        {TransformationMatrices::from_nxy({0, 0, 0}, {0, 1, 0}), unit, "without x axis"},
        {TransformationMatrices::from_nxy(y, y), {y, {1, 0, 0}, {0, 0, -1}}, "parallel to y"},
        {brakmor::TransformationMatrices::from_nxy(y, y), {y, {1, 0, 0}, {0, 0, -1}}, "brakmor"},
        {TransformationMatrices::from_nxz({2, 0, 0}, {1, 0, 3}), unit, "x and z"},
        {TransformationMatrices::from_nxz(y, y), {y, z, x}, "x and z, parallel"},
    };
    for (const auto& [T, expected, what] : cases) expectNear(T, expected, 1e-15, what);
}

TEST(Frames, BecomeQuaternions) {
    const double r = std::sqrt(0.5);
    // A half turn has the scalar part cos(pi / 2) = 0, so the quaternion is the axis itself
    // followed by 0. A conversion that divides by the scalar part would fail here, and each main
    // axis makes a different element the largest.
    const std::pair<Vector, Quaternion> halfTurns[] = {{x, {1, 0, 0, 0}},
                                                       {y, {0, 1, 0, 0}},
                                                       {z, {0, 0, 1, 0}},
                                                       {{r, r, 0}, {r, r, 0, 0}},
                                                       {{0, r, r}, {0, r, r, 0}}};
    for (const auto& [axis, expected] : halfTurns) {
        const Quaternion Q = to_Q(planarRotation(axis, M_PI).T);
        for (int i = 0; i < 4; i++) EXPECT_NEAR(Q[i], expected[i], 1e-15);
    }
    // Q and -Q describe the same rotation. The guess with its negative last element selects the
    // negative one, with half the angle: -sin(0.25) and -cos(0.25).
    const Quaternion Q = to_Q(TransformationMatrices::axisRotation(3, 0.5), {0, 0, 0, -1});
    EXPECT_NEAR(Q[2], -std::sin(0.25), 1e-15);
    EXPECT_NEAR(Q[3], -std::cos(0.25), 1e-15);
}

TEST(Frames, MirrorVectorsInTheirOwnAxes) {
    const Vector v{1, 2, 3};
    expectNear(reflectVector(v, x, y, false, y), v, 0);
    // Mirrored at y, (1, 2, 3) becomes (1, -2, 3) in the world. The mirrored axes are x, -y and
    // their cross product -z, in which this reads (1, 2, -3).
    expectNear(reflectVector(v, x, y, true, y), {1, 2, -3}, 1e-15);
    // Twice is once too often.
    const Vector n_x{1, 2, 0.5}, n_y{0, 1, 1}, mirrored = reflectVector(v, n_x, n_y, true, y);
    const Vector m = mirrorFactors(y);
    // The second reflection starts from the mirrored axes, so n_x and n_y get the mirror factors
    // first; with the old axes v would not come back.
    expectNear(reflectVector(mirrored, elementwise(m, n_x), elementwise(m, n_y), true, y), v, 1e-14);
}

TEST(Frames, ReportTheFunctionsThatRun) {
    const struct {
        // A plain function pointer accepts only lambdas without captures, so the calls use
        // literals and the constants of this namespace.
        void (*call)();
        const char* report;
    } cases[] = {
        {[] {
             // The orientation overload calls the matrix overload, so the stack lists two
             // functions, the innermost first.
             axesRotationsAngles(nullRotation(), {1, 1, 2}, 0);
         },
         "  input argument 'sequence[1:3]' is not valid\n"
         "  Failed condition: sequence[1] <> sequence[2] and sequence[2] <> sequence[3]\n"
         "The stack of functions is:\n"
         "Brakmor.Mechanics.MultiBody.Frames.TransformationMatrices.axesRotationsAngles\n"
         "Brakmor.Mechanics.MultiBody.Frames.axesRotationsAngles\n"},
        {[] {
             // Here 4 passes the check for equal neighbours and fails later as a subscript. The
             // matrix overload is called directly and stands alone on the stack.
             axesRotationsAngles(unit, {1, 2, 4}, 0);
         },
         "  Array subscripting: scalar index out of range\n"
         "  Failed condition: (i>=1)&&(i<=a.dims[a_dim])\n"
         "The stack of functions is:\n"
         "Brakmor.Mechanics.MultiBody.Frames.TransformationMatrices.axesRotationsAngles\n"},
        {[] {
             rotate({0, 0, 0}, z, 1);
         },
         "  Division by zero in function RealScaleDiv\n"
         "  Failed condition: t!=0\n"
         "The stack of functions is:\n"
         "Brakmor.Functions.Vectors.normalize\n"
         "Brakmor.Functions.Vectors.rotate\n"},
        {[] {
             from_nxy({NAN, 0, 0}, y);
         },
         "\nModel error - sqrt (v*v) = sqrt (nan)\n"
         "The stack of functions is:\n"
         "Modelica.Math.Vectors.length\n"
         "Modelica.Mechanics.MultiBody.Frames.TransformationMatrices.from_nxy\n"
         "Modelica.Mechanics.MultiBody.Frames.from_nxy\n"},
        {[] {
             // This variant takes the root without a separate length function, so its text names
             // n_x and its stack is one entry shorter than above.
             brakmor::from_nxy({NAN, 0, 0}, y);
         },
         "\nModel error - sqrt (n_x*n_x) = sqrt (nan)\n"
         "The stack of functions is:\n"
         "Brakmor.Mechanics.MultiBody.Frames.TransformationMatrices.from_nxy\n"
         "Brakmor.Mechanics.MultiBody.Frames.from_nxy\n"},
    };
    for (const auto& [call, report] : cases) EXPECT_EQ(reportOf(call), report);
}
