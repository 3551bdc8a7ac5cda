#include "solvers/sqp/least_squares.h"
#include <algorithm>
#include <cfloat>
#include <cmath>
#include <cstddef>
#include <numeric>

using std::size_t;
using Numbers = std::vector<double>;
using Rows = std::vector<Numbers>;

// Both from one element on.
static double product(const Numbers& a, const Numbers& b, size_t first = 0) {
    return std::inner_product(a.begin() + first, a.end(), b.begin() + first, 0.0);
}
static double length(const Numbers& a, size_t first = 0) { return std::sqrt(product(a, a, first)); }

static double largest(const Numbers& a) {
    return std::accumulate(a.begin(), a.end(), 0.0, [](double m, double x) { return std::max(m, x); });
}

// Room for the rounding errors of a limit that was computed from numbers of this size. Without it bounds that
// the equalities just reach would count as out of reach.
static double withRoom(double limit, double size) { return limit - 1e-14 * (std::abs(limit) + size); }

// The reflection that turns the elements of x from the pivot on into a single one, which is returned. It
// takes their place.
static double sqpHouseholder(Numbers& x, size_t pivot) {
    const double size = length(x, pivot);
    if (size == 0) return 0;
    const double result = x[pivot] > 0 ? -size : size;
    const double scale = 1 / std::sqrt(size * (size + std::abs(x[pivot])));
    x[pivot] -= result;
    for (size_t i = pivot; i < x.size(); i++) x[i] *= scale;
    return result;
}

static void reflect(const Numbers& reflection, size_t pivot, Numbers& x) {
    const double factor = product(reflection, x, pivot);
    for (size_t i = pivot; i < x.size(); i++) x[i] -= factor * reflection[i];
}

namespace {

// A plane rotation that turns (a, b) into (r, 0).
struct Rotation {
    double cosine, sine;
};

// Part of the columns is in use: transformed, they form an upper triangle in the order of `used`, and the
// target's elements below it are what they leave of it.
struct ActiveColumns {
    Rows& columns;
    Numbers& target;
    std::vector<size_t> used = {};

    bool uses(size_t j) const { return std::find(used.begin(), used.end(), j) != used.end(); }
    bool addBest();
    void remove(size_t place);
    Numbers solve() const;
};

}    // namespace

static Rotation sqpGivensSetup(double a, double b) {
    const double r = std::hypot(a, b);
    return r == 0 ? Rotation{1, 0} : Rotation{a / r, b / r};
}

static void sqpGivensApply(Rotation r, double& a, double& b) {
    const double turned = r.cosine * a + r.sine * b;
    b = r.cosine * b - r.sine * a;
    a = turned;
}

// Takes up the column that reduces the rest most, if it is independent of the others and would count
// positive.
bool ActiveColumns::addBest() {
    const size_t row = used.size();
    Numbers gain(columns.size());
    for (size_t j = 0; j < columns.size(); j++)
        if (!uses(j)) gain[j] = product(columns[j], target, row);

    for (;;) {
        const size_t best = std::max_element(gain.begin(), gain.end()) - gain.begin();
        if (!(gain[best] > 0)) return false;
        gain[best] = 0;

        Numbers reflection = columns[best], reflected = target;
        const double diagonal = sqpHouseholder(reflection, row);
        const double above = std::sqrt(
            std::inner_product(reflection.begin(), reflection.begin() + row, reflection.begin(), 0.0));
        if (above + 0.01 * std::abs(diagonal) <= above) continue;
        reflect(reflection, row, reflected);
        if (!(reflected[row] / diagonal > 0)) continue;

        target = reflected;
        for (size_t j = 0; j < columns.size(); j++)
            if (j != best && !uses(j)) reflect(reflection, row, columns[j]);
        columns[best][row] = diagonal;
        std::fill(columns[best].begin() + row + 1, columns[best].end(), 0.0);
        used.push_back(best);
        return true;
    }
}

