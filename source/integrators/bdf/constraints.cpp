/*
 * Forms, factors and solves the linear system of ODASSL, whose NRES rows outnumber its NEQ
 * unknowns. RPDAC4 fills WM by differences, scales rows if asked, factors the upper square A in
 * place and then builds the smaller matrix of the constraints from those factors.
 * solveWithConstraints relies on all of this: the factors, both sets of pivots, SCALE and yielding
 * must come from the same RPDAC4 call. resizeConstraints has to come before either.
 */
#include "integrators/bdf/constraints.h"
#include "integrators/bdf/iteration_matrix.h"
#include "integrators/error_norms.h"
#include "solvers/linpack.h"
#include <cmath>

static int constraintCount(const CoreCall& call) { return call.NRES - call.NEQ; }

void resizeConstraints(CoreCall& call) {
    BdfState& s = call.state.bdf;
    const size_t NEQ = call.NEQ, NC = constraintCount(call);
    // Stored by columns of NRES elements, so element (row, i) is at row + i * NRES.
    s.WM.assign(call.NRES * NEQ, 0);
    s.pivots.assign(NEQ, 0);
    // Rows that are not equilibrated keep the scale 1, so the solver can divide all of them alike.
    s.SCALE.assign(call.NRES, 1);
    s.yielding.assign(NEQ * NC, 0);
    s.SCHUR.assign(NC * NC, 0);
    s.constraintPivots.assign(NC, 0);
}

// Gives the rows ML to MU, counted from 1, the length 1. False if one of them is zero.
static bool equilibrate(CoreCall& call) {
    BdfState& s = call.state.bdf;
    for (int row = call.intControl.ML - 1; row < call.intControl.MU; row++) {
        double squares = 0;
        for (int i = 0; i < call.NEQ; i++) squares += std::pow(s.WM[row + size_t(i) * call.NRES], 2);
        // A row (3, 4) gets the scale 5 and becomes (0.6, 0.8); its residual is divided by the
        // same 5 before each solution.
        s.SCALE[row] = std::sqrt(squares);
        if (s.SCALE[row] < UROUND) return false;
        for (int i = 0; i < call.NEQ; i++) s.WM[row + size_t(i) * call.NRES] /= s.SCALE[row];
    }
    return true;
}

// The product of a row of C and a vector.
static double constraintProduct(const CoreCall& call, int constraint, const double* v) {
    const double* row = call.state.bdf.WM.data() + call.NEQ + constraint;
    double sum = 0;
    for (int i = 0; i < call.NEQ; i++) sum += row[size_t(i) * call.NRES] * v[i];
    return sum;
}

static bool factorConstraints(CoreCall& call) {
    BdfState& s = call.state.bdf;
    const int NC = constraintCount(call);
    for (int k = 0; k < NC; k++) {
        double* column = s.yielding.data() + size_t(k) * call.NEQ;
        // Row k of C becomes a right-hand side; dgesl turns it into column k of A^-1 C'.
        for (int i = 0; i < call.NEQ; i++) column[i] = s.WM[call.NEQ + k + size_t(i) * call.NRES];
        dgesl(s.WM.data(), call.NRES, call.NEQ, s.pivots.data(), column, 0);
        for (int i = 0; i < NC; i++) s.SCHUR[i + size_t(k) * NC] = constraintProduct(call, i, column);
    }
    int info = 0;
    if (NC > 0) dgefa(s.SCHUR.data(), NC, NC, s.constraintPivots.data(), info);
    return info == 0;
}

BdfResult RPDAC4(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    for (int i = 0; i < call.NEQ; i++) {
        const BdfResult result = differenceColumn(call, model, i, s.WM.data() + size_t(i) * call.NRES);
        if (result != BdfResult::done) return result;
    }
    if (call.INFO.equilibrate && !equilibrate(call)) return BdfResult::singular;
    int info;
    // With NRES as the leading dimension but NEQ as the order, only the upper square is factored.
    // The rows of C below stay as they are, and constraintProduct still needs them.
    dgefa(s.WM.data(), call.NRES, call.NEQ, s.pivots.data(), info);
    return info == 0 && factorConstraints(call) ? BdfResult::done : BdfResult::singular;
}

void solveWithConstraints(CoreCall& call) {
    BdfState& s = call.state.bdf;
    const int NC = constraintCount(call);
    for (int row = 0; row < call.NRES; row++) s.DELTA[row] /= s.SCALE[row];
    dgesl(s.WM.data(), call.NRES, call.NEQ, s.pivots.data(), s.DELTA.data(), 0);
    if (NC == 0) return;

    // The forces that make the unknowns meet the constraints, and the way that they yield to them.
    double* forces = s.DELTA.data() + call.NEQ;
    // What the change found so far leaves unmet of each constraint. Adding A^-1 C' times the
    // forces then raises C times the change by just this amount, so that it equals the
    // constraint's residual.
    for (int k = 0; k < NC; k++) forces[k] -= constraintProduct(call, k, s.DELTA.data());
    dgesl(s.SCHUR.data(), NC, NC, s.constraintPivots.data(), forces, 0);
    for (int k = 0; k < NC; k++)
        for (int i = 0; i < call.NEQ; i++) s.DELTA[i] += forces[k] * s.yielding[i + size_t(k) * call.NEQ];
}
