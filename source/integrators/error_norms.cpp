/*
 * Turns the tolerances of a call into weights and measures vectors in two norms that stay finite,
 * even for elements that are no numbers.
 */
#include "integrators/error_norms.h"
#include <cmath>

int errorWeights(const CoreCall& call, const double* Y, double* weights) {
    int first = -1;
    // Downwards, so that the lowest index without a positive weight is the last one noted; the
    // negated test also catches NaN.
    for (int i = call.NEQ - 1; i >= 0; i--) {
        weights[i] = call.RTOL[i] * std::abs(Y[i]) + call.ATOL[i];
        if (!(weights[i] > 0)) first = i;
    }
    return first;
}

double rmsNorm(int n, const double* v, const double* w) {
    double sum = 0;
    for (int i = 0; i < n; i++) sum += v[i] * w[i] * (v[i] * w[i]);
    return boundedNorm(std::sqrt(sum / n));
}

double maxNorm(int n, const double* v, const double* w) {
    double largest = 0;
    for (int i = 0; i < n; i++) {
        const double element = std::abs(v[i]) * w[i];
        if (!(element <= largest)) largest = boundedNorm(element);
    }
    return largest;
}
