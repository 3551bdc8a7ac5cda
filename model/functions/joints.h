#pragma once
#include "variables/vector.h"

// A revolute joint is closed by a rod from r_a, in its frame_a, to r_b, in the turning frame_b. The rod fits
// at two angles: whether the one with the positive root is nearer to the guess.
bool selectBranch(double lengthConstraint, const Vector& e, double phi_guess, const Vector& r_a,
                  const Vector& r_b);
