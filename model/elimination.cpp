#include "elimination.h"
#include <algorithm>
#include <cmath>

bool eliminate(std::span<const Pivot> order, std::span<const double> matrix, std::span<double> factors) {
    constexpr double smallest = 1e-6;    // pivot, as a share of the largest element in its column
    const size_t n = order.size();
    for (size_t k = 0; k < n; k++) {
        const double* const from = &matrix[n * order[k].column];
        double* const column = &factors[n * k];
        double largest = 0;
        for (size_t i = 0; i < n; i++) {
            column[i] = from[order[i].row];
            largest = std::max(largest, std::abs(column[i]));
        }

        // Takes off the columns before it. Most of their shares are zero.
        for (size_t before = 0; before < k; before++) {
            const double share = column[before], *const multipliers = &factors[n * before];
            if (share == 0) continue;
            for (size_t i = before + 1; i < n; i++) column[i] -= share * multipliers[i];
        }
        if (!(std::abs(column[k]) > smallest * largest)) return false;
        for (size_t i = k + 1; i < n; i++) column[i] /= column[k];
    }
    return true;
}

void solveEliminated(std::span<const Pivot> order, std::span<const double> factors, std::span<double> b,
                     std::span<double> x) {
    const size_t n = order.size();
    for (size_t k = 0; k < n; k++) x[k] = b[order[k].row];
    for (size_t k = 0; k < n; k++)
        for (size_t i = k + 1; i < n; i++) x[i] -= x[k] * factors[i + n * k];
    for (size_t k = n; k-- > 0;) {
        x[k] /= factors[k + n * k];
        for (size_t i = 0; i < k; i++) x[i] -= x[k] * factors[i + n * k];
    }
    std::copy(x.begin(), x.end(), b.begin());
    for (size_t k = 0; k < n; k++) x[order[k].column] = b[k];
}
