/*
 * Checks the settings of the current instance and corrects in place what has a usable replacement.
 * integCheckSettings goes from the experiment to the method, then to both together, the grid and
 * the output, and returns 1 at the first refusal; corrections made up to then stay. A check can
 * return the result of refuse directly, as that sends the message and gives false. The order
 * counts, because later checks build on earlier ones, such as a known Algorithm before its
 * properties are read.
 */
#include "simulation/settings_check.h"
#include "instance/sim_instance.h"
#include "messages/numbered_messages.h"
#include "messages/text_format.h"
#include "messages/unit_lines.h"
#include "simulation/method_registry.h"
#include <climits>
#include <cmath>
#include <utility>

static bool refuse(int message, const std::vector<double>& reals, const std::vector<int>& ints = {},
                   const std::vector<std::string>& strings = {}) {
    dserrs_(2, message, reals, ints, strings);
    return false;
}
// NaN and infinity both fail isfinite, so the callers need no test of their own for them.
static bool isPositive(double value) { return std::isfinite(value) && value > 0; }
static bool isNotNegative(double value) { return std::isfinite(value) && value >= 0; }

// The experiment

static bool checkExperiment(const ExperimentValues& e) {
    const bool areFinite = std::isfinite(e.StartTime) && std::isfinite(e.StopTime);
    // Equal times pass, so the code after this has to cope with a length of zero.
    if (!areFinite || e.StartTime > e.StopTime) return refuse(5, {e.StopTime, e.StartTime});
    if (!isNotNegative(e.Increment)) return refuse(6, {e.Increment});
    if (e.Increment == 0 && e.nInterval < 1) return refuse(7, {e.Increment}, {e.nInterval});
    // From here on neither Increment nor nInterval is negative, and at least one of them is
    // positive. matchGrid relies on this.
    if (e.nInterval < 0) return refuse(8, {}, {e.nInterval});
    if (!isPositive(e.Tolerance)) return refuse(9, {e.Tolerance});
    return true;
}

// Increment and nInterval come to say the same. The finer one of them counts.
static void matchGrid(ExperimentValues& e) {
    const double length = e.StopTime - e.StartTime;
    // With one of the two at 0 there is nothing to match, and the other alone describes the grid.
    if (length == 0 || e.Increment == 0 || e.nInterval == 0) return;
    // For a length of 10, nInterval = 10 and Increment = 0.3, the Increment is finer: nInterval
    // becomes 33, and Increment then 10 / 33, about 0.303, so that the intervals fill the length
    // exactly. With Increment = 2 the count is finer, and Increment becomes 1.
    if (length / e.nInterval > e.Increment) {
        const int before = e.nInterval;
        const double intervals = std::round(length / e.Increment);
        // The length is greater than Increment here, so rounding gives at least 1; a 0 can only
        // mean that the count does not fit an int. The Increment then stands alone.
        e.nInterval = intervals <= INT_MAX ? int(intervals) : 0;
        if (e.nInterval != before)
            termWriteLine("... number of communication intervals nCom changed to " +
                          std::to_string(e.nInterval));
        if (e.nInterval == 0) return;    // too many to count
    }
    const double before = e.Increment;
    e.Increment = length / e.nInterval;
    if (std::abs(e.Increment - before) > 1e-12)
        termWriteLine("... communication grid size dT changed to " + clocSprintf("%-11.5e", e.Increment));
}

// The method

static bool checkAlgorithm(int Algorithm, int modelType) {
    if (!integHasMethod(Algorithm)) return refuse(10, {}, {Algorithm});
    const MethodProperties& method = integMethodProperties(Algorithm);
    // Model type 1 needs a method of type 1, and type 3 one of type 3, while type 0 takes any
    // method but those of type 3. Model type 2 passes here, as its limits depend on the settings
    // and are tested in checkTogether.
    if (modelType == 1 && method.modelType != 1) {
        refuse(11, {}, {}, {method.name});
        modelMessage("The selected solver is not a DAE solver. Either select\n"
                     "a solver that supports DAEs or disable DAE mode\n"
                     "(Advanced.Define.DAEsolver = false).\n");
        return false;
    }
    if (modelType == 3 && method.modelType != 3) return refuse(77, {}, {}, {method.name});
    if (modelType <= 1 && method.modelType == 3) return refuse(78, {});
    return true;
}

