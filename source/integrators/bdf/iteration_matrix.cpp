/*
 * Builds, factors and applies the matrix of Newton's method, the derivative of the residuals by Y
 * with YP moving along at the slope CJ. RPDAZ8 takes it from the model's JAC or from differences
 * by strips, groups or single columns, and factors it in WM; RPDA_solve then uses those factors on
 * DELTA. The differences need the residuals of the unchanged point in DELTA beforehand. The Y and
 * YP that they change are put back before they return. ODASSL shares only the evaluation of
 * residuals and of single columns.
 */
#include "integrators/bdf/iteration_matrix.h"
#include "integrators/error_norms.h"
#include "messages/log.h"
#include "solvers/linpack.h"
#include <algorithm>
#include <cmath>

static const double SQUR = std::sqrt(UROUND);

BdfResult evaluateResiduals(CoreCall& call, const CoreCallbacks& model, Purpose purpose, double* DELTA) {
    // Counts the evaluations for differences too, and also those that fail.
    call.intControl.evaluations++;
    switch (model.RES(purpose, call.state.bdf.TN, call.Y.data(), call.YP.data(), DELTA)) {
    case Evaluation::done: return BdfResult::done;
    case Evaluation::failed: return BdfResult::residualFailed;
    default: return BdfResult::residualStopped;
    }
}

int residualCount(const CoreCall& call) { return call.method == Method::ODASSL ? call.NRES : call.NEQ; }

int derivativeRows(const CoreCall& call) { return call.modelType == 0 ? call.NEQ : call.NF1; }

// Bands have room above them for the factors.
static int storedRows(const CoreCall& call) {
    // With ML = 1 and MU = 2 a column takes 5 rows: 4 for the band, and 1 on top that dgbfa fills
    // when it exchanges rows.
    return call.INFO.banded ? 2 * call.intControl.ML + call.intControl.MU + 1 : call.NEQ;
}

void resizeMatrix(CoreCall& call) {
    BdfState& s = call.state.bdf;
    s.WM.assign(size_t(storedRows(call)) * call.NEQ, 0);
    s.pivots.assign(call.NEQ, 0);
    s.savedY.assign(call.NEQ, 0);
    s.savedYP.assign(call.NEQ, 0);
}

// A change that stands out of the rounding errors of the residuals, in the direction of the solution.
static double increment(const CoreCall& call, int i) {
    const BdfState& s = call.state.bdf;
    // The change follows the way the solution is going, where the model is more likely to be
    // defined. With Y = 2, a step of -0.5 and a weight of 0.001 it is -2 * SQUR.
    const double step = s.H * call.YP[i];
    const double DEL = SQUR * std::max({std::abs(call.Y[i]), std::abs(step), s.WT[i]});
    return step < 0 ? -DEL : DEL;
}

// Where the model cannot be evaluated, other changes are tried: the other way, a fifth as far. A change that
// only the weight made so large gives way to a smaller one first.
BdfResult differenceColumn(CoreCall& call, const CoreCallbacks& model, int i, double* column) {
    const BdfState& s = call.state.bdf;
    const double Y = call.Y[i], YP = call.YP[i], size = std::max(std::abs(Y), std::abs(s.H * YP));
    // Needs size > 0; for an unknown that rests at 0, the weight is the only scale there is.
    bool weightRules = call.method == Method::DASSL && size > 0 && size < s.WT[i];
    double DEL = increment(call, i);
    for (int attempt = 1;; attempt++) {
        call.Y[i] = Y + DEL;
        // The change as stored, after rounding, so that the quotient divides by what the model
        // really saw.
        const double change = call.Y[i] - Y;
        if (call.modelType == 1) call.YP[i] = YP + s.CJ * change;
        const BdfResult result = evaluateResiduals(call, model, Purpose::jacobian, column);
        // Put back before the result is examined, so that each return and each new attempt starts
        // from the original point.
        call.Y[i] = Y;
        call.YP[i] = YP;
        if (result == BdfResult::done) {
            for (int j = 0; j < residualCount(call); j++) column[j] = (column[j] - s.DELTA[j]) / change;
            // YP was held fixed, so its share is added by hand: these rows contain -YP[i], which
            // moves by -CJ per unit of Y[i].
            if (call.modelType != 1 && i < derivativeRows(call)) column[i] -= s.CJ;
            return result;
        }
        // No other change is tried here, as the model has ruled out every point.
        if (result == BdfResult::residualStopped) return result;
        simConsoleWrite("Failed to evaluate model for ODE-Jacobian");
        if (attempt == 4) return result;
        // Without weightRules the attempts are d, -d/5, d/25 and -d/125. With it, the second
        // starts afresh from the unknown's own size, and the later ones shrink from there.
        DEL = weightRules ? SQUR * std::max(size, 1e-100) : -change / 5;
        weightRules = false;
    }
}

static BdfResult differencesByColumns(CoreCall& call, const CoreCallbacks& model) {
    for (int i = 0; i < call.NEQ; i++) {
        double* column = call.state.bdf.WM.data() + size_t(i) * call.NEQ;
        const BdfResult result = differenceColumn(call, model, i, column);
        if (result != BdfResult::done) return result;
    }
    return BdfResult::done;
}

