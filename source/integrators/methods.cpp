/*
 * Holds the table of integration methods, with their properties and entry functions, and looks
 * them up by number. The table is constant and is checked while compiling: its order, its entries
 * and the coefficients of its Runge-Kutta rules. The lookup relies on these checks and needs no
 * search.
 */
#include "integrators/methods.h"
#include <algorithm>

// A new method goes to the end with the next number. Fields that are not named keep the defaults
// of MethodProperties, and the named ones must follow the order of their declaration. A rule lists
// the number of stages, the nodes, the coefficients of each stage and the weights.
static constexpr MethodProperties methods[] = {
    {.number = Method::DEABM,
     .name = "DEABM",
     .description = "Multi-step solver for non-stiff ODE's",
     .order = -12,
     .entry = RPDOA1},
    {.number = Method::LSODE1,
     .name = "LSODE1",
     .description = "Multi-step solver for non-stiff ODE's (lsode of ODEPACK)",
     .order = -12,
     .honoursH0 = true,
     .honoursHMIN = true,
     .entry = RPDOB1},
    {.number = Method::LSODE2,
     .name = "LSODE2",
     .description = "Multi-step solver for stiff ODE's (lsode of ODEPACK)",
     .order = -5,
     .honoursH0 = true,
     .honoursHMIN = true,
     .usesJacobian = true,
     .entry = RPDOB1},
    {.number = Method::LSODAR,
     .name = "LSODAR",
     .description = "Multi-step solver for stiff and non-stiff ODE's with root finder (lsodar of ODEPACK)",
     .order = -12,
     .stateEvents = true,
     .honoursH0 = true,
     .honoursHMIN = true,
     .usesJacobian = true,
     .entry = RPDOC1},
    {.number = Method::DOPRI5,
     .name = "DOPRI5",
     .description = "One-step solver. Runge-Kutta method with 4/5 order formulae of Prince-Dormand.",
     .order = 5,
     .entry = RPDOL1},
    {.number = Method::DOPRI8,
     .name = "DOPRI8",
     .description = "One-step solver. Runge-Kutta method with 7/8 order formulae of Prince-Dormand.",
     .order = 8,
     .entry = RPDOM1},
    {.number = Method::GRK4T,
     .name = "GRK4T",
     .description = "One-step solver for stiff and oscillating ODEs. Generalized Runge-Kutta of order 3/4",
     .order = 4,
     .honoursH0 = true,
     .usesJacobian = true,
     .entry = RPDOR1},
    {.number = Method::DASSL,
     .name = "DASSL",
     .description = "DAE multi-step solver",
     .order = -5,
     .modelType = 1,
     .stateEvents = true,
     .honoursH0 = true,
     .usesJacobian = true,
     .needsYP = true,
     .entry = RPDAB1},
    {.number = Method::ODASSL,
     .name = "ODASSL",
     .description = "HDAE multi-step solver",
     .order = -5,
     .modelType = 2,
     .stateEvents = true,
     .honoursH0 = true,
     .usesJacobian = true,
     .needsYP = true,
     .entry = RPDAB1_odassl},
    {.number = Method::MEXX,
     .name = "MEXX",
     .description = "HDAE extrapolation solver",
     .order = -24,
     .modelType = 2,
     .honoursH0 = true,
     .entry = MEXX_entry},
    {.number = Method::EULER,
     .name = "EULER",
     .description = "One-step solver with fixed stepsize and order 1",
     .order = 1,
     .stateEvents = true,
     .fixedStep = true,
     .rule = {1, {0}, {}, {1}},
     .entry = RPDOF1},
    {.number = Method::RKFIX2,
     .name = "RKFIX2",
     .description = "One-step solver with fixed stepsize and order 2",
     .order = 2,
     .stateEvents = true,
     .fixedStep = true,
     .rule = {2, {0, 0.5}, {{}, {0.5}}, {0, 1}},
     .entry = RPDOF1},
    {.number = Method::RKFIX3,
     .name = "RKFIX3",
     .description = "One-step solver with fixed stepsize and order 3",
     .order = 3,
     .stateEvents = true,
     .fixedStep = true,
     .rule = {3, {0, 0.5, 1}, {{}, {0.5}, {-1, 2}}, {1. / 6, 4. / 6, 1. / 6}},
     .entry = RPDOF1},
    {.number = Method::RKFIX4,
     .name = "RKFIX4",
     .description = "One-step solver with fixed stepsize and order 4",
     .order = 4,
     .stateEvents = true,
     .fixedStep = true,
     .rule = {4, {0, 0.5, 0.5, 1}, {{}, {0.5}, {0, 0.5}, {0, 0, 1}}, {1. / 6, 2. / 6, 2. / 6, 1. / 6}},
     .entry = RPDOF1},
    {.number = Method::IDASSL,
     .name = "IDASSL",
     .description = "DAE multi-step solver with inline integration (inline dassl)",
     .order = -5,
     .modelType = 3,
     .honoursH0 = true,
     .usesJacobian = true,
     .needsYP = true,
     .entry = RPDAA1_inline},
};

// Numbers start at 1 and places at 0, so method 3 has to be methods[2]. This compares addresses
// and therefore needs the element itself, not a copy.
static constexpr bool isInPlace(const MethodProperties& m) { return methods + m.number == &m + 1; }
// RPDOF1 reads its stages from the rule and takes the node at stages - 1, so a rule without stages
// would make it read before the array. Other entries need no rule.
static constexpr bool canRun(const MethodProperties& m) {
    return m.entry == RPDOF1 ? m.fixedStep && m.rule.stages > 0 : m.entry != nullptr;
}
// Sixths have no exact binary form, hence the tolerance. With a count of 0 the sum itself has to
// be 0.
static constexpr bool isSum(double sum, const double* parts, int count) {
    for (int i = 0; i < count; i++) sum -= parts[i];
    return -1e-12 < sum && sum < 1e-12;
}
// The size is checked first, as the loop would otherwise read beyond the nodes. Stage k may use
// only the k stages before it, so the first node must be 0. For RKFIX3 the third stage gives -1 +
// 2 = 1, its node, and the weights give 1/6 + 4/6 + 1/6 = 1. Methods without a rule have 0 stages
// and pass.
static constexpr bool isConsistent(const RungeKuttaRule& r) {
    if (r.stages > int(std::size(r.nodes))) return false;
    for (int k = 0; k < r.stages; k++)
        if (!isSum(r.nodes[k], r.coefficients[k], k)) return false;
    return r.stages == 0 || isSum(1, r.weights, r.stages);
}
static_assert(std::ranges::all_of(methods, isInPlace), "each method stands at the place of its number");
static_assert(std::ranges::all_of(methods, canRun),
              "a method needs an entry, and that of RPDOF1 fixedStep and a rule");
static_assert(std::ranges::all_of(methods, isConsistent, &MethodProperties::rule),
              "the weights of a rule add up to 1, the coefficients of a stage to its node");

std::span<const MethodProperties> integMethods() { return methods; }
// The test for a positive number comes first, because a negative one would turn into a huge
// size_t.
bool integHasMethod(int method) { return method > 0 && size_t(method) <= std::size(methods); }
// An unknown number gives the properties of the first method, DEABM, and no error. Callers that
// must tell the difference ask integHasMethod before. The reference points into the static table
// and stays valid.
const MethodProperties& integMethodProperties(int method) {
    return methods[integHasMethod(method) ? method - 1 : 0];
}