static bool checkMethodValues(const MethodValues& m) {
    const auto within = [](int value, int least, int most, int message) {
        return (least <= value && value <= most) || refuse(message, {}, {value});
    };
    const auto allowed = [](bool isAllowed, double value, int message) {
        return isAllowed || refuse(message, {value});
    };
    // The chain stops at the first value out of range, so one message appears even if several are
    // wrong. INT_MAX as the upper end means that only the lower one counts.
    return within(m.grid, 1, 5, 14) && within(m.nt, 1, INT_MAX, 15) && within(m.dense, 1, 3, 16) &&
           within(m.evgrid, 0, 1, 17) && within(m.evu, 0, 1, 69) && within(m.evuord, 0, INT_MAX, 18) &&
           within(m.error, 0, 2, 19) && within(m.jac, 0, 2, 20) && within(m.xd0c, 0, 1, 21) &&
           within(m.f3, 0, 1, 22) && within(m.f4, 0, 1, 23) && within(m.f5, 0, 1, 24) &&
           within(m.debug, 0, INT_MAX, 25) && within(m.pdebug, 1, INT_MAX, 26) &&
           within(m.fmax, 0, INT_MAX, 27) && within(m.ordmax, 0, INT_MAX, 28) &&
           allowed(isNotNegative(m.hmax), m.hmax, 29) && allowed(isNotNegative(m.hmin), m.hmin, 30) &&
           allowed(isNotNegative(m.h0), m.h0, 31) && allowed(isNotNegative(m.teps), m.teps, 32) &&
           allowed(isPositive(m.eveps), m.eveps, 33) && within(m.eviter, 1, INT_MAX, 34) &&
           allowed(isNotNegative(m.delaym), m.delaym, 35) && allowed(isPositive(m.tscale), m.tscale, 75);
}

static void correctMethodValues(MethodValues& m) {
    // checkMethodValues has run before, so both are finite and not negative. An hmax of 0 sets no
    // limit for hmin; an hmin of 0.1 with an hmax of 0.01 becomes 0.01.
    if (m.hmax > 0 && m.hmin > m.hmax) {
        m.hmin = m.hmax;
        termWriteLine("... minimum stepsize HMIN bigger than maximum stepsize HMAX.");
        termWriteLine("    Reduced to HMIN = " + clocSprintf("%-11.5e", m.hmin) + " (= HMAX)");
    }
    const auto correct = [](int& value, int most, int message) {
        if (0 <= value && value <= most) return;
        // The message goes out first, while value still holds what was given. A value of 5 for
        // shared is reported and becomes 1.
        dserrs_(1, message, {}, {value});
        value = 1;
    };
    correct(m.fexcep, 1, 73);
    correct(m.shared, 2, 74);
}

// The method and the settings together

static void noteIgnoredLimits(const MethodValues& m, const MethodProperties& method) {
    int emptyLines = 1;    // before the first note
    const auto note = [&](bool isIgnored, const char* text) {
        // The exchange hands out 1 for the first note that is written and 0 afterwards, so the
        // notes stand together under one empty line. The settings themselves stay as they are.
        if (isIgnored) termWriteLines(std::exchange(emptyLines, 0), text + std::string(method.name));
    };
    note(!method.honoursH0 && m.h0 > 0, "... Initial stepsize H0 ignored for used integration method ");
    note(!method.honoursH0 && m.hmax > 0, "... Maximum stepsize HMAX ignored for used integration method ");
    note(!method.honoursH0 && m.ordmax > 0,
         "... Maximum integrator order ORDMAX ignored for used integration method ");
    note(!method.honoursHMIN && m.hmin > 0, "... Minimum stepsize HMIN ignored for used integration method ");
    note(m.jac && !method.usesJacobian,
         "... Symbolic calculation of Jacobian not used by integration method ");
}

static bool isRungeKutta(int Algorithm) {
    const MethodProperties& method = integMethodProperties(Algorithm);
    // The order sets these apart from the fixed-step method of order 1, which checkTogether lets
    // pass with grid 3.
    return method.fixedStep && method.order > 1;
}

