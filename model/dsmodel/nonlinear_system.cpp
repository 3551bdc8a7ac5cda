#include "dsmodel/nonlinear_system.h"
#include "array_records.h"
#include "dsmodel/linear_system.h"
#include "dsmodel/model_error.h"
#include "messages/log.h"
#include "solvers/nonlinear/qarnl.h"
#include <algorithm>
#include <cmath>

// The searches of one call.
struct NonlinearSystem::Search {
    ModelCallArguments& call;
    const ResidualsAndJacobian& equations;
    const Unknowns& unknowns;
    NonlinearMemory& memory;
    ModelInstance& instance = call.instance;
    const bool perturbed = call.IUSER->perturbed;    // the states are varied to see what they change

    int mode = 0, info = 0, failed = 0;
    std::array<double, 9> jacobian{};
    std::array<double, 47> work{};
    std::array<int, 23> iwork{};
    QarNLargs solver{};

    // A homotopy leads away from the residuals at the start: this share of them is left.
    std::array<double, 3> firstResiduals{};
    bool evaluated = false;
    double shareLeft = 0;

    void describe(int number, const std::string& tag);
    bool run();
    bool approach();
    void evaluate();
    void evaluationFailed();
    void offsetResiduals();
    void tell(const char* text) const {
        if (!(call.IUSER->trace & Trace::quiet)) modelMessage(text);
    }
};

// ---- One search ----

void NonlinearSystem::Search::describe(int number, const std::string& tag) {
    static constexpr double nominals[] = {1, 1, 1};
    const bool firstTry = instance.initCallWord && call.demandLevel == 0 && call.computedLevel == 0 &&
                          instance.homotopyUsed && !instance.homotopyActive;
    solver = {.mode = &mode,
              .n = unknowns.count(),
              .x = memory.x.data(),
              .f = memory.f.data(),
              .jac = jacobian.data(),
              .tolerance = instance.nonlinearTolerance,
              .strictTolerance = std::min(0.01 * instance.nonlinearTolerance, 0.5 * instance.eventEpsilon),
              .info = &info,
              .work = work.data(),
              .lwork = int(work.size()),
              .iwork = iwork.data(),
              .trace = call.IUSER->trace,
              .fullStep = perturbed,
              .systemNumber = number,
              .time = instance.modelTime,
              .residualCounts = instance.nonlinearResiduals.data(),
              .jacobianCounts = instance.nonlinearJacobians.data(),
              .capacity = int(instance.nonlinearMemory.size()),
              .names = unknowns.names(),
              .nominals = nominals,
              .failed = &failed,
              .tag = tag.c_str(),
              .demandLevel = call.demandLevel,
              .firstFailureShown = &instance.nonlinearCausesShown,
              .strictFallback = firstTry};
}

void NonlinearSystem::Search::evaluationFailed() {
    ResetMarks();
    instance.errorCode = 0;
    if (mode > 0) {
        mode += 100;
        tell("Non-linear solver will attempt to handle this problem.\n");
        return;
    }
    mode = -1;
    tell("First evaluation failed for non-linear solver.\n");
    // The start may have been extrapolated too far: no more of that until the next accepted step.
    if (call.IUSER->hasStepped) instance.history.times.newer = instance.history.auxiliaryTimes.newer = -1e40;
}

void NonlinearSystem::Search::evaluate() {
    const bool withJacobian = mode == 2 || mode == 32 || (mode >= -19 && mode <= -11);
    try {
        equations(memory.f.data(), withJacobian ? jacobian.data() : nullptr);
    } catch (const ModelError&) {
        evaluationFailed();
    }
}

// Takes off what the solver shall not see of the residuals.
void NonlinearSystem::Search::offsetResiduals() {
    if (!evaluated && (mode == 1 || mode < -1)) {
        firstResiduals = memory.f;
        evaluated = true;
    }
    for (int i = 0; i < unknowns.count(); i++) {
        if (shareLeft > 0) memory.f[i] -= shareLeft * firstResiduals[i];
        if (perturbed) memory.f[i] -= memory.unperturbedF[i];
    }
}

