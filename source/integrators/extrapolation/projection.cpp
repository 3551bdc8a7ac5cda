/*
 * Linearizes the constraints and invariants numerically and moves states onto them with a
 * simplified Newton iteration. MEXX_matrix runs the stages in a fixed order: MEXX_jac fills FL and
 * CX by differences, the two factor functions build G and PD from them, and project uses the
 * factors without renewing them while it iterates. G stays in MexxState for the substeps of the
 * columns, so it is factored even when the projection itself solves with PD. The constraints come
 * first and the invariants behind them, in c as in the columns of CX.
 */
#include "integrators/extrapolation/projection.h"
#include "integrators/extrapolation/columns.h"
#include "integrators/extrapolation/newton_rate.h"
#include "messages/log.h"
#include "solvers/linpack.h"

// Column j of the derivatives of constraints and invariants by the states.
static double* constraintColumn(MexxState& s, int j) { return s.CX.data() + size_t(j) * (s.NF4 + s.NF5); }

// A null c leaves out both constraints and invariants; otherwise the invariants go behind the NF4
// constraints.
static Evaluation evaluate(CoreCall& call, const CoreCallbacks& model, Purpose purpose, double t,
                           const double* y, double* f, double* c) {
    const MexxState& s = call.state.mexx;
    call.intControl.evaluations++;
    return model.FPROB(purpose, t, y, f, s.NF4 > 0 ? c : nullptr, c && s.NF5 > 0 ? c + s.NF4 : nullptr);
}

// The floor of 1e-5 keeps the change above 0 for y = 0, where it is about 3.2e-10; for y = 1 it is
// 1e-7.
static double increment(double y) { return std::sqrt(UROUND * std::max(1e-5, std::abs(y))); }

// After a failure a fifth as far on the other side, four times in all. Returns the change, or 0.
static double evaluateWithMultiplier(CoreCall& call, const CoreCallbacks& model, double t, double* y, int j,
                                     double* f) {
    const double unchanged = y[j];
    double change = increment(unchanged);
    for (int attempt = 1;; attempt++) {
        y[j] = unchanged + change;
        // Takes the change that y[j] has really made after rounding, as the difference quotient
        // divides by it.
        change = y[j] - unchanged;
        const Evaluation result = evaluate(call, model, Purpose::jacobian, t, y, f, nullptr);
        y[j] = unchanged;
        if (result == Evaluation::done) return change;
        if (result == Evaluation::stop || attempt == 4) return 0;
        simConsoleWrite("Failed to evaluate model for ODE-Jacobian");
        // From 1e-7 the attempts go on to -2e-8, 4e-9 and -8e-10.
        change /= -5;
    }
}

static bool MEXX_jac(CoreCall& call, const CoreCallbacks& model, double t, std::vector<double>& y) {
    MexxState& s = call.state.mexx;
    // f and c at the unchanged point serve the differences below, so the shifted evaluations must
    // write elsewhere.
    if (evaluate(call, model, Purpose::step, t, y.data(), s.f.data(), s.c.data()) != Evaluation::done)
        return false;
    for (int k = 0; k < s.NF4; k++) {
        double* column = s.FL.data() + size_t(k) * s.NF1;
        const double change = evaluateWithMultiplier(call, model, t, y.data(), s.NF1 + k, column);
        if (change == 0) return false;
        for (int i = 0; i < s.NF1; i++) column[i] = (column[i] - s.f[i]) / change;
    }
    for (int j = 0; j < s.NF1; j++) {
        double* column = constraintColumn(s, j);
        const double unchanged = y[j];
        y[j] += increment(unchanged);
        const double change = y[j] - unchanged;
        const Evaluation result = evaluate(call, model, Purpose::jacobian, t, y.data(), nullptr, column);
        y[j] = unchanged;
        if (result != Evaluation::done) return false;
        for (int i = 0; i < s.NF4 + s.NF5; i++) column[i] = (column[i] - s.c[i]) / change;
    }
    return true;
}

// How the constraints answer to the multipliers.
static bool factorConstraintMatrix(MexxState& s) {
    if (s.NF4 == 0) return true;
    for (int v = 0; v < s.NF4; v++)
        for (int w = 0; w < s.NF4; w++) {
            double sum = 0;
            // Entry w of column v is the derivative of constraint w by multiplier v by way of the
            // states, stored by columns as dgefa expects.
            for (int k = 0; k < s.NF1; k++) sum += constraintColumn(s, k)[w] * s.FL[size_t(v) * s.NF1 + k];
            s.G[size_t(v) * s.NF4 + w] = sum;
        }
    int info;
    dgefa(s.G.data(), s.NF4, s.NF4, s.pivotsG.data(), info);
    return info == 0;
}

