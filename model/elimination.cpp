#include "elimination.h"
#include <algorithm>
#include <cmath>

bool eliminate(std::span<double> matrix, int n) {
    constexpr double smallest = 1e-6;    // pivot, as a share of the largest element in its column
    for (int k = 0; k < n; k++) {
        double* const column = &matrix[size_t(n) * k];
        double largest = 0;
        for (int i = 0; i < n; i++) largest = std::max(largest, std::abs(column[i]));

        // Takes off the columns before it. Most of their shares are zero.
        for (int j = 0; j < k; j++) {
            const double share = column[j], *const multipliers = &matrix[size_t(n) * j];
            if (share == 0) continue;
            for (int i = j + 1; i < n; i++) column[i] -= share * multipliers[i];
        }
        if (!(std::abs(column[k]) > smallest * largest)) return false;
        for (int i = k + 1; i < n; i++) column[i] /= column[k];
    }
    return true;
}

void solveEliminated(std::span<const double> factors, std::span<double> b) {
    const size_t n = b.size();
    for (size_t k = 0; k < n; k++)
        for (size_t i = k + 1; i < n; i++) b[i] -= b[k] * factors[i + n * k];
    for (size_t k = n; k-- > 0;) {
        b[k] /= factors[k + n * k];
        for (size_t i = 0; i < k; i++) b[i] -= b[k] * factors[i + n * k];
    }
}
