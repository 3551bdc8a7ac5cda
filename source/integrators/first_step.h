#pragma once
#include <functional>
#include <optional>
#include <vector>

// What is known where an integration starts. Behind the states Y may hold other unknowns.
struct StartPoint {
    double T, H;                              // H leads to the first output
    const std::vector<double>&Y, &YP, &WT;    // WT: reciprocal error weights of the states
};
using Slopes = std::function<bool(double t, const std::vector<double>& y, std::vector<double>& yp)>;

// A first step for order 1, at most H, from a look at the derivatives around the start. Nothing if the model
// fails.
std::optional<double> findFirstStep(const StartPoint& start, const Slopes& slopes);