// What pushes state i back: the multipliers, and the gradients of the invariants.
static double push(MexxState& s, int i, int k) {
    return k < s.NF4 ? s.FL[size_t(k) * s.NF1 + i] : constraintColumn(s, i)[k];
}

static bool factorProjectionMatrix(MexxState& s) {
    if (s.NF5 == 0) return true;
    const int n = s.NF1, m = s.NF4 + s.NF5;
    // dgefa left its factors here last time, and the block of the last m rows and columns must be
    // 0.
    std::fill(s.PD.begin(), s.PD.end(), 0);
    for (int i = 0; i < n; i++) {
        s.PD[size_t(i) * (n + m) + i] = 1;
        for (int k = 0; k < m; k++) {
            s.PD[size_t(n + k) * (n + m) + i] = push(s, i, k);
            s.PD[size_t(i) * (n + m) + n + k] = constraintColumn(s, i)[k];
        }
    }
    int info;
    dgefa(s.PD.data(), n + m, n + m, s.pivotsPD.data(), info);
    return info == 0;
}

static void correctByConstraints(MexxState& s) {
    if (s.NF4 > 0) dgesl(s.G.data(), s.NF4, s.NF4, s.pivotsG.data(), s.c.data(), 0);
    // With constraints, c now holds changes of the multipliers, and d becomes the movement of the
    // states that they cause.
    for (int i = 0; i < s.NF1; i++) {
        s.d[i] = 0;
        for (int k = 0; k < s.NF4; k++) s.d[i] += push(s, i, k) * s.c[k];
    }
}

// The nearest point that fulfils constraints and invariants.
static void correctByAll(MexxState& s, const std::vector<double>& start, const std::vector<double>& y) {
    const int n = s.NF1, m = s.NF4 + s.NF5;
    for (int i = 0; i < n; i++) {
        s.d[i] = y[i] - start[i];
        // mu sums up the multipliers of the iterations, so the whole way from start, not just the
        // last correction, is held to the directions of push.
        for (int k = 0; k < m; k++) s.d[i] += push(s, i, k) * s.mu[k];
    }
    std::copy(s.c.begin(), s.c.end(), s.d.begin() + n);
    dgesl(s.PD.data(), n + m, n + m, s.pivotsPD.data(), s.d.data(), 0);
    for (int k = 0; k < m; k++) s.mu[k] -= s.d[n + k];
}

static Projection project(CoreCall& call, const CoreCallbacks& model, double t, std::vector<double>& y) {
    MexxState& s = call.state.mexx;
    // Keeps the starting point, since y is overwritten below; takeSubsteps fills xPrev anew before
    // it reads it.
    std::copy_n(y.begin(), s.NF1, s.xPrev.begin());
    std::fill(s.mu.begin(), s.mu.end(), 0);
    for (NewtonRate rate;;) {
        if (evaluate(call, model, Purpose::step, t, y.data(), nullptr, s.c.data()) != Evaluation::done)
            return Projection::modelFailed;
        if (s.NF5 > 0)
            correctByAll(s, s.xPrev, y);
        else
            correctByConstraints(s);
        for (int i = 0; i < s.NF1; i++) y[i] -= s.d[i];
        // A new NewtonRate has eta = 1e5, so the first correction ends the iteration only up to
        // 0.1 / 1e5 = 1e-6.
        const NewtonRate::Verdict verdict = rate.judge(MEXX_norm(call, s.d.data()), 0.1);
        if (verdict == NewtonRate::converged) return Projection::done;
        if (verdict == NewtonRate::fails) return Projection::noConvergence;
    }
}

Projection MEXX_matrix(CoreCall& call, const CoreCallbacks& model, double t, std::vector<double>& y) {
    MexxState& s = call.state.mexx;
    if (s.NF4 + s.NF5 == 0) return Projection::done;
    if (!MEXX_jac(call, model, t, y)) return Projection::modelFailed;
    call.intControl.jacobians++;
    if (!factorConstraintMatrix(s) || !factorProjectionMatrix(s)) return Projection::singular;
    return project(call, model, t, y);
}
