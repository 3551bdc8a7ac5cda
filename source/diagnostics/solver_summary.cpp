/*
 * Keeps the names of the model's nonlinear systems and of their unknowns, and prints what the
 * systems and the timed blocks have cost. The setters fill the instance's SolverSummary while the
 * model is being solved, and the first name given for a slot stays. simComponentName turns an
 * index of the integrator's solution into a name, for other diagnostics as well. The two printing
 * functions join those names and timers with the counts in the model instance and write tables to
 * the messages.
 */
#include "diagnostics/solver_summary.h"
#include "dsmodel/instance.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include "signals/signal_queries.h"
#include <algorithm>
#include <cstring>
#include <limits>

// Names

void simSetNonlinearTag(int capacity, int system, const char* tag) {
    if (!tag || !simTraces(Trace::solverSummary)) return;
    std::vector<std::string>& tags = simInstance().solverSummary.nonlinearTags;
    if (tags.empty()) tags.resize(std::max(capacity, 0));
    // The first accepted call fixes the number of systems; a call with another capacity is
    // ignored. Systems count from 1.
    if (capacity != int(tags.size()) || system < 1 || system > capacity) return;
    const size_t prefix = 5;    // "Tag: "
    // The length test keeps the pointer within the text and ensures that a stored tag is not
    // empty, since empty means not solved yet. "Tag: pump" is stored as "pump".
    if (tags[system - 1].empty() && std::strlen(tag) > prefix) tags[system - 1] = tag + prefix;
}

void simSetIterationNames(int base, int capacity, int first, const std::vector<std::string>& names,
                          const std::vector<double>& nominals) {
    SolverSummary& s = simInstance().solverSummary;
    // The first call with room fixes base and size for later ones. Slots without a nominal of
    // their own keep 1.
    if (s.iterationNames.empty() && capacity > 0) {
        s.iterationBase = base;
        s.iterationNames.resize(capacity);
        s.iterationNominals.assign(capacity, 1);
    }
    for (size_t j = 0; j < names.size(); j++) {
        // With base 10 and first 12 the second name goes to slot 3. Signed, so that a first below
        // the base gives a negative slot, which is skipped. `nominals` must be as long as `names`.
        const long slot = long(first) - base + long(j);
        if (slot < 0 || slot >= long(s.iterationNames.size()) || !s.iterationNames[slot].empty()) continue;
        s.iterationNames[slot] = names[j];
        s.iterationNominals[slot] = nominals[j];
    }
}

std::string simComponentName(int index) {
    const SolverSummary& s = simInstance().solverSummary;
    // Without registered names the base is -1 and each index is taken for a state. With base 10,
    // index 12 means slot 2.
    if (s.iterationBase < 0 || index < s.iterationBase) return sigStateName(index);
    const size_t slot = index - s.iterationBase;
    const bool isNamed = slot < s.iterationNames.size() && !s.iterationNames[slot].empty();
    return isNamed ? s.iterationNames[slot] : "Iteration variable";
}

// The cost of the nonlinear systems

static int digits(const std::vector<int>& counts) {
    // The list must not be empty, which simNonlinearSummary ensures for the calls by returning
    // early. Negative counts are taken as 0, so no sign needs room.
    return int(std::to_string(std::max(0, std::ranges::max(counts))).size());
}
static int width(const std::vector<int>& counts, int least) { return std::clamp(digits(counts), least, 20); }

void simNonlinearSummary() {
    const std::vector<std::string>& tags = simInstance().solverSummary.nonlinearTags;
    const ModelInstance& model = modelInstance();
    const auto &calls = model.nonlinearSolves, &residues = model.nonlinearResiduals,
               &jacobians = model.nonlinearJacobians;
    size_t longest = 0;
    for (const std::string& tag : tags) longest = std::max(longest, tag.size());
    // Nothing was solved while traced, or the tags belong to another number of systems than the
    // counts.
    if (longest == 0 || tags.size() != calls.size()) return;

    const int tagWidth = std::clamp(int(longest), 4, 100);
    const int callWidth = width(calls, 5), residueWidth = width(residues, 8);
    const int iterationWidth = std::max(residueWidth, 10), jacobianWidth = width(jacobians, 9);
    simMessage(0, "\nNonlinear solver summary, accumulated amounts:\n");
    simMessage(0,
               clocSprintf(" %-*s, %*s, %*s, %*s, %*s\n", tagWidth, "Tag", callWidth, "Calls", residueWidth,
                           "Residues", iterationWidth, "Iterations", jacobianWidth, "Jacobians"));
    // A system with 50 residues and a Jacobian count of -20 shows 30 iterations and 0 Jacobians.
    for (size_t i = 0; i < tags.size(); i++) {
        if (tags[i].empty()) continue;
        // Below 0 they count residues that served for a Jacobian.
        const int iterations = residues[i] + std::min(jacobians[i], 0);
        simMessage(0, clocSprintf(" %-*.*s: %*d, %*d, %*d, %*d\n", tagWidth, tagWidth, tags[i].c_str(),
                                  callWidth, calls[i], residueWidth, residues[i], iterationWidth, iterations,
                                  jacobianWidth, std::max(jacobians[i], 0)));
    }
    simMessage(0, "To also log used CPU-times enable Advanced.GenerateBlockTimers.\n\n");
}

// The time of the blocks

void simBlockProfiling() {
    const std::vector<SolverSummary::BlockTimer>& timers = simInstance().solverSummary.blockTimers;
    // The shortest call of any block is taken as the cost of measuring. Infinity never gets
    // printed, because without calls the function returns before the table.
    double overhead = std::numeric_limits<double>::infinity(), calls = 0;
    // One more than the length of "Name of block", so the padding in the heading stays positive.
    size_t longest = 14;
    for (const auto& timer : timers) {
        if (timer.calls <= 0) continue;
        overhead = std::min(overhead, timer.shortest);
        calls += timer.calls;
        longest = std::max(longest, timer.name.size());
    }
    if (calls == 0) return;

    const double us = 1e6;
    const int nameWidth = int(std::min<size_t>(longest, 100));
    simMessage(0,
               clocSprintf("\nProfiling information for the blocks.\n"
                           "Estimated overhead per call %11.2f[us] total %12.3f[s]\n"
                           "the estimated overhead has been subtracted below.\n"
                           "Name of block%*s, Block, Total CPU[s], Mean[us]    ( Min[us]    to Max[us]    ), "
                           "  Called\n",
                           overhead * us, calls * overhead, nameWidth - 13, ""));
    for (size_t i = 0; i < timers.size(); i++) {
        // Bound by position, so the order must match the fields of BlockTimer.
        const auto& [count, slowest, fastest, sum, name] = timers[i];
        if (count <= 0) continue;
        // Four calls summing to 20 us with an overhead of 2 us leave 12 us, a mean of 3 us.
        const double total = sum - count * overhead;
        simMessage(0, clocSprintf("%-*.*s: %5d, %12.3f, %11.2f (%11.2f to %11.2f), %8d\n", nameWidth,
                                  nameWidth, name.c_str(), int(i), total, total / count * us,
                                  (fastest - overhead) * us, (slowest - overhead) * us, count));
    }
}
