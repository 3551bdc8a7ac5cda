/*
 * Builds, factorizes and applies the matrix of the corrector's linear systems. formIterationMatrix
 * fills WM with the Jacobian, from the model or from differences, takes its norm, turns it into I
 * - H EL0 J and leaves LINPACK's factors in its place. solveWithIterationMatrix needs those
 * factors and the pivots. The differences start from the predicted point in Y and the derivatives
 * in SAVF, and use ACOR as work space.
 */
#include "integrators/nordsieck/iteration_matrix.h"
#include "integrators/error_norms.h"
#include "integrators/nordsieck/history.h"
#include "messages/log.h"
#include "solvers/linpack.h"
#include <algorithm>
#include <cmath>

namespace {

// Element (i, j) stands at origin + i + j * stride, for bands too.
struct Layout {
    int N, below, above;    // diagonals beside the main one
    int rows;               // of storage in a column
    size_t origin, stride;

    int firstRow(int column) const { return std::max(column - above, 0); }
    int endRow(int column) const { return std::min(column + below + 1, N); }
    size_t index(int row, int column) const { return origin + row + column * stride; }
};

}    // namespace

static Layout layout(const CoreCall& call) {
    const int N = call.NEQ, ML = call.intControl.ML, MU = call.intControl.MU;
    if (!call.INFO.banded) return {N, N - 1, N - 1, N, 0, size_t(N)};
    // LINPACK's band storage, with ML more rows on top for what pivoting fills in. For ML = MU = 1
    // a column has 4 rows and the origin is 2, so element (0, 1) stands at 2 + 3 = 5, in row 1 of
    // the second column.
    return {N, ML, MU, 2 * ML + MU + 1, size_t(ML + MU), size_t(2 * ML + MU)};
}

void resizeIterationMatrix(CoreCall& call) {
    // NEQ, ML, MU and the banded flag must be final, since they set the size.
    call.state.nordsieck.WM.assign(size_t(layout(call).rows) * call.NEQ, 0);
    call.state.nordsieck.pivots.assign(call.NEQ, 0);
}

// The derivatives at the changed state go to ACOR.
static Evaluation evaluateChanged(CoreCall& call, const CoreCallbacks& model) {
    // ACOR is free for this, as the corrector clears it before it iterates.
    integNordsieckState& s = call.state.nordsieck;
    call.intControl.evaluations++;
    return model.F(Purpose::jacobian, s.TN, s.Y.data(), s.ACOR.data());
}

// Large enough to stand out of the rounding errors of the derivatives.
static double increment(const integNordsieckState& s, int state, double smallest) {
    // The second term keeps the change away from zero when the state is zero. EWT holds reciprocal
    // weights, so the division gives units of the state.
    return std::max(std::sqrt(UROUND) * std::abs(s.Y[state]), smallest / s.EWT[state]);
}

// Columns that no row has in common are changed together.
static bool differencesByGroups(CoreCall& call, const CoreCallbacks& model, double smallest) {
    integNordsieckState& s = call.state.nordsieck;
    const double* unchanged = historyColumn(s, 0);
    const ColumnGroups& groups = *model.columnGroups;
    const Layout matrix = layout(call);
    for (size_t k = 0; k < groups.columns.size(); k++) {
        for (int column : groups.columns[k]) s.Y[column] += increment(s, column, smallest);
        if (evaluateChanged(call, model) != Evaluation::done) return false;
        for (int row = 0; row < call.NEQ; row++) {
            // The column of this group that the row depends on, negative if there is none.
            const int column = groups.rowColumn[k][row];
            if (column < 0) continue;
            // Divides by the change that Y really made, since the addition rounds the increment.
            s.WM[matrix.index(row, column)] = (s.ACOR[row] - s.SAVF[row]) / (s.Y[column] - unchanged[column]);
        }
        for (int column : groups.columns[k]) s.Y[column] = unchanged[column];
    }
    return true;
}

// Changes every column that is a multiple of the band's width away from the first; in a full matrix only
// that. LSODE tries to get round a failure: on the other side, a fifth as far, four times in all.
static bool evaluateStrip(CoreCall& call, const CoreCallbacks& model, int first, int width, double smallest) {
    integNordsieckState& s = call.state.nordsieck;
    const double* unchanged = historyColumn(s, 0);
    // The factors are 1, -1/5, 1/25 and -1/125.
    double factor = 1;
    for (int attempt = 1;; attempt++) {
        for (int column = first; column < call.NEQ; column += width) {
            // increment reads Y, so what the last attempt changed must go first.
            s.Y[column] = unchanged[column];
            s.Y[column] += factor * increment(s, column, smallest);
        }
        const Evaluation result = evaluateChanged(call, model);
        if (result == Evaluation::done) return true;
        // LSODAR gives up at the first failure, and a stop is final for both methods.
        if (choosesFormulas(call) || result == Evaluation::stop || attempt == 4) return false;
        simConsoleWrite("Failed to evaluate model for ODE-Jacobian");
        factor /= -5;
    }
}

