/*
 * Integrates a set of known problems with several methods and prints a table for each problem with
 * the work, the error and the time. main pairs problems with methods and leaves out, for stiff
 * problems, the methods not marked for them. Each pair is integrated up to five times, and the
 * shortest time counts.
 */
#include "integrators/integration.h"
#include "integrators/methods.h"
#include <chrono>
#include <cstdio>

// Each method on problems that suit it: what a run costs, and what it is worth.

struct Candidate {
    int method;
    bool stiff;    // stiff problems too
};
static const Candidate candidates[] = {
    {Method::DEABM, false}, {Method::LSODE1, false}, {Method::LSODE2, true},
    {Method::LSODAR, true}, {Method::DOPRI5, false}, {Method::DOPRI8, false},
    {Method::GRK4T, true},  {Method::DASSL, true},   {Method::MEXX, false}};

struct Measurement {
    // Held by reference, so the problem has to exist for as long as the table is used.
    const Problem& problem;
    bool stiff;
    // Absolute tolerance, chosen for each problem, while the relative one is 1e-6 for all. The
    // Robertson problem has a component that stays below 1e-4 and needs the smaller value.
    double ATOL;
};
static const Measurement measurements[] = {{oscillator, false, 1e-6},
                                           {kepler, false, 1e-6},
                                           {robertson, true, 1e-10},
                                           {vanDerPol, true, 1e-6},
                                           {rod, true, 1e-6}};

static void measure(int method, const Measurement& m) {
    const char* name = integMethodProperties(method).name;
    const double RTOL = 1e-6;
    double best = 1e9;
    for (int repetition = 0; repetition < 5; repetition++) {
        // Each repetition begins with a new object, made before the clock starts, so its setup is
        // not timed and the counters printed later belong to a single run.
        Integration run(method, m.problem, RTOL, m.ATOL);
        const auto start = std::chrono::steady_clock::now();
        const bool done = run.advance(m.problem.TOUT);
        const std::chrono::duration<double, std::micro> time = std::chrono::steady_clock::now() - start;
        best = std::min(best, time.count());
        // The first four successes go on to the next repetition. The fifth, or a failure at any
        // time, falls through, prints its line and returns.
        if (done && repetition < 4) continue;

        const integIntControl& c = run.call.intControl;
        if (done)
            printf("  %-7s %6d %12d %14d %10.3g %10.0f %10.3f\n", name, c.steps, c.evaluations,
                   c.factorizations, run.error(m.problem.end, RTOL, m.ATOL), best, best / c.evaluations);
        else
            printf("  %-7s failed at %g\n", name, run.call.T);
        return;
    }
}

int main() {
    for (const Measurement& m : measurements) {
        printf("%s, to %g\n  %-7s %6s %12s %14s %10s %10s %10s\n", m.problem.name.c_str(), m.problem.TOUT,
               "method", "steps", "evaluations", "factorizations", "error", "us", "us/eval.");
        for (const Candidate& candidate : candidates)
            if (candidate.stiff || !m.stiff) measure(candidate.method, m);
    }
}