// From the present values of the unknowns. The last evaluation is one at the solution, so all that the
// equations compute belongs to it. Most varied states leave a system as it was.
bool NonlinearSystem::Search::run() {
    if (solver.trace & Trace::solverSummary) instance.nonlinearSolves[solver.systemNumber - 1]++;
    memory.x = unknowns.values();
    mode = -11;
    failed = 0;
    for (;;) {
        evaluate();
        const bool untouched = perturbed && mode == -11 && memory.f == memory.unperturbedF;
        if (mode == 0 || untouched) return true;
        offsetResiduals();
        QarNL(solver);
        unknowns.set(memory.x);
        if (failed) return false;
    }
}

static double largest(const std::array<double, 3>& v) {
    return std::max({std::abs(v[0]), std::abs(v[1]), std::abs(v[2])});
}

// Newton's method for three unknowns that start near their solution, which ends as exact as rounding allows.
// False: back to the start, the solver has to find it. So it does where somebody wants to read how it fares.
bool NonlinearSystem::Search::approach() {
    constexpr int read = Trace::results | Trace::iterations | Trace::debug | Trace::solverSummary;
    if (unknowns.count() != 3 || solver.trace & read) return false;
    const std::array<double, 3> start = unknowns.values();
    std::array<double, 3>&x = memory.x, &f = memory.f;
    x = start;
    try {
        if (perturbed) {
            equations(f.data(), nullptr);
            if (f == memory.unperturbedF) return true;
        }
        for (int steps = 0; steps < 5; steps++) {
            equations(f.data(), jacobian.data());
            std::array<double, 3> step = f;
            for (int i = 0; i < 3 && perturbed; i++) step[i] -= memory.unperturbedF[i];
            if (!solveRegular(jacobian.data(), step)) break;
            for (int i = 0; i < 3; i++) x[i] -= step[i];
            unknowns.set(x);

            // What is left now is about the square of the step, as shares of the unknowns. These may be 0.
            if (largest(step) >= std::clamp(1e-6 * largest(x), 1e-12, 1e-7)) continue;
            equations(f.data(), nullptr);
            return true;
        }
    } catch (const ModelError&) {
        ResetMarks();
        instance.errorCode = 0;
    }
    unknowns.set(start);
    return false;
}

// ---- Initialization ----

bool NonlinearSystem::solveInitially(Search& search) const {
    ModelInstance& m = search.instance;
    const bool alone = !m.homotopyActive && !search.perturbed;
    const double tolerance = search.solver.tolerance;
    const std::array<double, 3> start = unknowns.values();
    if (alone) search.solver.tolerance = search.solver.strictTolerance;
    if (search.run()) return true;
    if (!alone || !search.evaluated) return false;

    search.tell("Trying to solve non-linear system using global homotopy-method.");
    if (m.homotopyUsed) {
        m.homotopyActive = 1;
        m.errorCode = Status::startHomotopy;
        return false;
    }
    search.solver.tolerance = tolerance;
    unknowns.set(start);
    for (double share = 1;; share = share < 0.101 ? 0 : share - 0.1) {
        search.shareLeft = share;
        if (!search.run()) return false;
        if (share == 0) return true;
    }
}

// ---- Simulation ----

// How far the present time lies behind the older of the last two solutions, in intervals between them. 1: the
// newer one is the start.
static double stepsAhead(const ModelCallArguments& call) {
    const SolutionTimes& times = call.instance.history.times;
    const bool known = times.older > -1e30 && times.newer > times.older;
    if (!known || !call.IUSER->hasStepped || call.computedLevel >= Demand::auxiliaries) return 1;
    return std::min((call.instance.modelTime - times.older) / (times.newer - times.older), 4.0);
}

void NonlinearSystem::startFromHistory(const ModelCallArguments& call) const {
    const double steps = stepsAhead(call);
    std::array<double, 3> start = unknowns.values();
    for (int i = 0; i < unknowns.count(); i++) {
        if (const Solution* last = unknowns.last(call, i))
            start[i] = std::lerp(last->older, last->newer, steps);
    }
    unknowns.set(start);
}

// Only some integration methods report their steps. With the others the history ends at the last event, and
// what was found last is nearer.
void NonlinearSystem::startNearby(const Search& search) const {
    if (search.memory.solved && !search.call.IUSER->hasStepped)
        unknowns.set(search.memory.x);
    else
        startFromHistory(search.call);
}

