/*
 * Solves the residue equations of an initial value problem by driving QarNLref, which asks for one
 * model evaluation after another. ivpSolveByNonlinear sets up the arrays and a Search, the state
 * that the steps share. findSolution runs solve inside ivpSearchThroughEvents and repeats this
 * with a finer tolerance while residues are too large. What is then left in info, for the solver,
 * and in end, for the events, decides on the outcome and on whether a solution or a failure is
 * reported.
 */
#include "initial/initial_equations.h"
#include "initial/initial_events.h"
#include "initial/initial_report.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include "solvers/nonlinear/qarnl.h"
#include <algorithm>
#include <cmath>
#include <limits>
#include <new>

// How the solver ended.
namespace Info {
// The order counts: these values, 0 to 4, are compared with what the solver returns, and
// reportFailure tests the range from solved to noProgress.
enum { improper, solved, tooManyCalls, tolerance, noProgress };
}

namespace {

struct SolverArrays {
    std::vector<double> jacobian, work;
    int iwork[20] = {};
    explicit SolverArrays(size_t n) {
        // The solver takes the length of work as an int. The test is on twice the main part of it:
        // n = 46333 passes and 46334 does not. Throwing bad_alloc leads to the same message as a
        // real lack of memory.
        if (n * (n + 15) > size_t(std::numeric_limits<int>::max())) throw std::bad_alloc();
        jacobian.resize(n * n);
        // One of n and n + 15 is even, so the half is exact. For n = 2 this gives 17 + 20 = 37
        // numbers.
        work.resize(n * (n + 15) / 2 + 20);
    }
};

struct Search {
    // References, so a copy of a Search still works on the same problem and arrays.
    IvpData& ivp;
    SolverArrays& arrays;
    // Adds up over all passes and finer runs, as nothing sets it back.
    int evaluations = 0;
    int info = Info::improper;
    SearchEnd end = SearchEnd::notStarted;
};

}    // namespace

static void reportEvaluation(Search& search, int mode) {
    const int difference = 3;    // a point for the Jacobian
    search.evaluations++;
    if (search.evaluations == 1 && ivpTraces(Trace::debug)) ivpPrintData(search.ivp);
    // Points for the Jacobian are counted above but not printed.
    if (mode == difference || !ivpTraces(Trace::results | Trace::iterations)) return;
    simMessage(0,
               clocSprintf("\n... model evaluation %d of initial value calculation:\n", search.evaluations));
    ivpPrintTable(search.ivp, false);
}

// False: the model fails where the search begins.
static bool solve(Search& search, double tolerance) {
    IvpData& ivp = search.ivp;
    SolverArrays& arrays = search.arrays;
    const int method = 2, failedEvaluation = 100;
    // -1 marks the first round. After that the solver sets mode: a positive value asks for the
    // residues at the current tuners, and any other ends the loop.
    int mode = -1;
    do {
        const bool evaluated = ivpEvaluateResidues(ivp);
        // A failure at the starting point ends the search at once, before it is counted. A later
        // one is passed on to the solver.
        if (!evaluated && mode == -1) return false;
        if (!evaluated && ivpTraces(Trace::results | Trace::iterations))
            simMessage(0, clocSprintf("\n... Communicating error to non-linear solver: %d\n", mode));
        reportEvaluation(search, mode);
        // Tells the solver of the failure: 3 becomes 103, for instance. This comes after the
        // report, which compares the plain mode with 3.
        if (!evaluated) mode += failedEvaluation;
        QarNLref(mode, method, ivp.nTuner(), ivp.tuner.data(), ivp.residue.data(), arrays.jacobian.data(),
                 tolerance, tolerance, search.info, arrays.work.data(), int(arrays.work.size()),
                 arrays.iwork);
    } while (mode > 0);
    // Means that the search got going, not that it succeeded: the result is in search.info.
    return true;
}

// The outcome

static IvpOutcome reportSolution(const Search& search) {
    if (!ivpTraces(Trace::results)) {
        simMessage(0, clocSprintf("... initial value problem successfully solved with %d model evaluations\n",
                                  search.evaluations));
        return IvpOutcome::solved;
    }
    simMessage(0, "\nINITIAL VALUE PROBLEM SUCCESSFULLY SOLVED\n  Solution:\n");
    ivpPrintTable(search.ivp, false);
    simMessage(0, clocSprintf("  Number of model evaluations                      = %d\n"
                              "  Norm of residue vector (should be close to zero) = %e\n",
                              search.evaluations, ivpResidueNorm(search.ivp)));
    return IvpOutcome::solved;
}

