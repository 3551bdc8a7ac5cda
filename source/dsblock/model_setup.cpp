/*
 * Sets up the chosen model in the running instance. useModel notes which description counts;
 * dsblockSetup then finds the block's name, derives and checks the sizes, lays out the vectors,
 * declares the variables and stores their start values. Each step needs the results of those
 * before it, and the first failure ends the setup with 1. The caller gets sizes, start states and
 * experiment in ModelSetup, while the description and the vectors stay in the block of the
 * instance.
 */
#include "dsblock/block_names.h"
#include "dsblock/declare_variables.h"
#include "dsmodel/instance.h"
#include "instance/sim_instance.h"
#include "messages/numbered_messages.h"
#include "signals/initial_variables.h"
#include <cmath>
#include <limits>
#include <new>

// One choice for the whole program, kept outside the state of simInstance().
static const ModelDescription& (*chosenModel)() = nullptr;

void useModel(const ModelDescription& (*describe)()) { chosenModel = describe; }
void useModel(const ModelDescription& model) {
    // Static, so that the description outlives the caller's; another call overwrites the same
    // copy. The lambda needs no capture for it and so converts to a plain function pointer.
    static ModelDescription copy;
    copy = model;
    chosenModel = []() -> const ModelDescription& { return copy; };
}

// A vector that had the size before stays where it is: the model may know its place.
static void layOut(BlockVectors& v, const ModelInformation& m) {
    v.DP.assign(m.DIM[Dim::DP], 0);
    v.F.assign(m.DIM[Dim::F_1], 0);
    v.Y.assign(m.DIM[Dim::Y], 0);
    v.W.assign(m.DIM[Dim::W], 0);
    v.Z.assign(m.DIM[Dim::Z], 0);
    v.DUSER = {};
    v.IUSER = {};
    v.strings.assign(m.stringParameters, "");
}

static void announceSizes(const ModelInformation& m) {
    const auto byGroup = [](const auto& n, int aliases) {
        // The derivatives, sixth in the order, take the numbers of the states.
        return std::array{n[Dim::X], n[Dim::U], n[Dim::Y], n[Dim::Z], n[Dim::W], n[Dim::X], aliases};
    };
    BLO3PSTART(m.SIG[Sig::parameters], m.DIM[Dim::DP], m.stringParameters);
    BLO3SSTART(byGroup(m.SIG, m.SIG[Sig::aliases]), byGroup(m.DIM, m.SIG[Sig::aliasElements]));
}

// The finer one of two output grids counts.
static void adjustGrid(DefaultExperiment& e, double T) {
    e.StopTime = std::max(e.StopTime, T);
    e.Increment = std::max(e.Increment, 0.0);
    // Without an increment 100 intervals are the default; with one, 0 leaves the grid to the
    // increment.
    if (e.nInterval < 1) e.nInterval = e.Increment > 0 ? 0 : 100;
    if (e.nInterval < 1 || e.Increment == 0 || e.StopTime == T) return;
    const double step = (e.StopTime - T) / e.nInterval;
    // From 0 to 10 with 100 intervals the step is 0.1. An increment of 0.5 is coarser and becomes
    // 0.1; one of 0.01 is finer and makes 1000 intervals.
    if (step <= e.Increment) {
        e.Increment = step;
    } else {
        const double intervals = std::round((e.StopTime - T) / e.Increment);
        // A number that does not fit an int becomes 0, and the increment alone counts.
        e.nInterval = intervals <= std::numeric_limits<int>::max() ? int(intervals) : 0;
    }
}

static int defineVariables(BlockState& block, ModelSetup& setup) {
    const ModelInformation& m = block.description.information;
    const auto records = block.model.description.variables();
    announceSizes(m);
    // F_1 counts the real states, X at least one. Without this pair the announced state would be
    // missing at BLO3SCHK.
    if (m.DIM[Dim::F_1] == 0) {
        BLO3SX("_dummy", "dummy");
        BLO3SD("_derdummy", "derdummy");
        setup.X[0] = 1;
    }
    if (m.DIM[Dim::Z] > 0) BLO3TZ("Z", "Indicator signals", {m.DIM[Dim::Z]});
    if (modelDeclareVariables(records, block.vectors, setup.X)) return 1;
    if (BLO3PCHK() || BLO3SCHK()) return 1;

    sigBuildInitialTables();
    // The dummy has no record in the model, so its start value is stored apart from the others.
    if (m.DIM[Dim::F_1] == 0) sigSetStartValues(Category::state, 1, setup.X[0], 0, 0, 0, 0);
    modelStoreStartValues(records, block.vectors);
    sigDerivativeStartValues(setup.XD.data());
    return 0;
}

// What the model says of itself must be possible.
static int inquire(BlockState& block) {
    if (!chosenModel) return dserrFormat(2, "There is no model to set up.\n"), 1;
    const ModelDescription& model = chosenModel();
    ModelInformation& m = block.description.information = modelInformation(model);
    // A callback can ask for step events that the model itself does not announce.
    if (block.callbacks.stepEventWanted) m.INFO[Info::stepEvents] = 1;
    if (checkInformation(m, block.description.block.name)) return 1;

    block.model = prepareModel(model);
    return 0;
}

static ModelSetup sizesOf(const ModelInformation& m) {
    const size_t NX = m.DIM[Dim::X];
    return {.NX = m.DIM[Dim::X],
            .NU = m.DIM[Dim::U],
            .NY = m.DIM[Dim::Y],
            .NZ = m.DIM[Dim::Z],
            .NW = m.DIM[Dim::W],
            .modelType = m.DIM[Dim::F_1] > 0 ? m.INFO[Info::modelType] : 0,
            .stepEvents = m.INFO[Info::stepEvents] != 0,
            .analyticJacobian = m.INFO[Info::analyticJacobian] != 0,
            .X = std::vector<double>(NX),
            .XD = std::vector<double>(NX),
            .xScale = std::vector<double>(NX, 1)};
}

static int setUp(ModelSetup& setup) {
    BlockState& block = simInstance().block;
    // Cleared first and set last, so a setup that fails or throws leaves the block marked as not
    // set up.
    block.isSetUp = false;
    block.description = {};
    if (blockNameByNumber(1, block.description.block.name) || inquire(block)) return 1;

    setup = sizesOf(block.description.information);
    setup.experiment = block.model.description.experiment;
    adjustGrid(setup.experiment, 0);
    // Has to come before the address of DP is taken below, because a new size can move the vector.
    layOut(block.vectors, block.description.information);
    if (defineVariables(block, setup)) return 1;

    // Nothing of an earlier run
    simInstance().signals.values.DP = block.vectors.DP.data();
    block.settings = {};
    block.gridIncrement = block.gridIncrementSet = 0;
    block.restartMode = 0;
    modelReset(block.model);
    block.isSetUp = true;
    return 0;
}

int dsblockSetup(ModelSetup& setup) {
    try {
        return setUp(setup);
    } catch (const std::bad_alloc&) {
        dserrFormat(2, "Not enough storage in order to store all the signal names\n");
        return 1;
    }
}
