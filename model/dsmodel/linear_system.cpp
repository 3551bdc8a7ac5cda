/*
 * Solves three linear equations, first directly by Cramer's rule and, if that refuses, by QARLIN,
 * which can cope with singular systems. The unknowns are prepared before either attempt and
 * written only after a success. A failure of both sets the status of the call.
 */
#include "dsmodel/linear_system.h"
#include "solvers/qarlin.h"
#include <algorithm>
#include <cmath>

bool solveRegular(const double* A, std::array<double, 3>& b) {
    const auto column = [](const double* v) { return Vector{v[0], v[1], v[2]}; };
    // A is stored by columns: its first three numbers belong to the first unknown.
    const Vector x = column(A), y = column(A + 3), z = column(A + 6), right = column(b.data());
    const Vector yz = cross(y, z);
    const double volume = dot(x, yz);
    // Comparing with the lengths of the columns makes the test independent of their scale; for
    // unit columns the volume must exceed 1e-6 in size. The negated form also rejects NaN and a
    // zero column.
    if (!(volume * volume > 1e-12 * dot(x, x) * dot(y, y) * dot(z, z))) return false;
    const std::array found{dot(right, yz) / volume, dot(right, cross(z, x)) / volume,
                           dot(right, cross(x, y)) / volume};
    if (!std::ranges::all_of(found, [](double x) { return std::isfinite(x); })) return false;
    // b changes only on success, since the caller passes the same right side on to QARLIN
    // otherwise.
    b = found;
    return true;
}

bool LinearSystem::solve(ModelCallArguments& call, const double* A, std::array<double, 3> b) {
    unknowns.prepare(call);
    if (solveRegular(A, b)) {
        unknowns.set(b);
        return true;
    }
    constexpr int n = 3;
    const bool initializes = call.computedLevel == 0;
    // Zeros stay in the initialization and for unknowns without a history, which makes the
    // solution nearest to them the smallest one.
    std::array<double, 3> accepted{};
    for (int i = 0; i < n; i++) {
        const Solution* last = unknowns.last(call, i);
        if (last && !initializes) accepted[i] = last->newer;
    }

    constexpr int options = 3;    // QR factors of the scaled matrix
    const int relax[] = {0, 0, call.IUSER->allowSingular};
    double work[27];
    int iwork[7], mode = 0, failed = 0;
    QARLIN(initializes ? numbers.initialization : numbers.simulation, options, A, n, n, b.data(),
           accepted.data(), call.instance.modelTime, call.instance.eventModeWord, &call.IUSER->trace, work,
           iwork, mode, unknowns.names(), failed, relax, nullptr);
    if (failed) {
        call.statusWord = Status::modelError;
        return false;
    }
    unknowns.set(b);
    return true;
}
