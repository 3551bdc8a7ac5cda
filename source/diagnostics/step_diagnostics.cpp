/*
 * Shows which components of the solution govern the integrator's error and thereby its step size.
 * diagLogStep receives each step, writes a block to the steps file and adds to counters per
 * component. From these counters diagSummaryFile makes a file, and diagStepSummary a table in the
 * messages; they add up until diagClearCounters. diagCorrectorReport stands apart: it works from
 * the changes of a single corrector iteration and uses no counters. openForWriting serves the
 * event log too.
 */
#include "diagnostics/step_diagnostics.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include "platform/output_file.h"
#include "platform/paths.h"
#include <algorithm>
#include <cerrno>
#include <cmath>
#include <cstring>

File openForWriting(const char* path, bool isReported) {
    // The file of the messages is refused, as a second writer would mix its rows with them. The
    // caller gets an empty File then and must test for it.
    const bool isLog = sameFile(path, simInstance().log.logPath);
    File file = isLog ? File() : openAlone(path);
    // errno is read right after the attempt to open, before another call can change it.
    const char* const reason = isLog            ? "It holds the messages"
                               : errno == EBUSY ? "Another run is writing it"
                                                : std::strerror(errno);
    if (!file && isReported)
        simMessage(0, clocSprintf("Could not write to file \"%.400s\": %.400s.\n", path, reason));
    return file;
}

// "diagnostics.txt"

static const char stepsFile[] = "diagnostics.txt";

bool diagClose() { return simCloseText(simInstance().stepDiagnostics.file, stepsFile); }

static void openOnce(StepDiagnostics& d) {
    if (d.opened) return;
    // Set first, so that a failure is reported once and not at each step.
    d.opened = true;
    d.file = openForWriting(stepsFile, true);
    if (d.file)
        std::fputs("Time;Step size;Order;Rejected;Error;Component;Number;% of error;Limits stepsize\n\n",
                   d.file.get());
}

struct Contribution {
    int component;
    double size;
    bool limitsStep() const { return size > 1; }
};

// Those worth a line, the largest first.
static std::vector<Contribution> largeOnes(int n, const double* p, const double* q, double error,
                                           double scale, int divide) {
    std::vector<Contribution> list;
    for (int i = 0; i < n; i++) {
        // The weights in p are divisors or factors, depending on `divide`.
        const Contribution c{i, std::abs((divide ? q[i] / p[i] : p[i] * q[i]) * scale)};
        // With an error of 20, a size of 1.5 is below the tenth, 2, but is listed because it
        // exceeds 1.
        if (c.size > 0.1 * error || c.limitsStep()) list.push_back(c);
    }
    // Stable, so that equal sizes stay in the order of the components. count and rows rely on the
    // largest being first.
    std::ranges::stable_sort(list, std::greater(), &Contribution::size);
    return list;
}

static void count(StepDiagnostics& d, const std::vector<Contribution>& list, double error) {
    for (const Contribution& c : list) {
        // The comparisons add 0 or 1. The size 1.5 at error 20 raises `limits` but not `exceeds`.
        d.components[c.component].limits += c.limitsStep();
        d.components[c.component].exceeds += c.size > 0.1 * error;
    }
    if (!list.empty()) d.components[list.front().component].dominates++;
}

static std::string rows(const std::vector<Contribution>& list, double error) {
    std::string text;
    for (const Contribution& c : list) {
        // The first entry continues the line that already holds five cells; the others skip those
        // five. Needs an error above 0, as the shares are divided by it: 1.5 of 20 is 7.5 percent.
        const bool isFirst = text.empty();
        const double percent = 100 * c.size / error;
        text += (isFirst ? ";\"" : ";;;;;\"") + simComponentName(c.component).substr(0, 400) + "\";" +
                std::to_string(c.component + 1) + ';' + clocSprintf(isFirst ? "%.16g" : "%g", percent) +
                (c.limitsStep() ? ";1\n" : ";0\n");
    }
    return text;
}

static void flushOncePerSecond(StepDiagnostics& d, double time) {
    const std::time_t now = std::time(nullptr);
    if (now < d.lastFlush + 1) return;
    std::fflush(d.file.get());
    // Code 0 marks an interim state, so that a summary exists even while the run goes on. Tying it
    // to the flush limits the rewriting to about once a second.
    diagSummaryFile(0, time);
    d.lastFlush = now;
}

void diagLogStep(double time, double stepSize, int order, int rejected, int n, const double* p,
                 const double* q, double error, double scale, int divide) {
    if (!simTraces(Trace::steps) || n < 1) return;
    StepDiagnostics& d = simInstance().stepDiagnostics;
    openOnce(d);
    // Only grows, so counters of components beyond n survive a call with fewer. Indexing by
    // component in count depends on it.
    if (int(d.components.size()) < n) d.components.resize(n);

    std::string block = clocSprintf("%.16g;%.16g;%d;%d", time, stepSize, order, rejected);
    // From the second rejection on, the block has just its first four cells and nothing is
    // counted.
    if (rejected < 2) {
        const std::vector<Contribution> list = largeOnes(n, p, q, error, scale, divide);
        count(d, list, error);
        // Without a positive error there are no shares to give, so the line ends after the error,
        // though count has already taken the list.
        block += clocSprintf(";%.16g", error) + (error > 0 && !list.empty() ? rows(list, error) : "\n");
    } else {
        block += '\n';
    }
    // Only now, because the counters also feed the summaries, which do not need this file.
    if (!d.file) return;
    std::fputs((block + '\n').c_str(), d.file.get());
    flushOncePerSecond(d, time);
}

