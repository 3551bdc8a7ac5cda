#pragma once
#include "car_mechanics.h"
#include "dsmodel/mixed_system.h"
#include "dsmodel/unknowns.h"
#include "mechanics/passing.h"
#include <span>

// How the car accelerates under its forces. The unknowns are the accelerations of its joints and bodies and
// some forces between them; for each there is a balance, such as the forces on the chassis. A balance that
// isn't met leaves something over, which depends on the unknowns linearly: with all of them zero that is the
// right side of the equations, and what each unknown adds is its column of the matrix.
//
// Tyre belts and gearbox usually go with what holds them, which leaves 21 equations. Where those are
// singular, all 36 are solved, by a slower method that knows which unknowns are determined. The engine's
// bearing sticks or slides by the solution, so that it may take several passes.
namespace CarSystems {
// clang-format off
enum Unknown {
    roll, pitch, yaw,                      // accelerations of the joints between road and chassis
    chassisPitch,                          // of the chassis itself, instead of its joint
    trackrod_x, trackrod_y, trackrod_z,    // acceleration of a rear trackrod's inner joint
    arm_1, arm_2, arm_3, arm_4,            // accelerations of the lower arms' joints
    rod_1, rod_2, rod_3, rod_4,            // forces along the uprights' rods
    belt_1x, belt_1y, belt_1z, belt_2x, belt_2y, belt_2z,
    belt_3x, belt_3y, belt_3z, belt_4x, belt_4y, belt_4z,
    housing_x, housing_y, housing_z,
    bearingPath, flywheel, inputShaft, variatorInput, outputShaft, wheel_4, wheel_3, driveShaftTorque,
    unknowns
};
enum Balance {
    force_x, force_y, force_z, moment_x, moment_y, moment_z,    // of the chassis
    ofArm_1, ofArm_2, ofArm_3, ofArm_4,
    ofRod_1, ofRod_2, ofRod_3, ofRod_4,
    ofBelt_1x, ofBelt_1y, ofBelt_1z, ofBelt_2x, ofBelt_2y, ofBelt_2z,
    ofBelt_3x, ofBelt_3y, ofBelt_3z, ofBelt_4x, ofBelt_4y, ofBelt_4z,
    ofHousing_x, ofHousing_y, ofHousing_z,
    ofBearing, ofFlywheel, ofVariator, ofZeroGear, ofOutputShaft, ofDifferential, ofWheel_4, ofWheel_3,
    balances
};
// clang-format on
struct Row {
    constexpr Row(Balance balance, double sign = 1) : balance(balance), sign(sign) {}
    Balance balance;
    double sign;
};
constexpr Row minus(Balance balance) { return {balance, -1}; }
}    // namespace CarSystems

class CarSystem {
public:
    struct Equations {
        std::span<const CarSystems::Unknown> unknowns;
        std::span<const CarSystems::Row> rows;
    };
    struct Design {
        int number;    // in reports
        MixedSystem::Section section;
        Equations all;

        // The belts and the gearbox go with what holds them, and each row gives the unknown at its place.
        // Only near a singular matrix all equations are needed. None: always.
        Equations regular = {};
    };
    CarSystem(Car& car, const Design& design);

    // Passes until the engine's bearing knows whether it slides.
    void solve(ModelCallArguments& call);

    // The factors of the last matrix.
    std::vector<std::span<std::byte>> keptValues();

    // All that a pass stores.
    std::span<Real* const> variables();

private:
    template <class T> struct Values : std::array<T, CarSystems::unknowns> { bool regular = false; };
    template <class T> using Balances = std::array<T, CarSystems::balances>;
    using Concerned = CarMechanics::Concerned;
    struct Pair {
        int first, second;    // columns; -1: there is none
        Concerned corners;
    };
    using Pairs = std::vector<Pair>;

    Car& car;
    const Design design;
    const bool initializes = design.section == MixedSystem::Section::initialization;
    CarMechanics mechanics{car, initializes};
    MixedSystem passes{design.section, {69, 8}};
    Unknowns unknowns;
    const Pairs pairs, regularPairs;
    std::vector<double> solution, nearest;

    // The matrix changes with the posture of the car only. Its factors are kept.
    using Posture = std::array<double, 11>;
    struct Factors {
        std::vector<double> matrix, work;
        std::vector<int> iwork;
        int regular = 0, mode = 0;    // both 0: there are none
        Posture posture{};
        std::vector<double> solution;    // of the last point that wasn't varied for a Jacobian
    } factors;
    std::vector<Real*> stored;

    static Pairs pairsOf(std::span<const CarSystems::Unknown> unknowns);
    bool pass(ModelCallArguments& call);
    Posture posture() const;
    bool factorize(const ModelCallArguments& call, double zeroGear);
    void fillMatrix(bool regular, double zeroGear);
    void guess(const ModelCallArguments& call);
    void fillRightSide(const Values<Passing>& u, double zeroGear);
    bool solveRegular(bool exactly, double zeroGear);
    bool solveAll(ModelCallArguments& call, double zeroGear);
    template <class T> CarMotion<T> motionOf(const Values<T>& u, bool chassisMoves);
    template <class T>
    Balances<T> balancesOf(const Values<T>& u, double zeroGear, const Concerned& corners = CarMechanics::all);
};

extern const CarSystem::Design mechanicsAtStart, mechanicsInMotion;
