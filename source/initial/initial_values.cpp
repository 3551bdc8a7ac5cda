/*
 * Starts the model from the experiment's table, finds the values that a run needs to begin, and
 * writes them back. findPlaces links the entries with the model's memory, describeProblem sorts
 * them into tuners, residue equations and desired outputs, and the numbers of these choose between
 * plain evaluation, the equation solver and the optimiser. Places and entries are matched by index
 * through all steps, so no entry may be added, removed or moved in between.
 */
#include "initial/initial_values.h"
#include "initial/initial_equations.h"
#include "initial/initial_optimisation.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include "signals/initial_variables.h"
#include "simulation/events.h"
#include "simulation/run_setup.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <new>

// Where the model has the value of each entry; null for texts.
using Places = std::vector<double*>;

// Each category has its own pointer that moves on with its entries, so within a category they must
// stand in the order of the model's vector, whatever lies between them. Parameter, state, state,
// parameter gives DP[0], x0[0], x0[1], DP[1].
static Places findPlaces(const SimInput& input) {
    SimInstance& instance = simInstance();
    RunState& run = instance.run;
    // The categories serve as indices here, with stringParameter as the last. It gets no vector
    // and stays null.
    std::array<double*, Category::stringParameter + 1> next{};
    next[Category::parameter] = instance.block.vectors.DP.data();
    next[Category::state] = run.x0.data();
    next[Category::derivative] = run.xd0.data();
    next[Category::output] = run.row.Y();
    next[Category::input] = run.row.U();
    next[Category::auxiliary] = run.row.W();

    Places places;
    for (const InitialVariable& v : input.entries) {
        double*& place = next[v.category];
        // place refers to the element of next, so the increment counts for the next entry of this
        // category. A null is passed on without being moved, which keeps places as long as the
        // entries.
        places.push_back(place ? place++ : nullptr);
    }
    return places;
}

// Outputs and auxiliary variables that no equation computes keep what the vectors of the block have.
static void giveToModel(const InitialVariable& v, double* place) {
    SignalRow& row = simInstance().run.row;
    *place = v.value;
    // The distance from the start of the row is the variable's index, which is the same in the
    // vectors of the block.
    if (v.category == Category::output) blockVectors().Y[place - row.Y()] = v.value;
    if (v.category == Category::auxiliary) blockVectors().W[place - row.W()] = v.value;
}

// Ranges

static bool isInRange(const InitialVariable& v) {
    // A range counts only where min < max, so bounds of 0 and 0 let every value pass. A NaN is
    // outside of any real range.
    return !(v.min < v.max) || (v.value >= v.min && v.value <= v.max);
}

static bool bringIntoRange(InitialVariable& v, double* place) {
    if (v.kind == InitialKind::continuing) {
        simMessage(2, "Ignoring the range for continue simulation.\n");
        // Values of the last run are kept as they are, since moving them would change the state
        // that the run goes on from.
        return true;
    }
    const double bound = v.value < v.min ? v.min : v.max;
    // Only rounding errors are forgiven: with a nominal scale of 1 and a maximum of 10, 10.00005
    // is moved to 10, while 10.001 ends the calculation. The negated comparison refuses a NaN as
    // well.
    if (!(std::abs(v.value - bound) < 1e-4 * dsinNominalScale(v.nominal))) return false;
    simMessage(2, "Moving into range.\n");
    *place = v.value = bound;
    return true;
}

static bool checkRanges(SimInput& input, const Places& places) {
    for (size_t i = 0; i < places.size(); i++) {
        InitialVariable& v = input.entries[i];
        if (!places[i] || isInRange(v)) continue;
        simMessage(2, clocSprintf("Initial value %s = %e is not in the\ndefined range %e ... %e\n",
                                  std::string(input.names[i]).c_str(), v.value, v.min, v.max));
        if (!bringIntoRange(v, places[i])) return false;
    }
    return true;
}

static void warnOfRanges(const SimInput& input) {
    for (size_t i = 0; i < input.entries.size(); i++) {
        const InitialVariable& v = input.entries[i];
        if (v.category == Category::stringParameter || isInRange(v)) continue;
        simMessage(1, clocSprintf("Calculated value %s = %e is not in the\nrequired range %e ... %e\n",
                                  std::string(input.names[i]).c_str(), v.value, v.min, v.max));
    }
}

// The problem

// What the model computes itself unless it is a start value.
static bool isComputed(int category) { return usualKind(category) == InitialKind::free; }