void ActiveColumns::remove(size_t place) {
    used.erase(used.begin() + place);
    for (size_t row = place; row < used.size(); row++) {
        const Numbers& next = columns[used[row]];
        const Rotation rotation = sqpGivensSetup(next[row], next[row + 1]);
        for (Numbers& column : columns) sqpGivensApply(rotation, column[row], column[row + 1]);
        sqpGivensApply(rotation, target[row], target[row + 1]);
    }
}

Numbers ActiveColumns::solve() const {
    Numbers z(target.begin(), target.begin() + used.size());
    for (size_t i = used.size(); i-- > 0;) {
        z[i] /= columns[used[i]][i];
        for (size_t k = 0; k < i; k++) z[k] -= z[i] * columns[used[i]][k];
    }
    return z;
}

SqpError RPNNLS(Rows& columns, Numbers& target, Numbers& x, double& distance) {
    if (columns.empty() || target.empty()) return SqpError::emptySystem;
    x.assign(columns.size(), 0);
    ActiveColumns active{columns, target};
    size_t iterations = 0;
    while (active.used.size() < std::min(columns.size(), target.size()) && active.addBest()) {
        for (;;) {
            if (++iterations > 3 * columns.size()) return SqpError::activeSetLimit;

            // Go towards the solution of the columns in use until one of them gets to zero.
            const Numbers z = active.solve();
            double fraction = 1;
            size_t first = z.size();
            for (size_t i = 0; i < z.size(); i++) {
                const double from = x[active.used[i]];
                const double part = from > 0 ? from / (from - z[i]) : 0;
                if (z[i] > 0 || part > fraction) continue;
                fraction = part;
                first = i;
            }
            for (size_t i = 0; i < z.size(); i++) {
                double& value = x[active.used[i]];
                value += fraction * (z[i] - value);
            }
            if (first == z.size()) break;
            x[active.used[first]] = 0;
            for (size_t i = z.size(); i-- > 0;) {
                if (x[active.used[i]] > 0) continue;
                x[active.used[i]] = 0;
                active.remove(i);
            }
        }
    }
    distance = length(target, active.used.size());
    return SqpError::none;
}

SqpError RPLDPI(const Rows& rows, const Numbers& limits, int n, Numbers& w, Numbers& multipliers) {
    if (n < 0) return SqpError::tooManyEqualities;
    w.assign(n, 0);
    multipliers.assign(rows.size(), 0);
    const double scale = largest(limits);
    if (scale == 0) return SqpError::none;

    // The rest of (0, .., 0, 1) beside the columns (row, limit) points to the solution.
    Rows columns = rows;
    for (size_t j = 0; j < rows.size(); j++) columns[j].push_back(limits[j] / scale);
    Numbers target(n + 1), x;
    target[n] = 1;
    double distance;
    const SqpError error = RPNNLS(columns, target, x, distance);
    if (error != SqpError::none) return error;

    const double rest = 1 - product(limits, x) / scale;
    if (distance <= 0 || 1 + rest <= 1) return SqpError::incompatibleInequalities;
    for (size_t j = 0; j < rows.size(); j++) {
        multipliers[j] = scale * x[j] / rest;
        for (int i = 0; i < n; i++) w[i] += multipliers[j] * rows[j][i];
    }
    return SqpError::none;
}

