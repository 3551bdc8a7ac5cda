/*
 * Minimises the weighted squares of the scaled deviations of tuners and desired outputs, with the
 * residue equations as constraints, by asking RPMMOS again and again what to evaluate next. One
 * Search carries the model data, the optimiser's arguments and the failure flags through the whole
 * solve. A pass evaluates the model, puts residues and criterion into F, calls the optimiser and
 * turns the new X back into tuners. Since this runs inside ivpSearchThroughEvents, the same Search
 * may be started several times. How that search ended and the optimiser's error number together
 * decide the outcome.
 */
#include "initial/initial_optimisation.h"
#include "initial/initial_events.h"
#include "initial/initial_report.h"
#include "instance/sim_instance.h"
#include "matrixfile/matrix.h"
#include "messages/text_format.h"
#include "solvers/sqp/rpmmos.h"
#include <algorithm>
#include <cmath>
#include <new>

// What the optimiser asks for, and how it ends.
namespace Mode {
// These are compared with MODE as plain numbers, from start = 0 to end = 4, so their order is part
// of the exchange with the optimiser.
enum { start, newIteration, trial, difference, end };
}

namespace {

struct Search {
    IvpData& ivp;
    RPMMOSargs optimiser;
    // Counts the optimiser's calls since minimise last began, so the evaluation that follows the
    // last call is not included.
    int evaluations = 0;
    // Whether the model failed at the present point, and at one of those that the last gradient came from.
    bool failedHere = false, failedInGradient = false, inGradient = false;
    SearchEnd end = SearchEnd::notStarted;
};

}    // namespace

// The optimiser sees a tuner that has a range as a number from -1 to 1, any other one as it is.

static const double infinite = 1e30;

// Both bounds must be finite and apart, because giveTuners divides by max - min. Equal bounds,
// such as 0 and 0, mean that there is no range.
static bool hasRange(const IvpData& ivp, int i) {
    return ivp.tunerMin[i] < ivp.tunerMax[i] && ivp.tunerMax[i] < infinite && ivp.tunerMin[i] > -infinite;
}

// Appends to XL and XU, so it may run only once for an optimiser, while both are still empty.
static void setBounds(const IvpData& ivp, RPMMOSargs& optimiser) {
    const double open = 1e20;
    for (int i = 0; i < ivp.nTuner(); i++) {
        const double min = ivp.tunerMin[i], max = ivp.tunerMax[i];
        const bool ranges = hasRange(ivp, i);
        // A tuner with one finite bound keeps it in its own units: 0 and 1e30 give XL = 0 and XU =
        // 1e20. With min = max both sides are open.
        optimiser.XL.push_back(ranges ? -1 : min < max && min > -infinite ? min : -open);
        optimiser.XU.push_back(ranges ? 1 : min < max && max < infinite ? max : open);
    }
}

static void takeTuners(IvpData& ivp, const std::vector<double>& X) {
    for (int i = 0; i < ivp.nTuner(); i++) {
        const double min = ivp.tunerMin[i], max = ivp.tunerMax[i];
        const bool ranges = hasRange(ivp, i);
        // In the range 2 to 6, X = 0.5 gives (4 * 0.5 + 8) * 0.5 = 5. The clamp keeps rounding, or
        // an X beyond 1, from taking the tuner out of its range.
        ivp.tuner[i] = ranges ? std::clamp(((max - min) * X[i] + min + max) * 0.5, min, max) : X[i];
    }
}

static void giveTuners(const IvpData& ivp, std::vector<double>& X) {
    for (int i = 0; i < ivp.nTuner(); i++) {
        const double min = ivp.tunerMin[i], max = ivp.tunerMax[i], value = ivp.tuner[i];
        // The inverse of takeTuners: in the range 2 to 6 the value 5 gives (10 - 8) / 4 = 0.5.
        // Nothing is clamped here, so a value outside its range gives a number beyond -1 or 1.
        X[i] = hasRange(ivp, i) ? (2 * value - min - max) / (max - min) : value;
    }
}

// Evaluation

static double weightedSquare(double weight, double deviation) { return weight * deviation * deviation; }