// A computed variable that is fixed becomes a residue equation, one that is desired becomes part
// of the criterion, and a free one needs nothing. Of the others, those that are not fixed become
// tuners, with the table's value as the desired one. Continuing entries and texts take no part.
static IvpData describeProblem(const SimInput& input, const Places& places) {
    IvpData ivp;
    ivp.tolerance = input.experiment.Tolerance;
    for (size_t i = 0; i < places.size(); i++) {
        const InitialVariable& v = input.entries[i];
        const double scale = dsinNominalScale(v.nominal);
        if (!places[i] || v.kind == InitialKind::continuing) continue;
        if (!isComputed(v.category) && v.kind != InitialKind::fixed) {
            ivp.tunerNames.emplace_back(input.names[i]);
            ivp.tunerPointer.push_back(places[i]);
            ivp.tunerScale.push_back(scale);
            ivp.tunerWeight.push_back(v.weight);
            ivp.desiredTuner.push_back(v.value);
            ivp.tunerMin.push_back(v.min);
            ivp.tunerMax.push_back(v.max);
        } else if (isComputed(v.category) && v.kind == InitialKind::fixed) {
            ivp.residueNames.emplace_back(input.names[i]);
            ivp.fixedOutputPointer.push_back(places[i]);
            ivp.residueScale.push_back(scale);
            ivp.fixedOutput.push_back(v.value);
        } else if (isComputed(v.category) && v.kind == InitialKind::desired) {
            ivp.desiredOutputPointer.push_back(places[i]);
            ivp.outputScale.push_back(scale);
            ivp.outputWeight.push_back(v.weight);
            ivp.desiredOutput.push_back(v.value);
        }
    }
    // nTuner() and nResidue() are the sizes of these two vectors, so the problem counts as empty
    // until here. Their contents come later, from findValues and from the evaluation.
    ivp.tuner.resize(ivp.tunerPointer.size());
    ivp.residue.resize(ivp.fixedOutput.size());
    return ivp;
}

enum class Route { impossible, evaluate, equations, optimisation };

static Route announceEquations(const IvpData& ivp) {
    std::string text = clocSprintf("... solving initial value problem with non-linear equation solver\n"
                                   "    (%d non-linear equations, tolerance=%e",
                                   ivp.nTuner(), ivp.tolerance);
    if (ivp.nDesired()) text += clocSprintf(",\n     %d desired values are ignored", ivp.nDesired());
    simMessage(0, text + ").\n");
    return Route::equations;
}

// Often only one, where somebody gave the value of a variable that the model computes.
static std::string namesOfFixed(const IvpData& ivp) {
    // Keeps the message short: of 12 names ten are listed, followed by dots.
    const size_t shown = std::min<size_t>(ivp.residueNames.size(), 10);
    std::string text = "Fixed are:\n";
    for (size_t i = 0; i < shown; i++) text += "   " + ivp.residueNames[i] + '\n';
    return text + (shown < ivp.residueNames.size() ? "   ...\n" : "");
}

// The order of the tests matters. Known values are taken as they are, whatever the counts, and the
// type of the model matters only if there is something to solve. After that 2 tuners and 2
// residues go to the equation solver, 3 and 2 to the optimiser, and 1 and 2 are refused.
static Route chooseRoute(const IvpData& ivp) {
    const int nTuner = ivp.nTuner(), nResidue = ivp.nResidue();
    if (simIUSER().knownValues) {
        simMessage(0, "... starting from known values.\n");
        return Route::evaluate;
    }
    if (nTuner == 0 && nResidue == 0) return Route::evaluate;
    if (simInstance().run.modelType != 0) {
        simMessage(2, "Presently, initial value calculation via optimization or solution\nof a non-linear "
                      "equation is only possible for ODEs. Since the \nmodel is no ODE, the initial value "
                      "calculation is stopped\n");
        return Route::impossible;
    }
    if (nTuner == nResidue) return announceEquations(ivp);
    if (nTuner > nResidue) {
        simMessage(0,
                   clocSprintf("... solving initial value problem via optimization with\n    %d tuners and "
                               "%d equality constraints (tolerance=%e).\n",
                               nTuner, nResidue, ivp.tolerance));
        return Route::optimisation;
    }
    simMessage(2, clocSprintf("Initial value problem is not well-defined:\n"
                              "   Number of free or desired\n"
                              "       states, parameters and inputs     = %d (nTuner)\n"
                              "   Number of fixed state derivatives,\n"
                              "       outputs and auxiliary variables   = %d (nResidue)\n\n"
                              "One of the following relations must hold:\n"
                              "   - nTuner=0 and nResidue=0 (is directly solved)\n"
                              "   - nTuner=nResidue (is solved by non-linear equation solver)\n"
                              "   - nTuner>nResidue (is solved by optimization)\n\n"
                              "If e.g., nTuner < nResidue, the problem is overconstrained.\n%s",
                              nTuner, nResidue, namesOfFixed(ivp).c_str()));
    return Route::impossible;
}

