#pragma once

enum class OutputPoint { ready, skipped, failed };

// Evaluates everything that the results hold, at the present time and states.
enum class Derivatives { keep, renew };
OutputPoint integOutputPoint(Derivatives);

// Runs the terminal section of the model, which may change its outputs. Whether it succeeded.
bool integTerminate(double* Y);
