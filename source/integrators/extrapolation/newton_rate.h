#pragma once
#include "integrators/error_norms.h"
#include <algorithm>
#include <cmath>

// Judges a simplified Newton iteration by the norms of its corrections.
struct NewtonRate {
    enum Verdict { goOn, converged, fails };

    double eta = 1e5;    // factor from a correction to the error that it leaves
    double last = 0;     // norm of the last correction
    int iterationsLeft = 14;

    Verdict judge(double correction, double tolerated) {
        if (last > 0) {
            const double theta = correction / last;
            if (!(theta < 1)) return fails;
            if (std::pow(theta, iterationsLeft) / (1 - theta) * correction > tolerated) return fails;
            eta = theta / (1 - theta);
        }
        last = std::max(correction, UROUND);
        iterationsLeft--;
        return eta * correction <= tolerated ? converged : goOn;
    }

    // For a similar system: it will converge at much the same rate.
    void startAgain() {
        eta = std::pow(std::max(UROUND, eta), 0.8);
        last = 0;
        iterationsLeft = 14;
    }
};