// The summary

static bool isCounted(const StepDiagnostics::Component& c) { return c.limits || c.dominates || c.exceeds; }

void diagSummaryFile(int code, double time) {
    const std::vector<StepDiagnostics::Component>& components = simInstance().stepDiagnostics.components;
    // Also returns when there are no components yet, since none_of holds for an empty list.
    if (!simTraces(Trace::steps) || std::ranges::none_of(components, isCounted)) return;
    const char path[] = "diagnostics_summary.txt";
    // An interim summary fails silently, or the message would come back each second. The final
    // one, with a code other than 0, reports problems on opening and closing.
    File file = openForWriting(path, code != 0);
    if (!file) return;
    std::fputs("Component;Number;Limit stepsize;Dominate error;Exceeds 10% of error;Simulation time;"
               "Simulation terminated\n",
               file.get());
    for (size_t i = 0; i < components.size(); i++) {
        const auto& [limits, dominates, exceeds] = components[i];
        if (isCounted(components[i]))
            std::fprintf(file.get(), "\"%.100s\";%d;%d;%d;%d\n", simComponentName(int(i)).c_str(), int(i) + 1,
                         limits, dominates, exceeds);
    }
    // Five empty cells lead to the last two columns, time and code.
    clocFprintf(file.get(), ";;;;;%.16g;%d\n", time, code);
    if (code != 0) simCloseText(file, path);
}

void diagStepSummary(double time) {
    const std::vector<StepDiagnostics::Component>& components = simInstance().stepDiagnostics.components;
    if (!simTraces(Trace::steps) || std::ranges::none_of(components, isCounted)) return;
    // Digits of the largest count, so that the columns align. Taking the maximum needs a list that
    // is not empty, which the test above ensures.
    const auto widthOf = [&](int StepDiagnostics::Component::*count) {
        return int(std::to_string(std::ranges::max(components, {}, count).*count).size());
    };
    const int limitWidth = widthOf(&StepDiagnostics::Component::limits),
              dominateWidth = widthOf(&StepDiagnostics::Component::dominates),
              exceedWidth = widthOf(&StepDiagnostics::Component::exceeds);

    simMessage(0, "  Limit stepsize, Dominate error, Exceeds 10% of error, Component (#number)\n");
    for (size_t i = 0; i < components.size(); i++) {
        const auto& [limits, dominates, exceeds] = components[i];
        if (isCounted(components[i]))
            modelMessage(clocSprintf("  %*d %*d %*d %.100s (#%3d) ", limitWidth, limits, dominateWidth,
                                     dominates, exceedWidth, exceeds, simComponentName(int(i)).c_str(),
                                     int(i) + 1));
    }
    diagSummaryFile(1, time);
}

void diagClearCounters() {
    // Sets the counts to zero but keeps the entries, and leaves the open file alone.
    std::ranges::fill(simInstance().stepDiagnostics.components, StepDiagnostics::Component{});
}

// The corrector

void diagCorrectorReport(double time, int end, const double* p, const double* q, double norm, int divide) {
    const int base = simInstance().solverSummary.iterationBase;
    // Goes on only if there are states and, behind them, iteration variables to compare with them.
    if (base < 1 || base >= end) return;
    const auto change = [&](int k) { return std::abs(divide ? q[k] / p[k] : p[k] * q[k]); };
    double ofStates = 0, largest = 0;
    for (int k = 0; k < base; k++) ofStates = std::max(ofStates, change(k));
    // Considers only iteration variables that changed over 10000 times as much as any state: if
    // the states changed by at most 0.001, a change must exceed 10.
    for (int k = base; k < end; k++)
        if (change(k) > 1e4 * ofStates) largest = std::max(largest, change(k));
    // No variable stands out against the states. Otherwise the next loop looks for changes between
    // a 10000th and a hundredth of the largest: with 50 as the largest, one of 0.1 blurs the group
    // and ends the report.
    if (largest <= 0) return;

    // Only a group that stands out says something.
    for (int k = base; k < end; k++)
        if (1e4 * change(k) > largest && 100 * change(k) < largest) return;
    bool namedAny = false;
    for (int k = base; k < end; k++) {
        // Names those that are large against the norm as well: with norm 4 and largest 50, changes
        // above 5.
        if (change(k) <= 1.25 * norm || 100 * change(k) <= largest) continue;
        if (!namedAny)
            modelMessage(clocSprintf("\nDAE solver error message: Corrector could not converge at time = %g. "
                                     "There is a group\nof iteration variables that changed substantially "
                                     "during the corrector iteration:",
                                     time));
        // The heading appears with the first name, so there is none when no variable passes the
        // test.
        namedAny = true;
        modelMessage(simComponentName(k));
    }
    if (namedAny)
        modelMessage("The convergence problems may be caused by discontinuities in these iteration "
                     "variables.\n");
}
