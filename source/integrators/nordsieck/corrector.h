#pragma once
#include "integrators/core.h"

// How the corrector went from the predicted point to the new one.
struct Correction {
    enum Result { converged, failed, modelFailed } result;
    double DSM = 0;      // estimated error; tolerable up to 1
    double PNORM = 0;    // norm of the predicted solution
};

// Finds the correction ACOR of the history predicted from TOLD.
Correction correct(CoreCall& call, const CoreCallbacks& model, double TOLD);