// Leads the inputs from their values between events to the present ones.
static bool followInputs(auto& search, std::span<Real* const> inputs) {
    const std::array<double, 6> before = search.memory.inputs, now = search.memory.eventInputs;
    std::array<double, 3> solution = search.unknowns.values();
    double reached = 0, lambda = 0, step = 0.125, lastFailure = 0;
    modelMessage("Trying homotopy");
    for (;;) {
        for (size_t i = 0; i < inputs.size(); i++) *inputs[i] = now[i] * lambda + (1 - lambda) * before[i];
        search.unknowns.set(solution);
        if (search.run()) {
            if (lambda == 1) return true;
            solution = search.memory.x;
            reached = lambda;
            if (step < 0.05 && lambda > 5 * lastFailure) step *= 2;
        } else {
            if (lambda == 0 || step <= 1e-4) return false;
            modelMessage("Homotopy reducing");
            lastFailure = reached;
            step /= 2;
        }
        lambda = std::min(reached + step, 1.0);
    }
}

bool NonlinearSystem::solveAgain(Search& search, std::span<Real* const> inputs) const {
    const bool event = search.instance.eventModeWord;
    std::array<double, 6>& present = event ? search.memory.eventInputs : search.memory.inputs;
    for (size_t i = 0; i < inputs.size(); i++) present[i] = *inputs[i];

    const std::array<double, 3> lastFound = search.memory.x;
    if (!search.perturbed) startNearby(search);
    if ((!event && search.approach()) || search.run()) {
        search.memory.solved = 1;
        return true;
    }
    search.memory.x = lastFound;
    if (!event) return false;

    startNearby(search);
    const bool solved = followInputs(search, inputs);
    if (!solved) search.memory.x = lastFound;
    for (size_t i = 0; i < inputs.size(); i++) *inputs[i] = present[i];
    return solved;
}

// ---- Calls ----

static std::string tagOf(const char* section, int number) {
    return "Tag: " + std::string(section) + ".nonlinear[" + std::to_string(number) + "]";
}

NonlinearSystem::NonlinearSystem(const SystemNumbers& numbers, const std::vector<Real*>& unknowns)
    : numbers(numbers),
      unknowns(unknowns, numbers.solvedAt(), numbers.initialization),
      initializationTag(tagOf("initialization", numbers.initialization)),
      simulationTag(tagOf("simulation", numbers.simulation - inInitialization)) {
    for (const int number : {numbers.initialization, numbers.simulation})
        if (number) claim(Numbered::nonlinearSystem, number, 1);
}

// While the states are varied, each search starts where the system was before and looks for the residuals
// that were left there. So differences show the states' influence alone.
static void keepUnperturbedPoint(NonlinearMemory& memory, bool perturbed) {
    if (perturbed && !memory.perturbed) {
        memory.unperturbedX = memory.x;
        memory.unperturbedF = memory.f;
    } else if (!perturbed && memory.perturbed) {
        memory.x = memory.unperturbedX;
    }
    memory.perturbed = perturbed;
}

bool NonlinearSystem::solve(ModelCallArguments& call, const ResidualsAndJacobian& equations,
                            std::span<Real* const> inputs) {
    ModelInstance& m = call.instance;
    const bool initializes = numbers.initialization && call.computedLevel == 0;
    const int number = initializes ? numbers.initialization : numbers.simulation;
    const auto fail = [&] {
        if (!m.errorCode) call.statusWord = Status::modelError;
        return false;
    };
    if (number < 1 || size_t(number) > m.nonlinearMemory.size()) {
        modelMessage("Internal error: The capacity for solving nonlinear systems of equations, QNLmax, "
                     "needs to be increased");
        return fail();
    }
    unknowns.prepare(call);

    NonlinearMemory& memory = m.nonlinearMemory[number - 1];
    if (memory.initCount != m.initCount) memory = {.initCount = m.initCount};
    Search search{call, equations, unknowns, memory};
    search.describe(number, initializes ? initializationTag : simulationTag);
    keepUnperturbedPoint(memory, search.perturbed);
    if (search.perturbed) unknowns.set(memory.unperturbedX);
    return (initializes ? solveInitially(search) : solveAgain(search, inputs)) || fail();
}