// The start of the model

static bool startModel(const SimInput& input, const Places& places) {
    const bool ofHost = simInstance().host.libraryStyle;    // who gives the inputs directly
    for (size_t i = 0; i < places.size(); i++) {
        const InitialVariable& v = input.entries[i];
        const bool isGuess = v.category == Category::output || v.category == Category::auxiliary;
        // Has to happen before integModelStart, so that the start of the model finds these values
        // and not older ones.
        if (isGuess || (ofHost && v.category == Category::input)) giveToModel(v, places[i]);
    }
    if (integModelStart()) return false;

    // Known values are those of the last run, whatever the start has made of them.
    for (size_t i = 0; i < places.size(); i++) {
        const InitialVariable& v = input.entries[i];
        const bool isKnown = v.kind == InitialKind::continuing;
        if (isKnown && (v.category == Category::state || isComputed(v.category))) giveToModel(v, places[i]);
    }
    return true;
}

static IvpOutcome findValues(IvpData& ivp, Route route) {
    // Read after startModel, since the start of the model may have changed them. The search
    // therefore begins at what the model holds, while desiredTuner keeps the table's value.
    for (int i = 0; i < ivp.nTuner(); i++) ivp.tuner[i] = *ivp.tunerPointer[i];
    if (route == Route::evaluate) return ivpEvaluateFinally(ivp) ? IvpOutcome::solved : IvpOutcome::failed;
    if (route == Route::equations) {
        const IvpOutcome outcome = ivpSolveByNonlinear(ivp);
        // After a failed event another solver would meet the same event, so this ends here.
        // Stopped and failed go on to the optimiser, which can also handle as many equations as
        // tuners.
        if (outcome == IvpOutcome::solved || outcome == IvpOutcome::eventFailed) return outcome;
        simMessage(2, "NON LINEAR SOLVER FAILED TRYING OPTIMIZATION ROUTINE\n");
    }
    return ivpSolveByOptimization(ivp);
}

// The results

static void takeDefaultKind(InitialVariable& v) {
    // Without this a fixed output would become a residue equation again at the next call with the
    // same table. The weight is cleared only where the kind changes.
    if (v.kind == usualKind(v.category)) return;
    v.kind = usualKind(v.category);
    v.weight = 0;
}

static void updateTable(SimInput& input, const Places& places, bool defaultKinds) {
    for (size_t i = 0; i < places.size(); i++) {
        if (!places[i]) continue;
        // All entries with a place are read back, not just the tuners, so the table also gets the
        // computed variables that belong to the values found.
        input.entries[i].value = *places[i];
        if (defaultKinds) takeDefaultKind(input.entries[i]);
    }
    dsinStateScales(input, simInstance().run.xScale.data());
}

static int compute(SimInput& input, bool defaultKinds, bool keepTable) {
    const OutputSettings& output = simInstance().output;
    if (output.lw && output.lres) simIUSER().storeAll = 1;
    const Places places = findPlaces(input);
    // Must come before describeProblem, which copies the values and has to see those that were
    // moved into range. Such a move stays in the table even if the calculation fails later.
    if (!checkRanges(input, places)) return 1;
    // One continuing entry is enough to make the whole start one from known values. The flag is
    // needed before chooseRoute, and finalStatus and ivpEvaluateFinally read it later.
    if (std::ranges::count(input.entries, InitialKind::continuing, &InitialVariable::kind) > 0)
        simIUSER().knownValues = 1;

    IvpData ivp = describeProblem(input, places);
    const Route route = chooseRoute(ivp);
    if (route == Route::impossible || !startModel(input, places)) return 1;
    const IvpOutcome outcome = findValues(ivp, route);
    if (outcome == IvpOutcome::failed || outcome == IvpOutcome::eventFailed) return 1;

    noteTimeEvent(simInstance().run, simDUSER().nextTimeEvent);
    if (!keepTable) updateTable(input, places, defaultKinds);
    if (route != Route::evaluate) warnOfRanges(input);
    // With -1 the table has been updated like after a success, unless the caller keeps it; every
    // return of 1 comes before the update.
    return outcome == IvpOutcome::stopped ? -1 : 0;
}

int ivpSolve(SimInput& input, bool defaultKinds, bool keepTable) {
    // Only a lack of memory becomes a result; other exceptions go on to the caller. The optimiser
    // catches its own, with a message that tells the sizes.
    try {
        return compute(input, defaultKinds, keepTable);
    } catch (const std::bad_alloc&) {
        simMessage(2, "Not enough memory for initial value calculation.\n");
        return 1;
    }
}

int ivpCompute(SimInput& input, bool defaultKinds) { return ivpSolve(input, defaultKinds, false); }