static bool checkTogether(MethodValues& m, int Algorithm, const RunState& run) {
    const MethodProperties& method = integMethodProperties(Algorithm);
    // The Jacobian counts only if the model has one and neither the model nor the method is of
    // type 2. Otherwise jac is switched off after a message, before noteIgnoredLimits looks at it.
    const bool hasJacobian = run.analyticJacobian && run.modelType != 2 && method.modelType != 2;
    if (m.jac && !hasJacobian) {
        dserrs_(1, 1);
        m.jac = 0;
    }
    noteIgnoredLimits(m, method);
    // For model type 2 the flags f3, f4 and f5 decide: a method of type 0 refuses f5, one of type
    // 1 refuses f5 and also f3 together with f4, and MEXX refuses f3 by itself.
    if (run.modelType == 2) {
        if (method.modelType == 0 && m.f5) return refuse(2, {});
        if (method.modelType == 1 && (m.f5 || (m.f3 && m.f4)))
            return refuse(3, {}, {m.f3, m.f4, m.f5}, {method.name});
        if (Algorithm == Method::MEXX && m.f3) return refuse(4, {});
    }
    return !(isRungeKutta(Algorithm) && m.grid == 3) || refuse(70, {});
}

// Without a grid of times the grid chooses itself.
static void checkGrid(int& grid, const std::vector<double>& tgrid, int Algorithm) {
    // The points have to be finite and strictly increasing, so equal neighbours fail. This is
    // tested for other grids too, where a bad list brings a message and changes nothing. The
    // message counts from 1: for 0, 1, 1 it names points 3 and 2.
    bool isUsable = !tgrid.empty() && std::isfinite(tgrid[0]);
    for (size_t i = 1; i < tgrid.size() && isUsable; i++) {
        isUsable = tgrid[i - 1] < tgrid[i] && std::isfinite(tgrid[i]);
        if (!isUsable) dserrs_(1, 37, {tgrid[i], tgrid[i - 1]}, {int(i + 1), int(i)});
    }
    if (grid != 2 || isUsable) return;
    dserrs_(1, isRungeKutta(Algorithm) ? 71 : 36);
    // Grid 3 is no way out for these methods, since checkTogether has refused that pair and does
    // not run again.
    grid = isRungeKutta(Algorithm) ? 1 : 3;
}

static bool checkOutput(const OutputSettings& o) {
    const struct {
        const char* name;
        int value, most;
    } settings[] = {{"lprec", o.lprec, 1},   {"lx", o.lx, 1},     {"lxd", o.lxd, 1},
                    {"lu", o.lu, 1},         {"ly", o.ly, 1},     {"lz", o.lz, 1},
                    {"lw", o.lw, 1},         {"la", o.la, 1},     {"lperf", o.lperf, 1},
                    {"levent", o.levent, 1}, {"lres", o.lres, 2}, {"lshare", o.lshare, 1}};
    // The name goes into the message, so the table has to pair it with the right member. A switch
    // that is not listed goes unchecked.
    for (const auto& [name, value, most] : settings)
        if (value < 0 || value > most) return refuse(60, {}, {value}, {name});
    return true;
}

int integCheckSettings() {
    SimInstance& instance = simInstance();
    ExperimentValues& experiment = instance.experiment;
    MethodValues& settings = instance.method;
    const RunState& run = instance.run;
    if (!checkExperiment(experiment)) return 1;
    matchGrid(experiment);
    // Negative, infinite and NaN values become 0 without a message; integModelStart and
    // obeySamples take 0 as no step given.
    if (!isPositive(experiment.MaxFixedStep)) experiment.MaxFixedStep = 0;    // not given
    if (!checkAlgorithm(experiment.Algorithm, run.modelType)) return 1;
    if (!checkMethodValues(settings)) return 1;
    correctMethodValues(settings);
    if (!checkTogether(settings, experiment.Algorithm, run)) return 1;
    checkGrid(settings.grid, run.tgrid, experiment.Algorithm);
    return checkOutput(instance.output) ? 0 : 1;
}
