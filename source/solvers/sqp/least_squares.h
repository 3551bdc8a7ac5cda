#pragma once
#include <vector>

// Numbers of the messages that the optimiser ends with.
enum class SqpError {
    none,
    wrongMode = 1,
    noObjective = 2,
    iterationLimit = 8,
    incompatibleConstraints = 9,
    noDescent = 10,
    zeroStep = 11,
    emptySystem = 12,
    activeSetLimit = 13,
    singularEqualities = 14,
    tooManyEqualities = 15,
    incompatibleInequalities = 16
};

// B = L D L' with ones on the diagonal of the lower triangle L, which is stored by rows.
struct LdlFactors {
    std::vector<std::vector<double>> L;
    std::vector<double> D;
};

// Minimise s'B s / 2 + gradient's within bounds, where the first products normal's equal their limits and the
// others reach them.
struct QuadraticProblem {
    LdlFactors B;
    std::vector<double> gradient;
    int equalities = 0;
    std::vector<std::vector<double>> normals;
    std::vector<double> limits;
    std::vector<double> lower, upper;    // none from 1e20 on
};
struct QuadraticSolution {
    std::vector<double> s, multipliers, lowerMultipliers, upperMultipliers;
};
SqpError RPLLSQ(const QuadraticProblem& problem, QuadraticSolution& solution);

// The shortest w whose products with the first rows equal their limits, and with the others reach them.
SqpError RPLDPC(int equalities, std::vector<std::vector<double>> rows, const std::vector<double>& limits,
                int n, std::vector<double>& w, std::vector<double>& multipliers);
SqpError RPLDPI(const std::vector<std::vector<double>>& rows, const std::vector<double>& limits, int n,
                std::vector<double>& w, std::vector<double>& multipliers);

// The x >= 0 that brings the sum of x[j] columns[j] closest to the target. Overwrites both.
SqpError RPNNLS(std::vector<std::vector<double>>& columns, std::vector<double>& target,
                std::vector<double>& x, double& distance);