SqpError RPLDPC(int equalities, Rows rows, const Numbers& limits, int n, Numbers& w, Numbers& multipliers) {
    if (equalities > n) return SqpError::tooManyEqualities;

    // Turn the space until the equalities form a lower triangle, which determines the first elements of w.
    const size_t m = equalities;
    Numbers diagonal(m), fixed(m);
    for (size_t i = 0; i < m; i++) {
        const double size = length(rows[i]);
        diagonal[i] = sqpHouseholder(rows[i], i);
        if (std::abs(diagonal[i]) <= 10 * DBL_EPSILON * size) return SqpError::singularEqualities;
        for (size_t j = i + 1; j < rows.size(); j++) reflect(rows[i], i, rows[j]);
        fixed[i] = limits[i];
        for (size_t k = 0; k < i; k++) fixed[i] -= rows[i][k] * fixed[k];
        fixed[i] /= diagonal[i];
    }

    // The inequalities determine the others.
    Rows freeRows;
    Numbers freeLimits, freePart, freeMultipliers;
    for (size_t j = m; j < rows.size(); j++) {
        freeRows.emplace_back(rows[j].begin() + m, rows[j].end());
        const double reached = std::inner_product(fixed.begin(), fixed.end(), rows[j].begin(), 0.0);
        freeLimits.push_back(withRoom(limits[j] - reached, length(rows[j]) * length(fixed)));
    }
    const SqpError error = RPLDPI(freeRows, freeLimits, n - equalities, freePart, freeMultipliers);
    if (error != SqpError::none) return error;

    // w is the sum of all rows, each with its multiplier.
    multipliers = fixed;
    for (size_t i = m; i-- > 0;) {
        for (size_t j = m; j < rows.size(); j++) multipliers[i] -= freeMultipliers[j - m] * rows[j][i];
        for (size_t k = i + 1; k < m; k++) multipliers[i] -= multipliers[k] * rows[k][i];
        multipliers[i] /= diagonal[i];
    }
    multipliers.insert(multipliers.end(), freeMultipliers.begin(), freeMultipliers.end());

    w = fixed;
    w.insert(w.end(), freePart.begin(), freePart.end());
    for (size_t i = m; i-- > 0;) reflect(rows[i], i, w);
    return SqpError::none;
}

// With B = R'R: the solution of R'y = a, and that of R s = w.
static Numbers solveTransposedRoot(const LdlFactors& B, Numbers a) {
    for (size_t i = 0; i < a.size(); i++)
        for (size_t k = 0; k < i; k++) a[i] -= B.L[i][k] * a[k];
    for (size_t i = 0; i < a.size(); i++) a[i] /= std::sqrt(B.D[i]);
    return a;
}
static Numbers solveRoot(const LdlFactors& B, Numbers w) {
    for (size_t i = w.size(); i-- > 0;) {
        w[i] /= std::sqrt(B.D[i]);
        for (size_t k = i + 1; k < w.size(); k++) w[i] -= B.L[k][i] * w[k];
    }
    return w;
}

// In w = R s + R'^-1 gradient the objective is the length of w.
SqpError RPLLSQ(const QuadraticProblem& problem, QuadraticSolution& solution) {
    const size_t n = problem.gradient.size(), m = problem.normals.size();
    const double noBound = 1e20;
    Rows rows = problem.normals;
    Numbers limits = problem.limits;
    std::vector<size_t> lowerBounds, upperBounds;
    const auto addBound = [&](size_t i, double sign, double limit, std::vector<size_t>& bounds) {
        if (limit <= -noBound) return;
        bounds.push_back(i);
        rows.emplace_back(n)[i] = sign;
        limits.push_back(limit);
    };
    for (size_t i = 0; i < n; i++) addBound(i, 1, problem.lower[i], lowerBounds);
    for (size_t i = 0; i < n; i++) addBound(i, -1, -problem.upper[i], upperBounds);

    const Numbers shift = solveTransposedRoot(problem.B, problem.gradient);
    for (size_t j = 0; j < rows.size(); j++) {
        rows[j] = solveTransposedRoot(problem.B, rows[j]);
        limits[j] += product(rows[j], shift);
        if (j >= size_t(problem.equalities)) limits[j] = withRoom(limits[j], length(rows[j]) * length(shift));
    }
    Numbers w, multipliers;
    const SqpError error = RPLDPC(problem.equalities, std::move(rows), limits, int(n), w, multipliers);
    if (error != SqpError::none) return error;

    for (size_t i = 0; i < n; i++) w[i] -= shift[i];
    solution.s = solveRoot(problem.B, w);
    solution.lowerMultipliers.assign(n, 0);
    solution.upperMultipliers.assign(n, 0);
    auto next = multipliers.begin() + m;
    for (size_t i : lowerBounds) solution.lowerMultipliers[i] = *next++;
    for (size_t i : upperBounds) solution.upperMultipliers[i] = *next++;
    solution.multipliers.assign(multipliers.begin(), multipliers.begin() + m);
    return SqpError::none;
}
