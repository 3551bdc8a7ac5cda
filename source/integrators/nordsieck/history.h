#pragma once
#include "integrators/core.h"

// LSODAR chooses between the Adams and the BDF formulas, LSODE keeps to one kind.
inline bool choosesFormulas(const CoreCall& call) { return call.method == Method::LSODAR; }

// Norm of v in units of the tolerances: of the largest element for LSODAR, of the mean one for LSODE.
double nordsieckNorm(const CoreCall& call, const double* v);

// The formulas of one order.
struct NordsieckFormula {
    double EL[13];                            // what a correction adds to each column of the history
    double errorLower, error, errorHigher;    // divide a norm by these for the error of the order below,
                                              // of this one and of the next
};
const NordsieckFormula& RPDOZ_coeffs(int METH, int order);    // 2 BDF up to 5, else Adams up to 12

inline double* historyColumn(integNordsieckState& s, int column) {
    return s.YH.data() + size_t(column) * s.Y.size();
}

// Takes the history one step on, and back.
void predict(integNordsieckState& s);
void retract(integNordsieckState& s);

// Makes the order the current one.
void setOrder(integNordsieckState& s, int order);

// Multiplies the step size by RH, or by less where the step must not be so long.
void rescale(integNordsieckState& s, double RH);

// The solution at T, and its K-th derivative for a T in the last step. False, with a message, elsewhere.
void interpolate(const integNordsieckState& s, double T, double* Y);
bool RPDOZ3(const integNordsieckState& s, double T, int K, double* DKY);

// How far an Adams step of each order may go, times the Lipschitz constant.
double stableStep(int order);
