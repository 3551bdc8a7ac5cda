/*
 * Sets up the linear equations for the accelerations and forces of the car, solves them and writes
 * the result back. The matrix comes from evaluating balancesOf with unit unknowns, the right side
 * from evaluating it at a known point, so both follow the same formulas. pass reuses or renews the
 * factors, tries the smaller regular system by elimination, and turns to the full one with
 * orthogonal factors when that fails. solve runs pass together with the changes of the bearing
 * friction. The order of the unknowns and balances matters throughout, since blocks of them are
 * addressed by arithmetic.
 */
#include "car_system.h"
#include "body/chassis_mechanics.h"
#include "driver/driver_environment.h"
#include "dsmodel/sections.h"
#include "elimination.h"
#include "engine/engine.h"
#include "mechanics/mention.h"
#include "mechanics/passing.h"
#include "solvers/qarlin.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"
#include "wanted.h"
#include <algorithm>
#include <cmath>
#include <set>

using namespace CarSystems;

// ---- Unknowns ----

// The chassis follows the inner joint of a rear trackrod.
static SuspensionLinkage& leader(RearAxle& axle, bool initializes) {
    // variableOf and motionOf must agree on this choice: the unknowns from trackrod_x on are the
    // acceleration of this linkage's joint, and the chassis is reckoned from there.
    return initializes ? axle.rightLinkage : axle.leftLinkage;
}

static Real& element(RealVector& vector, int i) { return *std::array{&vector.x, &vector.y, &vector.z}[i]; }

static Real& ofDrive(Vehicle& vehicle, Unknown unknown) {
    Engine& engine = vehicle.engine;
    Gearset& gearset = vehicle.transmission.gearset;
    switch (unknown) {
    case bearingPath: return engine.friction.bearingFrictionVariableInput.sa;
    case flywheel: return engine.flywheel.rotatingBody.w.der;
    case inputShaft: return gearset.inputShaft.w.der;
    case variatorInput: return gearset.variator.w_a.der;
    case outputShaft: return gearset.outputShaft.w.der;
    case wheel_4: return vehicle.wheel_4.rim.mass.w.der;
    case wheel_3: return vehicle.wheel_3.rim.mass.w.der;
    default: return vehicle.driveline.summary.driveShaftTorque;
    }
}

static Real& variableOf(Vehicle& vehicle, Unknown unknown, bool initializes) {
    const std::array<CornerMechanics, 4> corners = cornersOf(vehicle);
    const auto linkage = [&](Unknown first) -> SuspensionLinkage& {
        return corners[unknown - first].linkage;
    };
    // Each comparison relies on those before it and on the order of the enumeration. For belt_1x +
    // 7, 7 / 3 = 2 picks the rear left corner and 7 % 3 = 1 its y.
    if (unknown == roll) return vehicle.motion.revolute_x.w.der;
    if (unknown == pitch) return vehicle.motion.revolute_y.w.der;
    if (unknown == yaw) return vehicle.motion.revolute_z.w.der;
    if (unknown == chassisPitch) return vehicle.engine.engineBlock.body.z_a.x;
    if (unknown < arm_1)
        return element(leader(vehicle.rearAxle, initializes).upright.outerJoints.trackrodJoint,
                       unknown - trackrod_x);
    if (unknown < rod_1) return linkage(arm_1).lowerControlArmMounts.joint_1.motion.w.der;
    if (unknown < belt_1x) return linkage(rod_1).upright.outerJoints.upright.f_rod;
    if (unknown < housing_x)
        return element(corners[(unknown - belt_1x) / 3].wheel.beltAcceleration, (unknown - belt_1x) % 3);
    if (unknown < bearingPath) return element(vehicle.transmission.housing.body.a_0, unknown - housing_x);
    return ofDrive(vehicle, unknown);
}

static std::vector<Real*> variablesOf(Vehicle& vehicle, const CarSystem::Design& design) {
    std::vector<Real*> variables;
    for (const Unknown unknown : design.all.unknowns)
        variables.push_back(
            &variableOf(vehicle, unknown, design.section == MixedSystem::Section::initialization));
    return variables;
}