// Reads the desired outputs through their pointers, so the model must have been evaluated with the
// present tuners before.
static double criterionOf(const IvpData& ivp) {
    double sum = 0;
    for (int i = 0; i < ivp.nTuner(); i++)
        sum += weightedSquare(ivp.tunerWeight[i],
                              ivpDeviation(ivp.tuner[i], ivp.desiredTuner[i], ivp.tunerScale[i]));
    for (int k = 0; k < ivp.nDesired(); k++)
        sum += weightedSquare(ivp.outputWeight[k], ivpDeviation(*ivp.desiredOutputPointer[k],
                                                                ivp.desiredOutput[k], ivp.outputScale[k]));
    return sum;
}

static void noteFailure(Search& search, bool failed) {
    const int mode = search.optimiser.MODE;
    const bool inGradient = mode == Mode::start || mode == Mode::difference;
    // A gradient comes from a row of start or difference evaluations. The flag is cleared where
    // such a row begins and then keeps a failure of any of its points; a trial in between does not
    // clear it, but the next row does.
    if (inGradient && !search.inGradient) search.failedInGradient = false;
    search.inGradient = inGradient;
    search.failedInGradient |= inGradient && failed;
    search.failedHere = failed;
}

// Where the model fails, the optimiser sees a bad point.
static void evaluate(Search& search) {
    IvpData& ivp = search.ivp;
    // The order matters: ivpEvaluateResidues runs the model whose outputs criterionOf then reads.
    // A criterion that overflows or is NaN counts as a failure too.
    const bool evaluated = ivpEvaluateResidues(ivp) && std::isfinite(ivp.criterion = criterionOf(ivp));
    noteFailure(search, !evaluated);
    if (evaluated) return;
    if (ivpTraces(Trace::results | Trace::iterations))
        simMessage(0, clocSprintf("\n... Communicating error to optimizer: %d\n", search.evaluations));
    // The point seems to fulfil all constraints but has a huge, still finite criterion. As the
    // optimiser cannot tell this from a real result, noteFailure has to remember it for optimise.
    std::ranges::fill(ivp.residue, 0);
    ivp.criterion = 1e100;
}

static void reportEvaluation(const Search& search) {
    if (search.evaluations == 0 && ivpTraces(Trace::debug)) ivpPrintData(search.ivp);
    if (!ivpTraces(Trace::results | Trace::iterations)) return;
    const auto print = [&](const std::string& heading) {
        simMessage(0, heading);
        ivpPrintTable(search.ivp, true);
    };
    // The count goes up after the report, so 1 means the evaluation that follows the optimiser's
    // first call, while the data above are printed at 0.
    if (search.evaluations == 1) print("\n... initial call of optimizer for initial value calculation\n");
    if (search.optimiser.MODE == Mode::newIteration)
        print(clocSprintf("\n... iteration %d of initial value calculation\n", search.optimiser.ITER));
}

// The search

static void minimise(Search& search) {
    IvpData& ivp = search.ivp;
    RPMMOSargs& optimiser = search.optimiser;
    optimiser.MODE = Mode::start;
    // Set anew for each search, since the reports read the same field as the number of iterations
    // done.
    optimiser.ITER = 200;
    search.evaluations = 0;
    // Makes the first evaluation begin a new row in noteFailure, which forgets failures in the
    // gradient of an earlier search.
    search.inGradient = false;
    giveTuners(ivp, optimiser.X);
    // The comma evaluates the model once more after the optimiser has set MODE to end. So ivp, the
    // model and failedHere all belong to the final X.
    while (evaluate(search), optimiser.MODE != Mode::end) {
        reportEvaluation(search);
        search.evaluations++;
        // A residue equation that holds exactly is handed over as 1, a deviation of 0.02 as 1.02.
        // F has one element more than there are residues, and that last one is left for the
        // criterion.
        std::ranges::transform(ivp.residue, optimiser.F.begin(), [](double r) { return r + 1; });
        optimiser.F.back() = ivp.criterion;
        RPMMOS(optimiser);
        takeTuners(ivp, optimiser.X);
    }
}

// The outcome

static std::string figures(const Search& search) {
    return clocSprintf("  Number of iterations for optimization            = %d\n"
                       "  Number of model evaluations                      = %d\n"
                       "  Value of scaled criteria                         = %e\n"
                       "  Norm of scaled residue vector (should be near 0) = %e\n",
                       search.optimiser.ITER, search.evaluations, search.ivp.criterion,
                       ivpResidueNorm(search.ivp));
}

