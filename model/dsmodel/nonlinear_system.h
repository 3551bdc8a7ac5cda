#pragma once
#include "dsmodel/unknowns.h"
#include <span>

// The equations of a system. They write their residuals at the present values of the unknowns and, unless the
// second pointer is null, the derivatives, one column for each unknown.
class ResidualsAndJacobian {
public:
    template <class Equations> ResidualsAndJacobian(const Equations& equations)
        : equations(&equations), evaluate([](const void* e, double* residuals, double* jacobian) {
              (*static_cast<const Equations*>(e))(residuals, jacobian);
          }) {}
    void operator()(double* residuals, double* jacobian) const { evaluate(equations, residuals, jacobian); }

private:
    const void* equations;
    void (*evaluate)(const void*, double*, double*);
};

// The number of a system in the initialization and that in the simulation, 0 where it is not solved, and the
// level that solves it.
struct SystemNumbers {
    int initialization = 0, simulation = 0, level = Demand::outputs;
    int solvedAt() const { return simulation ? level : 0; }
};
constexpr int inInitialization = 7;    // so many nonlinear systems; the simulation counts on

// Up to three nonlinear equations. The initialization starts from the present values of the unknowns, the
// simulation from their last accepted ones.
class NonlinearSystem {
public:
    NonlinearSystem(const SystemNumbers& numbers, const std::vector<Real*>& unknowns);

    // False: the call fails, leave the pass. The inputs, six at most, are what the equations know of the
    // rest of the model. When they have jumped too far at an event, the solution follows them in small steps.
    bool solve(ModelCallArguments& call, const ResidualsAndJacobian& equations,
               std::span<Real* const> inputs = {});

private:
    struct Search;
    const SystemNumbers numbers;
    Unknowns unknowns;
    std::string initializationTag, simulationTag;

    bool solveInitially(Search& search) const;
    bool solveAgain(Search& search, std::span<Real* const> inputs) const;
    void startFromHistory(const ModelCallArguments& call) const;
    void startNearby(const Search& search) const;
};