// The corner that an unknown belongs to; all of them feel the chassis, and the others none.
static std::array<bool, 4> cornersOf(Unknown unknown) {
    if (unknown < arm_1) return CarMechanics::all;
    // Arms and rods are two blocks of four in a row: rod_1 + 2 lies 6 behind arm_1, and 6 % 4 = 2.
    // Unknowns of housing and drive fall through with no corner set.
    std::array<bool, 4> corners{};
    if (unknown < belt_1x)
        corners[(unknown - arm_1) % 4] = true;
    else if (unknown < housing_x)
        corners[(unknown - belt_1x) / 3] = true;
    return corners;
}

// Two columns at a time, of the same corners.
CarSystem::Pairs CarSystem::pairsOf(std::span<const Unknown> unknowns) {
    // open holds the unknowns still without a partner, at most one for each set of corners. With
    // unknowns 0, 1 and 2 of the same corners, 0 and 1 become a pair and 2 stays alone with second
    // = -1.
    Pairs pairs, open;
    for (int j = 0; j < int(unknowns.size()); j++) {
        const Concerned corners = cornersOf(unknowns[j]);
        const auto partner = std::ranges::find(open, corners, &Pair::corners);
        if (partner == open.end()) {
            open.push_back({j, -1, corners});
        } else {
            pairs.push_back({partner->first, j, corners});
            open.erase(partner);
        }
    }
    pairs.insert(pairs.end(), open.begin(), open.end());
    return pairs;
}

CarSystem::CarSystem(Car& car, const Design& design)
    : car(car),
      design(design),
      unknowns(variablesOf(car.vehicle, design), initializes ? 0 : Demand::outputs),
      pairs(pairsOf(design.all.unknowns)),
      regularPairs(pairsOf(design.regular.unknowns)) {
    // Everything is sized for the full system; the regular one uses the front part. The sizes must
    // stay as they are, because keptValues hands out spans into these vectors.
    const size_t n = design.all.unknowns.size();
    solution.resize(n);
    nearest.resize(n);
    factors.solution.resize(n);
    factors.matrix.resize(n * n);
    factors.work.resize(n * n + 6 * n);
    factors.iwork.resize(2 * n + 1);
}

// ---- Equations ----

template <class T> static Vector3<T> vectorAt(const T* first) { return {first[0], first[1], first[2]}; }

template <class T> CarMotion<T> CarSystem::motionOf(const Values<T>& u, bool chassisMoves) {
    Vehicle& vehicle = car.vehicle;
    ChassisTurn<T> turn{};
    if (chassisMoves) {
        JointAccelerations<T> joints{u[roll], u[pitch], u[yaw]};
        // At the start the unknown is the chassis' own angular acceleration about y. What the
        // joints already give about that axis is taken off: for 2 wanted and 0.5 given, revolute_y
        // gets 1.5.
        if (initializes) joints.y = u[chassisPitch] - angularAcceleration(vehicle.motion, joints).y;
        turn = accelerate(vehicle.motion, joints);
    }
    const Vector toTrackrod = leader(vehicle.rearAxle, initializes).trackrod.fixedTranslation_a.r;
    const FrameAcceleration<T> joint{vectorAt(&u[trackrod_x]), turn.z_a};

    CarMotion<T> motion{.chassis = {acceleration(vehicle.chassisFrame, joint, -1 * toTrackrod), turn.z_a},
                        .mount = turn.mount,
                        .corners = {},
                        .housing = vectorAt(&u[housing_x]),
                        .sa = u[bearingPath],
                        .flywheel = vehicle.engine.accelerate(u[bearingPath], turn.mount),
                        .gearset = {u[inputShaft], u[outputShaft], u[variatorInput]},
                        .wheel_4 = u[wheel_4],
                        .wheel_3 = u[wheel_3],
                        .driveShaftTorque = u[driveShaftTorque]};
    for (int i = 0; i < 4; i++)
        motion.corners[i] = {u[arm_1 + i], u[rod_1 + i], vectorAt(&u[belt_1x + 3 * i])};
    // In the regular system the entries of u for belts and housing go unused: the belts follow the
    // uprights and the housing the chassis. motion.chassis must therefore be set by now.
    if (u.regular) {
        motion.carried = true;
        motion.housing = acceleration(vehicle.chassisFrame, motion.chassis, vehicle.transmission.localOffset);
    }
    // Without slip in the zero-gear clutch the variator's input goes with the input shaft,
    // reckoned against the mount.
    if (initializes) motion.gearset.variatorInput = u[inputShaft] - turn.mount;
    return motion;
}