static IvpOutcome reportSolution(const Search& search) {
    if (ivpTraces(Trace::results)) {
        simMessage(0, "\nINITIAL VALUE PROBLEM SUCCESSFULLY SOLVED\n  Solution:\n");
        ivpPrintTable(search.ivp, true);
        simMessage(0, figures(search) + '\n');
    } else {
        simMessage(0, clocSprintf("... initial value problem successfully solved\n"
                                  "    (%d iterations, %d model evaluations)\n",
                                  search.optimiser.ITER, search.evaluations));
    }
    return IvpOutcome::solved;
}

// Besides choosing the message, these numbers let reportFailure return stopped, so that the values
// reached can still be used.
static bool reachedLimit(int errorNumber) {
    return errorNumber == 5 || errorNumber == 8 || errorNumber == 13;
}

static std::string causeOfFailure(const Search& search) {
    switch (const int number = search.optimiser.errorNumber) {
    // With error number 0 the optimiser has no complaint, so the reason is how the search through
    // the events ended.
    case 0: return "  " + ivpReasonOfEnd(search.end);
    case 6:
    case 16: return "  Initial value problem not well-defined\n  (equality constraints are incompatible)\n";
    case 7:
    case 9:
    case 14: return "  Initial value problem not well-defined (residue equations singular)\n";
    case 10: return "  Positive directional derivative\n";
    case 11: return "  Division by zero in LDL update\n";
    default:
        // An empty text for an unlisted number makes reportFailure show the optimiser's own
        // message instead.
        return reachedLimit(number)
                   ? clocSprintf("  Number of iterations (=%d) exceeded maximum number of iterations.\n",
                                 search.optimiser.ITER)
                   : "";
    }
}

static IvpOutcome reportFailure(const Search& search, const std::string& ofOptimiser) {
    const std::string cause = causeOfFailure(search);
    simMessage(0, "\n... Solution to initial value problem found so far (before error occured):\n");
    ivpPrintTable(search.ivp, true);
    if (cause.empty()) simMessage(2, ofOptimiser);
    simMessage(2, "SOLUTION TO INITIAL VALUE PROBLEM NOT FOUND\n" + figures(search) + cause);
    // Error 5 where the model could be evaluated gives stopped, and so does error 0 with endless
    // events. With noValues the same error 5 gives failed, since there is nothing to go on with.
    const bool stands = search.end != SearchEnd::noValues;
    const bool stopped = reachedLimit(search.optimiser.errorNumber) ||
                         (search.optimiser.errorNumber == 0 && search.end == SearchEnd::endlessEvents);
    return stands && stopped ? IvpOutcome::stopped : IvpOutcome::failed;
}

static IvpOutcome optimise(IvpData& ivp) {
    const int mostPasses = 11;
    Search search{ivp, {}};
    RPMMOSargs& optimiser = search.optimiser;
    optimiser.ACC = ivp.tolerance;
    optimiser.X.resize(ivp.nTuner());
    // F and types share one layout: the residues first, the criterion last.
    optimiser.F.resize(ivp.nResidue() + 1);
    optimiser.types.assign(ivp.nResidue(), 2);
    optimiser.types.push_back(0);
    setBounds(ivp, optimiser);

    // The search reports true however the optimiser ended; its error number is judged afterwards.
    search.end = ivpSearchThroughEvents(ivp, mostPasses, [&] { return minimise(search), true; });
    if (search.end == SearchEnd::eventFailed) return IvpOutcome::eventFailed;
    // Has to override even a settled search: the optimiser may have ended on the substitute values
    // that evaluate sets after a failure, or on a gradient made from them.
    if (search.failedHere || search.failedInGradient) search.end = SearchEnd::noValues;
    const bool succeeded = optimiser.errorNumber == 0 && search.end == SearchEnd::settled;
    return succeeded ? reportSolution(search) : reportFailure(search, amatMessageBuffer());
}

IvpOutcome ivpSolveByOptimization(IvpData& ivp) {
    try {
        return optimise(ivp);
    } catch (const std::bad_alloc&) {
        // M counts the criterion as well. Two tuners and one residue give N = 2 and M = 2, so the
        // message names 2 * 47 + 22 + 24 = 140 double and 12 int values.
        const long long N = ivp.nTuner(), M = ivp.nResidue() + 1;
        simMessage(2, clocSprintf("Not enough memory for %lld double and %lld int values\n"
                                  "for initial value problem (optimization with %lld tuners)\n",
                                  N * (5 * N + 4 * M + 29) + 11 * M + 24, 2 * (M + N) + 2 + M, N));
        return IvpOutcome::failed;
    }
}
