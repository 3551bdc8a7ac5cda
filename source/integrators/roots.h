#pragma once
#include "integrators/core.h"
#include "integrators/roots_state.h"

// State events: the first sign change of a crossing function in a step.

// The last step as the search sees it.
struct SearchedStep {
    double TN, H;                                 // its end; the next step
    double snap;                                  // a root so near to TOUT, relative to the time, lies on it
    std::function<void(double t)> interpolate;    // puts the solution into Y and YP, also just behind TN
};

enum class RootResult { none, root, rootAfterFailure, staysZero, failed };

// Sets the search up, at T. A function that is zero there and just behind it gives staysZero.
RootResult startRootSearch(CoreCall& call, const CoreCallbacks& model, RootSearch& s,
                           const SearchedStep& step);
// Searches what the last call left of its step. A function that stays zero behind a root is a root again.
RootResult resumeRootSearch(CoreCall& call, const CoreCallbacks& model, RootSearch& s,
                            const SearchedStep& step);
// Searches a new step, up to TOUT. At a root T0, Y, YP and JROOT tell which.
RootResult searchRoots(CoreCall& call, const CoreCallbacks& model, RootSearch& s, const SearchedStep& step);