template <class T> static void put(T* first, const Vector3<T>& v) {
    first[0] = v.x;
    first[1] = v.y;
    first[2] = v.z;
}

template <class T>
CarSystem::Balances<T> CarSystem::balancesOf(const Values<T>& u, double zeroGear, const Concerned& corners) {
    CarMotion<T> motion = motionOf(u, corners == CarMechanics::all);
    // Must be taken before motion.flywheel is overwritten below; afterwards the difference would
    // be zero at the start and the bearing's equation lost.
    const T bearing = u[flywheel] - motion.flywheel;
    if (initializes) motion.flywheel = u[flywheel];
    const CarLeftOver<T> left = mechanics.leftOver(motion, zeroGear, corners);

    Balances<T> b{};
    put(&b[force_x], left.chassis.f);
    put(&b[moment_x], left.chassis.t);
    put(&b[ofHousing_x], left.housing);
    for (int i = 0; i < 4; i++) {
        b[ofRod_1 + i] = left.corners[i].rod;
        b[ofArm_1 + i] = left.corners[i].joint;
        put(&b[ofBelt_1x + 3 * i], left.corners[i].belt);
    }
    b[ofBearing] = bearing;
    b[ofFlywheel] = left.flywheel;
    b[ofVariator] = left.variator;
    // Turning the sign changes a row and its right side alike, so the solution stays the same. The
    // matrix does depend on free, though, and posture has to hold it.
    const bool open = car.vehicle.transmission.gearset.kinematicClutch_ZeroGearDisconnect.free;
    b[ofZeroGear] = open ? -1 * left.zeroGear : left.zeroGear;
    b[ofOutputShaft] = left.outputShaft;
    b[ofDifferential] = left.differential;
    b[ofWheel_4] = left.wheel_4;
    b[ofWheel_3] = left.wheel_3;
    return b;
}

// ---- Passes ----

void CarSystem::fillMatrix(bool regular, double zeroGear) {
    const auto& [unknowns, rows] = regular ? design.regular : design.all;
    const size_t n = rows.size();
    factors.posture = posture();
    // An evaluation with one unknown set to one and the others zero yields that unknown's column;
    // Columns carries two of them at once. Only the pair's corners are evaluated, as the others
    // would give zeros.
    for (const Pair& pair : regular ? regularPairs : pairs) {
        Values<Columns> u{{}, regular};
        u[unknowns[pair.first]] = Columns::unknown(0);
        if (pair.second >= 0) u[unknowns[pair.second]] = Columns::unknown(1);
        const Balances<Columns> b = balancesOf(u, zeroGear, pair.corners);
        for (size_t i = 0; i < n; i++) {
            const auto& [balance, sign] = rows[i];
            // Stored column by column: with n = 20, row 3 of column 2 lies at 3 + 40 = 43.
            // fillRightSide applies the same sign to the row.
            factors.matrix[i + n * pair.first] = sign * b[balance][0];
            if (pair.second >= 0) factors.matrix[i + n * pair.second] = sign * b[balance][1];
        }
    }
}

// All that the matrix depends on besides parameters. Speeds and forces stand on the other side.
CarSystem::Posture CarSystem::posture() const {
    const Vehicle& vehicle = car.vehicle;
    const VehicleMotion& motion = vehicle.motion;
    const Gearset& gearset = vehicle.transmission.gearset;
    // Flags become 0 or 1 so that one exact comparison covers everything. A quantity that enters
    // the matrix but is left out here would keep outdated factors in use. The joint angles start
    // at index 7, behind the seven values listed.
    Posture posture{motion.revolute_x.phi,
                    motion.revolute_y.phi,
                    motion.revolute_z.phi,
                    vehicle.driverEnvironment.steeringConverter.position.position,
                    gearset.variator.ratio_i,
                    double(gearset.kinematicClutch_ZeroGearDisconnect.free),
                    double(vehicle.engine.friction.bearingFrictionVariableInput.locked)};
    for (int i = 0; i < 4; i++)
        posture[7 + i] = vehicle.linkages[i]->lowerControlArmMounts.joint_1.motion.phi;
    return posture;
}