static bool differencesByStrips(CoreCall& call, const CoreCallbacks& model, double smallest) {
    integNordsieckState& s = call.state.nordsieck;
    const double* unchanged = historyColumn(s, 0);
    const Layout matrix = layout(call);
    // Columns this far apart share no row. A tridiagonal matrix needs 3 evaluations, whatever its
    // size; for a full one the width is NEQ and each strip is a single column.
    const int width = std::min(matrix.below + matrix.above + 1, call.NEQ);
    for (int first = 0; first < width; first++) {
        if (!evaluateStrip(call, model, first, width, smallest)) return false;
        for (int column = first; column < call.NEQ; column += width) {
            // Y still holds the last attempt, so the change is the one that succeeded, with its
            // sign and size.
            const double change = s.Y[column] - unchanged[column];
            for (int row = matrix.firstRow(column); row < matrix.endRow(column); row++)
                s.WM[matrix.index(row, column)] = (s.ACOR[row] - s.SAVF[row]) / change;
            s.Y[column] = unchanged[column];
        }
    }
    return true;
}

static bool formJacobian(CoreCall& call, const CoreCallbacks& model) {
    integNordsieckState& s = call.state.nordsieck;
    // WM still holds old factors, and differencesByGroups writes just the elements named by the
    // groups.
    std::fill(s.WM.begin(), s.WM.end(), 0);
    if (call.INFO.useJAC) {
        // Skips the rows kept for pivoting, so that the model sees its topmost diagonal in row 0
        // of PD.
        double* PD = s.WM.data() + (call.INFO.banded ? call.intControl.ML : 0);
        return model.JAC(s.TN, s.Y.data(), nullptr, 0, PD, layout(call).rows) == Evaluation::done;
    }

    const double rounding = 1000 * std::abs(s.H) * UROUND * call.NEQ * nordsieckNorm(call, s.SAVF.data());
    // With zero derivatives there is no rounding level to go by, and one unit of the weights is
    // taken.
    const double smallest = rounding > 0 ? rounding : 1;
    // Once more, so that the model starts from here for each change.
    if (model.F(Purpose::step, s.TN, s.Y.data(), s.SAVF.data()) != Evaluation::done) return false;
    const int groups = model.columnGroups ? int(model.columnGroups->columns.size()) : 0;
    // Groups pay only if there are fewer of them than columns.
    if (choosesFormulas(call) && !call.INFO.banded && groups > 0 && groups < call.NEQ)
        return differencesByGroups(call, model, smallest);
    return differencesByStrips(call, model, smallest);
}

// The norm that goes with the largest weighted element of a vector.
static double jacobianNorm(integNordsieckState& s, const Layout& matrix) {
    // The row sums borrow ACOR. Element (i, j) counts as |J| * EWT[i] / EWT[j], so the largest sum
    // bounds how much J can enlarge a weighted vector.
    std::vector<double>& rowSums = s.ACOR;
    std::fill(rowSums.begin(), rowSums.end(), 0);
    for (int column = 0; column < matrix.N; column++)
        for (int row = matrix.firstRow(column); row < matrix.endRow(column); row++)
            rowSums[row] += std::abs(s.WM[matrix.index(row, column)]) / s.EWT[column];
    return maxNorm(matrix.N, rowSums.data(), s.EWT.data());
}

MatrixResult formIterationMatrix(CoreCall& call, const CoreCallbacks& model) {
    integNordsieckState& s = call.state.nordsieck;
    const Layout matrix = layout(call);
    call.intControl.jacobians++;
    call.intControl.factorizations++;
    s.JCUR = true;
    if (!formJacobian(call, model)) return MatrixResult::failed;
    // This must come before WM is scaled. switchToAdams uses the norm as the Lipschitz constant.
    s.PDNORM = jacobianNorm(s, matrix);

    for (double& element : s.WM) element *= -s.H * s.EL0;
    for (int i = 0; i < matrix.N; i++) s.WM[matrix.index(i, i)] += 1;
    int info;
    if (call.INFO.banded)
        dgbfa(s.WM.data(), matrix.rows, matrix.N, matrix.below, matrix.above, s.pivots.data(), info);
    else
        dgefa(s.WM.data(), matrix.N, matrix.N, s.pivots.data(), info);
    // LINPACK reports a zero pivot in info; solving with such factors would divide by zero.
    return info == 0 ? MatrixResult::ready : MatrixResult::singular;
}

void solveWithIterationMatrix(const CoreCall& call, double* b) {
    const integNordsieckState& s = call.state.nordsieck;
    const Layout matrix = layout(call);
    if (call.INFO.banded)
        dgbsl(s.WM.data(), matrix.rows, matrix.N, matrix.below, matrix.above, s.pivots.data(), b, 0);
    else
        dgesl(s.WM.data(), matrix.N, matrix.N, s.pivots.data(), b, 0);
}