static std::string causeOfFailure(const Search& search) {
    switch (search.info) {
    case Info::improper: return "Improper input parameters (wrong initialization).\n";
    // The solver itself was content, so the cause lies in how the search through the events ended.
    case Info::solved: return ivpReasonOfEnd(search.end);
    case Info::tooManyCalls:
        return clocSprintf("Number of calls to nonlinear equation solver has reached or exceeded\n"
                           "the maximum allowed number of function calls = %d\n",
                           search.evaluations);
    case Info::tolerance:
        return clocSprintf("The tolerance of %e is too small. No further improvement\n"
                           "in the approximate solution is possible.\n",
                           search.ivp.tolerance);
    case Info::noProgress: return "Iteration is not making good progress.\n";
    default: return clocSprintf("Internal error (argument info=%d of solver is wrong)\n", search.info);
    }
}

static IvpOutcome reportFailure(const Search& search) {
    simMessage(0, "\n... Solution to initial value problem found so far (before error occured):\n");
    ivpPrintTable(search.ivp, false);
    simMessage(2, clocSprintf("SOLUTION TO INITIAL VALUE PROBLEM NOT FOUND\n"
                              "   Number of model evaluations                      = %d\n"
                              "   Norm of residue vector (should be close to zero) = %e\n",
                              search.evaluations, ivpResidueNorm(search.ivp)) +
                      causeOfFailure(search));
    // An end that the solver names, 1 to 4, counts as stopped, even solved if the events were
    // endless. With any other info, or without values at the end, the outcome is failed.
    const bool stopped = search.info >= Info::solved && search.info <= Info::noProgress;
    return stopped && search.end != SearchEnd::noValues ? IvpOutcome::stopped : IvpOutcome::failed;
}

// The solver also stops at a jump of the model, where no step can be small enough.
static bool isSolution(const IvpData& ivp) {
    // The bound is absolute and does not depend on the tolerance of the search. A residue that is
    // not a number fails the comparison, so it is no solution.
    return std::ranges::all_of(ivp.residue, [](double r) { return std::abs(r) < 0.01; });
}

// Steep residues are still large where the unknowns are precise enough: then a finer search goes on from
// there.
static void findSolution(Search& search) {
    const int mostPasses = 10;
    double tolerance = search.ivp.tolerance;
    // Captures tolerance by reference, so each call searches with the value as tightened below.
    const auto run = [&] {
        search.end = ivpSearchThroughEvents(search.ivp, mostPasses, [&] { return solve(search, tolerance); });
        return search.end == SearchEnd::settled;
    };
    if (!run() || search.info != Info::solved) return;
    // Starting from 1e-4, the finer runs use 1e-7, 1e-10, 1e-13 and 1e-16, and then the limit ends
    // the loop.
    while (!isSolution(search.ivp) && search.info == Info::solved && tolerance > 1e-14) {
        tolerance *= 1e-3;
        if (!run()) return;
    }
    // The residues have the last word: a finer run that the solver gave up still counts as solved
    // if they are all below 0.01.
    search.info = isSolution(search.ivp) ? Info::solved : Info::noProgress;
}

static IvpOutcome solveThroughEvents(Search search) {
    findSolution(search);
    // These two ends return before the solution table and the norm would be printed.
    if (search.end == SearchEnd::notStarted) return IvpOutcome::failed;
    if (search.end == SearchEnd::eventFailed) return IvpOutcome::eventFailed;
    const bool succeeded = search.info == Info::solved && search.end == SearchEnd::settled;
    return succeeded ? reportSolution(search) : reportFailure(search);
}

IvpOutcome ivpSolveByNonlinear(IvpData& ivp) {
    try {
        SolverArrays arrays(ivp.nTuner());
        return solveThroughEvents({ivp, arrays});
    } catch (const std::bad_alloc&) {
        simMessage(2, clocSprintf("Not enough memory to solve %d non-linear equations.\n", ivp.nTuner()));
        return IvpOutcome::failed;
    }
}