static bool nearSingularPosition(const SuspensionLinkage* linkage) {
    return linkage->upperControlArmMounts.upperControlArmMount.nearSingularPosition() ||
           linkage->upright.outerJoints.steeringPivot.nearSingularPosition() ||
           linkage->rockerPushrod.pushrod.revolute.nearSingularPosition();
}

// Finds the factors for the present posture. While states are varied for a Jacobian, those of the point
// between them are near enough for the step from its solution: false. Near a singular position they aren't.
bool CarSystem::factorize(const ModelCallArguments& call, double zeroGear) {
    // Factors exist when either flag is set, and event mode renews them in any case. Only regular
    // factors may serve for a slightly different posture, as solveRegular can correct for that and
    // solveAll can't.
    if ((factors.regular || factors.mode) && !call.instance.eventModeWord) {
        if (factors.posture == posture()) return true;
        if (factors.regular && call.IUSER->perturbed &&
            std::ranges::none_of(car.vehicle.linkages, nearSingularPosition))
            return false;
    }
    // Both systems share factors.matrix, so filling it for the regular one voids the orthogonal
    // factors; mode 0 makes solveAll fill it again.
    factors.mode = 0;
    if (!initializes) fillMatrix(true, zeroGear);
    factors.regular = !initializes && eliminate(factors.matrix, int(design.regular.rows.size()));
    return true;
}

std::vector<std::span<std::byte>> CarSystem::keptValues() {
    const auto bytes = [](auto&& values) { return std::as_writable_bytes(std::span(values)); };
    return {bytes(factors.matrix),
            bytes(factors.work),
            bytes(factors.iwork),
            bytes(factors.posture),
            bytes(factors.solution),
            std::as_writable_bytes(std::span(&factors.regular, 1)),
            std::as_writable_bytes(std::span(&factors.mode, 1))};
}

// Of several solutions the one nearest to these values counts.
void CarSystem::guess(const ModelCallArguments& call) {
    for (size_t j = 0; j < nearest.size(); j++) {
        const Unknown unknown = design.all.unknowns[j];
        // At the start there is no earlier solution, so the start values of pitch and rod forces
        // stand in and the rest is zero.
        const Solution* const last = initializes ? nullptr : unknowns.last(call, int(j));
        nearest[j] = last ? last->newer : 0;
        if (initializes && unknown == chassisPitch)
            nearest[j] = car.vehicle.engine.engineBlock.body.z_a_start.x;
        if (initializes && unknown >= rod_1 && unknown < belt_1x)
            nearest[j] = cornersOf(car.vehicle)[unknown - rod_1].linkage.upright.outerJoints.f_start;
    }
}

// Takes off what is left over where the unknowns are those of u.
void CarSystem::fillRightSide(const Values<Passing>& u, double zeroGear) {
    const std::span<const Row> rows = (u.regular ? design.regular : design.all).rows;
    // The equations are linear: with u zero this leaves their constant part, with a guess for u
    // the right side for the correction to that guess.
    const Balances<Passing> left = balancesOf(u, zeroGear);
    for (size_t i = 0; i < rows.size(); i++) solution[i] = -rows[i].sign * double(left[rows[i].balance]);
}

// False: an unknown is no number.
bool CarSystem::solveRegular(bool exactly, double zeroGear) {
    const std::span<const Unknown> unknowns = design.regular.unknowns;
    const std::span<double> found = std::span(solution).first(unknowns.size());
    Values<Passing> start{{}, true};
    // Near factors only have to deliver a correction. Say the true equation is 2.1 x = 21 and the
    // factor 2: from a start of 9.9 the remainder 0.21 gives 0.105, so 10.005, where solving
    // directly would give 10.5.
    if (!exactly)
        for (size_t j = 0; j < found.size(); j++) start[unknowns[j]] = factors.solution[j];
    fillRightSide(start, zeroGear);
    solveEliminated(factors.matrix, found);
    for (size_t j = 0; j < found.size(); j++) found[j] += double(start[unknowns[j]]);
    return std::ranges::all_of(found, [](double x) { return std::isfinite(x); });
}