// Changes the unknowns of a group together. YP stays: what depends on it is known.
static BdfResult differencesByGroups(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    const ColumnGroups& groups = *model.columnGroups;
    const int N = call.NEQ;
    // Elements that no group reaches are never written below and must be 0.
    std::fill(s.WM.begin(), s.WM.end(), 0);
    std::copy_n(call.Y.begin(), N, s.savedY.begin());
    for (size_t k = 0; k < groups.columns.size(); k++) {
        for (int column : groups.columns[k]) call.Y[column] += increment(call, column);
        const BdfResult result = evaluateResiduals(call, model, Purpose::jacobian, s.E.data());
        for (int row = 0; row < N; row++) {
            // Each row names the one column of the group it depends on, so its difference can be
            // charged to that column; a negative entry means none.
            const int column = groups.rowColumn[k][row];
            if (column < 0) continue;
            s.WM[row + size_t(column) * N] = (s.E[row] - s.DELTA[row]) / (call.Y[column] - s.savedY[column]);
        }
        for (int column : groups.columns[k]) call.Y[column] = s.savedY[column];
        // Tested only after Y is restored. The elements stored from a failed evaluation do no
        // harm, since formMatrix then has every column written anew.
        if (result != BdfResult::done) return result;
    }
    for (int i = 0; i < derivativeRows(call); i++) s.WM[i + size_t(i) * N] -= s.CJ;
    return BdfResult::done;
}

// Changes together what lies a band's width apart.
static BdfResult differencesByStrips(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    // Columns this far apart share no row of the band. With ML = MU = 1, columns 0, 3, 6 and so on
    // change together, and three evaluations serve any larger number of unknowns.
    const int N = call.NEQ, ML = call.intControl.ML, MU = call.intControl.MU, width = ML + MU + 1;
    std::copy_n(call.Y.begin(), N, s.savedY.begin());
    std::copy_n(call.YP.begin(), N, s.savedYP.begin());
    for (int first = 0; first < std::min(width, N); first++) {
        for (int i = first; i < N; i += width) {
            call.Y[i] += increment(call, i);
            // YP moves along with Y, so the differences already contain the CJ part, and nothing
            // is subtracted from the diagonal later.
            call.YP[i] += s.CJ * (call.Y[i] - s.savedY[i]);
        }
        const BdfResult result = evaluateResiduals(call, model, Purpose::jacobian, s.E.data());
        for (int i = first; i < N; i += width) {
            const double change = call.Y[i] - s.savedY[i];
            // The diagonal lies below the ML rows of room and the MU rows of the upper band; row -
            // i then runs from -MU to ML, cut off at the edges of the matrix.
            double* diagonal = s.WM.data() + size_t(i) * storedRows(call) + ML + MU;
            for (int row = std::max(0, i - MU); row <= std::min(N - 1, i + ML); row++)
                diagonal[row - i] = (s.E[row] - s.DELTA[row]) / change;
            call.Y[i] = s.savedY[i];
            call.YP[i] = s.savedYP[i];
        }
        if (result != BdfResult::done) return result;
    }
    return BdfResult::done;
}

static BdfResult matrixFromJAC(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    // WM still holds the factors of the last matrix, so JAC must find it cleared if it sets only
    // elements other than 0.
    std::fill(s.WM.begin(), s.WM.end(), 0);
    // Skips the room for the factors, so JAC sees the band from its first row, yet with the full
    // column length as its stride.
    double* PD = s.WM.data() + (call.INFO.banded ? call.intControl.ML : 0);
    const Evaluation result = model.JAC(s.TN, call.Y.data(), call.YP.data(), s.CJ, PD, storedRows(call));
    return result == Evaluation::done ? BdfResult::done : BdfResult::modelFailed;
}

static BdfResult formMatrix(CoreCall& call, const CoreCallbacks& model) {
    if (call.INFO.useJAC) return matrixFromJAC(call, model);
    if (call.INFO.banded) return differencesByStrips(call, model);
    const int groups = model.columnGroups ? int(model.columnGroups->columns.size()) : 0;
    // Groups pay only if they are fewer than the columns. If an evaluation fails, the single
    // columns take over, because differenceColumn can try other changes.
    if (groups > 0 && groups < call.NEQ && differencesByGroups(call, model) == BdfResult::done)
        return BdfResult::done;
    return differencesByColumns(call, model);
}

BdfResult RPDAZ8(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    const BdfResult result = formMatrix(call, model);
    if (result != BdfResult::done) return result;
    int info;
    // The factors replace the matrix, and RPDA_solve must branch on the same flag to read them in
    // the same layout.
    if (call.INFO.banded)
        dgbfa(s.WM.data(), storedRows(call), call.NEQ, call.intControl.ML, call.intControl.MU,
              s.pivots.data(), info);
    else
        dgefa(s.WM.data(), call.NEQ, call.NEQ, s.pivots.data(), info);
    return info == 0 ? BdfResult::done : BdfResult::singular;
}

void RPDA_solve(CoreCall& call) {
    // DELTA goes in as the residuals and comes out as the change to subtract; the factors stay
    // intact for the next iteration.
    BdfState& s = call.state.bdf;
    if (call.INFO.banded)
        dgbsl(s.WM.data(), storedRows(call), call.NEQ, call.intControl.ML, call.intControl.MU,
              s.pivots.data(), s.DELTA.data(), 0);
    else
        dgesl(s.WM.data(), call.NEQ, call.NEQ, s.pivots.data(), s.DELTA.data(), 0);
}