// Orthogonal factors tell which unknowns are determined. Their solver reports what it can't solve.
bool CarSystem::solveAll(ModelCallArguments& call, double zeroGear) {
    if (!factors.mode) fillMatrix(false, zeroGear);
    fillRightSide({}, zeroGear);
    constexpr int options = 3;    // QR factors of the scaled matrix
    const int n = int(design.all.unknowns.size());
    const int relax[] = {0, 0, call.IUSER->allowSingular};
    int failed = 0;
    guess(call);
    QARLIN(design.number, options, factors.matrix.data(), n, n, solution.data(), nearest.data(),
           call.instance.modelTime, call.instance.eventModeWord, &call.IUSER->trace, factors.work.data(),
           factors.iwork.data(), factors.mode, unknowns.names(), failed, relax, nullptr);
    // Drops the factors, so that the next attempt fills the matrix anew.
    if (failed) factors.mode = 0;
    return !failed;
}

bool CarSystem::pass(ModelCallArguments& call) {
    const ZeroGearClutch& zeroGearClutch =
        car.vehicle.transmission.gearset.kinematicClutch_ZeroGearDisconnect;
    const double zeroGear = initializes ? 0 : zeroGearClutch.demand();
    const BearingFriction& bearing = car.vehicle.engine.friction.bearingFrictionVariableInput;
    if (!wantsAccelerations(call, bearing.watchesTorque())) return true;
    const bool exactly = factorize(call, zeroGear);
    // solveRegular runs only if the elimination succeeded. A result that is not finite clears the
    // flag, which leads to solveAll below and keeps later calls from trying these factors again.
    factors.regular = factors.regular && solveRegular(exactly, zeroGear);
    const bool solved = factors.regular || solveAll(call, zeroGear);
    // Passes with varied states leave this alone, so that they start from the solution of the
    // point between them.
    if (!call.IUSER->perturbed) factors.solution = solution;

    const std::span<const Unknown> unknowns = (factors.regular ? design.regular : design.all).unknowns;
    Values<double> u{{}, bool(factors.regular)};
    for (size_t j = 0; j < unknowns.size(); j++) u[unknowns[j]] = solution[j];
    // balancesOf is called for what it stores on the way; its left-overs are dropped. Without a
    // demand for inner forces the shorter accelerate is enough.
    if (wantsInnerForces(call))
        balancesOf(u, zeroGear);
    else
        mechanics.accelerate(motionOf(u, true), zeroGear);
    return solved;
}

std::span<Real* const> CarSystem::variables() {
    if (stored.empty()) {
        // Evaluating the full equations with Mention as number type lists the variables they
        // store. The list is kept for later calls; duplicates are told by their place in memory,
        // and the first one found stays.
        Mention::variables.clear();
        balancesOf(Values<Mention>{}, 0);
        std::set<const double*> places;    // some have several names
        for (Real* const variable : Mention::variables)
            if (places.insert(placeOf(*variable)).second) stored.push_back(variable);
    }
    return stored;
}

void CarSystem::solve(ModelCallArguments& call) {
    unknowns.prepare(call);
    BearingFriction& bearing = car.vehicle.engine.friction.bearingFrictionVariableInput;
    const bool solved = passes.run(
        call, variables(), [&] { return pass(call); },
        [&] { return bearing.change(initializes || initial(call)); });
    // The engine block's frame is turned a quarter about z: its x is the chassis' y, and its y
    // points against the chassis' x. A block value of (2, 3, 5) becomes (-3, 2, 5).
    const Vector z = car.vehicle.engine.engineBlock.body.z_a;
    car.vehicle.motion.z_a = Vector{-z.y, z.x, z.z};
    needSolution(solved);
}
